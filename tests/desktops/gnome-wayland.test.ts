import { walkAudienceRoad } from "./audience-road";
import { startGnomeDesktop } from "./gnome-desktop";

await walkAudienceRoad(await startGnomeDesktop());

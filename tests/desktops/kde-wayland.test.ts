import { walkAudienceRoad } from "./audience-road";
import { startKdeDesktop } from "./kde-desktop";

await walkAudienceRoad(await startKdeDesktop());

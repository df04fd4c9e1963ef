import { walkAudienceRoad } from "./audience-road";
import { startXDesktop } from "./x-desktop";

await walkAudienceRoad(await startXDesktop("xfwm4"));

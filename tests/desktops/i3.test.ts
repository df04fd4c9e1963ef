import { walkAudienceRoad } from "./audience-road";
import { startXDesktop } from "./x-desktop";

// Without its user's settings, it asks for them in a window of its own.
await walkAudienceRoad(await startXDesktop("i3 -c /dev/null"), { isTiling: true });

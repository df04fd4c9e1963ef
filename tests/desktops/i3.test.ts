import { testAudienceDisplays } from "./audience-tests";
import { startXDesktop } from "./x-desktop";

// Without a configuration file, i3 opens a window that asks for one.
await testAudienceDisplays(await startXDesktop("i3 -c /dev/null"), { isTiling: true });

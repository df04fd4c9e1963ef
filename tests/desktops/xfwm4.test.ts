/*
 * Runs the shared audience checks on an X desktop with xfwm4.
 */
import { testAudienceDisplays } from "./audience-tests";
import { startXDesktop } from "./x-desktop";

await testAudienceDisplays(await startXDesktop("xfwm4"));

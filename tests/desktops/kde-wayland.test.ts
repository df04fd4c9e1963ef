/*
 * Runs the shared audience checks on KDE's window manager under Wayland.
 */
import { testAudienceDisplays } from "./audience-tests";
import { startKdeDesktop } from "./kde-desktop";

await testAudienceDisplays(await startKdeDesktop());

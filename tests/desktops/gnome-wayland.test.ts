/*
 * Runs the shared audience checks on GNOME's shell under Wayland.
 */
import { testAudienceDisplays } from "./audience-tests";
import { startGnomeDesktop } from "./gnome-desktop";

await testAudienceDisplays(await startGnomeDesktop());

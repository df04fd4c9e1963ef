/*
 * Builds the shell from the window system outwards: the browser needs the scale and backstage of
 * the opened system, and the windows need the browser, so the order of construction follows these
 * dependencies. The result exposes the very objects that the windows hold, so schemes and handlers
 * registered through `session` and `channel` reach them. Signals and the end of the desktop
 * session are turned into power events and a quit here.
 */
import { DesktopApplication } from "./application";
import { AudienceBackdrops } from "./audience-backdrops";
import type { Shell } from "./contract";
import { DesktopServices } from "./desktop-services";
import { DesktopDialogs } from "./dialogs";
import { Browser } from "./engine/browser";
import { RequestChannel } from "./engine/channel";
import { PrivateSchemes } from "./engine/page-files";
import { DesktopMenu } from "./menu";
import { DesktopPower } from "./power";
import { readProcessFacts } from "./process-facts";
import { KeyringStorage } from "./secure-storage";
import { PageWindows } from "./windows";
import { XWindowSystem } from "./x11/x-window-system";

/** Opens the shell that shows pages with an installed Chromium, in windows of the desktop. */
export async function createShell(): Promise<Shell> {
  const facts = readProcessFacts();
  const windowClass = facts.manifest.name;
  // A port to another system only replaces this line.
  const system = await XWindowSystem.open(windowClass);
  // Read once for both the browser and the windows, so that they can't work with different scales.
  const engineScale = system.scale;
  const browser = new Browser(
    {
      windowClass,
      scale: engineScale,
      isRoot: process.getuid?.() === 0,
      debuggingPort: process.env.LANTERNQUILL_DEBUGGING_PORT,
    },
    system.backstage,
  );
  const schemes = new PrivateSchemes();
  const channel = new RequestChannel();
  const backdrops = new AudienceBackdrops(system.displays, () => system.openBackdrop());
  // Node doesn't wait for asynchronous work in an "exit" listener, so only what `clearAll` does
  // synchronously takes effect.
  process.on("exit", () => backdrops.clearAll());
  const windows = new PageWindows({ browser, engineScale, system, schemes, channel, backdrops });
  const application = new DesktopApplication(facts, browser, windows);
  const power = new DesktopPower(browser, system.idleTime);
  // A listener replaces Node's default of ending the process at once, so the process now lives
  // until the quit completes. `shuttingDown` goes out first, so that its listeners run before the
  // quit begins.
  for (const signal of ["SIGTERM", "SIGHUP"] as const) {
    process.on(signal, () => {
      power.emit("shuttingDown", undefined);
      application.quit();
    });
  }
  // Quits in the same way, but without `shuttingDown`.
  process.on("SIGINT", () => application.quit());
  system.on("ended", () => {
    power.emit("shuttingDown", undefined);
    application.endWithDesktop();
  });
  return {
    facts,
    application,
    session: schemes,
    channel,
    displays: system.displays,
    windows,
    menu: new DesktopMenu(windows, () => application.quit()),
    dialogs: new DesktopDialogs((processId) => void windows.keepDialogAbove(processId)),
    desktop: new DesktopServices(browser),
    power,
    secureStorage: new KeyringStorage(() => application.name),
    updater: null,
    applicationsFolder: null,
  };
}

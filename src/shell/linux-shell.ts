/*
 * Builds the parts of the Linux shell in the order in which they need each other and returns them
 * as one object. The connection to the X server comes first, since displays, backstage, browser,
 * stages and windows use it or what is made from it. At the end, process signals and the end of
 * the X server connection are tied to the application.
 */
import { DesktopApplication } from "./application";
import { AudienceStages } from "./audience-stages";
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
import { Backstage } from "./x11/backstage";
import { XDisplays } from "./x11/displays";
import { Stage } from "./x11/stage";
import { XServer } from "./x11/x-server";

/** The shell on a Linux desktop: pages drawn by an installed Chromium, windows managed over X11. */
export async function createShell(): Promise<Shell> {
  const facts = readProcessFacts();
  const server = await XServer.connect();
  // Neither needs the other, so they open at the same time. If one fails, `createShell` rejects.
  const [displays, backstage] = await Promise.all([XDisplays.open(server), Backstage.open(server)]);
  const browser = new Browser(
    {
      windowClass: facts.manifest.name,
      scale: server.scale,
      isRoot: process.getuid?.() === 0,
      debuggingPort: process.env.LANTERNQUILL_DEBUGGING_PORT,
    },
    backstage,
  );
  const schemes = new PrivateSchemes();
  const channel = new RequestChannel();
  // Each run of this function calls `connectAgain` anew, so a stage gets that result besides the
  // shared server.
  const stages = new AudienceStages(displays, async () => {
    const options = { backstage: backstage.id, windowClass: facts.manifest.name };
    return new Stage(server, await server.connectAgain(), options);
  });
  // Node.js doesn't wait for promises in an "exit" handler, so only synchronous work gets done
  // here.
  process.on("exit", () => stages.clearAll());
  const windows = new PageWindows({ browser, server, schemes, channel, stages, backstage, displays });
  const application = new DesktopApplication(facts, browser, windows);
  const power = await DesktopPower.open(server, browser);
  // With a listener, these signals no longer end the process by themselves, so `quit` has to.
  // `power` is told first.
  for (const signal of ["SIGTERM", "SIGHUP"] as const) {
    process.on(signal, () => {
      power.tell("shuttingDown", undefined);
      application.quit();
    });
  }
  process.on("SIGINT", () => application.quit());
  server.on("ended", () => {
    power.tell("shuttingDown", undefined);
    application.endWithDesktop();
  });
  return {
    facts,
    application,
    session: schemes,
    channel,
    displays,
    windows,
    menu: new DesktopMenu(windows, () => application.quit()),
    dialogs: new DesktopDialogs((processId) => void windows.carryDialog(processId)),
    desktop: new DesktopServices(browser),
    power,
    secureStorage: new KeyringStorage(() => application.name),
    updater: null,
    applicationsFolder: null,
  };
}

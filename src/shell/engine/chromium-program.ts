import { accessSync, constants } from "node:fs";
import path from "node:path";

const COMMANDS = ["chromium", "chromium-browser", "google-chrome"];

/** The installed engine: the one that LANTERNQUILL_CHROMIUM names, else the first on the search path. */
export function findChromium(environment: NodeJS.ProcessEnv): string {
  const named = environment.LANTERNQUILL_CHROMIUM;
  if (named) return named;
  const folders = (environment.PATH ?? "").split(path.delimiter);
  for (const command of COMMANDS) {
    const found = folders.map((folder) => path.join(folder, command)).find(isExecutable);
    if (found) return found;
  }
  throw new Error(
    "Chromium is missing. Install the system package chromium, or name it in LANTERNQUILL_CHROMIUM.",
  );
}

export interface ChromiumSettings {
  readonly profileFolder: string;
  /** Groups the windows under the program's own entry in the task bar. */
  readonly windowClass: string;
  readonly scale: number;
  readonly isRoot: boolean;
  /** For tests, which look at the pages from outside. */
  readonly debuggingPort?: string | undefined;
}

/** Folders inside of the profile folder, in which the engine runs. */
export const BLACK_THEME_FOLDER = "black-theme";
export const CRASH_FOLDER = "crashes";

export function chromiumArguments(settings: ChromiumSettings): readonly string[] {
  return [
    "--remote-debugging-pipe",
    `--user-data-dir=${settings.profileFolder}`,
    // A crash dump holds what the page showed.
    `--crash-dumps-dir=${path.join(settings.profileFolder, CRASH_FOLDER)}`,
    // Extensions that the installed browser has for all users could read the console. Named without the way to it,
    // since a comma in a path would end it.
    `--disable-extensions-except=${BLACK_THEME_FOLDER}`,
    `--load-extension=${BLACK_THEME_FOLDER}`,
    // With its real address here, a page often asks for its files before anyone answers.
    "--app=data:text/html,<title>.</title><body style=background:%23000>",
    `--class=${settings.windowClass}`,
    "--ozone-platform=x11",
    `--force-device-scale-factor=${settings.scale}`,
    "--no-first-run",
    "--no-default-browser-check",
    "--password-store=basic",
    "--disable-background-networking",
    "--disable-component-update",
    "--disable-sync",
    "--disable-features=Translate,DisableLoadExtensionCommandLineSwitch",
    "--log-level=3",
    // Two fingers would enlarge a page until its controls, or the audience's caption, are out of sight.
    "--disable-pinch",
    // Pages go on painting while other windows cover them.
    "--disable-backgrounding-occluded-windows",
    // Pages that wait backstage load as fast as others.
    "--disable-renderer-backgrounding",
    // Large pushes leave garbage behind, which would grow to a gigabyte.
    "--js-flags=--max-old-space-size=256",
    // No page reaches a network, by whatever way it tries: there are no names, everything would have to go through
    // a proxy that does not exist, and what takes no proxy is off.
    "--host-resolver-rules=MAP * ~NOTFOUND",
    "--proxy-server=http://nowhere.invalid",
    "--proxy-bypass-list=<-loopback>",
    "--webrtc-ip-handling-policy=disable_non_proxied_udp",
    // The engine's own sandbox refuses to run as root; the second switch hides the warning about that.
    ...(settings.isRoot ? ["--no-sandbox", "--test-type"] : []),
    ...(settings.debuggingPort ? [`--remote-debugging-port=${settings.debuggingPort}`] : []),
  ];
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

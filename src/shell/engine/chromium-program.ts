import { accessSync, constants, readdirSync } from "node:fs";
import path from "node:path";

const COMMANDS = ["chromium", "chromium-browser", "google-chrome"];

/** Returns the path in LANTERNQUILL_CHROMIUM, or the first installed engine on the search path. */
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
  readonly temporaryFolder: string;
  /** Groups the windows under the program's entry in the task bar. */
  readonly windowClass: string;
  readonly scale: number;
  readonly isRoot: boolean;
  /** Lets tests connect to the pages. */
  readonly debuggingPort?: string | undefined;
}

/** Subfolders of the profile folder, which is the engine's working directory. */
export const BLACK_THEME_FOLDER = "black-theme";
export const CRASH_FOLDER = "crashes";

const WITHOUT_GRAPHICS_CARD = [
  // Chromium would search for a driver at each start.
  "--disable-gpu",
  // After the third crash of its graphics process, Chromium draws without the graphics card. If there is none, it
  // would end instead.
  "--disable-gpu-process-crash-limit",
];

const SCRIPT_FLAGS = [
  // Large messages leave garbage, which would grow to a gigabyte without this limit.
  "--max-old-space-size=256",
  // While the shell is connected to a page, each error gets its position in the script. To find the first one, Chromium
  // would compile the whole script again. That delayed every console by 0.1 s.
  "--no-enable-lazy-source-positions",
];

export function chromiumArguments(settings: ChromiumSettings): readonly string[] {
  return [
    "--remote-debugging-pipe",
    `--user-data-dir=${settings.profileFolder}`,
    // Crash dumps contain what the page showed, so they stay in the private profile folder.
    `--crash-dumps-dir=${path.join(settings.profileFolder, CRASH_FOLDER)}`,
    // Disables extensions that are installed for all users, since they could read the console. The path is relative
    // because a comma in it would end the list.
    `--disable-extensions-except=${BLACK_THEME_FOLDER}`,
    `--load-extension=${BLACK_THEME_FOLDER}`,
    // Suppresses error messages. If a company's policies forbid the theme, Chromium would show a hidden one and wait until
    // somebody closes it.
    "--noerrdialogs",
    // With the real address here, a page would often request its files before the shell can answer.
    "--app=data:text/html,<title>.</title><body style=background:%23000>",
    `--class=${settings.windowClass}`,
    // Otherwise, the message that the engine shows in place of a crashed page would be white.
    "--force-dark-mode",
    "--ozone-platform=x11",
    `--force-device-scale-factor=${settings.scale}`,
    "--no-first-run",
    "--no-default-browser-check",
    "--password-store=basic",
    "--disable-background-networking",
    "--disable-component-update",
    "--disable-sync",
    // Paint holding delays the first picture of a page without text, such as a black output, by 0.5 s in some versions.
    "--disable-features=Translate,DisableLoadExtensionCommandLineSwitch,PaintHolding",
    // Pages never use the network, and a separate process for it would delay the start by 0.07 s.
    "--enable-features=NetworkServiceInProcess2",
    // Includes error messages, because only they report that the graphics process has died.
    "--log-level=2",
    // Pinching would enlarge the page until its controls, or the audience's caption, are out of sight.
    "--disable-pinch",
    ...(hasGraphicsCard() ? [] : WITHOUT_GRAPHICS_CARD),
    // Pages keep painting while other windows cover them.
    "--disable-backgrounding-occluded-windows",
    // Hidden pages load as fast as visible ones.
    "--disable-renderer-backgrounding",
    `--js-flags=${SCRIPT_FLAGS.join(" ")}`,
    // Blocks all network access: no host name resolves, all connections go through a proxy that doesn't exist, and
    // WebRTC can't bypass it.
    "--host-resolver-rules=MAP * ~NOTFOUND",
    "--proxy-server=http://nowhere.invalid",
    "--proxy-bypass-list=<-loopback>",
    "--webrtc-ip-handling-policy=disable_non_proxied_udp",
    // The engine's sandbox doesn't work for the root user. The second switch hides the warning about that.
    ...(settings.isRoot ? ["--no-sandbox", "--test-type"] : []),
    ...(settings.debuggingPort ? [`--remote-debugging-port=${settings.debuggingPort}`] : []),
  ];
}

/** Whether the computer has a graphics card with a driver that can draw. */
function hasGraphicsCard(): boolean {
  try {
    return readdirSync("/dev/dri").some((name) => name.startsWith("renderD"));
  } catch {
    return false;
  }
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

import { stat } from "node:fs/promises";
import { networkInterfaces } from "node:os";
import path from "node:path";
import { pathToFileURL } from "node:url";
import type { Desktop } from "./contract";
import type { Browser } from "./engine/browser";
import { runProgram } from "./outside-programs";

const WEB_SCHEMES = ["https:", "http:", "mailto:"];

/** Services of the desktop that need no window. */
export class DesktopServices implements Desktop {
  /** Read only once, because it can't change while the program runs. The other classes of `Intl` take 20 ms for this. */
  readonly systemLocale = new Intl.PluralRules().resolvedOptions().locale;
  readonly #browser: Browser;

  constructor(browser: Browser) {
    this.#browser = browser;
  }

  async openUrl(url: string): Promise<void> {
    const { protocol, href } = new URL(url);
    if (!WEB_SCHEMES.includes(protocol)) throw new Error(`Addresses with "${protocol}" are not opened.`);
    await openOutside(href);
  }

  async openFolder(folder: string): Promise<string> {
    try {
      // `xdg-open` would start a program for anything other than a folder.
      if (!(await stat(folder)).isDirectory()) return `This is not a folder: ${folder}`;
      await openOutside(path.resolve(folder));
      return "";
    } catch (error) {
      return error instanceof Error ? error.message : String(error);
    }
  }

  revealFile(file: string): void {
    const uri = pathToFileURL(path.resolve(file)).href;
    // File managers implement this D-Bus interface. Without one, the folder is opened, but the file isn't selected.
    const destination = ["--session", "--print-reply", "--dest=org.freedesktop.FileManager1"];
    const message = ["/org/freedesktop/FileManager1", "org.freedesktop.FileManager1.ShowItems"];
    runProgram("dbus-send", [...destination, ...message, `array:string:${uri}`, "string:"])
      .then(({ status }) => (status === 0 ? undefined : openOutside(path.dirname(path.resolve(file)))))
      .catch(() => undefined);
  }

  async writeClipboard(text: string): Promise<void> {
    const utilityPage = await this.#browser.utilityPage();
    await utilityPage.run(`navigator.clipboard.writeText(${JSON.stringify(text)})`);
  }

  get isOnline(): boolean {
    return Object.values(networkInterfaces()).some((addresses) =>
      addresses?.some(({ internal }) => !internal),
    );
  }
}

async function openOutside(target: string): Promise<void> {
  const { status, errors } = await runProgram("xdg-open", [target]);
  if (status !== 0) throw new Error(errors.trim() || `The desktop could not open ${target}.`);
}

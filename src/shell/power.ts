import type { ScreenSaver } from "x11";
import type { Power, PowerNotices } from "./contract";
import type { Browser } from "./engine/browser";
import { NoticeBoard } from "./notice-board";
import { ask, type XServer } from "./x11/x-server";

const TICK_MS = 2_000;
/** The clocks of a computer that is awake drift apart by far less. */
const SLEPT_MS = 10_000;

/** Keeps the displays awake, and notices that the computer slept or is about to end. */
export class DesktopPower extends NoticeBoard<PowerNotices> implements Power {
  readonly #browser: Browser;
  readonly #screenSaver: ScreenSaver | null;
  readonly #blockers = new Set<number>();
  #lastBlocker = 0;

  private constructor(browser: Browser, screenSaver: ScreenSaver | null) {
    super();
    this.#browser = browser;
    this.#screenSaver = screenSaver;
    browser.on("servantLost", () => this.#askForWakeLock());
    // The wall clock goes on while the computer sleeps, the other one does not.
    let offset = Date.now() - performance.now();
    setInterval(() => {
      const now = Date.now() - performance.now();
      if (now - offset > SLEPT_MS) this.tell("resumed", undefined);
      offset = now;
    }, TICK_MS).unref();
  }

  static async open(server: XServer, browser: Browser): Promise<DesktopPower> {
    const saver = await ask<ScreenSaver>((reply) => server.client.require("screen-saver", reply)).catch(
      () => null,
    );
    return new DesktopPower(browser, saver);
  }

  startDisplaySleepBlocker(): number {
    this.#lastBlocker += 1;
    this.#blockers.add(this.#lastBlocker);
    if (this.#blockers.size === 1) {
      this.#screenSaver?.Suspend(true);
      this.#askForWakeLock();
    }
    return this.#lastBlocker;
  }

  stopDisplaySleepBlocker(id: number): void {
    if (!this.#blockers.delete(id) || this.#blockers.size > 0) return;
    this.#screenSaver?.Suspend(false);
    this.#runInServant("globalThis.wakeLock?.then((lock) => lock.release())").catch(() => undefined);
  }

  isDisplaySleepBlockerStarted(id: number): boolean {
    return this.#blockers.has(id);
  }

  /** Reaches the desktops that count idle time by themselves instead of leaving it to the X server. */
  #askForWakeLock(): void {
    if (this.#blockers.size === 0) return;
    // Kept from the moment of asking: it may have to be released before it is granted.
    const request = "globalThis.wakeLock = navigator.wakeLock.request('screen')";
    this.#runInServant(`(${request}).then(() => true, () => false)`)
      .then((isGranted) => {
        // On Wayland the X server has no say, and a blocker that does not work is none.
        if (!isGranted && !this.#screenSaver) this.#blockers.clear();
      })
      // The engine has just died. The next one is asked, too.
      .catch(() => undefined);
  }

  async #runInServant(script: string): Promise<unknown> {
    const servant = await this.#browser.servant();
    return servant.run(script);
  }
}

import type { Power, PowerNotices } from "./contract";
import type { Browser } from "./engine/browser";
import { NoticeBoard } from "./notice-board";
import type { IdleTime } from "./window-system";

const TICK_MS = 2_000;
/** The clocks of a computer that is awake drift apart by far less. */
const SLEPT_MS = 10_000;
/** A screen saver that has been restarted, for example by an update, knows nothing of earlier requests. */
const RENEWAL_MS = 30_000;

/**
 * Gives true while the page holds a lock. Each lock belongs to a frame of its own, because the engine passes on only
 * the first request of a frame. The earlier lock is released last: without any, a screen saver may start at once.
 */
const REQUEST_WAKE_LOCK = `(async () => {
  const earlier = document.querySelectorAll("iframe");
  const frame = document.body.appendChild(document.createElement("iframe"));
  try {
    await frame.contentWindow.navigator.wakeLock.request("screen");
    // The desktop hears of it a moment later.
    await new Promise((resolve) => setTimeout(resolve, 1_000));
    for (const last of earlier) last.remove();
  } catch {
    frame.remove();
  }
  return document.querySelector("iframe") !== null;
})()`;
const RELEASE_WAKE_LOCK = `for (const frame of document.querySelectorAll("iframe")) frame.remove()`;

/** Keeps the displays awake, and notices that the computer slept or is about to end. */
export class DesktopPower extends NoticeBoard<PowerNotices> implements Power {
  readonly #browser: Browser;
  readonly #idleTime: IdleTime;
  readonly #blockers = new Set<number>();
  #lastBlocker = 0;

  constructor(browser: Browser, idleTime: IdleTime) {
    super();
    this.#browser = browser;
    this.#idleTime = idleTime;
    browser.on("servantLost", () => this.#askForWakeLock());
    setInterval(() => {
      this.#askForWakeLock();
      this.#resetIdleTime();
    }, RENEWAL_MS).unref();
    // The wall clock goes on while the computer sleeps, the other one does not.
    let offset = Date.now() - performance.now();
    setInterval(() => {
      const now = Date.now() - performance.now();
      if (now - offset > SLEPT_MS) this.tell("resumed", undefined);
      offset = now;
    }, TICK_MS).unref();
  }

  startDisplaySleepBlocker(): number {
    this.#lastBlocker += 1;
    this.#blockers.add(this.#lastBlocker);
    if (this.#blockers.size === 1) {
      this.#idleTime.suspend(true);
      this.#askForWakeLock();
    }
    return this.#lastBlocker;
  }

  stopDisplaySleepBlocker(id: number): void {
    if (!this.#blockers.delete(id) || this.#blockers.size > 0) return;
    this.#idleTime.suspend(false);
    this.#runInServant(RELEASE_WAKE_LOCK).catch(() => undefined);
  }

  isDisplaySleepBlockerStarted(id: number): boolean {
    return this.#blockers.has(id);
  }

  /** Reaches the desktops whose screen saver counts idle time by itself. */
  #askForWakeLock(): void {
    if (this.#blockers.size === 0) return;
    this.#runInServant(REQUEST_WAKE_LOCK)
      .then((isGranted) => {
        // A blocker that doesn't work is none.
        if (!isGranted && !this.#idleTime.canSuspend) this.#blockers.clear();
      })
      // The engine has just died. The next one is asked, too.
      .catch(() => undefined);
  }

  /** Some screen savers take no requests. They only look at how long ago the last key was pressed. */
  #resetIdleTime(): void {
    if (this.#blockers.size > 0) this.#idleTime.reset();
  }

  async #runInServant(script: string): Promise<unknown> {
    const servant = await this.#browser.servant();
    return servant.run(script);
  }
}

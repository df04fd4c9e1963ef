import type { Power, PowerEvents } from "./contract";
import type { Browser } from "./engine/browser";
import { TypedEmitter } from "./typed-emitter";
import type { IdleTime } from "./window-system";

const TICK_MS = 2_000;
/** Jump between the clocks that indicates sleep. While the computer is awake, they differ by far less. */
const SLEPT_MS = 10_000;
/** Requests are repeated because a screen saver that was restarted, for example by an update, has lost them. */
const RENEWAL_MS = 30_000;

/**
 * Script that returns true while the page holds a wake lock. Each lock needs its own frame, because the engine only
 * passes on the first request of a frame. The old lock is released last, because a screen saver may start as soon as
 * there is none.
 */
const REQUEST_WAKE_LOCK = `(async () => {
  const earlier = document.querySelectorAll("iframe");
  const frame = document.body.appendChild(document.createElement("iframe"));
  try {
    await frame.contentWindow.navigator.wakeLock.request("screen");
    // The desktop receives the request a moment later.
    await new Promise((resolve) => setTimeout(resolve, 1_000));
    for (const last of earlier) last.remove();
  } catch {
    frame.remove();
  }
  return document.querySelector("iframe") !== null;
})()`;
const RELEASE_WAKE_LOCK = `for (const frame of document.querySelectorAll("iframe")) frame.remove()`;

/** Keeps the displays awake, and reports when the computer has slept. */
export class DesktopPower extends TypedEmitter<PowerEvents> implements Power {
  readonly #browser: Browser;
  readonly #idleTime: IdleTime;
  readonly #blockers = new Set<number>();
  #lastBlocker = 0;

  constructor(browser: Browser, idleTime: IdleTime) {
    super();
    this.#browser = browser;
    this.#idleTime = idleTime;
    browser.on("utilityPageLost", () => this.#askForWakeLock());
    setInterval(() => {
      this.#askForWakeLock();
      this.#resetIdleTime();
    }, RENEWAL_MS).unref();
    // `Date.now` continues while the computer sleeps, `performance.now` doesn't.
    let offset = Date.now() - performance.now();
    setInterval(() => {
      const now = Date.now() - performance.now();
      if (now - offset > SLEPT_MS) this.emit("resumed", undefined);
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
    this.#runInUtilityPage(RELEASE_WAKE_LOCK).catch(() => undefined);
  }

  isDisplaySleepBlockerStarted(id: number): boolean {
    return this.#blockers.has(id);
  }

  /** Requests a wake lock, for desktops whose screen saver measures the idle time itself. */
  #askForWakeLock(): void {
    if (this.#blockers.size === 0) return;
    this.#runInUtilityPage(REQUEST_WAKE_LOCK)
      .then((isGranted) => {
        // Neither method works, so no blocker is reported as started.
        if (!isGranted && !this.#idleTime.canSuspend) this.#blockers.clear();
      })
      // The engine has just died. The next one gets the request, too.
      .catch(() => undefined);
  }

  /** Restarts the idle time, for screen savers that ignore requests and only check when a key was last pressed. */
  #resetIdleTime(): void {
    if (this.#blockers.size > 0) this.#idleTime.reset();
  }

  async #runInUtilityPage(script: string): Promise<unknown> {
    const utilityPage = await this.#browser.utilityPage();
    return utilityPage.run(script);
  }
}

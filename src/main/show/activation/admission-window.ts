import { MAX_LEAD_MS, uptimeMs } from "../../packages/cache/steady-clock";
import type { ImportedPackage } from "../../packages/imported-package";
import { isSameTime, MAX_CLOCK_SKEW_MS } from "../../packages/verification/package-admission";
import type { AdmissionWindow } from "../show-parts";

/** Longest delay of a timer. */
const MAX_TIMER_MS = 2 ** 31 - 1;

type AdmissionClocks = {
  /** In ms since 1970. The user can set this clock. */
  readonly wall: () => number;
  /** In ms since any moment. This clock never goes back. */
  readonly monotonic: () => number;
};

const SYSTEM_CLOCKS: AdmissionClocks = { wall: () => Date.now(), monotonic: uptimeMs };

type Window = {
  /** Expiry by the wall clock. */
  readonly end: number;
  /** Latest time that the wall clock has reliably shown. */
  latestWall: number;
  /** Expiry by the monotonic clock. `-Infinity` if only the cloud service's time can open the window again. */
  deadline: number;
};

/**
 * The time in which the active package may be run. A date that is set ahead by mistake closes the window only until it
 * is corrected. If the clock is set back, the window stays closed: the package might have expired. Only the cloud
 * service's time can open it again.
 */
export class PackageAdmissionWindow implements AdmissionWindow {
  readonly #onExpired: () => void;
  readonly #clocks: AdmissionClocks;
  /** Windows by the digest of their package, so that opening a package again doesn't give it more time. */
  readonly #windows = new Map<string, Window>();
  #current: Window | null = null;
  #timer: NodeJS.Timeout | null = null;

  constructor(onExpired: () => void, clocks = SYSTEM_CLOCKS) {
    this.#onExpired = onExpired;
    this.#clocks = clocks;
  }

  activate({ verified: { archiveSha256, manifest } }: ImportedPackage): void {
    const opened = this.#openWindow(Date.parse(manifest.notAfter));
    const earlier = this.#windows.get(archiveSha256) ?? opened;
    this.#current = {
      ...opened,
      latestWall: Math.max(opened.latestWall, earlier.latestWall),
      deadline: Math.min(opened.deadline, earlier.deadline),
    };
    this.#windows.set(archiveSha256, this.#current);
    this.#scheduleExpiry();
  }

  isValid(): boolean {
    const window = this.#current;
    if (!window) return false;
    const wall = this.#clocks.wall();
    const monotonic = this.#clocks.monotonic();
    const hasTimeLeft =
      [wall, monotonic, window.end, window.latestWall, window.deadline].every(Number.isFinite) &&
      wall >= window.latestWall - MAX_CLOCK_SKEW_MS &&
      monotonic < window.deadline;
    if (!hasTimeLeft) {
      window.deadline = Number.NEGATIVE_INFINITY;
      return false;
    }
    // Only follows a date that the monotonic clock confirms. Any other would count as set back once it is corrected.
    const latestPossible = window.end - (window.deadline - monotonic) + MAX_LEAD_MS;
    window.latestWall = Math.max(window.latestWall, Math.min(wall, latestPossible));
    if (wall >= window.end) return false;
    if (!this.#timer) this.#scheduleExpiry();
    return true;
  }

  trustServiceTime(serviceTimeMs: number): void {
    if (!isSameTime(this.#clocks.wall(), serviceTimeMs)) return;
    for (const window of this.#windows.values()) Object.assign(window, this.#openWindow(window.end));
    this.#scheduleExpiry();
  }

  #openWindow(end: number): Window {
    const wall = this.#clocks.wall();
    return { end, latestWall: wall, deadline: this.#clocks.monotonic() + Math.max(0, end - wall) };
  }

  #scheduleExpiry(): void {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
    const window = this.#current;
    if (!window) return;
    const leftMs = Math.min(
      window.end - this.#clocks.wall(),
      window.deadline - this.#clocks.monotonic(),
      MAX_TIMER_MS,
    );
    this.#timer = setTimeout(
      () => {
        this.#timer = null;
        // The timer may have fired early, because its delay is limited and the clocks may have been set. A valid window
        // has started the next one.
        if (!this.isValid()) this.#onExpired();
      },
      Math.max(0, leftMs),
    );
    this.#timer.unref();
  }
}

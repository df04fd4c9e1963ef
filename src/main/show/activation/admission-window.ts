import type { ImportedPackage } from "../../packages/imported-package";
import { MAX_CLOCK_SKEW_MS } from "../../packages/verification/package-admission";
import type { AdmissionWindow } from "../show-parts";

/** Longest delay of a timer. */
const MAX_TIMER_MS = 2 ** 31 - 1;

type AdmissionClocks = {
  /** In ms since 1970. The user can set this clock. */
  readonly wall: () => number;
  /** In ms since any moment. This clock never goes back. */
  readonly monotonic: () => number;
};

const SYSTEM_CLOCKS: AdmissionClocks = { wall: () => Date.now(), monotonic: () => performance.now() };

type Window = {
  /** Expiry by the wall clock. */
  readonly end: number;
  /** Latest time that the wall clock has shown. */
  latestWall: number;
  /** Expiry by the monotonic clock. `-Infinity` once the package has expired, so that it can't become valid again. */
  deadline: number;
};

/**
 * The time in which the active package may be run. It ends as soon as one of the clocks says so: the wall clock can be
 * set back, and the monotonic clock may stop while the computer sleeps.
 */
export class PackageAdmissionWindow implements AdmissionWindow {
  readonly #onExpired: () => void;
  readonly #clocks: AdmissionClocks;
  /** Windows by the digest of their package, so that opening a package again doesn't give it more time. */
  readonly #windows = new Map<string, Window>();
  #current: Window | null = null;
  #timer: NodeJS.Timeout | undefined;

  constructor(onExpired: () => void, clocks = SYSTEM_CLOCKS) {
    this.#onExpired = onExpired;
    this.#clocks = clocks;
  }

  activate({ verified: { archiveSha256, manifest } }: ImportedPackage): void {
    const wall = this.#clocks.wall();
    const end = Date.parse(manifest.notAfter);
    const deadline = this.#clocks.monotonic() + Math.max(0, end - wall);
    const earlier = this.#windows.get(archiveSha256);
    this.#current = {
      end,
      latestWall: Math.max(wall, earlier?.latestWall ?? wall),
      deadline: Math.min(deadline, earlier?.deadline ?? deadline),
    };
    this.#windows.set(archiveSha256, this.#current);
    this.#scheduleExpiry();
  }

  isValid(): boolean {
    const window = this.#current;
    if (!window) return false;
    const wall = this.#clocks.wall();
    const monotonic = this.#clocks.monotonic();
    const isOpen =
      [wall, monotonic, window.end, window.latestWall, window.deadline].every(Number.isFinite) &&
      wall >= window.latestWall - MAX_CLOCK_SKEW_MS &&
      wall < window.end &&
      monotonic < window.deadline;
    if (isOpen) window.latestWall = Math.max(window.latestWall, wall);
    else window.deadline = Number.NEGATIVE_INFINITY;
    return isOpen;
  }

  #scheduleExpiry(): void {
    clearTimeout(this.#timer);
    const window = this.#current;
    if (!window) return;
    const leftMs = Math.min(
      window.end - this.#clocks.wall(),
      window.deadline - this.#clocks.monotonic(),
      MAX_TIMER_MS,
    );
    this.#timer = setTimeout(
      () => {
        // The timer may have fired early, because its delay is limited and the clocks may have been set.
        if (this.isValid()) this.#scheduleExpiry();
        else this.#onExpired();
      },
      Math.max(0, leftMs),
    );
    this.#timer.unref();
  }
}

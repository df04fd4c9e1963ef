import { setTimeout as sleep } from "node:timers/promises";
import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import type { ShowState } from "../show-state";
import { restoreCachedPackage } from "./cached-show";

const CLOCK_CHECK_MS = 2000;
/** Smaller corrections don't decide whether a show may be opened. */
const MIN_CLOCK_CHANGE_MS = 60_000;

/**
 * Opens the cached shows once the clock that has gone back is set right, by the user or by a time server. A computer
 * whose clock has no battery starts with a wrong date each time.
 */
export async function reopenWhenClockIsSet(
  show: ShowState,
  wait: (ms: number) => Promise<unknown> = (ms) => sleep(ms, undefined, { ref: false }),
): Promise<void> {
  // The monotonic clock isn't affected when the date is set.
  const clockOffset = () => Date.now() - performance.now();
  let triedOffset = clockOffset();
  while (show.cacheRestoreStatus === "wrong_date" && !show.quitDraining) {
    await wait(CLOCK_CHECK_MS);
    const offset = clockOffset();
    if (Math.abs(offset - triedOffset) < MIN_CLOCK_CHANGE_MS) continue;
    const { code } = await restoreCachedPackage(show);
    // While a show is being downloaded, none can be opened.
    if (code !== "invalid_request") triedOffset = offset;
  }
}

/**
 * Opens the cached shows that were refused because this computer's clock once showed a later date. The service's time,
 * in ms since 1970, shows whether today's date is right.
 */
export async function reopenAfterWrongDate(
  show: ShowState,
  store: Pick<EncryptedPackageStore, "correctTrustedClock">,
  serviceTimeMs: number,
): Promise<void> {
  if (!(await store.correctTrustedClock(serviceTimeMs).catch(() => false))) return;
  if (!show.activePackage && (await restoreCachedPackage(show)).ok) return;
  // Another show is open or being opened.
  show.cachedPackages = await show.packageImporter.listCached();
  show.windows.broadcastSnapshot();
}

import { setTimeout as sleep } from "node:timers/promises";
import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import { uptimeMs } from "../../packages/cache/steady-clock";
import { cachedShowLocked } from "../locks";
import type { ShowState } from "../show-state";
import { restoreCachedPackage } from "./cached-show";

const CLOCK_CHECK_MS = 2000;
/** Smaller corrections don't decide whether a show may be opened. */
const MIN_CLOCK_CHANGE_MS = 60_000;
/**
 * The date may have been ahead by minutes only, and will soon be reached. The service isn't asked more often either,
 * because no show can be downloaded meanwhile.
 */
const RETRY_MS = 60_000;

interface ClockWatch {
  /** Asks the cloud service for its time, and resolves to false if that fails. Null while nobody is signed in. */
  readonly askServiceTime: () => Promise<boolean> | null;
  readonly wait?: (ms: number) => Promise<unknown>;
}

/**
 * Opens the cached shows that were refused because of a wrong date, once the user or a time server has set the clock. A
 * computer whose clock has no battery starts with a wrong date each time.
 */
export async function reopenWhenClockIsSet(
  show: ShowState,
  { askServiceTime, wait = (ms) => sleep(ms, undefined, { ref: false }) }: ClockWatch,
): Promise<void> {
  const clockOffset = () => Date.now() - uptimeMs();
  let knownOffset = clockOffset();
  let triedOffset = knownOffset;
  let triedAt = uptimeMs();
  let isServiceTimeWanted = show.cacheRestoreStatus === "wrong_date";
  const hasChanged = (since: number) => Math.abs(clockOffset() - since) >= MIN_CLOCK_CHANGE_MS;
  while (!show.quitDraining) {
    await wait(CLOCK_CHECK_MS);
    if (hasChanged(knownOffset)) {
      knownOffset = clockOffset();
      // By the new date, the open show may have expired, or may be valid again.
      show.windows.broadcastSnapshot();
      isServiceTimeWanted = true;
    }
    // A time server may set the clock before the account is connected.
    const answer = isServiceTimeWanted ? askServiceTime() : null;
    if (answer) {
      isServiceTimeWanted = false;
      void answer.then(async (isAnswered) => {
        if (isAnswered) return;
        await wait(RETRY_MS);
        isServiceTimeWanted = true;
      });
    }
    // While a show is live or being downloaded, no other one can be opened.
    const isRetryDue = show.cacheRestoreStatus === "wrong_date" && uptimeMs() - triedAt >= RETRY_MS;
    if ((!hasChanged(triedOffset) && !isRetryDue) || cachedShowLocked(show)) continue;
    triedOffset = clockOffset();
    triedAt = uptimeMs();
    const isAnyClosed = show.cachedPackages.some(({ cacheStatus }) => cacheStatus !== "ready");
    if (!show.activePackage || isAnyClosed) await reopenCachedShows(show);
  }
}

/**
 * Opens the shows that were refused because this computer's clock once showed a later date. The service's time, in ms
 * since 1970, shows whether today's date is right.
 */
export async function reopenAfterWrongDate(
  show: ShowState,
  store: Pick<EncryptedPackageStore, "correctTrustedClock">,
  serviceTimeMs: number,
): Promise<void> {
  const wasValid = show.packageAdmission.isValid();
  show.packageAdmission.trustServiceTime(serviceTimeMs);
  if (show.packageAdmission.isValid() !== wasValid) show.windows.broadcastSnapshot();
  const isCorrected = await store.correctTrustedClock(serviceTimeMs).catch(() => false);
  // Reading all shows again could block a live one for a moment.
  if (isCorrected && !show.showLive) await reopenCachedShows(show);
}

async function reopenCachedShows(show: ShowState): Promise<void> {
  if (!show.activePackage && (await restoreCachedPackage(show)).ok) return;
  // Another show is open or being opened.
  show.cachedPackages = await show.packageImporter.listCached();
  show.windows.broadcastSnapshot();
}

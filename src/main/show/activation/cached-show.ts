import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import { EncryptedPackageStoreError } from "../../packages/cache/encrypted-package-store-error";
import {
  cacheRestoreFailureResult,
  classifyCacheRestoreFailure,
  restoreWithUnavailableRetry,
} from "../../packages/cache-restore";
import { isWrongDate } from "../../packages/verification/show-package-verification-error";
import type { SettingsByOutput } from "../../projection/settings-in-force";
import { cachedShowLocked } from "../locks";
import type { ShowState } from "../show-state";
import {
  activatePackage,
  activatePackageWithPresets,
  assertPackageMayActivate,
  loadSavedSettings,
} from "./package-activation";

/** Longest wait for the open show's state to be saved before another one is opened. */
const RECOVERY_FLUSH_MS = 2000;

/** Opens the given show from the cache, or the one that was open last. Never rejects. */
export async function restoreCachedPackage(
  show: ShowState,
  {
    packageId,
    isStartUp = false,
  }: { readonly packageId?: string | undefined; readonly isStartUp?: boolean } = {},
): Promise<DodazezevActionResult> {
  // If a show is open already, the caller has to say which one to open instead.
  const isUnclear = show.activePackage !== null && packageId === undefined;
  if (isUnclear || cachedShowLocked(show)) return actionResult(false, "invalid_request");
  show.packageActivationRunning = true;
  show.cacheRestoreStatus = "restoring";
  // At the start of the program, the console is still hidden and gets its first snapshot with the show.
  if (!isStartUp) show.windows.broadcastControllerSoon();
  try {
    const isFound = packageId
      ? await openNamedPackage(show, packageId)
      : await openLastPackage(show, isStartUp);
    show.cacheRestoreStatus = "idle";
    return isFound ? actionResult(true, "ok") : actionResult(false, "not_ready");
  } catch (error) {
    show.cacheRestoreStatus = isWrongDate(error) ? "wrong_date" : classifyCacheRestoreFailure(error);
    return cacheRestoreFailureResult(error);
  } finally {
    show.packageActivationRunning = false;
    show.windows.broadcastSnapshot();
  }
}

async function openNamedPackage(show: ShowState, packageId: string): Promise<boolean> {
  const { packageImporter } = show;
  // Save the open show's look. The operator may come back to the show soon.
  await show.projectionAutoSave.flush();
  await flushRecoveryState(show);
  show.cachedPackages = await packageImporter.listCached();
  let savedSettings: SettingsByOutput = new Map();
  const restored = await packageImporter.restoreCached(packageId, async (candidate) => {
    savedSettings = await loadSavedSettings(show, candidate);
    if (show.quitDraining) throw new Error("App shutdown is in progress.");
    // Check first. Otherwise the cache would mark a show as open that is then refused.
    assertPackageMayActivate(show, candidate);
  });
  if (restored) activatePackage(show, restored, savedSettings);
  return restored !== null;
}

/** Also resolves to true if the cache is empty. */
async function openLastPackage(show: ShowState, isStartUp: boolean): Promise<true> {
  const { packageImporter } = show;
  const attempt = <Result>(read: () => Promise<Result>) =>
    isStartUp ? restoreWithUnavailableRetry(read) : read();
  show.cachedPackages = await attempt(() => packageImporter.listCached());
  const restored = await attempt(() => packageImporter.restoreActive());
  if (restored) await activatePackageWithPresets(show, restored);
  return true;
}

/** Throws if the open show's state couldn't be saved. */
export async function flushRecoveryState({ recoveryWriter }: ShowState): Promise<void> {
  if (await recoveryWriter.flush(RECOVERY_FLUSH_MS)) return;
  throw new EncryptedPackageStoreError(
    "secure_storage_unavailable",
    "Current show recovery could not be saved.",
  );
}

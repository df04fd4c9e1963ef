import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { type ImportedPackage, presentImportedPackage } from "../../packages/imported-package";
import type { PackageImportContext, PackageImportService } from "../../packages/package-import";
import { countContentPackageChanges, remapContentCue } from "../../packages/verification/content-changes";
import type { VerifiedShowPackage } from "../../packages/verification/verified-show-package";
import { resolveLocalProjectionProfiles } from "../../projection/local-profiles";
import type { SettingsByOutput } from "../../projection/settings-in-force";
import { SettingsNotSavedError } from "../../projection/settings-not-saved-error";
import { applyProjection, closeUnusedOutputs } from "../actions/show-change";
import { prepareCueSearch } from "../cue-search/cue-search-request";
import { downloadedShowLocked } from "../locks";
import { scheduleRecoveryStateWrite } from "../recovery/recovery-state-write";
import type { ShowState } from "../show-state";
import { flushRecoveryState } from "./cached-show";
import { activatePackage, looksToKeep, resetSettings } from "./package-activation";
import { findPredecessor } from "./predecessor";

/** Stores and opens the packages that the package sync has downloaded. */
export class SyncedPackages {
  readonly #show: ShowState;
  readonly #importer: PackageImportService;
  /** Settings for the package that was imported last. */
  #settings: SettingsByOutput = new Map();

  constructor(show: ShowState, importer: PackageImportService) {
    this.#show = show;
    this.#importer = importer;
  }

  /** Whether a downloaded show can be opened now. Otherwise it waits until the current one is over. */
  canActivateNow(): boolean {
    return !downloadedShowLocked(this.#show);
  }

  activationChanged(isRunning: boolean): void {
    this.#show.packageActivationRunning = isRunning;
    this.#show.windows.broadcastSnapshot();
  }

  /** Stores a downloaded package, after everything of the open show was saved. */
  async importArchive(archive: Uint8Array, context: PackageImportContext): Promise<ImportedPackage> {
    if (!(await this.#show.projectionAutoSave.flushBeforeReplacement())) {
      throw new SettingsNotSavedError("Projection settings could not be saved before Sync.");
    }
    await flushRecoveryState(this.#show);
    const imported = await this.#importer.importArchive(archive, context, async (verified) => {
      this.#settings = await this.#inheritSettings(verified, context);
    });
    // The cache contains one package for each deployment. The settings of the replaced package are no longer needed.
    if (imported.cacheReady) {
      const { manifest } = imported.verified;
      // If this fails, the next revision tries it again.
      this.#show.projectionPresetStore.deleteReplaced(manifest).catch(() => undefined);
    }
    return imported;
  }

  /**
   * Stores a show that can't be opened yet, so that it survives a restart. If the cache has a copy that can be opened, that
   * one is kept, because only the operator may replace it.
   */
  async storeForLater(
    archive: Uint8Array,
    verified: VerifiedShowPackage,
    context: PackageImportContext,
  ): Promise<void> {
    const { activePackage, cachedPackages } = this.#show;
    const now = Date.now();
    const isCached = cachedPackages.some(
      // A copy that expires while the program runs keeps its status.
      ({ jobId, cacheStatus, notAfter }) =>
        jobId === context.jobId && cacheStatus === "ready" && Date.parse(notAfter) > now,
    );
    if (isCached || !activePackage?.cacheReady) return;
    await this.#inheritSettings(verified, context);
    const stored = await this.#importer.storeForLater(archive, verified, context);
    if (stored) this.#listAsCached(stored);
  }

  async #inheritSettings(
    next: VerifiedShowPackage,
    { preserveActiveRuntimeState }: PackageImportContext,
  ): Promise<SettingsByOutput> {
    const { activePackage, projectionPresetStore } = this.#show;
    const previous = activePackage?.verified ?? null;
    const isCorrection = previous !== null && countContentPackageChanges(previous, next) !== null;
    if (preserveActiveRuntimeState && !isCorrection) {
      throw new Error("Saved projection settings can only carry across a verified update to the same show.");
    }
    const profiles = resolveLocalProjectionProfiles(next.profiles);
    return projectionPresetStore
      .loadForReplacement(findPredecessor(this.#show, next.manifest), next.manifest, profiles)
      .catch((cause: unknown) => {
        throw new SettingsNotSavedError("Projection settings could not be saved for the new version.", {
          cause,
        });
      });
  }

  activatePackage(imported: ImportedPackage): void {
    activatePackage(this.#show, imported, this.#settings);
    this.#listAsCached(imported);
    this.#show.windows.broadcastSnapshot();
  }

  /** Replaces the script of the open show, which continues at the same line, also while it is live. */
  correctScript(imported: ImportedPackage): void {
    const show = this.#show;
    const { activePackage, projectionState } = show;
    const index = projectionState.localProjectionIndex ?? 0;
    const cueIndex = activePackage ? remapContentCue(activePackage.verified, imported.verified, index) : 0;
    const keptLooks = looksToKeep(show, imported);
    show.activePackage = imported;
    resetSettings(show, imported, this.#settings, keptLooks);
    applyProjection(show, {
      ...projectionState,
      localProjectionIndex: cueIndex,
      // The next step starts from this cue.
      operatorIntentIndex: cueIndex,
    });
    if (!show.showLive) closeUnusedOutputs(show);
    show.dozAccess.rebindTextOnlyPackage(imported);
    show.packageAdmission.activate(imported);
    try {
      this.#refreshAfterCorrection(imported);
    } catch {
      // The script is replaced already, so the correction hasn't failed.
      console.warn("[dodazezev-package] DODAZEZEV_CONTENT_UPDATE_POST_SWAP_REFRESH_FAILED");
    }
  }

  /** Saves the position in the corrected script, and updates the windows. */
  #refreshAfterCorrection(imported: ImportedPackage): void {
    const show = this.#show;
    show.recoveryPersistenceHealthy = imported.cacheReady;
    show.recoveryWriter.reset();
    this.#listAsCached(imported);
    scheduleRecoveryStateWrite(show);
    show.services.qlabWorkspace.reconcile();
    show.windows.broadcastSnapshot();
    prepareCueSearch(imported.verified);
  }

  /** The cache contains one package for each job. */
  #listAsCached(imported: ImportedPackage): void {
    const summary: CachedPackageSummary = {
      ...presentImportedPackage(imported),
      createdAt: imported.verified.manifest.createdAt,
      cacheStatus: "ready",
      offlinePasswordReady: Boolean(imported.offlineAdmission),
    };
    const others = this.#show.cachedPackages.filter(
      ({ projectId, jobId }) => projectId !== summary.projectId || jobId !== summary.jobId,
    );
    this.#show.cachedPackages = [...others, summary];
  }
}

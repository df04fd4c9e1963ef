/*
 * Brings a downloaded correction into the running show, and keeps a copy on the disk for
 * corrections that the phones show first. Both ways in meet in activatePendingContentUpdate, which
 * checks the gate, runs the installation through the sync record and turns errors into result
 * codes. The installation verifies the archive, prepares the phones if they still have the old
 * script, imports the package and then applies it. A download stays in the pending ones until its
 * installation has succeeded, so a failed attempt can be repeated.
 */
import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import type { PackageImportService } from "../../packages/package-import";
import type { SyncedPackages } from "../../show/activation/synced-packages";
import { type ContentUpdateNotice, isSameContentUpdate } from "../../show/services/phone-script";
import { recordFailure } from "./cloud-sync-failure";
import { ContentUpdateGuardError } from "./content-update-guard-error";
import type { ContentUpdateHandlers } from "./content-update-handlers";
import { contentUpdateSnapshot } from "./content-updates";
import { importSecurely } from "./import-securely";
import type { PackageSyncRecord } from "./package-sync-record";
import type { PendingContentUpdate, PendingDownloads } from "./pending-downloads";

interface ContentInstallationOptions {
  readonly record: PackageSyncRecord;
  readonly pending: PendingDownloads;
  readonly handlers: ContentUpdateHandlers;
  readonly shows: Pick<SyncedPackages, "importArchive">;
  readonly verifyArchive: PackageImportService["verifyArchive"];
  readonly candidateStore: Pick<EncryptedPackageStore, "retainContentCandidate" | "loadContentCandidate">;
}

/** Reason that the console shows, by the failed step. */
const FAILURE_CODES = {
  verify: "line_sequence_changed",
  cache: "apply_failed",
  activate: "resync_required",
} as const;

/** Replaces the script of the running show with a corrected one. */
export class ContentInstallation {
  readonly #options: ContentInstallationOptions;

  constructor(options: ContentInstallationOptions) {
    this.#options = options;
  }

  /**
   * Applies a downloaded correction. If the phones already show its script, `isActivated` is true and the stage must
   * follow at once. Otherwise this only succeeds while the audience can't notice the change.
   */
  async activatePendingContentUpdate(
    jobId: string,
    entry: PendingContentUpdate,
    isActivated = false,
  ): Promise<DodazezevActionResult> {
    const { record, handlers } = this.#options;
    const { update } = entry;
    const gate = isActivated
      ? handlers.canInstallActivatedContentUpdateNow()
      : handlers.canApplyContentUpdateNow();
    if (!gate.canApply) {
      const isUnsafe = gate.reasonKey === "safe_state_required";
      return actionResult(false, isUnsafe ? "live_locked" : "cloud_sync_failed");
    }
    // The operator's request may be older than the latest notice from the phones, so a withdrawn
    // correction ends here, before the record or the phones are touched.
    if (!isActivated && !handlers.isCurrentContentUpdate(update)) {
      return actionResult(false, "cloud_package_changed");
    }
    if (record.isBusy) return actionResult(false, "cloud_sync_failed");

    // Taken before the first await, so that whatever makes the record move on during the
    // installation turns the result into "cancelled" instead of overwriting newer state.
    const isCurrent = record.watch();
    // Shared with #install and changed there, because a caught error doesn't tell which step it
    // came from.
    const progress: Progress = { operation: "verify" };
    try {
      await record.runActivation(() => this.#install(entry, isActivated, progress));
      if (!isCurrent()) return actionResult(false, "cancelled");
      this.#settle(jobId, entry);
      return actionResult(true, "ok");
    } catch (error) {
      if (!isCurrent()) return actionResult(false, "cancelled");
      // A guard error is no failure of the correction: the snapshot stays "ready" and no failure
      // is recorded. "not_ready" reaches the caller as "cloud_sync_failed".
      if (error instanceof ContentUpdateGuardError) {
        return actionResult(false, error.code === "not_ready" ? "cloud_sync_failed" : error.code);
      }
      const { operation } = progress;
      const { changedLineCount } = entry;
      // If saving the package fails, for example, the operation is "cache" and the console gets
      // "apply_failed".
      const failureCode = FAILURE_CODES[operation];
      record.showContentUpdate(
        contentUpdateSnapshot(update, { status: "error", changedLineCount, failureCode }),
      );
      record.change({ failure: recordFailure(error, operation) });
      return actionResult(false, "cloud_sync_failed");
    }
  }

  async #install(entry: PendingContentUpdate, isActivated: boolean, progress: Progress): Promise<void> {
    const { handlers } = this.#options;
    const { archive, context, update } = entry;
    const assertCurrent = () => {
      if (!handlers.isCurrentContentUpdate(update))
        throw new ContentUpdateGuardError("cloud_package_changed");
    };
    // Comes before the phones are prepared, so that an archive that doesn't fit the open show
    // never makes them go dark.
    await handlers.verifyContentUpdateArchive(archive, context);
    if (isActivated) return this.#replaceScript(entry, progress, { isActivated });

    // Checked here and again after the phones are prepared, because a notice can be withdrawn
    // during either wait.
    assertCurrent();
    // Stands outside the try block: when this returns false because the show went on, the handler
    // has already cancelled the preparation itself.
    if (!(await handlers.prepareContentUpdateApply())) throw new ContentUpdateGuardError("not_ready");
    try {
      assertCurrent();
      await this.#replaceScript(entry, progress, { isActivated });
    } catch (error) {
      // The phones must be released before the next operation starts.
      await handlers.cancelContentUpdateApply().catch(() => undefined);
      // The first error is passed on even if the cancelling fails too, so that the caller sees the
      // real cause.
      throw error;
    }
  }

  async #replaceScript(
    { archive, context, update }: PendingContentUpdate,
    progress: Progress,
    phones: { readonly isActivated: boolean },
  ): Promise<void> {
    const { handlers, shows } = this.#options;
    // Covers the import as well as the switch, so an operator's step can't land between the saved
    // package and the script on the stage.
    await handlers.holdSteps(async () => {
      progress.operation = "cache";
      const imported = await importSecurely(shows, archive, context);
      // From here the new package has been imported, so an error means that stage and storage may
      // differ, hence "resync_required".
      progress.operation = "activate";
      handlers.applyContentUpdate(imported, update, phones);
    });
  }

  #settle(jobId: string, { update }: PendingContentUpdate): void {
    const { record, pending } = this.#options;
    const held = pending.get(jobId);
    // A newer correction of the same show may have taken this place during the installation. It
    // must not be released along with the old one.
    if (held?.kind === "content_update" && isSameContentUpdate(held.update, update)) pending.release(jobId);
    const { contentUpdate } = record.state;
    // After revision 2 is installed, a notice for revision 2 is cleared, but one for revision 3
    // stays visible.
    const isOver = contentUpdate === null || contentUpdate.contentRevision <= update.contentRevision;
    record.change({ failure: null, contentUpdate: isOver ? null : contentUpdate });
  }

  /**
   * Saves a downloaded correction on the disk, so that it survives a restart. Returns its package revision, or null if
   * it isn't downloaded.
   */
  async retainContentCandidate(update: ContentUpdateNotice): Promise<string | null> {
    const { record, pending, verifyArchive, candidateStore } = this.#options;
    const held = pending.get(update.jobId);
    const isReady = record.state.contentUpdate?.status === "ready";
    // The notice must match the held download exactly; a notice for revision 3 gets null while
    // revision 2 is held.
    if (held?.kind !== "content_update" || !isReady || !isSameContentUpdate(held.update, update)) return null;
    try {
      // Verified once more because time has passed since the download, and the computer's date may
      // no longer fit.
      await verifyArchive(held.archive, held.context);
      return await candidateStore.retainContentCandidate(held.archive, held.context.showName ?? null);
    } catch (error) {
      // The caller doesn't report the reason to the operator.
      record.change({ failure: recordFailure(error, "cache") });
      // Null already means "not downloaded", so a failed save has to reach the caller as an error.
      throw error;
    }
  }

  /** Installs a saved correction that the phones show already. */
  async installActivatedContentUpdate(
    update: ContentUpdateNotice,
    packageRevision: string,
  ): Promise<DodazezevActionResult> {
    const candidate = await this.#options.candidateStore.loadContentCandidate();
    const source = candidate?.verified.manifest.source;
    // The store is asked without naming a show, so what it returns may be a correction of another
    // show or revision.
    if (!candidate || source?.jobId !== update.jobId || source.revisionId !== packageRevision) {
      return actionResult(false, "cloud_package_changed");
    }
    const { archive, metadata, verified } = candidate;
    // Built from the saved manifest instead of the pending download, which is gone after a
    // restart.
    const context = {
      projectId: source.projectId,
      jobId: update.jobId,
      showName: metadata.package.showName,
      sourceRevisionId: packageRevision,
      notAfter: verified.manifest.notAfter,
      preserveActiveRuntimeState: true,
    };
    // The changed lines aren't counted on this path, so an error snapshot shows null for them.
    const entry = { kind: "content_update", archive, context, update, changedLineCount: null } as const;
    return this.activatePendingContentUpdate(update.jobId, entry, true);
  }
}

/**
 * Mutable on purpose. Its values are the keys of FAILURE_CODES, so a new step can't be added
 * without a code for the console.
 */
interface Progress {
  operation: keyof typeof FAILURE_CODES;
}

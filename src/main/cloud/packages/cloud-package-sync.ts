import { setTimeout as pause } from "node:timers/promises";
import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import type { PackageImportContext, PackageImportService } from "../../packages/package-import";
import type { SyncedPackages } from "../../show/activation/synced-packages";
import type { CloudPackageLibrary } from "../../show/services/cloud-package-library";
import type { ContentUpdateNotice } from "../../show/services/phone-script";
import type { CloudPackageList } from "../client/show-packages";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import { AccountPackages, type AccountPackagesOptions } from "./account-packages";
import { AudienceLinkCheck, judgeAudienceLink } from "./audience-link";
import { type CloudSyncOperation, describeCloudFailure, recordFailure } from "./cloud-sync-failure";
import { ContentInstallation } from "./content-installation";
import type { ContentUpdateHandlers } from "./content-update-handlers";
import { ContentUpdates, presentContentUpdate } from "./content-updates";
import { importContextOf } from "./import-context";
import { importSecurely } from "./import-securely";
import { type DownloadPurpose, PackageDownload } from "./package-download";
import { PackageSyncRecord } from "./package-sync-record";
import { PendingDownloads } from "./pending-downloads";
import { presentCloudPackageSnapshot } from "./present-cloud-packages";

export interface CloudPackageSyncOptions extends Omit<AccountPackagesOptions, "record"> {
  /** Stores and opens the packages. */
  readonly shows: Pick<
    SyncedPackages,
    "canActivateNow" | "activationChanged" | "importArchive" | "activatePackage" | "storeForLater"
  >;
  readonly verifyArchive: PackageImportService["verifyArchive"];
  readonly handlers: ContentUpdateHandlers;
  readonly candidateStore: Pick<EncryptedPackageStore, "retainContentCandidate" | "loadContentCandidate">;
  /** Called with the service's time, in ms since 1970, whenever a list arrives. */
  readonly onServiceTime: (serviceTimeMs: number) => void;
  readonly onChanged: () => void;
}

/** Pause while the correction can't be applied because something else is in progress. */
const BUSY_RETRY_MS = 500;
/** Longer than the other pause, because each attempt downloads the whole script again. */
const FAILURE_RETRY_MS = 10_000;

/** Downloads the account's shows, one at a time. Never replaces a show that is in use. */
export class CloudPackageSync implements CloudPackageLibrary {
  readonly #options: CloudPackageSyncOptions;
  readonly #record: PackageSyncRecord;
  readonly #account: AccountPackages;
  readonly #pending = new PendingDownloads();
  /** Account that the list and the pending downloads belong to. */
  #owner: string | null = null;
  readonly #download: PackageDownload;
  readonly #audienceLink: AudienceLinkCheck;
  readonly #contentUpdates: ContentUpdates;
  readonly #installation: ContentInstallation;
  #followingPhones: Promise<void> | null = null;

  constructor(options: CloudPackageSyncOptions) {
    const { auth, client, shows, onChanged } = options;
    const record = new PackageSyncRecord({
      onChanged,
      onActivationChanged: (isRunning) => shows.activationChanged(isRunning),
      onIdle: () => this.#contentUpdates.startQueued(),
    });
    const account = new AccountPackages({ auth, client, record });
    this.#options = options;
    this.#record = record;
    this.#account = account;
    this.#download = new PackageDownload({ record, account, client, takeList: this.#takeList });
    this.#audienceLink = new AudienceLinkCheck(record, account);
    const parts = { ...options, record, pending: this.#pending };
    this.#contentUpdates = new ContentUpdates({ ...parts, download: this.#download });
    this.#installation = new ContentInstallation(parts);
  }

  /** State for the controller window, without the packages' download paths. */
  snapshot(): ReturnType<CloudPackageLibrary["snapshot"]> {
    const { state, canCancel } = this.#record;
    return presentCloudPackageSnapshot(state, {
      pendingJobIds: this.#pending.jobIds(),
      cancelAvailable: canCancel,
      contentUpdate: presentContentUpdate(state.contentUpdate, this.#options.handlers),
    });
  }

  async refresh(): Promise<DodazezevActionResult> {
    const record = this.#record;
    if (record.isBusy) return actionResult(false, "cloud_sync_failed");
    const isWanted = record.watch();
    const isCurrent = this.#account.watch();
    record.change({ status: "loading", failure: null });
    try {
      const list = await this.#account.fetchList();
      if (!isCurrent()) return actionResult(false, "cloud_not_connected");
      if (list) {
        this.#takeList(list);
        record.change({ status: "ready" });
        return actionResult(true, "ok");
      }
      const signedOut = new CloudAuthClientError("invalid_credential", { stage: "package_list" });
      record.change({ status: "error", failure: describeCloudFailure(signedOut, "list") });
      return actionResult(false, "cloud_not_connected");
    } catch (error) {
      if (!isCurrent()) return actionResult(false, "cloud_not_connected");
      record.change({ status: "error", failure: recordFailure(error, "list") });
      return actionResult(false, "cloud_sync_failed");
    } finally {
      // The account has changed during the request, so its list is still missing.
      if (isWanted() && record.state.status === "loading") {
        record.change({ status: "idle" });
      }
    }
  }

  /**
   * Downloads a show and opens it at once, or keeps it until the current one is over. For the open show, a correction of
   * its script may be enough:
   *
   * | correction                     | what happens                                 |
   * | ------------------------------ | -------------------------------------------- |
   * | none, or it is outdated        | the whole show is downloaded                 |
   * | being downloaded               | nothing                                      |
   * | downloaded                     | it is applied, if that is allowed now        |
   * | failed                         | it is downloaded again                       |
   */
  async download(jobId: string, requireFullSync = false): Promise<DodazezevActionResult> {
    const canActivateNow = this.#options.shows.canActivateNow();
    const isCorrectionHere = this.#record.state.contentUpdate?.status === "ready";
    const taken = await this.#contentUpdates.takeOverDownload(jobId, { canActivateNow, requireFullSync });
    if (!taken) return this.#download.run(jobId, this.#wholeShow);
    // The correction had already been downloaded, so the operator can only mean that it should be applied.
    return taken.ok && isCorrectionHere && this.contentApplyAllowed() ? this.activatePending(jobId) : taken;
  }

  /** Returns false if no download can be cancelled. */
  cancelDownload(): boolean {
    const record = this.#record;
    if (!record.canCancel) return false;
    const { downloadingJobId } = record.state;
    record.interrupt("cancelled");
    record.settleDownload("ready");
    this.#contentUpdates.cancelled(downloadingJobId);
    return true;
  }

  /** Opens a show that was downloaded during another one, or corrects the script of the open show. */
  async activatePending(jobId: string): Promise<DodazezevActionResult> {
    const record = this.#record;
    const download = this.#pending.get(jobId);
    if (!download) return actionResult(false, "cloud_package_missing");
    const isCorrection = download.kind === "content_update";
    const canActivateNow = this.#options.shows.canActivateNow();
    // After the show, no phones have to follow the correction, and it can be opened like any other version.
    if (isCorrection && (this.contentApplyAllowed() || !canActivateNow)) {
      return this.#installation.activatePendingContentUpdate(jobId, download);
    }
    if (!canActivateNow) return actionResult(false, "live_locked");
    if (record.isBusy) return actionResult(false, "cloud_sync_failed");
    const isCurrent = record.watch();
    let operation: CloudSyncOperation = "verify";
    try {
      await this.#activate(download.archive, download.context, (step) => {
        operation = step;
      });
      if (!isCurrent()) return actionResult(false, "cancelled");
      this.#pending.release(jobId, download);
      if (isCorrection) this.#contentUpdates.withdraw(download.update);
      record.change({ failure: null });
      return actionResult(true, "ok");
    } catch (error) {
      if (!isCurrent()) return actionResult(false, "cancelled");
      record.change({ failure: recordFailure(error, operation) });
      return actionResult(false, "cloud_sync_failed");
    }
  }

  /** Checks with the service whether the audience can open the show's address. */
  refreshAudienceUrl(jobId: string): Promise<boolean> {
    return this.#audienceLink.refreshAudienceUrl(jobId);
  }

  stageContentUpdate(update: ContentUpdateNotice): Promise<DodazezevActionResult> {
    return this.#contentUpdates.stage(update);
  }

  /**
   * Installs the script that the phones have already, even in a live show, because the phones stay dark until the stage
   * shows it. Repeats this until it succeeds or is no longer needed.
   */
  followPhones(): Promise<void> {
    this.#followingPhones ??= this.#followPhones().finally(() => {
      this.#followingPhones = null;
    });
    return this.#followingPhones;
  }

  async #followPhones(): Promise<void> {
    const required = () => this.#options.handlers.requiredContentUpdate();
    for (let update = required(); update; update = required()) {
      const { jobId } = update;
      const staged = await this.stageContentUpdate(update);
      const download = this.#pending.get(jobId);
      if (download?.kind === "content_update") {
        const { ok } = await this.#installation.activatePendingContentUpdate(jobId, download, true);
        if (ok) return;
      }
      const hasFailed = !staged.ok || this.#record.state.contentUpdate?.status === "error";
      await pause(hasFailed ? FAILURE_RETRY_MS : BUSY_RETRY_MS, undefined, { ref: false });
    }
  }

  withdrawContentUpdate(update: ContentUpdateNotice): void {
    this.#contentUpdates.withdraw(update);
  }

  /** Discards all scripts after this revision, because the cloud cancels them. */
  withdrawNewerScripts({ jobId, contentRevision }: ContentUpdateNotice): void {
    const { contentUpdate, downloadingJobId } = this.#record.state;
    const own = contentUpdate?.jobId === jobId ? contentUpdate : null;
    if (own?.status === "ready" && own.contentRevision <= contentRevision) return;
    // Whatever was announced, a download contains the newest script that the cloud had when it began.
    if (own && downloadingJobId === jobId) this.cancelDownload();
    this.#pending.release(jobId);
    if (own) this.#contentUpdates.withdraw(own);
  }

  contentApplyAllowed(): boolean {
    return this.#options.handlers.canApplyContentUpdateNow().canApply;
  }

  retainContentCandidate(update: ContentUpdateNotice): Promise<string | null> {
    return this.#installation.retainContentCandidate(update);
  }

  installActivatedContentUpdate(
    update: ContentUpdateNotice,
    packageRevision: string,
  ): Promise<DodazezevActionResult> {
    return this.#installation.installActivatedContentUpdate(update, packageRevision);
  }

  /** Resolves when no show or script is being replaced any more. */
  async whenActivated(): Promise<void> {
    await this.#record.activation?.catch(() => undefined);
  }

  /**
   * Ends the requests in progress. Keeps the list and the pending downloads: the same account may sign in again, and
   * without a network they couldn't be fetched again.
   */
  async beginSignIn(): Promise<void> {
    const record = this.#record;
    if (!this.cancelDownload()) record.interrupt();
    await this.whenActivated();
    if (record.state.status === "loading") record.change({ status: "idle" });
  }

  /** Clears everything that belongs to the earlier account if another one has signed in. */
  async endSignIn(): Promise<void> {
    const identity = this.#account.discoveryIdentity();
    if (identity !== null && this.#owner !== null && identity !== this.#owner) await this.clear();
  }

  /** Clears everything that belongs to the account, except for the open show. */
  async clear(): Promise<void> {
    const record = this.#record;
    record.interrupt();
    await this.whenActivated();
    this.#pending.clear();
    this.#contentUpdates.forget();
    this.#owner = null;
    record.forget();
  }

  readonly #takeList = ({ generatedAt, packages, unavailableProjects }: CloudPackageList): void => {
    this.#options.onServiceTime(Date.parse(generatedAt));
    this.#owner = this.#account.discoveryIdentity();
    const { audienceLink } = this.#record.state;
    const isChecked = audienceLink && audienceLink.status !== "checking";
    this.#record.change({
      generatedAt,
      packages,
      unavailableProjects,
      // The new list may contain another address, which hasn't been checked.
      audienceLink: isChecked ? judgeAudienceLink(audienceLink.jobId, packages) : audienceLink,
    });
  };

  readonly #wholeShow: DownloadPurpose = {
    // If the service has a newer revision than the list showed, the operator sees it in the list first.
    accepts: (newest, chosen) =>
      newest.notAfter === chosen.notAfter && newest.sourceRevisionId === chosen.sourceRevisionId,
    receive: async ({ archive }, offer, steps) => {
      const { jobId } = offer;
      const offlineAdmission = await steps.take("offline_admission", () =>
        this.#account.fetchOfflineAdmission(jobId),
      );
      const context = { ...importContextOf(offer), offlineAdmission };
      if (this.#options.shows.canActivateNow()) {
        await this.#activate(archive, context, steps.at);
        if (steps.isCurrent) this.#pending.release(jobId);
      } else {
        const verified = await steps.take("verify", () => this.#options.verifyArchive(archive, context));
        // A show that can't be stored can still be opened until the program ends.
        await this.#options.shows.storeForLater(archive, verified, context).catch(() => undefined);
        if (steps.isCurrent) this.#pending.hold(jobId, { kind: "package", archive, context });
      }
    },
  };

  #activate(
    archive: Uint8Array,
    context: PackageImportContext,
    at: (operation: CloudSyncOperation) => void,
  ): Promise<void> {
    const { shows } = this.#options;
    return this.#record.runActivation(async () => {
      at("verify");
      const imported = await importSecurely(shows, archive, context);
      at("activate");
      shows.activatePackage(imported);
    });
  }
}

import { setTimeout as pause } from "node:timers/promises";
import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import type { PackageImportContext, PackageImportService } from "../../packages/package-import";
import type { SyncedPackages } from "../../show/activation/synced-packages";
import type { CloudPackageLibrary } from "../../show/services/cloud-package-library";
import type { ContentUpdateNotice } from "../../show/services/phone-texts";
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
  /** What becomes of the packages in the running show. */
  readonly shows: Pick<
    SyncedPackages,
    "canActivateNow" | "activationChanged" | "importArchive" | "activatePackage" | "storeForLater"
  >;
  readonly verifyArchive: PackageImportService["verifyArchive"];
  readonly handlers: ContentUpdateHandlers;
  readonly candidateStore: Pick<EncryptedPackageStore, "retainContentCandidate" | "loadContentCandidate">;
  /** Called with the service's own time, in ms since 1970, whenever it is known. */
  readonly onServiceTime: (serviceTimeMs: number) => void;
  readonly onChanged: () => void;
}

const INSTALL_RETRY_MS = 500;
const DOWNLOAD_RETRY_MS = 10_000;

/** Brings the account's shows to this computer: one at a time, and never in the way of the show that is in use. */
export class CloudPackageSync implements CloudPackageLibrary {
  readonly #options: CloudPackageSyncOptions;
  readonly #record: PackageSyncRecord;
  readonly #account: AccountPackages;
  readonly #pending = new PendingDownloads();
  /** The account that the list and the downloads are of. */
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
      onRest: () => this.#contentUpdates.startQueued(),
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

  /** As the controller window shows it: where a package is downloaded from is no page's business. */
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
    const { generation } = record;
    const isCurrent = this.#account.fence();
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
      // Another account has come meanwhile, and its list is still to be fetched.
      if (record.generation === generation && record.state.status === "loading") {
        record.change({ status: "idle" });
      }
    }
  }

  /** Opens the show at once, or keeps it until the one in use is over. */
  async download(jobId: string, requireFullSync = false): Promise<DodazezevActionResult> {
    const canActivateNow = this.#options.shows.canActivateNow();
    const isCorrectionHere = this.#record.state.contentUpdate?.status === "ready";
    const taken = await this.#contentUpdates.takeOverDownload(jobId, { canActivateNow, requireFullSync });
    if (!taken) return this.#download.run(jobId, this.#wholeShow);
    // Nothing is left to fetch, and the operator wants it open.
    return taken.ok && isCorrectionHere && this.contentApplyAllowed() ? this.activatePending(jobId) : taken;
  }

  /** False when there is none that can still be cancelled. */
  cancelDownload(): boolean {
    const record = this.#record;
    if (!record.canCancel) return false;
    const { downloadingJobId } = record.state;
    record.interrupt("cancelled");
    record.settleDownload("ready");
    this.#contentUpdates.cancelled(downloadingJobId);
    return true;
  }

  /** Opens a show that was downloaded while another one was in use, or corrects the texts of that one. */
  async activatePending(jobId: string): Promise<DodazezevActionResult> {
    const record = this.#record;
    const download = this.#pending.get(jobId);
    if (!download) return actionResult(false, "cloud_package_missing");
    if (download.kind === "content_update") {
      return this.#installation.activatePendingContentUpdate(jobId, download);
    }
    if (!this.#options.shows.canActivateNow()) return actionResult(false, "live_locked");
    if (record.isBusy) return actionResult(false, "cloud_sync_failed");
    const { generation } = record;
    let operation: CloudSyncOperation = "verify";
    try {
      await this.#activate(download.archive, download.context, (step) => {
        operation = step;
      });
      if (record.generation !== generation) return actionResult(false, "cancelled");
      this.#pending.release(jobId, download);
      record.change({ failure: null });
      return actionResult(true, "ok");
    } catch (error) {
      if (record.generation !== generation) return actionResult(false, "cancelled");
      record.change({ failure: recordFailure(error, operation) });
      return actionResult(false, "cloud_sync_failed");
    }
  }

  /** Whether the audience can be sent to the show's address, as the service tells it now. */
  refreshAudienceUrl(jobId: string): Promise<boolean> {
    return this.#audienceLink.refreshAudienceUrl(jobId);
  }

  stageContentUpdate(update: ContentUpdateNotice): Promise<DodazezevActionResult> {
    return this.#contentUpdates.stage(update);
  }

  /**
   * Installs the script that the phones have already, even in a live show: they stay dark until the stage shows it, too.
   * Goes on until that has succeeded or is no longer needed.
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
      await pause(staged.ok ? INSTALL_RETRY_MS : DOWNLOAD_RETRY_MS, undefined, { ref: false });
    }
  }

  withdrawContentUpdate(update: ContentUpdateNotice): void {
    this.#contentUpdates.withdraw(update);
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

  /**
   * Ends the transfers in progress. The list and the downloads that wait stay: without a network, a sign-in leaves the
   * same account, and nothing could be fetched again.
   */
  async beginSignIn(): Promise<void> {
    const record = this.#record;
    if (!this.cancelDownload()) record.interrupt();
    await record.activation?.catch(() => undefined);
    if (record.state.status === "loading") record.change({ status: "idle" });
  }

  /** Forgets what belongs to an earlier account if another one has signed in. */
  async endSignIn(): Promise<void> {
    const identity = this.#account.discoveryIdentity();
    if (identity !== null && this.#owner !== null && identity !== this.#owner) await this.clear();
  }

  /** Forgets all that belongs to the account. The show that is open stays. */
  async clear(): Promise<void> {
    const record = this.#record;
    record.interrupt();
    await record.activation?.catch(() => undefined);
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
      // A new list may bring another address, of which nothing is known yet.
      audienceLink: isChecked ? judgeAudienceLink(audienceLink.jobId, packages) : audienceLink,
    });
  };

  readonly #wholeShow: DownloadPurpose = {
    // The operator gets the revision that the list showed, or a look at the new one first.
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
        // What can't be stored now can still be opened tonight.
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

import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import type { CloudPackageSummary } from "../client/package-list-schema";
import type { CloudPackageList, DownloadedPackage } from "../client/show-packages";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import type { AccountPackages } from "./account-packages";
import { type CloudSyncOperation, recordFailure } from "./cloud-sync-failure";
import type { PackageSyncRecord } from "./package-sync-record";

/** What to do with a downloaded package. */
export interface DownloadPurpose {
  /**
   * Whether the newest list still offers the revision that the operator chose. Absent if the program itself starts the
   * download: it may do so before any list has arrived.
   */
  readonly accepts?: (newest: CloudPackageSummary, chosen: CloudPackageSummary) => boolean;
  readonly receive: (
    download: DownloadedPackage,
    offer: CloudPackageSummary,
    steps: DownloadSteps,
  ) => Promise<void>;
  /** Called when the account's list no longer contains the package. */
  readonly onGone?: () => void;
  readonly onFailure?: (error: unknown, operation: CloudSyncOperation) => void;
}

interface PackageDownloadOptions {
  readonly record: PackageSyncRecord;
  readonly account: AccountPackages;
  readonly client: Pick<CloudAuthClient, "listShowPackages" | "downloadShowPackage">;
  readonly takeList: (list: CloudPackageList) => void;
}

/** Smallest progress that is reported to the windows. */
const PROGRESS_STEP = 0.05;

/** The step that a download is in. Failures are reported by step. */
export class DownloadSteps {
  operation: CloudSyncOperation = "list";
  readonly #isWanted: () => boolean;

  constructor(record: PackageSyncRecord) {
    this.#isWanted = record.watch();
  }

  get isCurrent(): boolean {
    return this.#isWanted();
  }

  readonly at = (operation: CloudSyncOperation): void => {
    this.operation = operation;
  };

  /** Runs a step. Throws if the download was ended meanwhile, so that a late result is ignored. */
  async take<Result>(operation: CloudSyncOperation, step: () => Promise<Result>): Promise<Result> {
    this.at(operation);
    const result = await step();
    if (!this.isCurrent) throw new Error("The download was ended.");
    return result;
  }
}

/** Downloads a package from the list. */
export class PackageDownload {
  readonly #options: PackageDownloadOptions;

  constructor(options: PackageDownloadOptions) {
    this.#options = options;
  }

  async run(jobId: string, purpose: DownloadPurpose): Promise<DodazezevActionResult> {
    const { record } = this.#options;
    if (record.isBusy) return actionResult(false, "cloud_sync_failed");
    const chosen = record.state.packages.find((offer) => offer.jobId === jobId);
    if (!chosen && purpose.accepts) return actionResult(false, "cloud_package_missing");

    const steps = new DownloadSteps(record);
    const transfer = record.beginDownload(jobId);
    try {
      const offer = await this.#findOffer({ jobId, chosen }, purpose, steps);
      if (offer) {
        const download = await steps.take("download", () => this.#fetchArchive(offer, transfer.signal));
        await purpose.receive(download, offer, steps);
        if (!steps.isCurrent) return interrupted(transfer);
      } else {
        purpose.onGone?.();
      }
      record.settleDownload("ready");
      return offer ? actionResult(true, "ok") : actionResult(false, "cloud_package_changed");
    } catch (error) {
      if (!steps.isCurrent) return interrupted(transfer);
      purpose.onFailure?.(error, steps.operation);
      const failure = recordFailure(error, steps.operation);
      record.settleDownload("error", failure);
      return actionResult(
        false,
        error instanceof SignedOutError ? "cloud_not_connected" : "cloud_sync_failed",
      );
    } finally {
      record.endDownload(transfer);
    }
  }

  /** Fetches a new list. Returns the package's entry, or null if the package is gone or has changed. */
  async #findOffer(
    { jobId, chosen }: { readonly jobId: string; readonly chosen: CloudPackageSummary | undefined },
    { accepts }: DownloadPurpose,
    steps: DownloadSteps,
  ): Promise<CloudPackageSummary | null> {
    const { account, client, takeList } = this.#options;
    const list = await steps.take("list", () =>
      account.withAuthenticatedRetry((idToken) => client.listShowPackages(idToken)),
    );
    if (!list) throw new CloudAuthClientError("invalid_credential", { stage: "package_list" });
    takeList(list);
    const newest = list.packages.find((offer) => offer.jobId === jobId);
    if (!newest || !chosen) return newest ?? null;
    const isSame = newest.projectId === chosen.projectId && (!accepts || accepts(newest, chosen));
    return isSame ? newest : null;
  }

  async #fetchArchive(
    { downloadPath }: CloudPackageSummary,
    signal: AbortSignal,
  ): Promise<DownloadedPackage> {
    const { account, client, record } = this.#options;
    const onProgress = (share: number) => {
      const isWorthReporting = share === 1 || share - (record.state.downloadedShare ?? 0) >= PROGRESS_STEP;
      if (!signal.aborted && isWorthReporting) record.change({ downloadedShare: share });
    };
    const download = await account.withAuthenticatedRetry((idToken) =>
      client.downloadShowPackage(downloadPath, idToken, { signal, onProgress }),
    );
    if (!download) throw new SignedOutError("invalid_credential", { stage: "package_download" });
    return download;
  }
}

/** There was no id token for the request. */
class SignedOutError extends CloudAuthClientError {}

function interrupted({ signal }: AbortController): DodazezevActionResult {
  return actionResult(false, signal.reason === "cancelled" ? "cancelled" : "cloud_not_connected");
}

import type { CloudPackages } from "../../../common/contract/cloud-packages";
import { Runs } from "../../../common/runs";
import type { CloudPackageSummary } from "../client/package-list-schema";
import type { CloudPackageList } from "../client/show-packages";
import type { CloudSyncFailure } from "./cloud-sync-failure";

export interface CloudPackageSyncState
  extends Pick<
    CloudPackages,
    "status" | "generatedAt" | "downloadingJobId" | "downloadedShare" | "contentUpdate" | "audienceLink"
  > {
  readonly packages: readonly CloudPackageSummary[];
  readonly unavailableProjects: CloudPackageList["unavailableProjects"];
  readonly failure: CloudSyncFailure | null;
}

interface PackageSyncListeners {
  readonly onChanged: () => void;
  readonly onActivationChanged: (isRunning: boolean) => void;
  /** Called when no refresh, download or activation is in progress any more. */
  readonly onIdle: () => void;
}

const NOTHING_KNOWN: CloudPackageSyncState = {
  status: "idle",
  generatedAt: null,
  packages: [],
  unavailableProjects: [],
  downloadingJobId: null,
  downloadedShare: null,
  contentUpdate: null,
  failure: null,
  audienceLink: undefined,
};

/**
 * State of the package sync. A cancelled download and a change of the account interrupt the work in progress. It may
 * end later, but changes nothing any more.
 */
export class PackageSyncRecord {
  #state = NOTHING_KNOWN;
  readonly #runs = new Runs();
  #activation: Promise<void> | null = null;
  #download: AbortController | null = null;
  #wasBusy = false;
  readonly #listeners: PackageSyncListeners;

  constructor(listeners: PackageSyncListeners) {
    this.#listeners = listeners;
  }

  get state(): CloudPackageSyncState {
    return this.#state;
  }

  /** Returns a function that checks whether the operation that begins now is still wanted. */
  watch(): () => boolean {
    return this.#runs.watch();
  }

  /** The package activation in progress. */
  get activation(): Promise<void> | null {
    return this.#activation;
  }

  /** Only one refresh, download or activation can be in progress. */
  get isBusy(): boolean {
    const { status } = this.#state;
    return status === "loading" || status === "downloading" || this.#activation !== null;
  }

  get canCancel(): boolean {
    return this.#download !== null && this.#activation === null;
  }

  change(changes: Partial<CloudPackageSyncState>): void {
    this.#state = { ...this.#state, ...changes };
    this.#notify();
  }

  /** Ignores news of an older revision. */
  showContentUpdate(contentUpdate: NonNullable<CloudPackages["contentUpdate"]>): void {
    const shown = this.#state.contentUpdate;
    if (!shown || shown.contentRevision <= contentUpdate.contentRevision) this.change({ contentUpdate });
  }

  forget(): void {
    this.change(NOTHING_KNOWN);
  }

  beginDownload(jobId: string): AbortController {
    this.#download = new AbortController();
    this.change({ status: "downloading", downloadingJobId: jobId, downloadedShare: null, failure: null });
    return this.#download;
  }

  /** Reports the end of a download to the windows. */
  settleDownload(status: "ready" | "error", failure: CloudSyncFailure | null = null): void {
    this.change({ status, downloadingJobId: null, downloadedShare: null, failure });
  }

  /** Does nothing if another download has started since. */
  endDownload(download: AbortController): void {
    if (this.#download !== download) return;
    this.#download = null;
    this.#notify();
  }

  /** Ends the work in progress, except for an activation. */
  interrupt(reason?: "cancelled"): void {
    this.#runs.end();
    this.#download?.abort(reason);
    this.#download = null;
  }

  /** From now on the download can't be cancelled. */
  async runActivation(activate: () => Promise<void>): Promise<void> {
    this.#listeners.onActivationChanged(true);
    this.#activation = Promise.resolve().then(activate);
    this.#download = null;
    this.#notify();
    try {
      await this.#activation;
    } finally {
      this.#activation = null;
      this.#listeners.onActivationChanged(false);
      this.#notify();
    }
  }

  #notify(): void {
    const { isBusy } = this;
    if (this.#wasBusy && !isBusy) queueMicrotask(this.#listeners.onIdle);
    this.#wasBusy = isBusy;
    this.#listeners.onChanged();
  }
}

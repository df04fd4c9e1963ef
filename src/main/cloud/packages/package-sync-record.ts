import type { CloudPackages } from "../../../common/contract/cloud-packages";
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
  /** The work that excluded any other is over. */
  readonly onRest: () => void;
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
 * What the package sync knows and does. A cancelled download and a change of the account begin a new generation:
 * work that began in an older one may end, but changes nothing any more.
 */
export class PackageSyncRecord {
  #state = NOTHING_KNOWN;
  #generation = 0;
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

  get generation(): number {
    return this.#generation;
  }

  /** A package is being made the open show. */
  get activation(): Promise<void> | null {
    return this.#activation;
  }

  /** A refresh, a download and an activation exclude one another. */
  get isBusy(): boolean {
    const { status } = this.#state;
    return status === "loading" || status === "downloading" || this.#activation !== null;
  }

  get canCancel(): boolean {
    return this.#download !== null && this.#activation === null;
  }

  change(changes: Partial<CloudPackageSyncState>): void {
    this.#state = { ...this.#state, ...changes };
    this.#tell();
  }

  /** News of an older revision never takes the place of a newer one. */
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

  /** What the windows are told when a download has ended, however it did. */
  settleDownload(status: "ready" | "error", failure: CloudSyncFailure | null = null): void {
    this.change({ status, downloadingJobId: null, downloadedShare: null, failure });
  }

  /** A download that another one has followed changes nothing. */
  endDownload(download: AbortController): void {
    if (this.#download !== download) return;
    this.#download = null;
    this.#tell();
  }

  /** Ends the work that is under way, but for an activation. */
  interrupt(reason?: "cancelled"): void {
    this.#generation += 1;
    this.#download?.abort(reason);
    this.#download = null;
  }

  /** From here on the download can't be cancelled. The activation is on record before its first step. */
  async runActivation(activate: () => Promise<void>): Promise<void> {
    this.#listeners.onActivationChanged(true);
    this.#activation = Promise.resolve().then(activate);
    this.#download = null;
    this.#tell();
    try {
      await this.#activation;
    } finally {
      this.#activation = null;
      this.#listeners.onActivationChanged(false);
      this.#tell();
    }
  }

  #tell(): void {
    const { isBusy } = this;
    if (this.#wasBusy && !isBusy) queueMicrotask(this.#listeners.onRest);
    this.#wasBusy = isBusy;
    this.#listeners.onChanged();
  }
}

import { ARCHIVE_LIMITS_V1 } from "@lanternquill/projection-core/show-package/archive-limits";
import type { PackageImportContext } from "../../packages/package-import";
import type { ContentUpdateNotice } from "../../show/services/phone-script";
import { CloudAuthClientError } from "../cloud-auth-client-error";

/** A show that was downloaded while another one was in use. */
interface PendingPackage {
  readonly kind: "package";
  readonly archive: Uint8Array;
  readonly context: PackageImportContext;
}

/** A correction of the script of the show in use. */
export interface PendingContentUpdate {
  readonly kind: "content_update";
  readonly archive: Uint8Array;
  readonly context: PackageImportContext;
  readonly update: ContentUpdateNotice;
  readonly changedLineCount: number | null;
}

export type PendingCloudDownload = PendingPackage | PendingContentUpdate;

const MAX_PENDING = 100;
const MAX_PENDING_BYTES = ARCHIVE_LIMITS_V1.maxCompressedBytes;

/** Downloads that are kept in memory until they can be opened: one for each job, the oldest first. */
export class PendingDownloads {
  readonly #byJob = new Map<string, PendingCloudDownload>();

  get(jobId: string): PendingCloudDownload | undefined {
    return this.#byJob.get(jobId);
  }

  /** Replaces an earlier download of the same job. Throws if the limits would be exceeded. */
  hold(jobId: string, download: PendingCloudDownload): void {
    const others = [...this.#byJob].filter(([otherJobId]) => otherJobId !== jobId);
    const bytes = others.reduce((sum, [, { archive }]) => sum + archive.byteLength, 0);
    if (others.length >= MAX_PENDING || bytes + download.archive.byteLength > MAX_PENDING_BYTES) {
      throw new CloudAuthClientError("invalid_response", {
        stage: "package_download",
        invalidFields: ["pendingDownloadCapacity"],
      });
    }
    this.#byJob.set(jobId, download);
  }

  /** Does nothing if another download has replaced this one. */
  release(jobId: string, download = this.#byJob.get(jobId)): void {
    if (this.#byJob.get(jobId) === download) this.#byJob.delete(jobId);
  }

  releaseContentUpdate(jobId: string): void {
    if (this.#byJob.get(jobId)?.kind === "content_update") this.#byJob.delete(jobId);
  }

  clear(): void {
    this.#byJob.clear();
  }

  /** Jobs of whole shows, without corrections. */
  jobIds(): readonly string[] {
    return [...this.#byJob].filter(([, { kind }]) => kind === "package").map(([jobId]) => jobId);
  }
}

import type { QlabUpdatePlacedRequest } from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import { stableJson } from "../placement/stable-json";
import { isPackageReady } from "../service/admission";
import type { AuthoringContext } from "../service/authoring-context";
import { finalizeNativeQlabTransfer, type ReceiptRefusal } from "./finalize-transfer";
import type { ReceivedNativeTransfer } from "./received-transfer";

/** Completes captions that were dragged into QLab, if necessary in a later attempt. */
export class NativeTransfers {
  /** The last drop that isn't confirmed yet. */
  #pending: ReceivedNativeTransfer | null = null;
  #isRunning = false;
  #isCancelled = false;

  constructor(readonly context: AuthoringContext) {}

  /**
   * Whether cues of an earlier drop are still unfinished in QLab. The operator may have undone the drop
   * there.
   */
  async areUnfinished(): Promise<boolean> {
    const pending = this.#pending;
    if (!pending) return false;
    const { target, manifest, expectedTransfers } = pending;
    const markers = expectedTransfers.map(({ marker }) => marker);
    const dropped = new Set(expectedTransfers.map(({ groupCueUniqueId }) => groupCueUniqueId));
    const isUndone = await this.context.adapter
      .scanWorkspace(target.workspaceUniqueId, manifest.show.jobId, { markers })
      .then(({ groups }) => groups.every(({ uniqueId }) => !dropped.has(uniqueId)))
      // If QLab can't be read, the cues may still be there.
      .catch(() => false);
    if (isUndone && this.#pending === pending) this.#pending = null;
    return !isUndone;
  }

  /** Returns false when no transfer is being completed. */
  cancel(): boolean {
    this.#isCancelled ||= this.#isRunning;
    return this.#isRunning;
  }

  clear(): void {
    this.#pending = null;
    this.#isCancelled = true;
  }

  async finish(received: ReceivedNativeTransfer): Promise<boolean> {
    return (await this.#finish(received)) === null;
  }

  /**
   * Completes an unfinished drop before its captions are updated. Returns their number, or why it stopped.
   */
  async finishBefore({
    workspaceUniqueId,
    options,
    keys,
  }: QlabUpdatePlacedRequest): Promise<number | "cancelled" | "partial"> {
    const pending = this.#pending;
    const isAffected =
      pending?.target.workspaceUniqueId === workspaceUniqueId &&
      stableJson(pending.options) === stableJson(options) &&
      pending.expectedTransfers.every(({ stableCueKey }) => keys === null || keys.includes(stableCueKey));
    if (!pending || !isAffected) return 0;
    const refusal = await this.#finish(pending);
    if (refusal === null) return pending.expectedTransfers.length;
    if (this.#isCancelled) return "cancelled";
    if (refusal === "CUE_IDENTITY" || refusal === "CUE_CONTENT") {
      // The operator has deleted or edited the dropped cues, so the drop can't be completed. They are updated
      // like any other.
      this.#pending = null;
      return 0;
    }
    return "partial";
  }

  async #finish(received: ReceivedNativeTransfer): Promise<ReceiptRefusal | "NOT_ADMITTED" | null> {
    const { context } = this;
    const active = context.options.activePackage();
    if (!isPackageReady(active) || !this.#isOfShow(received, active)) return "NOT_ADMITTED";
    const { packageId, source } = active.verified.manifest;
    const { projectId, showId, jobId, revisionId } = source;
    const { sourcePayloadChecksum } = received.manifest.show;
    this.#isRunning = true;
    this.#isCancelled = false;
    try {
      const refusal = await finalizeNativeQlabTransfer(received, {
        adapter: context.adapter,
        source: { packageId, projectId, showId, jobId, sourceRevisionId: revisionId, sourcePayloadChecksum },
        tokenFilePath: context.tokenFilePath(),
        isAllowed: () => context.mayAuthor(active),
        isCancelled: () => this.#isCancelled,
        onBegun: () => {
          this.#pending = received;
        },
        onProgress: (completed, total, phase) => context.report(completed, total, phase),
      });
      if (refusal === null) this.#pending = null;
      return refusal;
    } finally {
      this.#isRunning = false;
    }
  }

  /** Whether the drag was made from the open show, for a target that was checked. */
  #isOfShow({ manifest, target }: ReceivedNativeTransfer, active: ImportedPackage): boolean {
    const { jobId, showId, revisionId } = active.verified.manifest.source;
    const { show } = manifest;
    return (
      show.jobId === jobId &&
      show.showId === showId &&
      show.sourceRevisionId === revisionId &&
      show.sourcePayloadChecksum === this.context.source.get()?.sourcePayloadChecksum &&
      this.context.hasWorkspaceAttestation(target, active)
    );
  }
}

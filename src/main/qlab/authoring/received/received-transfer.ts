import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import type { QlabProjectionPackManifest } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabAuthoringTarget } from "../../../../common/qlab/authoring-records";
import {
  type QlabAuthoringNativeTransfer,
  QlabAuthoringNativeTransferSchema,
} from "../importer/operation-records";
import { transferIdOf } from "../placement/transfer-marker";

/** Captions that the operator has dragged into QLab. */
export type ReceivedNativeTransfer = {
  readonly target: QlabAuthoringTarget;
  /** All captions of the show at the time of the drag. */
  readonly manifest: QlabProjectionPackManifest;
  /** One entry for each Group. If it has no transfer id, the one below counts, or otherwise the one in its marker. */
  readonly expectedTransfers: readonly (Omit<QlabAuthoringNativeTransfer, "transferId"> & {
    readonly transferId?: string;
  })[];
  readonly transferId?: string;
  /** If present, the captions get their Stages in a last step. */
  readonly options?: QlabAuthoringOptions;
};

/**
 * Returns the Groups with their transfer id. Null unless all are from one drag and each belongs to a
 * different caption.
 */
export function readTransfers({
  expectedTransfers,
  transferId,
}: ReceivedNativeTransfer): readonly QlabAuthoringNativeTransfer[] | null {
  const { success, data: transfers } = QlabAuthoringNativeTransferSchema.array()
    .min(1)
    .safeParse(
      expectedTransfers.map((transfer) => ({
        ...transfer,
        transferId: transfer.transferId ?? transferId ?? transferIdOf(transfer.marker),
      })),
    );
  if (!success) return null;
  const differentOf = (field: keyof QlabAuthoringNativeTransfer) =>
    new Set(transfers.map((transfer) => transfer[field])).size;
  const isOneDrag =
    differentOf("transferId") === 1 &&
    differentOf("stableCueKey") === transfers.length &&
    differentOf("groupCueUniqueId") === transfers.length;
  return isOneDrag ? transfers : null;
}

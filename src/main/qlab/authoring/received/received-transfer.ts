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
  /** All captions of the show, as the drag was made from them. */
  readonly manifest: QlabProjectionPackManifest;
  /** One Group each. The id of the transfer may be told once for all, or by the marks alone. */
  readonly expectedTransfers: readonly (Omit<QlabAuthoringNativeTransfer, "transferId"> & {
    readonly transferId?: string;
  })[];
  readonly transferId?: string;
  /** With options, the captions get their stages after everything else. */
  readonly options?: QlabAuthoringOptions;
};

/** The Groups of one drag, each for a caption of its own; null when they are no such thing. */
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

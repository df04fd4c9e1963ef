import type {
  QlabAuthoringDiscovery,
  QlabAuthoringPrepareRequest,
  QlabPlacementStatus,
  QlabUpdatePlacedRequest,
  QlabUpdatePlacedResult,
} from "../../../common/qlab/authoring-records";
import type { QlabAuthoringActionResult, QlabInspectRequest } from "../../../common/qlab/window-contract";
import type { QlabExportSelection } from "../authoring/received/export-selection";
import type { ReceivedNativeTransfer } from "../authoring/received/received-transfer";
import type { QlabSourceIdentity } from "../authoring/service/source-identity";

/** The part of the identity by which GOs are recognised. */
export type VerifiedCueSource = Pick<
  QlabSourceIdentity,
  "sourcePayloadChecksum" | "sourceIdentityKeyV2" | "revisionLabel"
>;

export type QlabPlacement = QlabPlacementStatus & {
  /** Whether a GO of these captions can move the open show. */
  readonly revisionConfirmed: boolean;
};

/** Reads and writes the captions in QLab. Callers must not run two of the long operations at once. */
export interface QlabAuthoring {
  /** Null until the captions of the open show were prepared for QLab. */
  getVerifiedSourceIdentity(): VerifiedCueSource | null;
  refreshVerifiedSourceIdentity(): Promise<VerifiedCueSource | null>;
  clearVerifiedSourceIdentity(): void;
  /** macOS may ask the operator whether this program may control QLab, unless `mayPrompt` is false. */
  discoverTargets(mayPrompt?: boolean): Promise<QlabAuthoringDiscovery>;
  confirmPlacedRevision(workspaceUniqueId: string): Promise<boolean>;
  /** Captions that the show's workspace contained more than once when it was last read. Its GOs can't move the show. */
  readonly copiedCues: readonly string[];
  inspectPlacement(workspaceUniqueId: string, options: QlabInspectRequest["options"]): Promise<QlabPlacement>;
  prepare(request: QlabAuthoringPrepareRequest): Promise<QlabAuthoringActionResult>;
  execute(planId: string): Promise<QlabAuthoringActionResult>;
  updatePlaced(request: QlabUpdatePlacedRequest): Promise<QlabUpdatePlacedResult>;
  /** Returns the captions for a drag into QLab. Rejects when they can't be dragged now. */
  prepareExportSelection(request: QlabAuthoringPrepareRequest): Promise<QlabExportSelection>;
  /** Completes captions that were dropped in QLab. Resolves to false when they can't be confirmed. */
  readbackNativeTransfer(received: ReceivedNativeTransfer): Promise<boolean>;
  /** Without a plan id, cancels all work in progress. */
  cancel(planId?: string): QlabAuthoringActionResult;
  /** Cancels all work and drops its plans. */
  invalidate(reason: string): void;
  failureResult(error: unknown): QlabAuthoringActionResult;
}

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

/** As far as a GO has to be known again. */
export type VerifiedCueSource = Pick<
  QlabSourceIdentity,
  "sourcePayloadChecksum" | "sourceIdentityKeyV2" | "revisionLabel"
>;

export type QlabPlacement = QlabPlacementStatus & {
  /** The workspace holds the captions of exactly this revision. */
  readonly revisionConfirmed: boolean;
};

/** Reads and writes the captions in QLab. Its caller lets one of the long operations run at a time. */
export interface QlabAuthoring {
  /** Null until the export of the open show was built once. */
  getVerifiedSourceIdentity(): VerifiedCueSource | null;
  refreshVerifiedSourceIdentity(): Promise<VerifiedCueSource | null>;
  clearVerifiedSourceIdentity(): void;
  /** May let macOS ask the operator whether this program may control QLab. */
  discoverTargets(mayPrompt?: boolean): Promise<QlabAuthoringDiscovery>;
  confirmPlacedRevision(workspaceUniqueId: string): Promise<boolean>;
  inspectPlacement(workspaceUniqueId: string, options: QlabInspectRequest["options"]): Promise<QlabPlacement>;
  prepare(request: QlabAuthoringPrepareRequest): Promise<QlabAuthoringActionResult>;
  execute(planId: string): Promise<QlabAuthoringActionResult>;
  updatePlaced(request: QlabUpdatePlacedRequest): Promise<QlabUpdatePlacedResult>;
  /** The captions for a drag into QLab. Rejects when they may not be dragged now. */
  prepareExportSelection(request: QlabAuthoringPrepareRequest): Promise<QlabExportSelection>;
  /** Makes captions of what was dropped in QLab. False when that could not be confirmed. */
  readbackNativeTransfer(received: ReceivedNativeTransfer): Promise<boolean>;
  /** Without a plan it stops whatever runs. */
  cancel(planId?: string): QlabAuthoringActionResult;
  /** Ends and forgets everything that is under way. */
  invalidate(reason: string): void;
  failureResult(error: unknown): QlabAuthoringActionResult;
}

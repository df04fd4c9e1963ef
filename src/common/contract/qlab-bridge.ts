import type { z } from "zod";
import type {
  QlabAuthoringDiscovery,
  QlabAuthoringPrepareRequest,
  QlabPlacementStatus,
  QlabUpdatePlacedRequest,
  QlabUpdatePlacedResult,
} from "../qlab/authoring-records";
import type {
  QlabAuthoringActionResult,
  QlabDragMount,
  QlabDragState,
  QlabInputAction,
  QlabInputResult,
  QlabInspectRequest,
  QlabLibraryPage,
  QlabLibraryQuerySchema,
  QlabLibraryRange,
  QlabLibrarySelection,
  QlabStageList,
  QlabWorkspaceSnapshot,
} from "../qlab/window-contract";
import type { DeepReadonly } from "./deep-readonly";

/** How the controller page reaches QLab. */
export interface QlabBridge {
  getSnapshot(): Promise<QlabWorkspaceSnapshot>;
  /** Gives back the function that ends the subscription. */
  onChanged(listener: (snapshot: QlabWorkspaceSnapshot) => void): () => void;

  /** Null when the query is about a show that is no longer open. */
  queryLibrary(query: DeepReadonly<z.input<typeof QlabLibraryQuerySchema>>): Promise<QlabLibraryPage | null>;
  selectRange(range: QlabLibraryRange): Promise<QlabLibrarySelection | null>;

  discoverTargets(): Promise<QlabAuthoringDiscovery>;
  listStages(workspaceId: string): Promise<QlabStageList>;
  prepare(request: QlabAuthoringPrepareRequest): Promise<QlabAuthoringActionResult>;
  execute(planId: string): Promise<QlabAuthoringActionResult>;
  /** Without a plan it stops whatever runs. */
  cancel(planId?: string): Promise<QlabAuthoringActionResult>;

  prepareDrag(request: QlabAuthoringPrepareRequest): Promise<QlabDragState>;
  mountDrag(mount: QlabDragMount): Promise<boolean>;
  clearDrag(transferId?: string): Promise<void>;

  /** Null when the show changed while QLab was asked. */
  inspectPlacement(
    request: QlabInspectRequest,
  ): Promise<QlabPlacementStatus | QlabAuthoringActionResult | null>;
  updatePlaced(request: QlabUpdatePlacedRequest): Promise<QlabUpdatePlacedResult>;

  input(action: QlabInputAction): Promise<QlabInputResult>;
}

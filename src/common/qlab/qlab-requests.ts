import * as z from "zod";
import type { DeepReadonly } from "../contract/deep-readonly";
import { NoReplySchema, question, questionWith, type WindowPush } from "../contract/requests/window-request";
import {
  QlabAuthoringDiscoverySchema,
  type QlabAuthoringPrepareRequest,
  QlabAuthoringPrepareRequestSchema,
  QlabPlacementStatusSchema,
  type QlabUpdatePlacedRequest,
  QlabUpdatePlacedRequestSchema,
  QlabUpdatePlacedResultSchema,
} from "./authoring-records";
import {
  QlabAuthoringActionResultSchema,
  type QlabDragMount,
  QlabDragMountSchema,
  QlabDragStateSchema,
  type QlabInputAction,
  QlabInputActionSchema,
  QlabInputResultSchema,
  type QlabInspectRequest,
  QlabInspectRequestSchema,
  QlabLibraryPageSchema,
  QlabLibraryQuerySchema,
  type QlabLibraryRange,
  QlabLibraryRangeSchema,
  QlabLibrarySelectionSchema,
  QlabPlanIdSchema,
  QlabStageListSchema,
  QlabWorkspaceIdSchema,
  QlabWorkspaceSnapshotSchema,
} from "./window-contract";

const OptionalPlanIdSchema = QlabPlanIdSchema.optional();

/** All that the controller window asks about QLab. */
export const QLAB_IPC = Object.freeze({
  getSnapshot: question("qlab:snapshot", "qlab", QlabWorkspaceSnapshotSchema),
  /** Null when the query is about a show that is no longer open. */
  queryLibrary: questionWith(
    "qlab:library",
    "qlab",
    { argument: QlabLibraryQuerySchema, reply: QlabLibraryPageSchema.nullable() },
    (query: DeepReadonly<z.input<typeof QlabLibraryQuerySchema>>) => query,
  ),
  selectRange: questionWith(
    "qlab:range",
    "qlab",
    { argument: QlabLibraryRangeSchema, reply: QlabLibrarySelectionSchema.nullable() },
    (range: QlabLibraryRange) => range,
  ),

  discoverTargets: question("qlab:discover", "qlab", QlabAuthoringDiscoverySchema),
  listStages: questionWith(
    "qlab:stages",
    "qlab",
    { argument: QlabWorkspaceIdSchema, reply: QlabStageListSchema },
    (workspaceId: string) => workspaceId,
  ),
  prepare: questionWith(
    "qlab:prepare",
    "qlab",
    { argument: QlabAuthoringPrepareRequestSchema, reply: QlabAuthoringActionResultSchema },
    (request: QlabAuthoringPrepareRequest) => request,
  ),
  execute: questionWith(
    "qlab:execute",
    "qlab",
    { argument: QlabPlanIdSchema, reply: QlabAuthoringActionResultSchema },
    (planId: string) => planId,
  ),
  /** Without a plan it stops whatever runs. */
  cancel: questionWith(
    "qlab:cancel",
    "qlab",
    { argument: OptionalPlanIdSchema, reply: QlabAuthoringActionResultSchema },
    (planId?: string) => planId,
  ),

  prepareDrag: questionWith(
    "qlab:prepare-drag",
    "qlab",
    { argument: QlabAuthoringPrepareRequestSchema, reply: QlabDragStateSchema },
    (request: QlabAuthoringPrepareRequest) => request,
  ),
  mountDrag: questionWith(
    "qlab:mount-drag",
    "qlab",
    { argument: QlabDragMountSchema, reply: z.boolean() },
    (mount: QlabDragMount) => mount,
  ),
  clearDrag: questionWith(
    "qlab:clear-drag",
    "qlab",
    { argument: OptionalPlanIdSchema, reply: NoReplySchema },
    (transferId?: string) => transferId,
  ),

  /** Null when the show changed while QLab was asked. */
  inspectPlacement: questionWith(
    "qlab:inspect",
    "qlab",
    {
      argument: QlabInspectRequestSchema,
      reply: z.union([QlabPlacementStatusSchema, QlabAuthoringActionResultSchema]).nullable(),
    },
    (request: QlabInspectRequest) => request,
  ),
  updatePlaced: questionWith(
    "qlab:update-placed",
    "qlab",
    { argument: QlabUpdatePlacedRequestSchema, reply: QlabUpdatePlacedResultSchema },
    (request: QlabUpdatePlacedRequest) => request,
  ),

  input: questionWith(
    "qlab:input",
    "qlab",
    { argument: QlabInputActionSchema, reply: QlabInputResultSchema },
    (action: QlabInputAction) => action,
  ),
});

/** The whole snapshot, after every change. */
export const QLAB_CHANGED_PUSH = {
  name: "qlab:changed",
  payload: QlabWorkspaceSnapshotSchema,
} satisfies WindowPush;

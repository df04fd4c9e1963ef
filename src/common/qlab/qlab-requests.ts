/*
 * Describes the QLab requests as data: a channel name for each, with zod schemas for what crosses
 * it, plus the push that carries the workspace snapshot. `question` takes a reply schema alone,
 * `questionAbout` an argument schema as well, and `questionWith` also a function that turns the
 * caller's parameters into the argument. Work runs in steps joined by an id: `execute` takes a
 * plan id and not the options again, and `mountDrag` names its transfer, so the id must be known
 * from an earlier step. `getSnapshot` and the push share one schema, so a change to it affects
 * both paths.
 */
import * as z from "zod";
import {
  NoReplySchema,
  question,
  questionAbout,
  questionWith,
  type WindowPush,
} from "../contract/requests/window-request";
import {
  QlabAuthoringDiscoverySchema,
  QlabAuthoringPrepareRequestSchema,
  QlabPlacementStatusSchema,
  QlabUpdatePlacedRequestSchema,
  QlabUpdatePlacedResultSchema,
} from "./authoring-records";
import {
  QlabAuthoringActionResultSchema,
  QlabDragMountSchema,
  QlabDragStateSchema,
  QlabInputActionSchema,
  QlabInputResultSchema,
  QlabInspectRequestSchema,
  QlabLibraryPageSchema,
  QlabLibraryQuerySchema,
  QlabLibraryRangeSchema,
  QlabLibrarySelectionSchema,
  QlabPlanIdSchema,
  QlabStageListSchema,
  QlabWorkspaceIdSchema,
  QlabWorkspaceSnapshotSchema,
} from "./window-contract";

/**
 * Serves `cancel` and `clearDrag`, where the id may be left out. `optional()` accepts undefined
 * but not null, so a caller without an id passes nothing. The optional parameter of each mapping
 * function allows that call. For `clearDrag` the id is a transfer's, which must be a UUID too.
 */
const OptionalPlanIdSchema = QlabPlanIdSchema.optional();

/** The controller window's requests about QLab. */
export const QLAB_IPC = Object.freeze({
  getSnapshot: question("qlab:snapshot", "qlab", QlabWorkspaceSnapshotSchema),
  /** The reply is null when the show of the query is no longer open. */
  queryLibrary: questionAbout("qlab:library", "qlab", {
    argument: QlabLibraryQuerySchema,
    reply: QlabLibraryPageSchema.nullable(),
  }),
  selectRange: questionAbout("qlab:range", "qlab", {
    argument: QlabLibraryRangeSchema,
    reply: QlabLibrarySelectionSchema.nullable(),
  }),

  discoverTargets: question("qlab:discover", "qlab", QlabAuthoringDiscoverySchema),
  listStages: questionAbout("qlab:stages", "qlab", {
    argument: QlabWorkspaceIdSchema,
    reply: QlabStageListSchema,
  }),
  prepare: questionAbout("qlab:prepare", "qlab", {
    argument: QlabAuthoringPrepareRequestSchema,
    reply: QlabAuthoringActionResultSchema,
  }),
  execute: questionAbout("qlab:execute", "qlab", {
    argument: QlabPlanIdSchema,
    reply: QlabAuthoringActionResultSchema,
  }),
  /** Without a plan id, cancels all work in progress. */
  cancel: questionWith(
    "qlab:cancel",
    "qlab",
    { argument: OptionalPlanIdSchema, reply: QlabAuthoringActionResultSchema },
    (planId?: string) => planId,
  ),

  prepareDrag: questionAbout("qlab:prepare-drag", "qlab", {
    argument: QlabAuthoringPrepareRequestSchema,
    reply: QlabDragStateSchema,
  }),
  mountDrag: questionAbout("qlab:mount-drag", "qlab", { argument: QlabDragMountSchema, reply: z.boolean() }),
  clearDrag: questionWith(
    "qlab:clear-drag",
    "qlab",
    { argument: OptionalPlanIdSchema, reply: NoReplySchema },
    (transferId?: string) => transferId,
  ),

  /** The reply is null when the show has changed meanwhile. */
  inspectPlacement: questionAbout("qlab:inspect", "qlab", {
    argument: QlabInspectRequestSchema,
    reply: z.union([QlabPlacementStatusSchema, QlabAuthoringActionResultSchema]).nullable(),
  }),
  updatePlaced: questionAbout("qlab:update-placed", "qlab", {
    argument: QlabUpdatePlacedRequestSchema,
    reply: QlabUpdatePlacedResultSchema,
  }),

  input: questionAbout("qlab:input", "qlab", {
    argument: QlabInputActionSchema,
    reply: QlabInputResultSchema,
  }),
});

/** Sends the complete snapshot after every change. */
export const QLAB_CHANGED_PUSH = {
  name: "qlab:changed",
  payload: QlabWorkspaceSnapshotSchema,
} satisfies WindowPush;

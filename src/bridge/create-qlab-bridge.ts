import * as z from "zod";
import type { QlabBridge } from "../common/contract/qlab-bridge";
import {
  QlabAuthoringDiscoverySchema,
  QlabAuthoringPrepareRequestSchema,
  QlabPlacementStatusSchema,
  QlabUpdatePlacedRequestSchema,
  QlabUpdatePlacedResultSchema,
} from "../common/qlab/authoring-records";
import {
  QLAB_IPC,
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
} from "../common/qlab/window-contract";
import { createCheckedChannel } from "./checked-channel";
import type { PageChannel } from "./page-channel";

const ipc = QLAB_IPC;
const OptionalPlanIdSchema = QlabPlanIdSchema.optional();
const LibraryReplySchema = QlabLibraryPageSchema.nullable();
const RangeReplySchema = QlabLibrarySelectionSchema.nullable();
const PlacementReplySchema = z.union([QlabPlacementStatusSchema, QlabAuthoringActionResultSchema]).nullable();

export function createQlabBridge(channel: PageChannel): QlabBridge {
  const { ask, askWith, subscribe } = createCheckedChannel(channel);
  return Object.freeze<QlabBridge>({
    getSnapshot: () => ask(ipc.snapshot, QlabWorkspaceSnapshotSchema),
    onChanged: (listener) => subscribe(ipc.changed, QlabWorkspaceSnapshotSchema, listener),
    queryLibrary: (query) => askWith(ipc.library, QlabLibraryQuerySchema, query, LibraryReplySchema),
    selectRange: (range) => askWith(ipc.range, QlabLibraryRangeSchema, range, RangeReplySchema),
    discoverTargets: () => ask(ipc.discover, QlabAuthoringDiscoverySchema),
    prepare: (request) =>
      askWith(ipc.prepare, QlabAuthoringPrepareRequestSchema, request, QlabAuthoringActionResultSchema),
    execute: (planId) => askWith(ipc.execute, QlabPlanIdSchema, planId, QlabAuthoringActionResultSchema),
    cancel: (planId) => askWith(ipc.cancel, OptionalPlanIdSchema, planId, QlabAuthoringActionResultSchema),
    prepareDrag: (request) =>
      askWith(ipc.prepareDrag, QlabAuthoringPrepareRequestSchema, request, QlabDragStateSchema),
    mountDrag: (mount) => askWith(ipc.mountDrag, QlabDragMountSchema, mount, z.boolean()),
    clearDrag: async (transferId) => {
      await channel.invoke(ipc.clearDrag, OptionalPlanIdSchema.parse(transferId));
    },
    inspectPlacement: (request) =>
      askWith(ipc.inspect, QlabInspectRequestSchema, request, PlacementReplySchema),
    updatePlaced: (request) =>
      askWith(ipc.updatePlaced, QlabUpdatePlacedRequestSchema, request, QlabUpdatePlacedResultSchema),
    listStages: (workspaceId) => askWith(ipc.stages, QlabWorkspaceIdSchema, workspaceId, QlabStageListSchema),
    input: (action) => askWith(ipc.input, QlabInputActionSchema, action, QlabInputResultSchema),
  });
}

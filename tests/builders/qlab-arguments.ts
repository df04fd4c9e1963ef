/*
 * Lists one argument for each QLab request, with package and revision ids taken from a show that
 * is built once when the module loads. The record type covers the keys of QLAB_IPC, so a newly
 * added request does not compile until it has an argument here.
 */
import type { QLAB_IPC } from "../../src/common/qlab/qlab-requests";
import { shownInQlab } from "./show-led-by-qlab";

const { packageId, source } = shownInQlab().verified.manifest;

/**
 * Serves as the plan id for execute and as the transfer id for mountDrag.
 */
export const planId = "3fa85f64-5717-4562-b3fc-2c963f66afa6";

/**
 * Also the base of the range request, which adds its two ends.
 */
const filter = { packageId, language: "en", query: "", stageDirectionMode: "text" };

const selection = {
  packageId,
  expectedSourceRevisionId: source.revisionId,
  normalWorkspaceConfirmed: true,
  selectedStableCueKeys: ["line:line-0"],
  options: {},
  target: {
    workspaceUniqueId: "workspace-1",
    cueListUniqueId: "list",
    parentCueUniqueId: null,
    anchorCueUniqueId: null,
    placement: "end",
  },
};

/** A valid argument for each QLab request of the controller window. */
export const QLAB_ARGUMENTS: Readonly<Record<keyof typeof QLAB_IPC, unknown>> = {
  getSnapshot: undefined,
  queryLibrary: filter,
  selectRange: { ...filter, from: 4, to: 3 },
  discoverTargets: undefined,
  listStages: "workspace-1",
  prepare: selection,
  execute: planId,
  cancel: undefined,
  prepareDrag: selection,
  mountDrag: { transferId: planId, rows: [] },
  clearDrag: undefined,
  inspectPlacement: { workspaceUniqueId: "workspace-1", options: {} },
  updatePlaced: {
    workspaceUniqueId: "workspace-1",
    options: {},
    keys: null,
    normalWorkspaceConfirmed: true,
  },
  input: "test",
};

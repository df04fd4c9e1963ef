/*
 * Joins the authoring service to the scripts that talk to QLab, behind one object whose functions
 * can be replaced one by one. Each call adds the access, the current cancellation signal and, for
 * writes, the token path, so callers pass only what concerns their captions. An outer layer then
 * measures the calls, with the exception of the cleanup, and logs how long they took whether they
 * succeed or fail.
 */
import type { QlabAuthoringDiscovery, QlabAuthoringTarget } from "../../../../common/qlab/authoring-records";
import { assignQlabStages, type QlabStageBinding } from "../importer/assign-stages";
import type {
  QlabAuthoringImporterReceipt,
  QlabAuthoringSelectionOperation,
} from "../importer/operation-records";
import { cleanUpQlab, executeQlabSelectionOperation } from "../importer/run-importer";
import { discoverQlabTargets } from "../reading/discover-targets";
import type { QlabAccess } from "../reading/qlab-access";
import { type ReadTargetOptions, readQlabAuthoringTarget } from "../reading/read-target";
import type { QlabAuthoringTargetReadback, QlabWorkspaceScan } from "../reading/readback-records";
import { type ScanOptions, scanQlabWorkspace } from "../reading/scan-workspace";
import { elapsedSince } from "./cancellation-scope";

/** The operations of the authoring service that need QLab. */
export type QlabAuthoringAdapter = {
  /** Deletes what an interrupted transfer has left in QLab. */
  readonly cleanUp: () => Promise<void>;
  readonly discoverTargets: (allowPermissionPrompt?: boolean) => Promise<QlabAuthoringDiscovery>;
  readonly readTarget: (
    target: QlabAuthoringTarget,
    jobId: string,
    options?: ReadTargetOptions,
  ) => Promise<QlabAuthoringTargetReadback>;
  readonly executeOperation: (
    operation: QlabAuthoringSelectionOperation,
  ) => Promise<QlabAuthoringImporterReceipt>;
  readonly scanWorkspace: (
    workspaceUniqueId: string,
    jobId: string,
    options?: ScanOptions,
  ) => Promise<QlabWorkspaceScan>;
  readonly assignStages: (
    workspaceUniqueId: string,
    jobId: string,
    stageBindings: readonly QlabStageBinding[],
  ) => Promise<void>;
};

/** Runs the operations as scripts. Cancelling the current work also cancels its scripts. */
export function qlabAdapter(
  access: QlabAccess,
  work: { readonly signal: () => AbortSignal | undefined; readonly tokenFilePath: () => string | undefined },
  replacements: Partial<QlabAuthoringAdapter> = {},
): QlabAuthoringAdapter {
  // A function and not a value, because the adapter outlives single operations. A signal fetched
  // when the adapter is built wouldn't be the one that a later cancellation aborts.
  const signal = () => ({ signal: work.signal() });
  // Replacements are spread last and win over the functions here. One that is present but
  // undefined would also displace its default.
  const adapter: QlabAuthoringAdapter = {
    // Gets no signal, so cancelling the current work doesn't reach the cleanup through this call.
    cleanUp: () => cleanUpQlab(access),
    discoverTargets: (allowPermissionPrompt) => discoverQlabTargets(access, allowPermissionPrompt, signal()),
    // The signal comes after the caller's options, so these can't replace it.
    readTarget: (target, jobId, options) =>
      readQlabAuthoringTarget(access, target, jobId, { ...options, ...signal() }),
    // The token path is looked up for each write, because the setting may be a function with a
    // changing answer.
    executeOperation: (operation) =>
      executeQlabSelectionOperation(access, operation, { ...signal(), tokenFilePath: work.tokenFilePath() }),
    scanWorkspace: (workspaceUniqueId, jobId, options) =>
      scanQlabWorkspace(access, workspaceUniqueId, jobId, { ...options, ...signal() }),
    assignStages: (workspaceUniqueId, jobId, stageBindings) =>
      assignQlabStages(access, workspaceUniqueId, jobId, stageBindings, signal()),
    ...replacements,
  };
  // The wrappers call through `adapter`, so replaced functions are measured in the same way.
  return {
    cleanUp: adapter.cleanUp,
    discoverTargets: (...values) => measured("discovery", () => adapter.discoverTargets(...values)),
    readTarget: (...values) => measured("readback", () => adapter.readTarget(...values)),
    executeOperation: (...values) => measured("write", () => adapter.executeOperation(...values)),
    scanWorkspace: (...values) => measured("workspace_scan", () => adapter.scanWorkspace(...values)),
    assignStages: (...values) => measured("stage_assignment", () => adapter.assignStages(...values)),
  };
}

async function measured<Result>(phase: string, work: () => Promise<Result>): Promise<Result> {
  const startedAt = performance.now();
  try {
    // The await is essential: without it, `finally` would run as soon as the promise exists and
    // log almost no time.
    return await work();
  } finally {
    console.info(`[dodazezev-qlab] phase=${phase} elapsed_ms=${elapsedSince(startedAt)}`);
  }
}

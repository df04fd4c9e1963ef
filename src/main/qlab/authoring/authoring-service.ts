import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import type {
  QlabAuthoringDiscovery,
  QlabUpdatePlacedRequest,
  QlabUpdatePlacedResult,
} from "../../../common/qlab/authoring-records";
import type { QlabAuthoringActionResult } from "../../../common/qlab/window-contract";
import { AuthoringFailure } from "./placement/authoring-failure";
import { prepareSelection, type QlabExportSelection } from "./received/export-selection";
import { NativeTransfers } from "./received/native-transfers";
import type { ReceivedNativeTransfer } from "./received/received-transfer";
import { actionResult, failureResult, refused } from "./service/action-result";
import { isPackageReady } from "./service/admission";
import { AuthoringContext, type QlabAuthoringServiceOptions } from "./service/authoring-context";
import type { QlabAuthoringPlan } from "./service/authoring-plan";
import { executePlan } from "./service/execute-plan";
import { preparePlan } from "./service/prepare-plan";
import type { QlabSourceIdentity } from "./service/source-identity";
import { inspectPlacement, type PlacementInspection } from "./update/inspect-placement";
import { confirmRevision } from "./update/placed-revision";
import { stopped, updatePlacedCues } from "./update/update-placed";

/**
 * Writes the captions of the open show into QLab, and checks those that are already there. Callers must not
 * run two writing operations at once.
 */
export class QlabAuthoringService {
  readonly #context: AuthoringContext;
  readonly #plans = new Map<string, QlabAuthoringPlan>();
  readonly #transfers: NativeTransfers;

  constructor(options: QlabAuthoringServiceOptions) {
    this.#context = new AuthoringContext(options);
    this.#transfers = new NativeTransfers(this.#context);
  }

  /** Converts a caught error into the result that the window shows. */
  failureResult(failure: unknown): QlabAuthoringActionResult {
    return this.#context.failureResult(failure);
  }

  discoverTargets(allowPermissionPrompt = true): Promise<QlabAuthoringDiscovery> {
    const { scope, adapter, options } = this.#context;
    return scope.run("discover", async () => {
      // Otherwise an unfinished caption may still be selected, and new ones couldn't follow it. The program's own searches
      // only read, because a clean-up changes the selection.
      const active = options.activePackage();
      if (allowPermissionPrompt && active && this.#context.mayAuthor(active)) await adapter.cleanUp();
      return adapter.discoverTargets(allowPermissionPrompt);
    });
  }

  prepare(request: unknown): Promise<QlabAuthoringActionResult> {
    const { scope } = this.#context;
    return scope.run("prepare", () => preparePlan(this.#context, this.#plans, request)).catch(failureResult);
  }

  execute(planId: string): Promise<QlabAuthoringActionResult> {
    const { scope } = this.#context;
    return scope.run("execute", () => executePlan(this.#context, this.#plans, planId)).catch(failureResult);
  }

  /**
   * Without a plan id, cancels all work in progress. A batch that is being written stops between two
   * captions.
   */
  cancel(planId?: string): QlabAuthoringActionResult {
    const { scope } = this.#context;
    if (this.#transfers.cancel()) return actionResult(true, "cancelled");
    if (planId === undefined) {
      if (!scope.abort()) return actionResult(false, "not_ready");
      for (const plan of this.#plans.values()) plan.cancelRequested ||= plan.phase !== "idle";
      return actionResult(true, "cancelled");
    }
    const plan = this.#plans.get(planId);
    if (!plan) return refused("not_ready", "This QLab plan is no longer active.");
    plan.cancelRequested = true;
    if (plan.phase !== "idle") scope.abort();
    if (plan.phase !== "batch") this.#plans.delete(planId);
    this.#context.changed();
    const message = "QLab authoring will stop after the current safe boundary.";
    return actionResult(true, "cancelled", { message });
  }

  inspectPlacement(workspaceUniqueId: string, options: QlabAuthoringOptions): Promise<PlacementInspection> {
    return inspectPlacement(this.#context, workspaceUniqueId, options);
  }

  /** Whether a GO of the captions in this workspace can move the open show. */
  async confirmPlacedRevision(workspaceUniqueId: string): Promise<boolean> {
    const active = this.#context.options.activePackage();
    if (!isPackageReady(active) || !this.getVerifiedSourceIdentity()) return false;
    const { jobId } = active.verified.manifest.source;
    const scan = await this.#context.adapter.scanWorkspace(workspaceUniqueId, jobId);
    return this.#context.isActive(active) && confirmRevision(this.#context, active, scan);
  }

  get copiedCues(): readonly string[] {
    return this.#context.copied.cues;
  }

  async updatePlaced(request: QlabUpdatePlacedRequest): Promise<QlabUpdatePlacedResult> {
    try {
      return await this.#context.scope.run("update", async () => {
        const received = await this.#transfers.finishBefore(request);
        if (typeof received === "string") return { ok: false, code: received, updated: 0, message: null };
        return updatePlacedCues(this.#context, this, request, received);
      });
    } catch (error) {
      return stopped(failureResult(error), 0);
    }
  }

  /** Returns the captions for a drag into QLab. `failureResult` converts the errors that it throws. */
  prepareExportSelection(request: unknown): Promise<QlabExportSelection> {
    return this.#context.scope.run("prepare", async () => {
      if (!(await this.#transfers.areUnfinished())) return prepareSelection(this.#context, request);
      const message =
        "Finish the previous received transfer with Send or Update All before preparing another drag.";
      throw new AuthoringFailure("partial", message);
    });
  }

  /**
   * Completes captions that were dragged into QLab. Resolves to false when QLab's cues can't be confirmed.
   */
  readbackNativeTransfer(received: ReceivedNativeTransfer): Promise<boolean> {
    return this.#transfers.finish(received);
  }

  /** Cancels all work and drops its plans. The verified source identity stays. */
  invalidate(): void {
    this.#transfers.clear();
    this.#context.scope.abort();
    for (const plan of this.#plans.values()) plan.cancelRequested = true;
    this.#plans.clear();
    this.#context.changed();
  }

  getVerifiedSourceIdentity(): QlabSourceIdentity | null {
    return this.#context.source.get();
  }

  /** Null when the open show cannot be written into QLab. */
  async refreshVerifiedSourceIdentity(): Promise<QlabSourceIdentity | null> {
    const { exports, source, options } = this.#context;
    const active = options.activePackage();
    if (!isPackageReady(active)) return null;
    try {
      return source.remember(active, exports.buildLocalExport(active, {}).manifest);
    } catch {
      // `prepare` reports the reason. Here it only matters that there is no identity.
      return null;
    }
  }

  clearVerifiedSourceIdentity(): void {
    this.#context.clearVerifiedSourceIdentity();
  }
}

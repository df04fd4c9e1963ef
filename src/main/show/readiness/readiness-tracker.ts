import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";
import type { ShowReadiness } from "../../../common/contract/show-readiness";

/** "pending" until the output has reported its latest picture. */
export type ViewportFit = ProjectionOutputRuntime["viewportFit"];
type ViewportFitVerdict = Exclude<ViewportFit, "pending">;

type DrawnModel = Pick<ProjectionOutputRuntime["model"], "mode" | "debug">;

type ReadinessChecks = ShowReadiness["checks"];

/** Checks whose results are passed to the tracker. */
type GivenCheck =
  | "packageValidated"
  | "encryptedCacheReady"
  | "selectedLanguagesMaterialized"
  | "outputsHealthy"
  | "recoveryLedgerWritable"
  | "sleepProtectionActive";

export type ReadinessFacts = Pick<ReadinessChecks, GivenCheck> & {
  readonly configuredOutputIds: readonly ProjectionOutputId[];
  readonly mappedOutputIds: Iterable<ProjectionOutputId>;
};

/** Checks that don't block Go Live. They only report that the outputs weren't rehearsed. */
const REHEARSAL_CHECKS: ReadonlySet<string> = new Set<keyof ReadinessChecks>([
  "testCardPassed",
  "testCuePassed",
  "blackoutRoundTripPassed",
]);

/** Records what the projection windows have drawn, and decides whether the show may go live. */
export class NativeReadinessTracker {
  readonly #testCardOutputs = new Set<ProjectionOutputId>();
  readonly #testCueOutputs = new Set<ProjectionOutputId>();
  readonly #blackoutObservedOutputs = new Set<ProjectionOutputId>();
  /** Outputs that have shown a blackout and then a cue. */
  readonly #blackoutPassedOutputs = new Set<ProjectionOutputId>();
  readonly #viewportFitByOutput = new Map<ProjectionOutputId, ViewportFitVerdict>();

  readonly #records = [
    this.#testCardOutputs,
    this.#testCueOutputs,
    this.#blackoutObservedOutputs,
    this.#blackoutPassedOutputs,
    this.#viewportFitByOutput,
  ];

  reset(): void {
    for (const record of this.#records) record.clear();
  }

  outputOpened(outputId: ProjectionOutputId): void {
    this.invalidateOutput(outputId);
  }

  invalidateOutput(outputId: ProjectionOutputId): void {
    for (const record of this.#records) record.delete(outputId);
  }

  /** Resets whether the picture fits, for one output or for all. Keeps what was rehearsed. */
  invalidateViewportFit(outputId?: ProjectionOutputId): void {
    if (outputId === undefined) this.#viewportFitByOutput.clear();
    else this.#viewportFitByOutput.delete(outputId);
  }

  recordViewportFit(outputId: ProjectionOutputId, verdict: ViewportFitVerdict): void {
    this.#viewportFitByOutput.set(outputId, verdict);
  }

  viewportFit(outputId: ProjectionOutputId): ViewportFit {
    return this.#viewportFitByOutput.get(outputId) ?? "pending";
  }

  /** Only called for a picture that fits: a text that is cut off wasn't rehearsed. */
  recordRendererAcknowledgement(outputId: ProjectionOutputId, { mode, debug }: DrawnModel): void {
    if (mode === "test_card") this.#testCardOutputs.add(outputId);
    if (mode === "blackout") this.#blackoutObservedOutputs.add(outputId);
    if (mode === "cue" && debug.cueIndex !== null) {
      this.#testCueOutputs.add(outputId);
      if (this.#blackoutObservedOutputs.has(outputId)) this.#blackoutPassedOutputs.add(outputId);
    }
  }

  evaluate(facts: ReadinessFacts): ShowReadiness {
    const mapped = new Set(facts.mappedOutputIds);
    const everyOutputIn = (outputs: ReadonlySet<ProjectionOutputId>) =>
      facts.configuredOutputIds.every((outputId) => outputs.has(outputId));

    const checks: ReadinessChecks = {
      packageValidated: facts.packageValidated,
      encryptedCacheReady: facts.encryptedCacheReady,
      selectedLanguagesMaterialized: facts.selectedLanguagesMaterialized,
      allOutputsMapped: everyOutputIn(mapped),
      outputsHealthy: facts.outputsHealthy,
      viewportFitPassed: facts.configuredOutputIds.every((outputId) => this.viewportFit(outputId) === "fit"),
      recoveryLedgerWritable: facts.recoveryLedgerWritable,
      sleepProtectionActive: facts.sleepProtectionActive,
      testCardPassed: everyOutputIn(this.#testCardOutputs),
      testCuePassed: everyOutputIn(this.#testCueOutputs),
      blackoutRoundTripPassed: everyOutputIn(this.#blackoutPassedOutputs),
    };
    const failed = Object.entries(checks).flatMap(([check, passed]) => (passed ? [] : [check]));
    const isBlocked = failed.some((check) => !REHEARSAL_CHECKS.has(check));
    return { status: isBlocked ? "blocked" : failed.length > 0 ? "warning" : "ready", checks };
  }
}

import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";
import type { ShowReadiness } from "../../../common/contract/show-readiness";

/** "pending" until the output has acknowledged its latest drawing. */
export type ViewportFit = ProjectionOutputRuntime["viewportFit"];
type ViewportFitVerdict = Exclude<ViewportFit, "pending">;

type DrawnModel = Pick<ProjectionOutputRuntime["model"], "mode" | "debug">;

type ReadinessChecks = ShowReadiness["checks"];

/** What the tracker cannot see for itself. */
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

/** A show can go live without these: they only tell that nobody has tried the outputs yet. */
const REHEARSAL_CHECKS: ReadonlySet<string> = new Set<keyof ReadinessChecks>([
  "testCardPassed",
  "testCuePassed",
  "blackoutRoundTripPassed",
]);

/** What the projection windows have visibly drawn, by output, and whether a show may go live on it. */
export class NativeReadinessTracker {
  readonly #testCardOutputs = new Set<ProjectionOutputId>();
  readonly #testCueOutputs = new Set<ProjectionOutputId>();
  readonly #blackoutObservedOutputs = new Set<ProjectionOutputId>();
  /** Blacked out, and seen to come back with a cue. */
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

  /** Forgets the verdict of one output, or of all. What was rehearsed stays rehearsed. */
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

  /** Only for a drawing that fits its output: text that nobody could read proves nothing. */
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

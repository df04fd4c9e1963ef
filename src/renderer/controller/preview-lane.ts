import {
  findProjectionOperatorBackwardCueIndex,
  findProjectionOperatorForwardCueIndex,
} from "@lanternquill/projection-core/operator/cue-navigation";
import type { ControllerBridge } from "../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { presentCueSearchFailure } from "../../common/texts/action-failures";
import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import { clearFailure } from "./failure-lines";
import { setText } from "./page-elements";

type LaneOptions = {
  readonly bridge: Pick<ControllerBridge, "searchCues">;
  readonly snapshot: () => DodazezevSnapshot | null;
  /** Draws the page again after the lane has moved. */
  readonly changed: () => void;
  readonly jumpToSequence: (sequence: number) => void;
};

/** Cues read at once while a step looks for its landing place. */
const CUES_PER_READ = 100;

/**
 * Where the operator is before the show is live: a cue and a blackout that only the controller window sees. Go Live
 * starts the show at this cue.
 */
export class PreviewLane {
  previewCueIndex: number | null = null;
  previewBlackoutActive = false;
  readonly #options: LaneOptions;
  #packageId: string | null = null;
  /** Every choice of a cue raises it, and so overrides a step that is still reading. */
  #generation = 0;

  constructor(options: LaneOptions) {
    this.#options = options;
  }

  /** Comes before anything reads the lane for this snapshot. */
  follow({ phase, package: activePackage, projection }: DodazezevSnapshot): void {
    const shownCueIndex = projection.cueContext.currentIndex ?? 0;
    const packageId = activePackage?.packageId ?? null;
    if (phase === "live" || packageId !== this.#packageId) {
      this.previewCueIndex = null;
      this.previewBlackoutActive = false;
    }
    this.#packageId = packageId;
    if (phase !== "live" && activePackage) this.previewCueIndex ??= shownCueIndex;
  }

  selectSequence(sequence: number): void {
    const snapshot = this.#options.snapshot();
    const cueCount = snapshot?.package?.cueCount ?? 0;
    if (snapshot?.localStatus !== "ready" || sequence < 0 || sequence >= cueCount) return;
    this.#generation += 1;
    if (snapshot.phase === "live") this.#options.jumpToSequence(sequence);
    else {
      this.previewBlackoutActive = false;
      this.previewCueIndex = sequence;
      this.#options.changed();
    }
  }

  /** Moves to the next cue in a direction, over stage directions while they are skipped. */
  async stepPreviewSequence(currentSequence: number, direction: 1 | -1): Promise<void> {
    const snapshot = this.#options.snapshot();
    if (!snapshot?.package || snapshot.phase === "live" || snapshot.localStatus !== "ready") return;
    const { packageId, cueCount } = snapshot.package;
    const { skipStageDirections } = snapshot.projection.operatorOptions;
    this.#generation += 1;
    const generation = this.#generation;
    clearFailure("live-control-error", /DODAZEZEV_CUE_/);

    let start = currentSequence + direction;
    while (start >= 0 && start < cueCount) {
      const offset = direction === 1 ? start : Math.max(0, start - CUES_PER_READ + 1);
      const limit = direction === 1 ? CUES_PER_READ : start - offset + 1;
      const response = await this.#options.bridge.searchCues("", { offset, limit }).catch(() => null);

      const latest = this.#options.snapshot();
      const isSameShow = latest?.package?.packageId === packageId && latest.phase !== "live";
      if (generation !== this.#generation || !isSameShow) return;
      if (!response?.ok) {
        const copy = dodazezevCopy(latest.locale);
        return setText("live-control-error", presentCueSearchFailure(response, copy, "list"));
      }

      const cues = response.results;
      const found =
        direction === 1
          ? findProjectionOperatorForwardCueIndex(cues, 0, skipStageDirections)
          : findProjectionOperatorBackwardCueIndex(cues, cues.length - 1, skipStageDirections);
      if (found !== null) return this.selectSequence(offset + found);
      start = direction === 1 ? offset + limit : offset - 1;
    }
  }

  togglePreviewBlackout(): void {
    const snapshot = this.#options.snapshot();
    if (!snapshot || snapshot.phase === "live" || snapshot.localStatus !== "ready") return;
    this.previewBlackoutActive = !this.previewBlackoutActive;
    this.#options.changed();
  }
}

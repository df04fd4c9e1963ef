import {
  findProjectionOperatorBackwardCueIndex,
  findProjectionOperatorForwardCueIndex,
} from "@lanternquill/projection-core/operator/cue-navigation";
import type { ControllerBridge } from "../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CueSearchResult } from "../../common/contract/cue-search";
import { Runs } from "../../common/runs";
import { presentCueSearchFailure, supportCode } from "../../common/texts/action-failures";
import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import type { FailureLine } from "./page/failure-lines";

type LaneOptions = {
  readonly bridge: Pick<ControllerBridge, "searchCues">;
  readonly snapshot: () => DodazezevSnapshot | null;
  /** Called after a move, to render the page again. */
  readonly changed: () => void;
  readonly jumpToSequence: (sequence: number) => void;
  readonly failure: FailureLine;
};

/** Cues fetched at a time while looking for the next one to stop at. */
const CUES_PER_READ = 100;
/** Most cues that the main process returns at a time. */
const MAX_CUES_PER_READ = 1000;

/**
 * The operator's position before the show is live: a cue and a blackout that only the controller window shows. Go Live
 * starts the show at this cue.
 */
export class PreviewLane {
  previewCueIndex: number | null = null;
  previewBlackoutActive = false;
  readonly #options: LaneOptions;
  #packageId: string | null = null;
  #showKey: string | null = null;
  /** Script line at the preview cue. After a correction, the same line may be at another index. */
  #line: { readonly cueIndex: number; readonly id: string | null } | null = null;
  /** Each step searches the script for its cue. A later step cancels the search, as does the choice of a cue. */
  readonly #searches = new Runs();

  constructor(options: LaneOptions) {
    this.#options = options;
  }

  /** Must be called with each new snapshot before the fields are read. */
  follow({ phase, package: activePackage, projection }: DodazezevSnapshot): void {
    const packageId = activePackage?.packageId ?? null;
    const showKey = activePackage && `${activePackage.projectId} ${activePackage.showId}`;
    const isOtherPackage = packageId !== this.#packageId;
    const isCorrected = isOtherPackage && showKey !== null && showKey === this.#showKey;
    this.#packageId = packageId;
    this.#showKey = showKey;
    if (phase === "live" || (isOtherPackage && !isCorrected)) {
      this.previewCueIndex = null;
      this.previewBlackoutActive = false;
      this.#line = null;
    }
    if (phase === "live" || !activePackage) return;
    this.previewCueIndex ??= projection.cueContext.currentIndex ?? 0;
    this.previewCueIndex = Math.min(this.previewCueIndex, Math.max(0, activePackage.cueCount - 1));
    if (isCorrected && this.#line?.id) void this.#returnToLine(this.#line.id, activePackage.cueCount);
    else if (this.#line?.cueIndex !== this.previewCueIndex) void this.#rememberLine(this.previewCueIndex);
  }

  selectSequence(sequence: number): void {
    const snapshot = this.#options.snapshot();
    const cueCount = snapshot?.package?.cueCount ?? 0;
    if (snapshot?.localStatus !== "ready" || sequence < 0 || sequence >= cueCount) return;
    this.#searches.end();
    if (snapshot.phase === "live") this.#options.jumpToSequence(sequence);
    else {
      this.previewBlackoutActive = false;
      this.previewCueIndex = sequence;
      this.#options.changed();
    }
  }

  /** Moves to the next or previous cue. Skips stage directions if that option is on. */
  async stepPreviewSequence(currentSequence: number, direction: 1 | -1): Promise<void> {
    const snapshot = this.#options.snapshot();
    if (!snapshot?.package || snapshot.phase === "live" || snapshot.localStatus !== "ready") return;
    const { packageId, cueCount } = snapshot.package;
    const { skipStageDirections } = snapshot.projection.operatorOptions;
    const isCurrent = this.#searches.begin();
    this.#options.failure.clearMatching(/^DODAZEZEV_CUE_/);

    let start = currentSequence + direction;
    while (start >= 0 && start < cueCount) {
      const offset = direction === 1 ? start : Math.max(0, start - CUES_PER_READ + 1);
      const limit = direction === 1 ? CUES_PER_READ : start - offset + 1;
      const response = await this.#options.bridge.searchCues("", { offset, limit }).catch(() => null);

      const latest = this.#options.snapshot();
      const isSameShow = latest?.package?.packageId === packageId && latest.phase !== "live";
      if (!isCurrent() || !isSameShow) return;
      if (!response?.ok) {
        const copy = dodazezevCopy(latest.locale);
        const message = presentCueSearchFailure(response, copy, "list");
        return this.#options.failure.show(message, supportCode(response, "cue_list"));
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

  async #rememberLine(cueIndex: number): Promise<void> {
    const line = { cueIndex, id: null };
    this.#line = line;
    const [cue] = await this.#read(cueIndex, 1);
    if (this.#line === line && cue) this.#line = { cueIndex, id: cue.lineId };
  }

  /** Finds the same line again after a correction has added or removed others. */
  async #returnToLine(lineId: string, cueCount: number): Promise<void> {
    const isCurrent = this.#searches.begin();
    const packageId = this.#packageId;
    for (let offset = 0; offset < cueCount; offset += MAX_CUES_PER_READ) {
      const cue = (await this.#read(offset, MAX_CUES_PER_READ)).find(
        (candidate) => candidate.lineId === lineId,
      );
      if (!isCurrent() || packageId !== this.#packageId) return;
      if (!cue) continue;
      this.#line = { cueIndex: cue.sequence, id: lineId };
      if (this.previewCueIndex === null || this.previewCueIndex === cue.sequence) return;
      this.previewCueIndex = cue.sequence;
      return this.#options.changed();
    }
  }

  async #read(offset: number, limit: number): Promise<readonly CueSearchResult[]> {
    const response = await this.#options.bridge.searchCues("", { offset, limit }).catch(() => null);
    return response?.ok ? response.results : [];
  }

  togglePreviewBlackout(): void {
    const snapshot = this.#options.snapshot();
    if (!snapshot || snapshot.phase === "live" || snapshot.localStatus !== "ready") return;
    this.previewBlackoutActive = !this.previewBlackoutActive;
    this.#options.changed();
  }
}

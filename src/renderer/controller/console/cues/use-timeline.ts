import type { OperatorTimelineLine } from "@lanternquill/shared-ui/operator-console/console-records";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import type { CueSearchResult } from "../../../../common/contract/cue-search";
import { presentCueSearchFailure } from "../../../../common/texts/action-failures";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";

export const TIMELINE_PAGE_SIZE = 100;

type TimelinePage = {
  /** Package and revision of the show, or null if none is open. */
  readonly show: string | null;
  readonly packageId: string | null;
  /** Index of the page's first cue. */
  readonly offset: number;
  readonly entries: readonly OperatorTimelineLine[];
  /** The current line when the operator turned to another page. */
  readonly left: OperatorTimelineLine | null;
  readonly error: string | null;
  readonly loading: boolean;
};

export type Timeline = Omit<TimelinePage, "left"> & {
  /** The current cue, even while the operator looks at another page. */
  readonly current: OperatorTimelineLine | null;
  readonly hasEarlier: boolean;
  readonly hasLater: boolean;
  /** Loads a page of cues. A page that the operator turned to (`manual`) stays until the current cue moves. */
  readonly load: (offset: number, manual?: boolean) => void;
};

const NO_PAGE: TimelinePage = {
  show: null,
  packageId: null,
  offset: 0,
  entries: [],
  left: null,
  error: null,
  loading: false,
};

/** One page of the show's cues. It follows the current cue unless the operator turns to another page. */
export function useTimeline(
  bridge: Pick<ControllerBridge, "searchCues">,
  { locale, package: activePackage }: DodazezevSnapshot,
  currentIndex: number | null,
): Timeline {
  const [page, setPage] = useState(NO_PAGE);
  const lastRead = useRef(0);
  const isManualPage = useRef(false);
  const followedIndex = useRef(currentIndex);
  const show = activePackage && `${activePackage.packageId}:${activePackage.revisionId}`;

  const load = async (offset: number, manual = false) => {
    if (!activePackage) return;
    const { packageId } = activePackage;
    if (manual) isManualPage.current = true;
    lastRead.current += 1;
    const read = lastRead.current;
    setPage((shown) => ({
      show,
      packageId,
      offset,
      // Don't show the lines of another show as those of this one.
      entries: shown.packageId === packageId ? shown.entries : [],
      left: shown.packageId === packageId ? currentLine(shown, currentIndex) : null,
      error: null,
      loading: true,
    }));
    const response = await bridge.searchCues("", { offset, limit: TIMELINE_PAGE_SIZE }).catch(() => null);
    if (read !== lastRead.current) return;
    setPage(({ left }) => ({
      show,
      packageId,
      offset,
      entries: response?.ok ? response.results.map(cueEntry) : [],
      left,
      error: presentCueSearchFailure(response, dodazezevCopy(locale), "list") || null,
      loading: false,
    }));
  };

  const follow = useEffectEvent(() => {
    if (followedIndex.current !== currentIndex) {
      followedIndex.current = currentIndex;
      isManualPage.current = false;
    }
    if (show === null) {
      // Also cancels a read in progress.
      lastRead.current += 1;
      isManualPage.current = false;
      return setPage(NO_PAGE);
    }
    const index = currentIndex ?? 0;
    const offset = index - (index % TIMELINE_PAGE_SIZE);
    if (page.show !== show) {
      isManualPage.current = false;
      void load(offset);
    } else if (!isManualPage.current && page.offset !== offset) void load(offset);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when another page may have to be shown
  useEffect(() => follow(), [currentIndex, show, page.show, page.offset]);

  return {
    ...page,
    current: currentLine(page, currentIndex),
    hasEarlier: page.offset > 0,
    hasLater: page.offset + page.entries.length < (activePackage?.cueCount ?? 0),
    load: (offset, manual) => void load(offset, manual),
  };
}

function currentLine({ entries, left }: TimelinePage, index: number | null): OperatorTimelineLine | null {
  return [...entries, ...(left ? [left] : [])].find(({ targetIndex }) => targetIndex === index) ?? null;
}

function cueEntry(cue: CueSearchResult): OperatorTimelineLine {
  let type: OperatorTimelineLine["type"] = "dialogue";
  if (cue.isStageDirection) type = "stage_direction";
  else if (cue.isAccessibilityCaption) type = "accessibility_caption";
  return {
    id: cue.lineId,
    seq: cue.cueNumber ?? String(cue.sequence + 1),
    targetIndex: cue.sequence,
    type,
    role: cue.roleLabel ?? "",
    isStage: cue.isStageDirection,
    master: cue.text,
    language: cue.language,
  };
}

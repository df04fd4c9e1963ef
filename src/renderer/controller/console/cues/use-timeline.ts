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
  /** Index of the page's first cue. */
  readonly offset: number;
  readonly entries: readonly OperatorTimelineLine[];
  readonly error: string | null;
  readonly loading: boolean;
};

export type Timeline = TimelinePage & {
  /** The current cue, even while the operator looks at another page. */
  readonly current: OperatorTimelineLine | null;
  readonly hasEarlier: boolean;
  readonly hasLater: boolean;
  /** Loads a page of cues. A page that the operator turned to (`manual`) stays until the current cue moves. */
  readonly load: (offset: number, manual?: boolean) => void;
};

const NO_PAGE: TimelinePage = {
  show: null,
  offset: 0,
  entries: [],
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
  const current = useCurrentLine(page.show === show ? page : NO_PAGE, activePackage, currentIndex);

  const load = async (offset: number, manual = false) => {
    if (show === null) return;
    if (manual) isManualPage.current = true;
    lastRead.current += 1;
    const read = lastRead.current;
    setPage((shown) => ({
      show,
      offset,
      // Don't show the lines of another show as those of this one.
      entries: shown.show === show ? shown.entries : [],
      error: null,
      loading: true,
    }));
    const response = await bridge.searchCues("", { offset, limit: TIMELINE_PAGE_SIZE }).catch(() => null);
    if (read !== lastRead.current) return;
    setPage({
      show,
      offset,
      entries: response?.ok ? response.results.map(cueEntry) : [],
      error: presentCueSearchFailure(response, dodazezevCopy(locale), "list") || null,
      loading: false,
    });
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
    current,
    hasEarlier: page.offset > 0,
    hasLater: page.offset + page.entries.length < (activePackage?.cueCount ?? 0),
    load: (offset, manual) => void load(offset, manual),
  };
}

/**
 * Returns the line of the current cue, or the previous line until that one is loaded. Without a line, the console would
 * show "Not started".
 */
function useCurrentLine(
  { entries, error }: TimelinePage,
  activePackage: DodazezevSnapshot["package"],
  index: number | null,
): OperatorTimelineLine | null {
  const [last, setLast] = useState<{ readonly showId: string; readonly line: OperatorTimelineLine } | null>(
    null,
  );
  // Not the package's id, because a correction replaces the package.
  const showId = activePackage && `${activePackage.projectId} ${activePackage.showId}`;
  const line = entries.find(({ targetIndex }) => targetIndex === index);
  if (showId && line && line !== last?.line) setLast({ showId, line });

  if (index === null || last?.showId !== showId) return null;
  return error === null || last.line.targetIndex === index ? last.line : null;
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

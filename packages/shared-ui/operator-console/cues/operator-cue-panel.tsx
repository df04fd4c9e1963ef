import { type RefObject, useCallback, useEffect, useLayoutEffect, useMemo, useRef } from "react";
import type {
  OperatorCuePanelActions,
  OperatorCuePanelModel,
  OperatorTimelineLine,
} from "../console-records";
import { TimelineListItem } from "./timeline-list-item";
import { scrollToCurrentRow, useSteadyRows } from "./use-steady-rows";

export type OperatorCuePanelProps = OperatorCuePanelModel &
  OperatorCuePanelActions & {
    /** The element above this panel that contains the console's notices. */
    readonly notices: RefObject<HTMLElement | null>;
  };

/** The current cue, and a page of the show's cues to choose from. */
export function OperatorCuePanel({
  active,
  copy,
  currentIndex,
  lowGlareMode,
  skipStage,
  timeline,
  timelineStartIndex = 0,
  hasEarlierPage = false,
  hasLaterPage = false,
  loadingEarlierPage = false,
  loadingLaterPage = false,
  disabled = false,
  formatRoleLabel,
  formatCueText,
  jumpTo,
  onLoadEarlierPage,
  onLoadLaterPage,
  notices,
}: OperatorCuePanelProps) {
  // The host passes new callbacks and texts with every snapshot. Keep them stable, so that only changed rows render
  // again.
  const latestJump = useRef(jumpTo);
  useLayoutEffect(() => {
    latestJump.current = jumpTo;
  });
  const select = useCallback((cueIndex: number) => void latestJump.current(cueIndex), []);
  const { skippedMarker, emptyCueText } = copy;
  const rowCopy = useMemo(() => ({ skippedMarker, emptyCueText }), [skippedMarker, emptyCueText]);

  const list = useRef<HTMLDivElement>(null);
  const firstIndex = timeline[0]?.targetIndex ?? timelineStartIndex;
  const lastFirstIndex = useRef(firstIndex);
  // Continue reading where the last page ended: at the top of a later page, or at the bottom of an earlier one.
  useLayoutEffect(() => {
    const isEarlier = firstIndex < lastFirstIndex.current;
    lastFirstIndex.current = firstIndex;
    list.current?.scrollTo({ top: isEarlier ? list.current.scrollHeight : 0 });
  }, [firstIndex]);

  useSteadyRows(list, { notices, currentIndex, firstIndex });

  // If the window gets smaller, keep the current row visible. If it wasn't visible before, don't scroll.
  useEffect(() => {
    const element = list.current;
    if (!element) return;
    let height = element.clientHeight;
    let windowSize = "";
    const observer = new ResizeObserver(() => {
      const row = element.querySelector<HTMLElement>('[aria-current="true"]');
      const top = row ? row.getBoundingClientRect().top - element.getBoundingClientRect().top : height;
      const isNewWindowSize = windowSize !== `${innerWidth} ${innerHeight}`;
      windowSize = `${innerWidth} ${innerHeight}`;
      const wasInView = row && top < height && top + row.offsetHeight > 0;
      // Notices change the list's height too, but must not move the rows.
      if (isNewWindowSize && wasInView) row.scrollIntoView({ block: "nearest" });
      height = element.clientHeight;
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  const roleLabel = (line: OperatorTimelineLine) =>
    line.type === "accessibility_caption" ? "" : formatRoleLabel(line.role || line.type);

  const lowGlare = lowGlareMode ? " doz-cue-panel--low-glare lnq-operator-cue-panel--low-glare" : "";
  return (
    <section className={`doz-cue-panel lnq-operator-cue-panel${lowGlare}`}>
      <div className="lnq-operator-cue-panel__active">
        <h2 className="lnq-operator-panel-heading">{copy.activeCue}</h2>
        {active ? (
          <>
            <p className="lnq-operator-cue-panel__meta">
              <bdi>{roleLabel(active)}</bdi>
              <bdi>#{active.seq}</bdi>
            </p>
            <p
              className={`lnq-operator-cue-panel__text${active.isStage ? " lnq-operator-cue-panel__text--stage" : ""}`}
              lang={active.language}
              dir="auto"
            >
              {formatCueText(active) || copy.emptyCueText}
            </p>
          </>
        ) : (
          <p className="lnq-operator-cue-panel__not-started">
            {/* An empty list is still being loaded, for example after a crash in a live show. */}
            {timeline.length > 0 && copy.notStarted}
          </p>
        )}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only listens for the focus leaving its buttons */}
      <div
        ref={list}
        className="lnq-operator-cue-panel__timeline"
        onBlur={({ currentTarget, relatedTarget }) => {
          // When Tab leaves the list, return to the current row. The focused row may be a hundred rows away.
          if (relatedTarget && !currentTarget.contains(relatedTarget)) scrollToCurrentRow(currentTarget);
        }}
      >
        {hasEarlierPage && onLoadEarlierPage && copy.loadEarlier && (
          <button
            type="button"
            className="lnq-operator-cue-panel__page"
            disabled={disabled || loadingEarlierPage}
            onClick={() => onLoadEarlierPage()}
          >
            {copy.loadEarlier}
          </button>
        )}
        <ol className="lnq-operator-cue-panel__list">
          {timeline.map((line, position) => {
            const targetIndex = line.targetIndex ?? timelineStartIndex + position;
            return (
              <TimelineListItem
                key={line.id}
                line={line}
                roleLabel={roleLabel(line)}
                text={formatCueText(line)}
                targetIndex={targetIndex}
                isActive={targetIndex === currentIndex}
                isSkipped={skipStage && line.isStage}
                disabled={disabled}
                onSelect={select}
                copy={rowCopy}
              />
            );
          })}
        </ol>
        {hasLaterPage && onLoadLaterPage && copy.loadLater && (
          <button
            type="button"
            className="lnq-operator-cue-panel__page"
            disabled={disabled || loadingLaterPage}
            onClick={() => onLoadLaterPage()}
          >
            {copy.loadLater}
          </button>
        )}
      </div>
    </section>
  );
}

import { memo, useEffect, useRef } from "react";
import type { OperatorCuePanelCopy, OperatorTimelineLine } from "../console-records";
import { scrollToRow } from "./scroll-to-row";

type TimelineListItemProps = {
  readonly line: OperatorTimelineLine;
  readonly roleLabel: string;
  readonly text: string;
  /** Index of the cue in the show. */
  readonly targetIndex: number;
  readonly isActive: boolean;
  readonly isSkipped: boolean;
  readonly disabled: boolean;
  readonly onSelect: (targetIndex: number) => void;
  readonly copy: Pick<OperatorCuePanelCopy, "skippedMarker" | "emptyCueText">;
};

const ITEM = "lnq-operator-cue-panel__item";

export const TimelineListItem = memo(function TimelineListItem({
  line,
  roleLabel,
  text,
  targetIndex,
  isActive,
  isSkipped,
  disabled,
  onSelect,
  copy,
}: TimelineListItemProps) {
  const row = useRef<HTMLButtonElement>(null);
  const isNew = useRef(true);

  useEffect(() => {
    const element = row.current;
    // A list that has just appeared shows the current row immediately, because a notice could interrupt smooth scrolling.
    let isSmooth = !isNew.current;
    isNew.current = false;
    if (!isActive || element === null) return;
    // Waits until the row has a size, because the cue may become current while the console is hidden.
    const shown = new ResizeObserver(() => {
      if (element.offsetHeight === 0) {
        isSmooth = false;
        return;
      }
      shown.disconnect();
      scrollToRow(element, { isSmooth });
    });
    shown.observe(element);
    return () => shown.disconnect();
  }, [isActive]);

  const classes = [ITEM, "cue-timeline-entry"];
  if (isActive) classes.push(`${ITEM}--active`, "active");
  else if (isSkipped) classes.push(`${ITEM}--skipped`);
  if (disabled) classes.push(`${ITEM}--disabled`);
  return (
    <li>
      {/* Skipped by the Tab key, because there can be a hundred rows between the header and the controls. */}
      <button
        ref={row}
        type="button"
        tabIndex={-1}
        className={classes.join(" ")}
        aria-current={isActive || undefined}
        aria-disabled={disabled}
        data-sequence={targetIndex}
        onClick={() => {
          if (!disabled) onSelect(targetIndex);
        }}
      >
        <span className={`${ITEM}-number`} title={line.seq}>
          {isSkipped ? copy.skippedMarker : `#${line.seq || targetIndex + 1}`}
        </span>
        <span className={`${ITEM}-role`} dir="auto">
          {roleLabel}
        </span>
        <span
          className={`${ITEM}-text${line.isStage ? ` ${ITEM}-text--stage` : ""}`}
          lang={line.language}
          dir="auto"
        >
          {text || copy.emptyCueText}
        </span>
      </button>
    </li>
  );
});

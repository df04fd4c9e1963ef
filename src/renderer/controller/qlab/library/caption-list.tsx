/*
 * Renders the loaded captions as a listbox with multiple selection, and connects it to the drag
 * zones. Selection, focus and drag state live in the page's view, so clicks and keys only report
 * changes there and the rows follow from the next view. Rows that can't be exported stay visible
 * with a reason, but they are disabled and the arrow keys skip them.
 */
import { type KeyboardEvent, useLayoutEffect, useRef } from "react";
import type { QlabLibraryRow } from "../../../../common/qlab/window-contract";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import { showEntryCopy } from "../../../../common/texts/show-list-copy";
import { dragChoiceOf } from "../drag/drag-choice";
import { useDragZones } from "../drag/use-drag-zones";
import type { QlabView } from "../page-view";
import { Pill } from "../placement/pill";
import { statusLabel } from "../placement/placement";
import type { QlabPage } from "../qlab-page";
import { selectRow } from "./select-captions";

type CaptionListProps = { readonly page: QlabPage; readonly view: QlabView };

/** Shows one page of captions. The Tab key stops at a single row, and the arrow keys move from there. */
export function CaptionList({ page, view }: CaptionListProps) {
  const { locale, selectionLocked, selection, placement } = view;
  const list = useRef<HTMLDivElement>(null);
  // Scrolls to the top when another page or search is shown.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each list of captions that is opened
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so the new rows don't appear at the old
    // scroll position first.
    if (list.current) list.current.scrollTop = 0;
  }, [view.offset, view.query]);
  useDragZones(page, view, list);
  const { ready, preparing } = dragChoiceOf(view);
  const dragState = ready ? "ready" : preparing ? "preparing" : "idle";
  const rows = view.page?.rows ?? [];
  const exportable = rows.filter((row) => row.exportable);
  // Falls back to the first exportable row when the focused caption is on another page or can't be
  // exported. Otherwise the Tab key couldn't reach the list.
  const tabStop = exportable.find(({ key }) => key === view.focusedKey) ?? exportable[0];
  return (
    <div
      ref={list}
      className="qlab-captions"
      role="listbox"
      aria-multiselectable="true"
      aria-label={showEntryCopy(locale).prepareQlab}
      aria-disabled={selectionLocked}
    >
      {rows.map((row) => {
        const isDisabled = selectionLocked || !row.exportable;
        const state = placement?.states.get(row.key);
        const pill = statusLabel(qlabPageCopy(locale), state);
        // `DragZones` finds the rows to drag by `aria-selected='true'`, and `moveFocus` skips rows
        // by `aria-disabled`. Both attributes are therefore needed for more than screen readers,
        // and the rows have to remain direct siblings.
        return (
          <div
            key={row.key}
            className="qlab-caption"
            role="option"
            // A screen reader reads the whole row in one voice, so the caption's language has to be set here.
            lang={view.language}
            aria-selected={selection.has(row.key)}
            aria-disabled={isDisabled}
            tabIndex={row === tabStop && !isDisabled ? 0 : -1}
            data-placement={state ?? "unknown"}
            data-drag={selection.has(row.key) && !isDisabled ? dragState : "idle"}
            onFocus={() => page.change({ focusedKey: row.key })}
            onClick={({ shiftKey }) => void selectRow(page, row, shiftKey)}
            onKeyDown={(event) => {
              if (event.key === " " || event.key === "Enter") void selectRow(page, row, event.shiftKey);
              else if (!moveFocus(event)) return;
              // Stops the space bar and the arrow keys from scrolling the list as well. Other
              // keys, such as Tab, have returned before this and keep their usual effect.
              event.preventDefault();
            }}
          >
            <span aria-hidden="true">{selection.has(row.key) ? "☑" : "☐"}</span>
            <span>{row.cueNumber ?? row.sequence + 1}</span>
            <span>{roleOf(row, locale)}</span>
            <CaptionText row={row} locale={locale} />
            <span lang={locale}>{pill && <Pill tone={pill.tone}>{pill.label}</Pill>}</span>
          </div>
        );
      })}
    </div>
  );
}

/**
 * The reason is written in the language of the page, so it sets its own `lang` inside a row that
 * carries the caption's language. The `bdi` element keeps right-to-left captions from reordering
 * the text around them.
 */
function CaptionText({ row, locale }: { readonly row: QlabLibraryRow; readonly locale: string }) {
  const reason = reasonText(qlabPageCopy(locale), row.reason);
  return (
    <span className="qlab-caption__text" data-speaker={row.roleLabel !== null}>
      <bdi>{row.text || "—"}</bdi>
      {reason && <small lang={locale}>{reason}</small>}
    </span>
  );
}

function roleOf({ kind, accessibilityCaption, roleLabel }: QlabLibraryRow, locale: string): string | null {
  // The kind is checked first, so a stage direction is named as such even if it has a role label.
  if (kind === "stage_direction") return dodazezevCopy(locale).stageDirection;
  return accessibilityCaption ? qlabPageCopy(locale).accessibilityCaption : roleLabel;
}

/** Explains why a caption can't be sent to QLab. */
function reasonText(copy: ReturnType<typeof qlabPageCopy>, reason: QlabLibraryRow["reason"]): string {
  if (reason === null) return "";
  // Every reason other than an empty text is explained as a missing translation. A new reason
  // needs its own case here.
  return reason === "empty_text" ? copy.reasonEmptyText : copy.reasonTranslationMissing;
}

/** Moves the focus to the next enabled caption. Returns false for keys other than the arrows. */
function moveFocus({ key, currentTarget }: KeyboardEvent<HTMLElement>): boolean {
  if (key !== "ArrowDown" && key !== "ArrowUp") return false;
  const sibling = (row: Element) =>
    key === "ArrowDown" ? row.nextElementSibling : row.previousElementSibling;
  let row = sibling(currentTarget);
  // If rows 2 and 3 are disabled, the down arrow goes from row 1 to row 4. Past the last row the
  // sibling is null, which ends the loop and leaves the focus where it is.
  while (row?.ariaDisabled === "true") row = sibling(row);
  if (row instanceof HTMLElement) row.focus();
  // True even if the focus couldn't move, so that an arrow key at the end of the list doesn't
  // scroll it.
  return true;
}

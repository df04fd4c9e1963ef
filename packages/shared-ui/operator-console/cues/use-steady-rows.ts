import { type RefObject, useLayoutEffect, useRef } from "react";
import { scrollToRow } from "./scroll-to-row";

type SteadyRowsOptions = {
  /** The element above the rows that contains the notices. */
  readonly notices: RefObject<HTMLElement | null>;
  /** Index of the current cue in the show. */
  readonly currentIndex: number;
  /** Index of the page's first cue. */
  readonly firstIndex: number;
};

/** The engine takes up to 1100 ms to scroll smoothly to a distant row. */
const MAX_SCROLLING_MS = 1300;

/**
 * Keeps the rows at the same position on the screen when a notice above the list appears or disappears. Otherwise a
 * click that is already on its way could hit another cue and show it to the audience.
 */
export function useSteadyRows(
  list: RefObject<HTMLElement | null>,
  { notices, currentIndex, firstIndex }: SteadyRowsOptions,
): void {
  /** Position of the first row on the screen, in px. Null while the console is hidden. */
  const rowsTop = useRef<number | null>(null);
  /** Latest time at which the list is still scrolling to the current row, in ms. */
  const scrollsUntil = useRef(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when another cue or page is shown
  useLayoutEffect(() => {
    const element = list.current;
    if (!element) return;
    scrollsUntil.current = performance.now() + MAX_SCROLLING_MS;
    placeRows(element, null);
    rowsTop.current = topOfRows(element);
  }, [currentIndex, firstIndex]);

  useLayoutEffect(() => {
    const element = list.current;
    if (!element) return;
    const hold = () => {
      const top = topOfRows(element);
      if (top !== null && rowsTop.current !== null && Math.abs(top - rowsTop.current) >= 1) {
        placeRows(element, rowsTop.current - element.getBoundingClientRect().top);
        // Placing the rows has interrupted the scrolling to the current cue.
        if (performance.now() < scrollsUntil.current) scrollToCurrentRow(element);
      }
      rowsTop.current = topOfRows(element);
    };
    const accept = () => {
      rowsTop.current = topOfRows(element);
    };
    const listening = new AbortController();
    element.addEventListener("scroll", accept, listening);
    element.addEventListener(
      "scrollend",
      () => {
        // If a notice has interrupted the scrolling, the current row isn't in view yet.
        if (isCurrentRowInView(element)) scrollsUntil.current = 0;
      },
      listening,
    );
    // The operator scrolls elsewhere, so a notice must not bring the current row back.
    const interrupt = () => {
      scrollsUntil.current = 0;
    };
    element.addEventListener("wheel", interrupt, { passive: true, signal: listening.signal });
    element.addEventListener("pointerdown", interrupt, listening);
    const resized = new ResizeObserver(() => {
      // A console that has just appeared scrolls to the current row.
      if (rowsTop.current === null) scrollsUntil.current = performance.now() + MAX_SCROLLING_MS;
      accept();
    });
    resized.observe(element);
    // Runs before the next click is handled. A ResizeObserver would only report the change with the next frame.
    const changed = new MutationObserver(hold);
    if (notices.current) {
      changed.observe(notices.current, {
        subtree: true,
        childList: true,
        characterData: true,
        attributes: true,
      });
    }
    return () => {
      listening.abort();
      resized.disconnect();
      changed.disconnect();
    };
  }, [list, notices]);
}

export function scrollToCurrentRow(list: HTMLElement): void {
  const row = list.querySelector('[aria-current="true"]');
  if (row) scrollToRow(row);
}

function isCurrentRowInView(list: HTMLElement): boolean {
  const row = list.querySelector('[aria-current="true"]')?.getBoundingClientRect();
  const { top, bottom } = list.getBoundingClientRect();
  return row !== undefined && row.top >= top && row.bottom <= bottom;
}

function topOfRows(list: HTMLElement): number | null {
  if (list.offsetHeight === 0) return null;
  return (
    list.getBoundingClientRect().top + Number.parseFloat(getComputedStyle(list).paddingTop) - list.scrollTop
  );
}

/** Scrolls so that the first row is `offset` px below the list's top. Adds space if there is too little to scroll. */
function placeRows(list: HTMLElement, offset: number | null): void {
  if (offset === null) {
    list.style.removeProperty("--rows-room-above");
    list.style.removeProperty("--rows-min-height");
    return;
  }
  const scrolledBy = Math.max(0, -offset);
  // Too much space would move the button below the rows.
  const buttons = [...list.querySelectorAll<HTMLElement>(":scope > button")];
  const buttonsHeight = buttons.reduce((height, { offsetHeight }) => height + offsetHeight, 0);
  list.style.setProperty("--rows-room-above", `${Math.max(0, offset)}px`);
  list.style.setProperty("--rows-min-height", `calc(100% + ${scrolledBy - buttonsHeight}px)`);
  list.scrollTop = scrolledBy;
}

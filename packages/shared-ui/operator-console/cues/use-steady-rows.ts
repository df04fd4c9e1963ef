import { type RefObject, useLayoutEffect, useRef } from "react";
import { scrollToRow } from "./scroll-to-row";

type SteadyRowsOptions = {
  /** The area above the rows whose notices come and go. */
  readonly notices: RefObject<HTMLElement | null>;
  /** The current cue's place in the whole show. */
  readonly currentIndex: number;
  /** The place of the page's first cue. */
  readonly firstIndex: number;
};

/** How long the list may scroll to a new current cue. */
const STEP_MS = 400;

/**
 * Keeps the rows where they are on the screen while the list itself grows or shrinks at its top. The operator's click
 * may already be on its way when a notice pushes the list down, and would put another cue live.
 */
export function useSteadyRows(
  list: RefObject<HTMLElement | null>,
  { notices, currentIndex, firstIndex }: SteadyRowsOptions,
): void {
  /** Where on the screen the rows begin, in px; null while the console is hidden. */
  const rowsTop = useRef<number | null>(null);
  const steppedAt = useRef(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the rows move anyway
  useLayoutEffect(() => {
    const element = list.current;
    if (!element) return;
    steppedAt.current = performance.now();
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
        // Placing the rows has stopped the list on its way to the current cue.
        if (performance.now() - steppedAt.current < STEP_MS) scrollToCurrentRow(element);
      }
      rowsTop.current = topOfRows(element);
    };
    const accept = () => {
      rowsTop.current = topOfRows(element);
    };
    const listening = new AbortController();
    element.addEventListener("scroll", accept, listening);
    const resized = new ResizeObserver(accept);
    resized.observe(element);
    // Comes before the next click is handled. The browser would report the new sizes only with the next frame.
    const changed = new MutationObserver(hold);
    if (notices.current) {
      changed.observe(notices.current, {
        ...{ subtree: true, childList: true, characterData: true, attributes: true },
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

function topOfRows(list: HTMLElement): number | null {
  if (list.offsetHeight === 0) return null;
  return (
    list.getBoundingClientRect().top + Number.parseFloat(getComputedStyle(list).paddingTop) - list.scrollTop
  );
}

/** Scrolls the first row to `offset` px below the list's top. Room is added where the rows alone can't scroll so far. */
function placeRows(list: HTMLElement, offset: number | null): void {
  if (offset === null) {
    list.style.removeProperty("--rows-room-above");
    list.style.removeProperty("--rows-min-height");
    return;
  }
  const scrolledBy = Math.max(0, -offset);
  list.style.setProperty("--rows-room-above", `${Math.max(0, offset)}px`);
  list.style.setProperty("--rows-min-height", `calc(100% + ${scrolledBy}px)`);
  list.scrollTop = scrolledBy;
}

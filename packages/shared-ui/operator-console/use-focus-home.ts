import { type RefObject, useLayoutEffect } from "react";

/**
 * Focuses `home` whenever nothing else on the page has the focus. Otherwise a screen reader would use the arrow keys
 * for reading, and its reading cursor could move the focus onto any button.
 */
export function useFocusHome(home: RefObject<HTMLElement | null>, isShown: boolean): void {
  useLayoutEffect(() => {
    if (!isShown) return;
    const takeFocus = () => {
      const { activeElement, body } = document;
      if (activeElement === null || activeElement === body) home.current?.focus({ preventScroll: true });
    };
    takeFocus();
    const listening = new AbortController();
    const onFocusOut = ({ relatedTarget }: FocusEvent) => {
      // A closing dialog only restores the focus after this event.
      if (relatedTarget === null) queueMicrotask(takeFocus);
    };
    document.addEventListener("focusout", onFocusOut, listening);
    // A modal dialog prevents focusing the page behind it, so try again when it closes.
    document.addEventListener("close", takeFocus, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [home, isShown]);
}

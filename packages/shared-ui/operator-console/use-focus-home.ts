import { type RefObject, useLayoutEffect } from "react";

/**
 * Focuses `home` whenever nothing else on the page has the focus. Without a focused application, a screen reader keeps
 * the arrow keys for reading, and its reading cursor can move the focus onto any button.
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
      // A closing dialog gives the focus back only after this event.
      if (relatedTarget === null) queueMicrotask(takeFocus);
    };
    document.addEventListener("focusout", onFocusOut, listening);
    // Until then, a modal dialog keeps the focus away from the page, even if none of its controls has it.
    document.addEventListener("close", takeFocus, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [home, isShown]);
}

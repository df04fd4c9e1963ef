/**
 * Focuses `home` whenever nothing else on the page has the focus. Otherwise a screen reader would use the arrow keys
 * for reading, and its reading cursor could move the focus onto any button. Returns a function that ends this.
 */
export function keepFocusAtHome(home: HTMLElement): () => void {
  const takeFocus = () => {
    const { activeElement, body } = document;
    if (activeElement === null || activeElement === body) home.focus({ preventScroll: true });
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
}

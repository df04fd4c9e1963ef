/**
 * A pressed button is often disabled until its work is done, or gone when that has begun. Whoever works with the
 * keyboard finds the focus again: on the same button or the main one of its row, as soon as it can be pressed, and
 * from a menu at once on what opens it.
 */
export function keepFocusIn(area: HTMLElement): void {
  let left: { readonly button: Element; readonly row: Element | null; readonly menu: Element | null } | null =
    null;
  document.addEventListener("focusin", ({ target }) => {
    const button = target instanceof Element && area.contains(target) ? target : null;
    left = button && { button, row: button.closest("li"), menu: button.closest("details") };
  });
  const observer = new MutationObserver(() => {
    if (!left || !isFocusLost()) return;
    const { button, row, menu } = left;
    const places = [button, menu?.querySelector("summary"), row?.querySelector(".split-button button")];
    const place = places.find((candidate) => candidate?.isConnected && !candidate.matches(":disabled"));
    if (place instanceof HTMLElement) place.focus();
  });
  observer.observe(area, { subtree: true, childList: true, attributeFilter: ["disabled"] });
}

function isFocusLost(): boolean {
  const { activeElement } = document;
  return activeElement === null || activeElement === document.body || activeElement.matches(":disabled");
}

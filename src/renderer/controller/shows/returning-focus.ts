/**
 * Restores the keyboard focus when the focused button is disabled or removed, as many are when pressed. The focus
 * returns to the same button as soon as it is enabled. If that isn't possible, it moves to the button that opens the
 * menu, or to the main button of the row.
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

/**
 * Handles Escape in place of the browser, which closes a modal dialog on the second Escape even though the page has
 * refused the first.
 */
export function onDialogEscape(dialog: HTMLDialogElement, leave: () => void): void {
  document.addEventListener("keydown", (event) => {
    if (event.key !== "Escape" || event.defaultPrevented || !dialog.open) return;
    // Of two open dialogs, the one above has the focus.
    const focused = event.target instanceof Element ? event.target.closest("dialog") : null;
    if (focused && focused !== dialog) return;
    event.preventDefault();
    if (!event.repeat) leave();
  });
  dialog.addEventListener("cancel", (event) => {
    event.preventDefault();
    leave();
  });
}

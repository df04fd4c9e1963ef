/**
 * Replaces the browser's handling of Escape, which closes a modal dialog on the second press even if the page has
 * prevented the first.
 */
export function onDialogEscape(dialog: HTMLDialogElement, leave: () => void): void {
  document.addEventListener("keydown", (event) => {
    if (event.key !== "Escape" || event.defaultPrevented || !dialog.open) return;
    // If two dialogs are open, the upper one has the focus.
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

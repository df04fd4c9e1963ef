import type { MouseEvent } from "react";

/** Marks what takes keys for itself, such as a key that is recorded: the page's shortcuts leave them alone. */
export const SHORTCUT_IGNORE = { "data-operator-shortcut-ignore": "true" } as const;

/** Marks a dialog beside which the show goes on: the page's shortcuts work while it is open. */
export const SHORTCUT_PASS = { "data-operator-shortcut-pass": "true" } as const;

/**
 * Takes the focus off a button or checkbox after a mouse click. The next Space is then a blackout, and does not
 * press the same control again. Whoever works by keyboard keeps the focus.
 */
export function releasePointerFocus({ target, detail }: MouseEvent): void {
  if (detail === 0 || !(target instanceof Element)) return;
  const control = target.closest<HTMLElement>("button, input[type=checkbox]");
  if (!control?.parentElement?.closest('[data-operator-shortcut-ignore="true"]')) control?.blur();
}

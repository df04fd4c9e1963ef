import type { MouseEvent } from "react";

/**
 * Attribute for elements that need the keys themselves, such as the recording of a shortcut. The page's shortcuts
 * ignore them.
 */
export const SHORTCUT_IGNORE = { "data-operator-shortcut-ignore": "true" } as const;

/** Attribute for a dialog that is open while the show continues. The page's shortcuts keep working. */
export const SHORTCUT_PASS = { "data-operator-shortcut-pass": "true" } as const;

/**
 * Removes the focus from a button or checkbox after a mouse click, so that the next Space triggers a blackout instead
 * of pressing it again. Keyboard users keep the focus.
 */
export function releasePointerFocus({ target, detail }: MouseEvent): void {
  if (detail === 0 || !(target instanceof Element)) return;
  const control = target.closest<HTMLElement>("button, input[type=checkbox]");
  if (!control?.parentElement?.closest('[data-operator-shortcut-ignore="true"]')) control?.blur();
}

import {
  DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS,
  normalizeProjectionOperatorShortcutBindings,
  type ProjectionOperatorShortcutBindings,
} from "@lanternquill/projection-core/operator/shortcuts";

export const OPERATOR_SHORTCUT_STORAGE_KEY = "lanternquill.riduvedir-edovariru.operator-shortcuts.v1";

/**
 * Keys of actions that bindings saved by earlier versions lack. None so far. Without them, operators would lose their
 * other keys.
 */
const LATER_BINDINGS: Omit<ProjectionOperatorShortcutBindings, "previous" | "next" | "blackout"> = {};

/** Loads the operator's shortcuts from this computer. Returns the defaults if there are none or they are invalid. */
export function loadShortcutBindings(): ProjectionOperatorShortcutBindings {
  try {
    const stored = JSON.parse(localStorage.getItem(OPERATOR_SHORTCUT_STORAGE_KEY) || "null");
    return (
      normalizeProjectionOperatorShortcutBindings({ ...LATER_BINDINGS, ...stored?.bindings }) ??
      DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS
    );
  } catch {
    return DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS;
  }
}

/** Returns false if the bindings couldn't be saved and will be lost after a restart. */
export function storeShortcutBindings(bindings: ProjectionOperatorShortcutBindings): boolean {
  try {
    localStorage.setItem(OPERATOR_SHORTCUT_STORAGE_KEY, JSON.stringify({ schemaVersion: 1, bindings }));
    return true;
  } catch {
    return false;
  }
}

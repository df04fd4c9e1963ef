import {
  DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS,
  normalizeProjectionOperatorShortcutBindings,
  type ProjectionOperatorShortcutBindings,
} from "@lanternquill/projection-core/operator/shortcuts";

export const OPERATOR_SHORTCUT_STORAGE_KEY = "lanternquill.riduvedir-edovariru.operator-shortcuts.v1";

/** The operator's keys, as this computer keeps them; the defaults when it keeps none that are usable. */
export function loadShortcutBindings(): ProjectionOperatorShortcutBindings {
  try {
    const stored = JSON.parse(localStorage.getItem(OPERATOR_SHORTCUT_STORAGE_KEY) || "null");
    return (
      normalizeProjectionOperatorShortcutBindings(stored?.bindings) ??
      DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS
    );
  } catch {
    return DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS;
  }
}

/** False when the bindings will be gone after a restart. */
export function storeShortcutBindings(bindings: ProjectionOperatorShortcutBindings): boolean {
  try {
    localStorage.setItem(OPERATOR_SHORTCUT_STORAGE_KEY, JSON.stringify({ schemaVersion: 1, bindings }));
    return true;
  } catch {
    return false;
  }
}

import { isJsonObject } from "../show-package/json-values";

export type ProjectionOperatorShortcutAction = "previous" | "next" | "blackout";

const NAMED_PROJECTION_OPERATOR_SHORTCUT_CODES = [
  "ArrowLeft",
  "ArrowRight",
  "ArrowUp",
  "ArrowDown",
  "PageUp",
  "PageDown",
  "Home",
  "End",
  "Space",
  "Enter",
] as const;

/** A physical key, named as in the W3C UI Events key codes. */
export type ProjectionOperatorShortcutCode =
  (typeof NAMED_PROJECTION_OPERATOR_SHORTCUT_CODES)[number] | `Key${string}` | `Digit${string}`;

export type ProjectionOperatorShortcutBindings = Readonly<
  Record<ProjectionOperatorShortcutAction, ProjectionOperatorShortcutCode>
>;

export const DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS: ProjectionOperatorShortcutBindings =
  Object.freeze({ previous: "ArrowLeft", next: "ArrowRight", blackout: "Space" });

const SHORTCUT_ACTIONS: readonly ProjectionOperatorShortcutAction[] = ["previous", "next", "blackout"];
const NAMED_CODES: ReadonlySet<string> = new Set(NAMED_PROJECTION_OPERATOR_SHORTCUT_CODES);

export function isSupportedProjectionOperatorShortcutCode(
  code: string,
): code is ProjectionOperatorShortcutCode {
  return NAMED_CODES.has(code) || /^(?:Key[A-Z]|Digit[0-9])$/.test(code);
}

/** The shortcut code of a key event. The key's place on the keyboard wins over the character it types. */
export function normalizeProjectionOperatorShortcutCode(event: {
  readonly code?: string | undefined;
  readonly key?: string | undefined;
}): ProjectionOperatorShortcutCode | null {
  const code = event.code?.trim() ?? "";
  if (isSupportedProjectionOperatorShortcutCode(code)) return code;

  const key = event.key ?? "";
  if (key === " ") return "Space";
  if (/^[A-Za-z]$/.test(key)) return `Key${key.toUpperCase()}`;
  if (/^[0-9]$/.test(key)) return `Digit${key}`;
  return NAMED_CODES.has(key) ? (key as ProjectionOperatorShortcutCode) : null;
}

/** Reads bindings from an untrusted value; null when they are incomplete or one key would do two things. */
export function normalizeProjectionOperatorShortcutBindings(
  value: unknown,
): ProjectionOperatorShortcutBindings | null {
  if (!isJsonObject(value)) return null;
  const { previous, next, blackout } = value;
  if (!isShortcutCode(previous) || !isShortcutCode(next) || !isShortcutCode(blackout)) return null;
  if (new Set([previous, next, blackout]).size !== 3) return null;
  return Object.freeze({ previous, next, blackout });
}

function isShortcutCode(value: unknown): value is ProjectionOperatorShortcutCode {
  return typeof value === "string" && isSupportedProjectionOperatorShortcutCode(value);
}

export type ProjectionOperatorKeyPress = {
  /** The operator's bindings; the defaults hold when absent. */
  readonly bindings?: unknown;
  readonly code?: string | undefined;
  readonly key?: string | undefined;
  readonly repeat: boolean;
  readonly metaKey: boolean;
  readonly ctrlKey: boolean;
  readonly altKey: boolean;
  readonly shiftKey: boolean;
  readonly editableTarget: boolean;
};

export function resolveProjectionOperatorShortcut(
  press: ProjectionOperatorKeyPress,
): ProjectionOperatorShortcutAction | null {
  // A key held down steps once: a repeat would run the captions ahead of the actors.
  if (press.repeat || press.editableTarget) return null;
  if (press.metaKey || press.ctrlKey || press.altKey || press.shiftKey) return null;

  const code = normalizeProjectionOperatorShortcutCode(press);
  const bindings =
    press.bindings === undefined
      ? DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS
      : normalizeProjectionOperatorShortcutBindings(press.bindings);
  if (code === null || bindings === null) return null;
  return SHORTCUT_ACTIONS.find((action) => bindings[action] === code) ?? null;
}

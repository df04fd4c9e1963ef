import { isJsonObject } from "../validation/json-values";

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

/** A physical key, with its code from W3C UI Events. */
export type ProjectionOperatorShortcutCode =
  (typeof NAMED_PROJECTION_OPERATOR_SHORTCUT_CODES)[number] | `Key${string}` | `Digit${string}`;

export type ProjectionOperatorShortcutBindings = Readonly<
  Record<ProjectionOperatorShortcutAction, ProjectionOperatorShortcutCode>
>;

export const DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS: ProjectionOperatorShortcutBindings =
  Object.freeze({ previous: "ArrowLeft", next: "ArrowRight", blackout: "Space" });

/** In the order of the settings. */
export const SHORTCUT_ACTIONS = Object.keys(
  DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS,
) as readonly ProjectionOperatorShortcutAction[];
const NAMED_CODES: ReadonlySet<string> = new Set(NAMED_PROJECTION_OPERATOR_SHORTCUT_CODES);

export function isSupportedProjectionOperatorShortcutCode(
  code: string,
): code is ProjectionOperatorShortcutCode {
  return NAMED_CODES.has(code) || /^(?:Key[A-Z]|Digit[0-9])$/.test(code);
}

/** Returns the shortcut code of a key event. The physical key takes precedence over the character. */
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

/** Validates key bindings. Returns null if one is missing or a key has two actions. */
export function normalizeProjectionOperatorShortcutBindings(
  value: unknown,
): ProjectionOperatorShortcutBindings | null {
  if (!isJsonObject(value)) return null;
  const codes = SHORTCUT_ACTIONS.map((action) => value[action]);
  if (!codes.every(isShortcutCode) || new Set(codes).size < codes.length) return null;
  const bindings = Object.fromEntries(SHORTCUT_ACTIONS.map((action, index) => [action, codes[index]]));
  return Object.freeze(bindings as ProjectionOperatorShortcutBindings);
}

function isShortcutCode(value: unknown): value is ProjectionOperatorShortcutCode {
  return typeof value === "string" && isSupportedProjectionOperatorShortcutCode(value);
}

export type ProjectionOperatorKeyPress = {
  /** Key bindings of the operator. Undefined for the defaults. */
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
  // Holding a key only steps once. Repeating it would run ahead of the actors.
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

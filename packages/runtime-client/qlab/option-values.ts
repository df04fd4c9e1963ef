import { type QlabTextAlignment, QlabTextAlignmentSchema } from "./record-fields";

// Options come from dialogs and stored settings. Unusable values are replaced by defaults. The result must be the
// same on every computer, because packs are compared as text.

export const DEFAULT_QLAB_LAYER = 900;
export const DEFAULT_TEXT_ALIGNMENT: QlabTextAlignment = "center";

const LAYER = { min: 1, max: 9999 };

/** Anything but a text becomes an empty one. */
export function trimmedText(value: unknown): string {
  return typeof value === "string" ? value.trim() : "";
}

export function textOrNull(value: unknown): string | null {
  return trimmedText(value) || null;
}

/** Trimmed, in order of first appearance. */
export function uniqueTexts(values: readonly unknown[]): readonly string[] {
  return [...new Set(values.map(trimmedText))].filter((text) => text !== "");
}

export function choiceOf<Choice extends string>(
  value: unknown,
  choices: readonly Choice[],
  fallback: Choice,
): Choice {
  const text = trimmedText(value);
  return choices.find((choice) => choice === text) ?? fallback;
}

/** Unlike other choices, an alignment may be in upper case. */
export function alignmentOf(value: unknown): QlabTextAlignment {
  return choiceOf(trimmedText(value).toLowerCase(), QlabTextAlignmentSchema.options, DEFAULT_TEXT_ALIGNMENT);
}

/** Reads the number at the start of a text: "12px" becomes 12. */
export function layerOf(value: unknown): number {
  const layer = typeof value === "string" ? Number.parseInt(value.trim(), 10) : value;
  if (typeof layer !== "number" || !Number.isFinite(layer)) return DEFAULT_QLAB_LAYER;
  return Math.min(LAYER.max, Math.max(LAYER.min, Math.trunc(layer)));
}

import { PROJECTION_SETUP_LIMITS } from "@lanternquill/projection-core/settings/output-setup";
import { withLatinDigits } from "@lanternquill/texts/latin-digits";

const MAX_SCREEN_SIDE_PX = 9999;
/** Limit of the editor. Presets may contain larger offsets. */
const MAX_OFFSET_PERCENT = 20;

export function clampBetween(
  value: number,
  { min, max }: { readonly min: number; readonly max: number },
): number {
  return Math.min(max, Math.max(min, value));
}

/** Parses the number that the operator typed. Returns undefined if it isn't one. */
export function typedNumber(text: string): number | undefined {
  const number = Number(withLatinDigits(text));
  return text.trim() !== "" && Number.isFinite(number) ? number : undefined;
}

export function clampPercent(value: number): number {
  return clampBetween(value, { min: -MAX_OFFSET_PERCENT, max: MAX_OFFSET_PERCENT });
}

export function clampMaxLines(value: number): number {
  return clampBetween(Math.round(value), PROJECTION_SETUP_LIMITS.maxLines);
}

/** Formats the width or height of a screen as stored, in whole pixels. */
export function normalizeScreenDimension(text: string, fallback: string): string {
  const side = typedNumber(text);
  if (side === undefined || side <= 0) return fallback;
  return String(clampBetween(Math.round(side), { min: 1, max: MAX_SCREEN_SIDE_PX }));
}

const HEX_COLOR = /^#[0-9a-f]{6}$/i;

/** Returns the colour as six hex digits, or null if it is invalid. */
export function normalizeProjectionSettingsColor(value: string): string | null {
  return HEX_COLOR.test(value) ? value.toLowerCase() : null;
}

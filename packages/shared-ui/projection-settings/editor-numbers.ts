import { PROJECTION_SETUP_LIMITS } from "@lanternquill/projection-core/settings/output-setup";

/** px */
const LONGEST_SCREEN_SIDE = 9999;
/** The editor moves captions no further, although a preset may. */
const FURTHEST_NUDGE_PERCENT = 20;

export function clampBetween(
  value: number,
  { min, max }: { readonly min: number; readonly max: number },
): number {
  return Math.min(max, Math.max(min, value));
}

// Arabic and Persian keyboards have digits of their own.
const ARABIC_DIGIT = /[\u0660-\u0669\u06f0-\u06f9]/g;

/** What the operator typed; undefined for anything but a number. */
export function typedNumber(text: string): number | undefined {
  // Full-width digits, as Japanese and Chinese keyboards type them, become usual ones.
  const number = Number(
    text.normalize("NFKC").replace(ARABIC_DIGIT, (digit) => String(digit.charCodeAt(0) & 0xf)),
  );
  return text.trim() !== "" && Number.isFinite(number) ? number : undefined;
}

export function clampPercent(value: number): number {
  return clampBetween(value, { min: -FURTHEST_NUDGE_PERCENT, max: FURTHEST_NUDGE_PERCENT });
}

export function clampMaxLines(value: number): number {
  return clampBetween(Math.round(value), PROJECTION_SETUP_LIMITS.maxLines);
}

/** One side of a screen in whole pixels, as it is stored. */
export function normalizeScreenDimension(text: string, fallback: string): string {
  const side = typedNumber(text);
  if (side === undefined || side <= 0) return fallback;
  return String(clampBetween(Math.round(side), { min: 1, max: LONGEST_SCREEN_SIDE }));
}

const HEX_COLOR = /^#[0-9a-f]{6}$/i;

/** Null for what is no colour of six digits. */
export function normalizeProjectionSettingsColor(value: string): string | null {
  return HEX_COLOR.test(value) ? value.toLowerCase() : null;
}

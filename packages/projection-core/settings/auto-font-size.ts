import {
  type ProjectionOutputShape,
  resolveProjectionOutputDimensions,
  resolveProjectionOutputProfileOption,
} from "./output-profile";
import type { ProjectionPreset } from "./preset-schema";
import { PROJECTION_SETUP_LIMITS } from "./setup-limits";

/**
 * Minimum readable font size for the preview in the settings editor, in px. The size applied to an LED strip has a
 * higher minimum.
 */
export const PROJECTION_AUTO_FIT_READABLE_FLOOR = { standard: 50, ledStrip: 28 } as const;

// In px. Larger captions would distract from the stage, however short they are.
const PROJECTION_AUTO_FIT_MAX_FONT_SIZE: Readonly<Record<ProjectionPreset["outputProfile"], number>> = {
  "16:9": 78,
  "4:3": 76,
  ultrawide: 72,
  "led-strip": 44,
  custom: 70,
};

export function projectionAutoFitReadableFloor(outputProfile: string | null | undefined): number {
  return resolveProjectionOutputProfileOption(outputProfile).value === "led-strip"
    ? PROJECTION_AUTO_FIT_READABLE_FLOOR.ledStrip
    : PROJECTION_AUTO_FIT_READABLE_FLOOR.standard;
}

// A lookup table for UTF-16 code units, because the operator waits while up to 100,000 cues are measured.
const LETTER_UNITS = new Float64Array(0x10000).fill(0.55);
for (const letter of "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789") LETTER_UNITS[letter.charCodeAt(0)] = 0.65;
for (const letter of " .,;:'\"!?()[]-") LETTER_UNITS[letter.charCodeAt(0)] = 0.35;
LETTER_UNITS.fill(1, 0x3400, 0xa000).fill(1, 0xf900, 0xfb00);
// Some letters, such as emoji, consist of two code units. Only the first one counts.
LETTER_UNITS.fill(0, 0xdc00, 0xe000);

// Only matches spaces that must change. Most texts have none, so no new string is created for them.
const UNEVEN_SPACE = /\s{2,}|[^\S ]/g;

/** Estimates the width of a text without fonts. The unit is the width of a CJK ideograph. */
export function projectionTextVisualUnits(text: string): number {
  const line = text.replace(UNEVEN_SPACE, " ");
  let units = 0;
  for (let index = 0; index < line.length; index += 1) units += LETTER_UNITS[line.charCodeAt(index)] ?? 0;
  return units;
}

export function measureProjectionCueVisualUnits(texts: readonly string[]): number {
  return texts.reduce((widest, text) => Math.max(widest, projectionTextVisualUnits(text)), 0);
}

/**
 * Returns the index of the widest cue, the first one if several are equal, or 0 if there is none. Each cue is a list of
 * its texts.
 */
export function findProjectionLongestCueIndex(cues: readonly (readonly string[])[]): number {
  let longestIndex = 0;
  let longestUnits = -1;
  for (const [index, texts] of cues.entries()) {
    const units = measureProjectionCueVisualUnits(texts);
    if (units > longestUnits) {
      longestIndex = index;
      longestUnits = units;
    }
  }
  return longestIndex;
}

export type ProjectionAutoFitInput = ProjectionOutputShape &
  Pick<ProjectionPreset, "safeAreaPercent" | "maxWidthPercent" | "maxLines" | "lineHeight"> & {
    readonly longestCueVisualUnits: number;
  };

/** Returns the largest font size, in whole px, at which the longest cue should fit the output. */
export function calculateProjectionAutoFitFontSize(input: ProjectionAutoFitInput): number {
  const profile = resolveProjectionOutputProfileOption(input.outputProfile);
  const canvas = resolveProjectionOutputDimensions(input);
  const safeAreaPercent = boundedProjectionNumber(input.safeAreaPercent, 0, profile.defaults.safeAreaPercent);
  const maxWidthPercent = boundedProjectionNumber(input.maxWidthPercent, 1, profile.defaults.maxWidthPercent);
  const maxLines = boundedProjectionNumber(input.maxLines, 1, profile.defaults.maxLines);
  const lineHeight = boundedProjectionNumber(input.lineHeight, 0.1, 1.2);
  const units = Math.max(1, boundedProjectionNumber(input.longestCueVisualUnits, 0, 1));

  const safeShare = 1 - (2 * safeAreaPercent) / 100;
  const widthFit = (canvas.width * safeShare * (maxWidthPercent / 100) * maxLines) / units;
  // Share of the height for captions: most of an LED strip, but only a part of a whole picture.
  const bandShare = profile.value === "led-strip" ? 0.72 : 0.25;
  const heightFit = (canvas.height * safeShare * bandShare) / (maxLines * lineHeight);

  const fontSizePx = Math.floor(
    Math.min(widthFit, heightFit, PROJECTION_AUTO_FIT_MAX_FONT_SIZE[profile.value]),
  );
  const { min, max } = PROJECTION_SETUP_LIMITS.fontSizePx;
  return Math.min(max, Math.max(min, fontSizePx));
}

// Invalid values are possible, because the editor calls this while the operator is typing.
function boundedProjectionNumber(value: unknown, min: number, fallback: number): number {
  return typeof value === "number" && Number.isFinite(value) && value >= min ? value : fallback;
}

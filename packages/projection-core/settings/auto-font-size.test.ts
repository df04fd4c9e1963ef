/*
 * Fixes the expected numbers for fitting cue text to a screen: the width of a text in visual
 * units, the choice of the longest cue, and the resulting font size in pixels. Profile defaults
 * come from the real output profiles, so a change to those can shift the sizes expected here.
 */
import { expect, test } from "vitest";
import {
  calculateProjectionAutoFitFontSize,
  findProjectionLongestCueIndex,
  type ProjectionAutoFitInput,
  projectionTextVisualUnits,
} from "./auto-font-size";
import { resolveProjectionOutputProfileOption } from "./output-profile";

test.each([
  { text: "", units: 0 },
  { text: "  ", units: 0.35 },
  { text: "A\r\n\nB", units: 1.65 },
  { text: "Hello, world!", units: 6.65 },
  { text: "你好，世界", units: 4.55 },
  { text: "안녕하", units: 1.65 },
  { text: "🎭", units: 0.55 },
])('measures "$text" as $units', ({ text, units }) => {
  // Sums of decimal fractions such as 0.55 aren't exact in binary floating point, hence the
  // tolerance.
  expect(projectionTextVisualUnits(text)).toBeCloseTo(units, 10);
});

// The third cue has more text in total, yet index 1 is expected: the longest single line counts,
// and the first of equals wins.
test.each([
  { cues: [["ab"], ["abcd"], ["x", "abcd"]], index: 1 },
  { cues: [[], []], index: 0 },
  { cues: [], index: 0 },
])("finds the longest cue of $cues", ({ cues, index }) => {
  expect(findProjectionLongestCueIndex(cues)).toBe(index);
});

/**
 * Later spreads win: `changes` overrides the fixed values, which override the profile's defaults.
 */
const fitInput = (
  outputProfile: string,
  longestCueVisualUnits: number,
  changes: Partial<ProjectionAutoFitInput> = {},
): ProjectionAutoFitInput => ({
  ...resolveProjectionOutputProfileOption(outputProfile).defaults,
  outputProfile,
  customScreenWidth: "1280",
  customScreenHeight: "720",
  lineHeight: 1.2,
  longestCueVisualUnits,
  ...changes,
});

test.each([
  { name: "the width of the longest cue", input: fitInput("16:9", 40), fontSizePx: 67 },
  { name: "the maximum size on an LED strip", input: fitInput("led-strip", 40), fontSizePx: 44 },
  { name: "a custom canvas", input: fitInput("custom", 30), fontSizePx: 57 },
  { name: "the maximum size if no cue was measured", input: fitInput("16:9", Number.NaN), fontSizePx: 78 },
  {
    name: "the profile's width if there is no custom one",
    input: fitInput("16:9", 40, { maxWidthPercent: 0 }),
    fontSizePx: 67,
  },
  {
    name: "the minimum size if the safe area leaves no space",
    input: fitInput("16:9", 1, { safeAreaPercent: 50 }),
    fontSizePx: 18,
  },
])("uses $name", ({ input, fontSizePx }) => {
  expect(calculateProjectionAutoFitFontSize(input)).toBe(fontSizePx);
});

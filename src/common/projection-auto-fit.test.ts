/*
 * Tests the automatic caption size of an output: the size that fits the longest cue, raised to a
 * readable minimum where necessary. The first table also covers the unraised size and the request
 * to edit the cue, the second the limits at both ends for various canvases.
 */
import {
  applyProjectionOutputProfileDefaults,
  DEFAULT_PROJECTION_SETUP_STATE,
} from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { expect, test } from "vitest";
import { calculateNativeProjectionAutoFit } from "./projection-auto-fit";

// The minimum is 50 px on 16:9 and 40 px on an LED strip. With 80 units, 16:9 would need 33 px, so
// 50 is applied and the cue needs editing, while 41 px on the strip is just enough.
test.each([
  { outputProfile: "16:9", units: 80, applied: 50, raw: 33, requiresCueEdit: true },
  { outputProfile: "16:9", units: 40, applied: 67, raw: 67, requiresCueEdit: false },
  { outputProfile: "led-strip", units: 80, applied: 41, raw: 41, requiresCueEdit: false },
  { outputProfile: "led-strip", units: 120, applied: 40, raw: 27, requiresCueEdit: true },
])("uses $applied px on $outputProfile with a cue of $units units", ({ outputProfile, units, ...result }) => {
  const settings = applyProjectionOutputProfileDefaults(
    { preset: { ...DEFAULT_PROJECTION_PRESET, lineHeight: 1.2 }, setup: DEFAULT_PROJECTION_SETUP_STATE },
    outputProfile,
  );
  expect(calculateNativeProjectionAutoFit(settings, units)).toEqual({
    fontSizePx: result.applied,
    rawFontSizePx: result.raw,
    requiresCueEdit: result.requiresCueEdit,
  });
});

// The minimum follows the canvas: 1280 / 1920 of 50 px gives 33, and 3840 x 2160 doubles it to
// 100. At a height of 96, two lines must fit, which lowers it to 40.
test.each([
  { outputProfile: "4:3", size: ["", ""], floor: 50, largest: 76 },
  { outputProfile: "custom", size: ["1280", "800"], floor: 33, largest: 70 },
  { outputProfile: "custom", size: ["3840", "2160"], floor: 100, largest: 140 },
  { outputProfile: "custom", size: ["1920", "96"], floor: 40, largest: 40 },
  { outputProfile: "ultrawide", size: ["", ""], floor: 50, largest: 72 },
] as const)(
  "captions on $outputProfile $size are readable, however long the longest one is",
  ({ outputProfile, size: [customScreenWidth, customScreenHeight], floor, largest }) => {
    const { preset, setup } = applyProjectionOutputProfileDefaults(
      { preset: { ...DEFAULT_PROJECTION_PRESET, lineHeight: 1 }, setup: DEFAULT_PROJECTION_SETUP_STATE },
      outputProfile,
    );
    const settings = { preset, setup: { ...setup, customScreenWidth, customScreenHeight } };
    // A cue of 1000 units forces the minimum, and one of a single unit reaches the largest size.
    const sizeFor = (units: number) => calculateNativeProjectionAutoFit(settings, units).fontSizePx;
    expect([sizeFor(1000), sizeFor(1)]).toEqual([floor, largest]);
  },
);

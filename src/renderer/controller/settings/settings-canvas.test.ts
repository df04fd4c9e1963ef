/*
 * Checks the scale for page widths: 1100 gives (1100 - 40) / 1280 = 0.828125, cut to 0.828.
 */
import { expect, test } from "vitest";
import { settingsCanvasScale } from "./settings-canvas";

test.each([
  { pageWidth: 1320, scale: 1 },
  { pageWidth: 1100, scale: 0.828 },
  { pageWidth: 1920, scale: 1.125 },
  { pageWidth: 30, scale: 0 },
])("on a page of $pageWidth px, the editor's scale is $scale", ({ pageWidth, scale }) => {
  expect(settingsCanvasScale(pageWidth)).toBe(scale);
});

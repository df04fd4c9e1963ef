/*
 * Checks how a canvas size is chosen, which geometry comes with a new screen shape, and which look
 * is reported as effective. The tests start from the default preset and setup.
 */
import { expect, test } from "vitest";
import {
  applyProjectionOutputProfileDefaults,
  DEFAULT_PROJECTION_SETUP_STATE,
  presentProjectionSettings,
  resolveProjectionOutputDimensions,
} from "./output-setup";
import { DEFAULT_PROJECTION_PRESET } from "./preset";

/**
 * Shared by the tests, so they spread it into new objects and don't change it.
 */
const settings = { preset: DEFAULT_PROJECTION_PRESET, setup: DEFAULT_PROJECTION_SETUP_STATE };

// Covers a usable custom size, a half-filled one, zeros, a fixed shape that ignores the typed
// size, and an unknown shape that ends up as 16:9.
test.each([
  { outputProfile: "custom", typed: ["1280", "720"], canvas: { width: 1280, height: 720 } },
  { outputProfile: "custom", typed: ["", "1080"], canvas: { width: 1920, height: 1080 } },
  { outputProfile: "custom", typed: ["0", "0"], canvas: { width: 1920, height: 1080 } },
  { outputProfile: "4:3", typed: ["3000", "3000"], canvas: { width: 1600, height: 1200 } },
  { outputProfile: "round", typed: ["3000", "3000"], canvas: { width: 1920, height: 1080 } },
] as const)("the canvas of $outputProfile with $typed is $canvas", ({ outputProfile, typed, canvas }) => {
  const [customScreenWidth, customScreenHeight] = typed;
  expect(resolveProjectionOutputDimensions({ outputProfile, customScreenWidth, customScreenHeight })).toEqual(
    canvas,
  );
});

test("a new screen shape sets its geometry and keeps the look", () => {
  // The anchor and the line count aren't listed, because the LED strip's "middle" and 2 equal the
  // default preset's values.
  expect(applyProjectionOutputProfileDefaults(settings, "led-strip")).toEqual({
    preset: { ...settings.preset, outputProfile: "led-strip", safeAreaPercent: 4, maxWidthPercent: 94 },
    setup: { ...settings.setup, customScreenWidth: "1920", customScreenHeight: "240" },
  });
});

test("shows the shadow and outline of the setup instead of the preset's", () => {
  const presentation = presentProjectionSettings({
    preset: { ...settings.preset, showCharacterNames: false, outline: false },
    setup: { ...settings.setup, outlineMode: "medium" },
  });
  // The soft shadow comes from the default setup. The outline is "medium" although the preset
  // turns it off.
  expect(presentation.effective).toEqual({
    characterNamesMode: "hide",
    outlineMode: "medium",
    shadowMode: "soft",
  });
});

/*
 * Checks what a projection window and the operator's controller are told about the outputs. The
 * snapshot describes one output for its window, and the two other functions prepare the list of
 * outputs and the state for the controller. The tests share the default black output and replace
 * single fields of it.
 */
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { expect, test } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { buildDefaultConfiguredOutputModel } from "./output-models";
import {
  buildProjectionOutputSnapshot,
  presentControllerProjectionOutputs,
  presentControllerProjectionState,
} from "./output-snapshot";

const output = buildDefaultConfiguredOutputModel();
const input = {
  outputId: "main",
  displayId: "2",
  outputs: [output],
  locale: "de",
  revision: 7,
  quickControlsEnabled: true,
  showLive: true,
} as const;

test("contains the canvas, the visible font size and the settings of the toolbar", () => {
  // The two values are changed in different places: the offset in the saved settings, and the font
  // size in the model. The toolbar has to show the size that is drawn, which safe mode can make
  // different from the saved one.
  const edited = replaceAt(output, "settings.setup.offsetYPercent", -4);
  const snapshot = buildProjectionOutputSnapshot({
    ...input,
    outputs: [replaceAt(edited, "model.visual.fontSizePx", 72)],
  });
  expect(snapshot).toMatchObject({
    revision: 7,
    sourceWidth: 1920,
    sourceHeight: 1080,
    quickControls: { fontSizePx: 72, offsetYPercent: -4, liveLocked: true },
  });
});

test("an output with an invalid saved canvas uses that of its profile", () => {
  const custom = replaceAt(output, "settings.preset.outputProfile", "custom");
  const sized = (width: string) =>
    buildProjectionOutputSnapshot({
      ...input,
      outputs: [
        replaceAt(
          replaceAt(custom, "settings.setup.customScreenWidth", width),
          "settings.setup.customScreenHeight",
          "600",
        ),
      ],
    });
  // A side of 16,384 pixels is still allowed, and one more is not. The fallback drops both custom
  // sides, so the valid height of 600 is lost as well.
  expect(sized("16384")).toMatchObject({ sourceWidth: 16_384, sourceHeight: 600 });
  expect(sized("16385")).toMatchObject({ sourceWidth: 1920, sourceHeight: 1080 });
});

test("throws for an output that the package doesn't have", () => {
  expect(() => buildProjectionOutputSnapshot({ ...input, outputId: "screen-c" })).toThrow("absent");
});

test("lists each output of the show with the state of its window", () => {
  const window = { open: true, displayId: "2", recovery: "output_reopened_black" } as const;
  const given = {
    outputs: [output, { ...output, outputId: "screen-b" as const }],
    viewportFit: (outputId: string) => (outputId === "main" ? "overflow" : "pending"),
  };
  // Windows are matched by output id, not by position. Screen-c has a window but isn't in the
  // show, so it is left out. Screen-b has none and is listed as closed.
  const entries = presentControllerProjectionOutputs({
    ...given,
    runtime: [
      { outputId: "screen-c", ...window },
      { outputId: "main", ...window },
    ],
  });
  expect(entries).toEqual([
    { ...output, ...window, viewportFit: "overflow" },
    {
      ...output,
      outputId: "screen-b",
      open: false,
      displayId: null,
      recovery: "none",
      viewportFit: "pending",
    },
  ]);
});

// Each case switches off the strongest option of the one before, which gives the order blackout,
// standby, test card, cue.
test.each([
  { on: ["blackoutActive", "standbyActive", "testCardActive"], presentation: "blackout" },
  { on: ["standbyActive", "testCardActive"], presentation: "standby" },
  { on: ["testCardActive"], presentation: "test_card" },
  { on: [], presentation: "cue" },
])("with $on active, the presentation is $presentation", ({ on, presentation }) => {
  const state = {
    ...createInitialProjectionV1State(),
    ...Object.fromEntries(on.map((field) => [field, true])),
  };
  expect(presentControllerProjectionState(state).presentation).toBe(presentation);
});

import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { expect, test } from "vitest";
import { outputRuntime, rendererModel } from "../../../../../tests/builders/snapshots";
import { previewPicture, previewWarning } from "./preview-picture";

const output = outputRuntime();
const {
  outputId,
  settings: { preset, setup },
} = output;

test("shows a new look at once, with a size that fits the preview", () => {
  const settings = { outputId, preset: { ...preset, textColor: "#f8e9a1", fontSizePx: 90 }, setup };
  const model = { ...rendererModel(), text: "" };
  expect(previewPicture({ output, settings }, model)).toMatchObject({
    text: "[missing de]",
    visual: { textColor: "#f8e9a1", fontSizePx: model.visual.fontSizePx },
  });
  expect(previewPicture({ output, settings }, undefined)).toMatchObject({ text: "", roleLabel: null });
});

type WarningCase = {
  readonly name: string;
  readonly preset?: Partial<typeof preset>;
  readonly setup?: Partial<typeof setup>;
  readonly longCueCount?: number;
  readonly warning: string | null;
};

test.each<WarningCase>([
  { name: "a size set by the operator", warning: "text below 50px may be hard to read." },
  { name: "the same size on an LED strip", preset: { outputProfile: "led-strip" }, warning: null },
  {
    name: "the same size on a 4:3 projector",
    preset: { outputProfile: "4:3" },
    warning: "text below 50px may be hard to read.",
  },
  { name: "the same size if it is automatic", setup: { fontSizeMode: "auto" }, warning: null },
  { name: "the same size without safe mode", setup: { bestModeEnabled: false }, warning: null },
  {
    name: "a cue that is too long",
    longCueCount: 11,
    warning: "some cues are too long. Split the cue or turn Safe Mode off. Too long: 11.",
  },
])("warning at 48 px for $name: $warning", ({ longCueCount = 0, warning, ...changes }) => {
  const settings = {
    outputId,
    preset: { ...preset, fontSizePx: 48, ...changes.preset },
    setup: { ...setup, fontSizeMode: "manual" as const, ...changes.setup },
  };
  const copy = getDozCopy("en").projectionV1.projectionSetup;
  expect(previewWarning({ settings }, longCueCount, copy)).toBe(warning);
});

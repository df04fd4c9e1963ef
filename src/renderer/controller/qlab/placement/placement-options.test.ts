/*
 * Tests how the designer's choices become one output per language, with its Stage, layer, position
 * and look. The first test compares the placement fields and validates the result against the
 * schema, and the second covers styles.
 */
import { QlabAuthoringOptionsSchema } from "@lanternquill/runtime-client/qlab/authoring-options";
import { expect, test } from "vitest";
import { defaultStyle } from "../display/display-settings";
import { FIRST_CHOICES, type PlacementChoices } from "./placement-choices";
import { buildPlacementOptions } from "./placement-options";

/**
 * The spaces are deliberate: " Wall " has to be trimmed, and a blank name has to become null.
 */
const stages = { stage: " Wall ", extraStages: ["Left", " "] };

test.each<{
  readonly name: string;
  readonly choices: Partial<PlacementChoices>;
  readonly extras: readonly string[];
  /**
   * Language, Stage name, layer and caption position, in the order in which the test extracts
   * them.
   */
  readonly outputs: readonly (readonly [string, string | null, number, string])[];
}>([
  {
    name: "one language in the middle",
    choices: { layer: 12 },
    extras: ["", ""],
    outputs: [["en", "Wall", 12, "middle_center"]],
  },
  {
    name: "three languages on one Stage, below the highest layer",
    choices: { layer: 9999 },
    extras: ["de", "fr"],
    outputs: [
      ["en", "Wall", 9997, "top_center"],
      ["de", "Wall", 9998, "middle_center"],
      ["fr", "Wall", 9999, "bottom_center"],
    ],
  },
  {
    name: "languages on Stages of their own, one of them without a name",
    choices: { routing: "separate_screens" },
    extras: ["", "fr"],
    outputs: [
      ["en", "Wall", 1, "top_center"],
      ["fr", null, 2, "bottom_center"],
    ],
  },
  {
    name: "no Stage at all",
    choices: { unpatched: true, layer: 2.4 },
    extras: ["de", ""],
    outputs: [
      ["en", null, 2, "top_center"],
      ["de", null, 3, "bottom_center"],
    ],
  },
])("places $name", ({ choices, extras, outputs }) => {
  // Later spreads win, so each case overrides the shared Stages and defaults. Layers count up from
  // the chosen one, but 9999 with three languages starts at 9997 to end at 9999. A layer of 2.4 is
  // rounded to 2.
  const options = buildPlacementOptions({ ...FIRST_CHOICES, ...stages, ...choices }, "en", extras);
  expect(
    options.projectionOutputs?.map(({ language, qlabStageName, qlabLayer, captionPosition }) => [
      language,
      qlabStageName,
      qlabLayer,
      captionPosition,
    ]),
  ).toEqual(outputs);
  // The schema has to accept the options and leave them unchanged.
  expect(QlabAuthoringOptionsSchema.parse(options)).toEqual(options);
});

test("gives each language the look that was chosen for it", () => {
  const german = { ...defaultStyle(0, 1), fontSize: 40, textAlignment: "left" } as const;
  const choices = { ...FIRST_CHOICES, displaySettings: new Map([["de", german]]) };
  const { projectionOutputs } = buildPlacementOptions(choices, "en", ["de"]);
  // English has no entry in the map and gets the default look, while German gets its own size and
  // alignment.
  expect(projectionOutputs).toMatchObject([
    { textAlignment: "center", displayStyle: { fontSize: 72, verticalPercent: 25 } },
    { textAlignment: "left", displayStyle: { fontSize: 40, verticalPercent: 50 } },
  ]);
});

/*
 * Tests how extra languages are cleaned up for a show, and how Stages follow their languages when
 * the choice of languages changes.
 */
import { expect, test } from "vitest";
import {
  FIRST_CHOICES,
  normalizeAdditionalLanguages,
  type PlacementChoices,
  withDisplay,
} from "./placement-choices";

test.each([
  { values: ["de", "fr"], kept: ["de", "fr"] },
  { values: ["en", "fr"], kept: ["", "fr"] },
  { values: ["fr", "fr"], kept: ["fr", ""] },
  { values: ["it", "de"], kept: ["", "de"] },
])(
  "with the extra languages $values, a show in English, German and French uses $kept",
  ({ values, kept }) => {
    // Removed languages leave an empty text, so the others don't move up. In `["fr", "fr"]`, the
    // second is dropped because the first occurrence is at position 0.
    expect(normalizeAdditionalLanguages(values, "en", ["en", "de", "fr"])).toEqual(kept);
  },
);

const threeScreens: PlacementChoices = {
  ...FIRST_CHOICES,
  language: "en",
  extraLanguages: ["de", "fr"],
  routing: "separate_screens",
  stage: "Wall",
  extraStages: ["Left", "Right"],
};

test.each<{
  readonly name: string;
  readonly chosen: readonly string[];
  readonly routing?: PlacementChoices["routing"];
  readonly stages: readonly string[];
}>([
  { name: "without the middle one", chosen: ["en", "fr"], stages: ["Wall", "Right", "Left"] },
  { name: "with another one in the middle", chosen: ["en", "it", "fr"], stages: ["Wall", "Left", "Right"] },
  { name: "in another order", chosen: ["fr", "en"], stages: ["Right", "Wall", "Left"] },
  {
    name: "all on one Stage, which stays",
    chosen: ["fr", "de"],
    routing: "same_screen",
    stages: ["Wall", "Left", "Right"],
  },
])("every language keeps its screen: $name", ({ chosen, stages, routing = "separate_screens" }) => {
  // Without "de", "en" and "fr" keep Wall and Right, and the freed Left goes to the empty third
  // place. On one shared Stage, only the extra Stages are rearranged, so Wall stays first.
  const { stage, extraStages } = withDisplay({ ...threeScreens, routing }, chosen, new Map());
  expect([stage, ...extraStages]).toEqual(stages);
});

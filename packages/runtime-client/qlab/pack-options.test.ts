/*
 * Checks how loosely typed authoring options become complete pack options, and how those become
 * outputs with a stage and a position. Most tests send a small partial input through `resolve`,
 * and often on through `outputsOf`, so the defaults fill in whatever a case leaves out. The
 * resulting outputs then feed the checks for routing rules and for captions that cover each other.
 * Default display styles and their repair are covered at the end.
 */
import { expect, test } from "vitest";
import {
  buildDefaultQlabAuthoringOptions,
  buildDefaultQlabDisplayStyle,
  findQlabProjectionPlacementConflicts,
  findQlabProjectionRoutingViolation,
  normalizeQlabDisplayStyle,
  resolveLegacyQlabLanguages,
  resolveQlabProjectionOutputs,
  resolveQlabProjectionPackOptions,
} from "./pack-options";

/**
 * The script's language has spaces around it and isn't the first available one. A result of "de"
 * therefore shows both that it is trimmed and that it is preferred to "fr".
 */
const resolve = (input?: unknown, availableLanguages: readonly string[] = ["fr", "de", "en"]) =>
  resolveQlabProjectionPackOptions({ input, scriptMasterLanguage: " de ", availableLanguages });

const outputsOf = (input: unknown) => resolveQlabProjectionOutputs(resolve(input));

test("the default is one caption in the middle, in the language of the script", () => {
  const options = resolve();
  expect(options).toEqual({
    languageLayout: "single",
    primaryLanguage: "de",
    secondaryLanguage: null,
    stageDirectionMode: "skip",
    blackoutMode: "skip",
    standbyMode: "skip",
    testCardMode: "skip",
    cueNumberMode: "preserve",
    cueNumberPrefix: null,
    qlabStageName: null,
    qlabLayer: 900,
    textAlignment: "center",
    captionPosition: "middle_center",
    showSpeakerName: false,
    projectionRoutingMode: "same_screen",
    projectionOutputs: [],
  });
  // Without any listed outputs, a single one is built from the options themselves. It has no
  // display style, so `translationX` is absent and `translationY` is the 0 of "middle_center".
  expect(resolveQlabProjectionOutputs(options)).toEqual([
    {
      id: "projection-1",
      language: "de",
      label: null,
      qlab: {
        stageName: null,
        layer: 900,
        textAlignment: "center",
        captionPosition: "middle_center",
        translationY: 0,
      },
    },
  ]);
});

test("the options of a prepared show stay the same as the cloud's", () => {
  // The prepared options set no `captionPosition` at the top level, so the default "middle_center"
  // appears here, although their only output is at the bottom.
  expect(resolve(buildDefaultQlabAuthoringOptions("ja"))).toMatchObject({
    languageLayout: "projection_outputs",
    cueNumberMode: "preserve",
    stageDirectionMode: "text",
    qlabLayer: 1,
    captionPosition: "middle_center",
  });
  // The output's own "bottom_center" decides the position, hence -320.
  expect(outputsOf(buildDefaultQlabAuthoringOptions("ja"))).toEqual([
    {
      id: "output-1",
      language: "ja",
      label: null,
      qlab: {
        stageName: null,
        layer: 1,
        textAlignment: "center",
        captionPosition: "bottom_center",
        translationY: -320,
      },
    },
  ]);
});

// A second language without a layout selects "bilingual_stacked". The layout "projection_outputs"
// without outputs falls back to the primary language alone. Listed outputs override even an
// explicit "single", and "en " counts as a repeat of "en".
test.each([
  [
    { languageLayout: "multilingual_stacked", primaryLanguage: "en", secondaryLanguage: "fr" },
    ["en", "fr", "de"],
  ],
  [{ secondaryLanguage: "en" }, ["de", "en"]],
  [{ languageLayout: "projection_outputs" }, ["de"]],
  [{ languageLayout: "single", projectionOutputs: [{ language: "en" }, { language: "en " }] }, ["en"]],
])("the options %j result in the languages %j", (input, languages) => {
  expect(resolveLegacyQlabLanguages(["fr", "de", "en"], resolve(input))).toEqual(languages);
});

// Layers lose their fraction and are limited to 1 to 9999, while NaN gives the default 900.
// Alignments may differ in case and outer spaces, but "Top_Center" isn't recognised as a caption
// position. Only the boolean true shows speaker names.
test.each([
  [{ qlabLayer: "12px" }, { qlabLayer: 12 }],
  [{ qlabLayer: 0 }, { qlabLayer: 1 }],
  [{ qlabLayer: 10_000 }, { qlabLayer: 9999 }],
  [{ qlabLayer: 12.9 }, { qlabLayer: 12 }],
  [{ qlabLayer: Number.NaN }, { qlabLayer: 900 }],
  [{ textAlignment: "RIGHT " }, { textAlignment: "right" }],
  [{ captionPosition: "Top_Center" }, { captionPosition: "middle_center" }],
  [{ showSpeakerName: "true" }, { showSpeakerName: false }],
])("reads the choice %j as %j", (input, expected) => {
  expect(resolve(input)).toMatchObject(expected);
});

// A repeated id gets the output's position as a suffix. In the second case the third output tries
// "main", then "main-3", and as both are taken it ends as "main-3-3". Ids have at most 48
// characters, so a long one is cut to 46 to make room for "-2".
test.each([
  {
    ids: ["Main Screen", "main screen", undefined],
    expected: ["main-screen", "main-screen-2", "projection-3"],
  },
  { ids: ["main", "main-3", "main"], expected: ["main", "main-3", "main-3-3"] },
  {
    ids: ["x".repeat(60), "x".repeat(48), "x".repeat(48)],
    expected: ["x".repeat(48), `${"x".repeat(46)}-2`, `${"x".repeat(46)}-3`],
  },
])("outputs with the ids $ids get unique ones", ({ ids, expected }) => {
  // These entries are dropped before ids are assigned and don't use up a number. Otherwise the
  // output without an id would be "projection-5" instead of "projection-3".
  const unusable = [null, { language: " " }];
  const projectionOutputs = [...unusable, ...ids.map((id) => ({ id, language: "en" }))];
  expect(outputsOf({ projectionOutputs }).map(({ id }) => id)).toEqual(expected);
});

test("only a missing stage name of an output is taken from the options as a whole", () => {
  const [own, shared] = outputsOf({
    qlabStageName: "Balcony",
    qlabLayer: 5,
    textAlignment: "left",
    captionPosition: "top_center",
    projectionOutputs: [{ language: "en", qlabStageName: " Stage " }, { language: "fr" }],
  });
  expect(own?.qlab.stageName).toBe("Stage");
  // The layer, alignment and position of the options don't reach a listed output. Each missing
  // field gets the general default, so the layer is 900 and not 5.
  expect(shared?.qlab).toEqual({
    stageName: "Balcony",
    layer: 900,
    textAlignment: "center",
    captionPosition: "middle_center",
    translationY: 0,
  });
});

test("a display style sets the caption's position on the canvas", () => {
  const displayStyle = { horizontalPercent: 25, verticalPercent: 75, canvasWidth: 1280, canvasHeight: 720 };
  // Percentages count from the left and top edges, translations from the centre: (25 - 50) * 1280
  // / 100 = -320 and (50 - 75) * 720 / 100 = -180. The missing font fields are filled in.
  expect(outputsOf({ projectionOutputs: [{ language: "en", displayStyle }] })[0]?.qlab).toMatchObject({
    translationX: -320,
    translationY: -180,
    displayStyle: { fontFamily: "Helvetica Neue", fontSize: 72 },
  });
});

const stage = (qlabStageName: string | null, captionPosition = "bottom_center") => ({
  language: "en",
  qlabStageName,
  captionPosition,
});

// The number of outputs is checked before their stages, so the first case reports "at most three"
// although its stages differ too. Stage names are compared without case and outer spaces, and a
// missing name differs from "A". A single output breaks no rule, even on separate screens without
// a name.
test.each([
  { mode: "same_screen", outputs: [stage("A"), stage("b"), stage("c"), stage("d")], broken: /at most three/ },
  { mode: "same_screen", outputs: [stage("A"), stage(null)], broken: /one shared screen/ },
  { mode: "same_screen", outputs: [stage("A"), stage(" a ")], broken: null },
  { mode: "separate_screens", outputs: [stage("A"), stage(null)], broken: /name for every output/ },
  { mode: "separate_screens", outputs: [stage("A"), stage("a")], broken: /unique/ },
  { mode: "separate_screens", outputs: [stage(null)], broken: null },
] as const)("$mode with $outputs: $broken", ({ mode, outputs, broken }) => {
  const violation = findQlabProjectionRoutingViolation(outputsOf({ projectionOutputs: outputs }), mode);
  if (broken) expect(violation).toMatch(broken);
  else expect(violation).toBeNull();
});

test("outputs at the same position of the same stage are a conflict", () => {
  const same = [stage(null), stage(null), stage("A")];
  // The third output has the same position but another stage, so it isn't part of the conflict.
  expect(findQlabProjectionPlacementConflicts(outputsOf({ projectionOutputs: same }))).toEqual([
    { stageName: null, captionPosition: "bottom_center", outputIds: ["projection-1", "projection-2"] },
  ]);
  // Both outputs keep "bottom_center", but their display styles move them apart. Conflicts depend
  // on the translations, not on the named position.
  const spread = [0, 1].map((index) => ({
    ...stage(null),
    displayStyle: buildDefaultQlabDisplayStyle(index, 2),
  }));
  expect(findQlabProjectionPlacementConflicts(outputsOf({ projectionOutputs: spread }))).toEqual([]);
});

test("invalid fields of a display style are replaced one by one", () => {
  // The string "90" isn't converted but replaced by the default size, whereas the width of 100 is
  // raised to the minimum of 320. The unknown `shadow` is dropped.
  const broken = {
    fontFamily: "Comic",
    textColor: "#ABCDEF",
    canvasWidth: 100,
    fontSize: "90",
    shadow: true,
  };
  expect(normalizeQlabDisplayStyle(broken)).toEqual({
    fontFamily: "Helvetica Neue",
    fontSize: 72,
    textColor: "#abcdef",
    horizontalPercent: 50,
    verticalPercent: 50,
    canvasWidth: 320,
    canvasHeight: 1080,
  });
  // With null, an output carries no display style and is placed by its caption position.
  expect(normalizeQlabDisplayStyle([])).toBeNull();
});

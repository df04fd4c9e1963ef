/*
 * Builds models for the outputs and for the settings preview from one small script, and checks
 * what is drawn against what is saved. `look` changes the main output's saved settings, and
 * `input` combines them with the script and the operator's state, so each test names only what
 * differs. The other outputs keep the settings of their profiles. Font sizes depend on the longest
 * cue, so editing the shared script changes the expected numbers.
 */
import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import { afterEach, expect, test, vi } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { ProjectionRendererModelSchema } from "../../common/contract/renderer-model-schema";
import { calculateNativeProjectionAutoFit } from "../../common/projection-auto-fit";
import { findOutputSettings, resolveLocalProjectionProfiles } from "./local-profiles";
import { buildConfiguredOutputModels, type OutputModelsInput } from "./output-models";
import { buildProjectionSettingsPreviewModel } from "./settings-preview";

// One test silences `console.error`. Without this, errors in the tests after it would be silent,
// too.
afterEach(() => vi.restoreAllMocks());

/**
 * Models are built only for the outputs listed here, so the package has to be completed first.
 */
const profiles = resolveLocalProjectionProfiles(showPackageDocuments().profiles);

/**
 * The English text is also the id, and it stands in for the German one if none is given.
 */
const line = (type: string, en: string, de = en) => ({
  id: en,
  role: "BERNARDO",
  type,
  translations: { en, de },
});
/**
 * The stage direction is the longest cue in both languages, so skipping it changes the longest cue
 * and with it the automatic font size.
 */
const payload: ProjectionPayload = {
  masterLanguage: "en",
  lines: [
    line("dialogue", "Who's there?", "Wer da?"),
    line("stage_direction", "Enter Francisco, who has stood on guard in the cold for a very long time."),
    line("dialogue", "Nay, answer me: stand, and unfold yourself.", "Nein, mir antwortet!"),
  ],
};

/**
 * Changes are applied from left to right, so a later one wins if two name the same place.
 */
function look(...changes: readonly (readonly [place: string, value: unknown])[]): ProjectionSettings {
  const baseline = findOutputSettings(profiles, "main");
  if (!baseline) throw new Error("No main output.");
  return changes.reduce((settings, [place, value]) => replaceAt(settings, place, value), baseline);
}

/**
 * The current cue is the last of the three, unless `state` names another index. A test with a
 * shorter script has to set the index itself.
 */
const input = (
  settings: ProjectionSettings = look(),
  state: Partial<OutputModelsInput["state"]> = {},
): OutputModelsInput => ({
  profiles,
  payload,
  state: { ...createInitialProjectionV1State(), localProjectionIndex: 2, ...state },
  settingsByOutput: new Map([["main", settings]]),
});

function mainModel(...given: Parameters<typeof input>) {
  const [main] = buildConfiguredOutputModels(input(...given));
  if (!main) throw new Error("No main output.");
  return main;
}

test("the first output's screen count decides how many outputs are enabled, but all have a model", () => {
  // With a count of 2, the outputs at positions 0 and 1 are enabled. The count is changed only for
  // main, so screen-b and screen-c must follow it. They show German because that is the language
  // of their own profiles.
  const models = buildConfiguredOutputModels(input(look(["setup.screenCount", "2"])));
  expect(models.map(({ outputId, enabled, model }) => [outputId, enabled, model.text])).toEqual([
    ["main", true, "Nay, answer me: stand, and unfold yourself."],
    ["screen-b", true, "Nein, mir antwortet!"],
    ["screen-c", false, "Nein, mir antwortet!"],
  ]);
});

const bestModeOff = ["setup.bestModeEnabled", false] as const;
const manual = ["setup.fontSizeMode", "manual"] as const;
/**
 * Neither value is one that safe mode would give here, so the result shows whether the saved look
 * or the safe one was drawn.
 */
const stored = [
  ["preset.fontSizePx", 33],
  ["preset.maxLines", 5],
] as const;

// The cases follow the exits of `safeModePreset`. Without safe mode the preset is returned
// unchanged, with 5 lines and 33 px. A manual size returns before any cue is measured, so only the
// lines drop to 2. Otherwise the size comes from the longest cue: 74 px with the stage direction,
// and 78 px once that counts as empty and a shorter cue is the longest.
test.each([
  { name: "without safe mode, the saved look is drawn", changes: [bestModeOff], maxLines: 5, fontSizePx: 33 },
  {
    name: "with a manual font size, safe mode only limits the lines",
    changes: [manual],
    maxLines: 2,
    fontSizePx: 33,
  },
  { name: "the font size depends on the longest cue", changes: [], maxLines: 2, fontSizePx: 74 },
  {
    name: "skipped stage directions don't affect the font size",
    changes: [],
    state: { skipStageDirections: true },
    maxLines: 2,
    fontSizePx: 78,
  },
])("$name, and the operator sees the saved settings", ({ changes, state, maxLines, fontSizePx }) => {
  // The changes of the case come after the stored values, and all of them are saved settings. Safe
  // mode must not write its own values back into `settings`, which the operator edits.
  const { model, settings } = mainModel(look(...stored, ...changes), state);
  expect(model.visual).toMatchObject({ maxLines, fontSizePx });
  expect(settings.preset).toMatchObject({ maxLines: 5, fontSizePx: 33 });
});

/**
 * Two line breaks make three lines, one more than safe mode has, so the measured length of this
 * cue is infinite. The font size comes from the estimate instead, which is at most one unit for
 * each of its 27 characters.
 */
const dialogue = line("dialogue", "- Who's there?\n- Me.\n- Who?");

test("a cue with too many line breaks doesn't make the other cues smaller", () => {
  const sizes = [payload.lines, [...payload.lines, dialogue]].map(
    (lines) =>
      buildConfiguredOutputModels({ ...input(), payload: { ...payload, lines } })[0]?.model.visual.fontSizePx,
  );
  expect(sizes[1]).toBe(sizes[0]);
});

test("only cues that are too long are drawn smaller, and the operator sees their number", () => {
  const speech = line("dialogue", "Nay, answer me: stand, and unfold yourself. ".repeat(6));
  const given = { ...input(), payload: { ...payload, lines: [...payload.lines, dialogue, speech] } };
  // A model contains only the fit of the current cue, so each cue is made the current one in turn.
  const fits = given.payload.lines.map((_, localProjectionIndex) => {
    const state = { ...given.state, localProjectionIndex };
    return buildConfiguredOutputModels({ ...given, state })[0]?.model.captionFit;
  });
  const usual = { fontSizePx: 50, maxLines: 2 };
  // The dialogue keeps the usual size and gets a third line, because its line breaks need three.
  // The speech has no line breaks and can wrap anywhere between words, so it keeps two lines and
  // becomes smaller.
  expect(fits).toEqual([
    ...[usual, usual, usual],
    { fontSizePx: 50, maxLines: 3 },
    { fontSizePx: expect.toSatisfy((size) => size < 50), maxLines: 2 },
  ]);

  // The two long cues are the dialogue and the speech. The count belongs to the whole script, so
  // it doesn't depend on the previewed cue.
  const preview = { ...given, outputId: "main", target: 0, presentation: "cue" } as const;
  expect(buildProjectionSettingsPreviewModel(preview)?.longCueCount).toBe(2);
  const settingsByOutput = new Map([["main", look(bestModeOff)]] as const);
  expect(buildProjectionSettingsPreviewModel({ ...preview, settingsByOutput })?.longCueCount).toBe(0);
});

test("a cue with more line breaks than an output can have lines is shown whole", () => {
  const song = line("dialogue", Array(60).fill("La, la!").join("\n"));
  const [output] = buildConfiguredOutputModels({
    ...input(undefined, { localProjectionIndex: 0 }),
    payload: { ...payload, lines: [song] },
  });
  // Parsing proves that the contract with the renderer allows as many as 60 lines, not only that
  // the fit was calculated.
  const { captionFit } = ProjectionRendererModelSchema.parse(output?.model);
  expect(captionFit).toEqual({ fontSizePx: expect.toSatisfy((size) => size > 10), maxLines: 60 });
});

test("without safe mode, a caption that is too long for the automatic size is drawn smaller, too", () => {
  const speech = line("dialogue", "Nay, answer me: stand, and unfold yourself. ".repeat(6));
  const fitWith = (settings: ProjectionSettings) =>
    buildConfiguredOutputModels({
      ...input(settings, { localProjectionIndex: 0 }),
      payload: { ...payload, lines: [speech] },
    })[0]?.model.captionFit;
  // A caption is fitted if safe mode is on or the size is automatic. Here only the second is true,
  // and in the next check neither is, so the operator's manual size is left alone.
  expect(fitWith(look(bestModeOff, stored[0]))).toEqual({ fontSizePx: expect.any(Number), maxLines: 2 });
  expect(fitWith(look(bestModeOff, manual))).toBeUndefined();
});

test('the size that "Auto" stores is the one that safe mode shows, whatever number of lines is saved', () => {
  for (const maxLines of [1, 2, 6]) {
    const settings = look(["preset.maxLines", maxLines]);
    const preview = buildProjectionSettingsPreviewModel({
      ...input(settings),
      outputId: "main",
      target: "longest",
      presentation: "cue",
    });
    // If there were no preview, the expected size would be undefined and the test would fail, so
    // the 0 can't hide that.
    const { fontSizePx } = calculateNativeProjectionAutoFit(settings, preview?.visualUnits ?? 0);
    expect(fontSizePx).toBe(preview?.model.visual.fontSizePx);
  }
});

test("the longest cue is chosen in the script's language, but the size depends on the output's language", () => {
  // The first cue is longer in English, with 43 characters against 19, and the second is longer in
  // German, with 50 against 20. So the two languages disagree about which cue is the longest.
  const lines = [
    line("dialogue", "Nay, answer me: stand, and unfold yourself.", "Nein, mir antwortet!"),
    line("dialogue", "Long live the king!", "Lang lebe der König, und mit ihm sein ganzes Haus!"),
  ];
  const given = { ...input(look(["preset.language", "de"])), payload: { ...payload, lines } };
  const [longest, second] = (["longest", 1] as const).map((target) =>
    buildProjectionSettingsPreviewModel({ ...given, outputId: "main", target, presentation: "cue" }),
  );
  // Both previews must report the same length, although they show different cues, because it
  // belongs to the output and not to the previewed cue.
  expect(longest).toMatchObject({ cueIndex: 0, visualUnits: second?.visualUnits });
});

test("the operator's options for names and the previous line only affect phones", () => {
  const named = look(["preset.showCharacterNames", true]);
  const nameless = look(["preset.showCharacterNames", false]);
  const options = { hideCharacterNames: true, showPreviousLine: true };
  expect(mainModel(named, options).model).toMatchObject({ roleLabel: "BERNARDO", previousLine: null });
  expect(mainModel(nameless, { hideCharacterNames: false }).model.roleLabel).toBeNull();

  // The phones get the look without names, so a name in their model proves that the preset's
  // option is ignored there. The previous line is the first cue, as the stage direction between
  // them isn't spoken.
  const onPhone = (state: Partial<OutputModelsInput["state"]>) =>
    buildConfiguredOutputModels({ ...input(nameless, state), contentLane: "mobile" })[0]?.model;
  expect(onPhone(options)).toMatchObject({ roleLabel: null, previousLine: { text: "Who's there?" } });
  expect(onPhone({ hideCharacterNames: false, showPreviousLine: false })).toMatchObject({
    roleLabel: "BERNARDO",
    previousLine: null,
  });
});

test("shows no name where a cue has no role", () => {
  // A role of null and one of only spaces both count as missing. The renderer model would then use
  // the type, such as "song", as the name.
  const lines = [
    { ...line("dialogue", "Who's there?"), role: null },
    line("dialogue", "Nay, answer me."),
    { ...line("song", "And will he not come again?"), role: " " },
  ];
  const namesAt = (localProjectionIndex: number) => {
    const state = { localProjectionIndex, hideCharacterNames: false, showPreviousLine: true };
    const given = {
      ...input(look(["preset.showCharacterNames", true]), state),
      payload: { ...payload, lines },
    };
    const [output, phone] = (["projector", "mobile"] as const).map(
      (contentLane) => buildConfiguredOutputModels({ ...given, contentLane })[0]?.model,
    );
    return [output?.roleLabel, phone?.roleLabel, phone?.previousLine?.roleLabel];
  };
  // The last value is undefined where there is no previous line at all, and null where there is
  // one without a role.
  expect([0, 1, 2].map(namesAt)).toEqual([
    [null, null, undefined],
    ["BERNARDO", "BERNARDO", null],
    [null, null, "BERNARDO"],
  ]);
});

test.each([
  { skipStageDirections: false, mode: "cue" },
  { skipStageDirections: true, mode: "empty" },
])(
  "with skipping $skipStageDirections a stage direction gives $mode, whatever the preset says",
  ({ skipStageDirections, mode }) => {
    // The preset asks for a black screen, which neither case may give: only the operator's option
    // decides.
    const state = { skipStageDirections, localProjectionIndex: 1 };
    expect(mainModel(look(["preset.stageDirectionMode", "blackout"]), state).model.mode).toBe(mode);
  },
);

test("if the model of an output can't be built, only that output becomes black", () => {
  vi.spyOn(console, "error").mockReturnValue();
  // The getter throws only when the German text is read. Main is set to English and never reads
  // it, while screen-b and screen-c are German and fail.
  const broken = {
    get de(): string {
      throw new Error("This text cannot be read.");
    },
    en: "Who's there?",
  };
  const models = buildConfiguredOutputModels({
    ...input(look(["preset.language", "en"]), { localProjectionIndex: 0 }),
    payload: { masterLanguage: "en", lines: [{ id: "1", role: null, type: null, translations: broken }] },
  });
  expect(models.map(({ model }) => [model.mode, model.text])).toEqual([
    ["cue", "Who's there?"],
    ["blackout", ""],
    ["blackout", ""],
  ]);
});

// Skipping the stage direction at index 1 makes the cue at index 2 the longest. The count stays 3,
// because skipped cues keep their place in the script.
test.each([
  { name: "the longest cue of the script", target: "longest", cueIndex: 1 },
  { name: "the longest spoken cue", target: "longest", state: { skipStageDirections: true }, cueIndex: 2 },
  { name: "the last cue for an index beyond the end", target: 250, cueIndex: 2 },
] as const)("previews $name", ({ target, cueIndex, ...given }) => {
  const state = "state" in given ? given.state : {};
  const preview = buildProjectionSettingsPreviewModel({
    ...input(look(), state),
    outputId: "main",
    target,
    presentation: "cue",
    safeAreaGuideActive: true,
  });
  expect(preview).toMatchObject({
    count: 3,
    cueIndex,
    model: { safeAreaGuideActive: true, debug: { cueIndex } },
  });
});

test("a black preview has no guide, and a preview in another language doesn't change the output's own", () => {
  // The test card is on in the show's state, but a preview shows what `presentation` asks for.
  const given = input(look(["preset.language", "en"]), { testCardActive: true });
  const preview = { ...given, outputId: "main", target: 0, safeAreaGuideActive: true } as const;
  expect(buildProjectionSettingsPreviewModel({ ...preview, presentation: "blackout" })?.model).toMatchObject({
    mode: "blackout",
    safeAreaGuideActive: false,
  });
  expect(
    buildProjectionSettingsPreviewModel({ ...preview, presentation: "cue", language: "de" })?.model,
  ).toMatchObject({ mode: "cue", text: "Wer da?" });
  expect(mainModel(look(["preset.language", "en"])).model.language).toBe("en");
});

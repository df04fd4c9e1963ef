/*
 * Checks the complete model that a projection window draws. The first test replays one show: each
 * step reduces its commands into the state left by the step before, and the model built from that
 * state must match exactly. The later tests need no commands and vary a single input, such as the
 * stage direction mode or the setup. Expected models are spread from EMPTY and LOOK, so an edit to
 * either of them changes the expectations of several tests at once.
 */
import { expect, test } from "vitest";
import type { ProjectionPayload } from "../captions/payload";
import {
  applyProjectionV1Command,
  createInitialProjectionV1State,
  type ProjectionV1Command,
} from "../session/state";
import { DEFAULT_PROJECTION_SETUP_STATE } from "../settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "../settings/preset";
import {
  buildProjectionRendererModel,
  createBlackProjectionModel,
  type ProjectionRendererModel,
} from "./renderer-model";

/**
 * NURSE has translated names in the character map and JULIET has none, so the labels cover both
 * cases: in French, l-2 is labelled "La nourrice", while l-0 keeps the plain role "JULIET". The
 * stage direction stands between the two spoken lines so that the search for a previous line has
 * something to pass over.
 */
const payload: ProjectionPayload = {
  masterLanguage: "en",
  characterMap: { NURSE: { en: "Nurse", fr: "La nourrice", ja: "乳母" } },
  lines: [
    {
      id: "l-0",
      role: "JULIET",
      type: "dialogue",
      translations: { en: "Who calls?", fr: "Qui appelle ?", ja: "どなた？" },
    },
    { id: "l-1", role: null, type: "stage_direction", translations: { en: "A bell.", fr: "Une cloche." } },
    {
      id: "l-2",
      role: "NURSE",
      type: "dialogue",
      translations: { en: "Your mother.", fr: "Votre mère.", ja: "お母様です。" },
    },
  ],
};

/**
 * The look that the default preset and the default setup give together. It is written out instead
 * of being read from the defaults, so a changed default fails here. "center" is the model's word
 * for the preset's vertical anchor "middle".
 */
const LOOK: ProjectionRendererModel["visual"] = {
  backgroundColor: "#000000",
  textColor: "#ffffff",
  fontFamily: "system-ui",
  fontSizePx: 58,
  fontWeight: 600,
  lineHeight: 1.18,
  verticalPosition: "center",
  horizontalAlign: "center",
  safeAreaPercent: 8,
  maxWidthPercent: 86,
  maxLines: 2,
  offsetXPercent: 0,
  offsetYPercent: 0,
  shadow: true,
  shadowMode: "soft",
  outline: false,
  outlineMode: "off",
};

/**
 * The model before any cue is reached. The language is "fr" because the first step selects it
 * before a model is built.
 */
const EMPTY: ProjectionRendererModel = {
  mode: "empty",
  safeAreaGuideActive: false,
  text: "",
  roleLabel: null,
  previousLine: null,
  isStageDirection: false,
  language: "fr",
  presetId: "projection-default",
  visual: LOOK,
  debug: { cueIndex: null, lineId: null, reason: "missing-cue" },
};

test("creates the complete model at each step of a show", () => {
  // The previous line is l-0 and not the stage direction l-1 directly before the cue. `sameRole`
  // is false because JULIET speaks before NURSE.
  const secondCue: ProjectionRendererModel = {
    ...EMPTY,
    mode: "cue",
    text: "Votre mère.",
    roleLabel: "La nourrice",
    previousLine: { text: "Qui appelle ?", roleLabel: "JULIET", sameRole: false },
    debug: { cueIndex: 2, lineId: "l-2", reason: null },
  };
  // The order of the steps matters, because each lists only what changes. Blackout, standby and
  // test card still report cue index 1 from the move before them. No command turns off standby or
  // the test card, yet the test card replaces standby, and the move to sequence 2 brings a caption
  // back.
  const steps: readonly {
    readonly commands: readonly ProjectionV1Command[];
    readonly model: ProjectionRendererModel;
  }[] = [
    { commands: [{ type: "operator/language_update", language: "fr" }], model: EMPTY },
    {
      commands: [{ type: "projection/readiness_passed" }],
      model: {
        ...EMPTY,
        mode: "cue",
        text: "Qui appelle ?",
        roleLabel: "JULIET",
        debug: { cueIndex: 0, lineId: "l-0", reason: null },
      },
    },
    {
      commands: [{ type: "operator/move_to_sequence", sequence: 1 }],
      model: {
        ...EMPTY,
        isStageDirection: true,
        debug: { cueIndex: 1, lineId: "l-1", reason: "stage-direction-hidden" },
      },
    },
    {
      commands: [{ type: "operator/blackout", active: true }],
      model: { ...EMPTY, mode: "blackout", debug: { cueIndex: 1, lineId: null, reason: "blackout" } },
    },
    {
      commands: [
        { type: "operator/blackout", active: false },
        { type: "operator/standby", active: true },
      ],
      model: { ...EMPTY, mode: "standby", debug: { cueIndex: 1, lineId: null, reason: "standby" } },
    },
    {
      commands: [{ type: "operator/test_card", active: true }],
      model: {
        ...EMPTY,
        mode: "test_card",
        text: "Projection test card",
        debug: { cueIndex: 1, lineId: null, reason: null },
      },
    },
    { commands: [{ type: "operator/move_to_sequence", sequence: 2 }], model: secondCue },
    // The window is lost. The model keeps the last caption until it is back.
    {
      commands: [
        { type: "projection/window_disconnected" },
        { type: "operator/move_to_sequence", sequence: 0 },
      ],
      model: secondCue,
    },
    {
      commands: [
        { type: "projection/window_connected" },
        { type: "operator/move_to_sequence", sequence: 2 },
        { type: "operator/language_update", language: "ja" },
      ],
      model: {
        ...secondCue,
        text: "お母様です。",
        roleLabel: "乳母",
        previousLine: { text: "どなた？", roleLabel: "JULIET", sameRole: false },
        language: "ja",
      },
    },
  ];

  // Kept outside the loop so that a step continues where the last one ended.
  let state = createInitialProjectionV1State();
  for (const { commands, model } of steps) {
    // `reduce` also passes the index and the array to the function, so a third parameter added to
    // it would receive the index.
    state = commands.reduce(applyProjectionV1Command, state);
    // The strict comparison also counts keys whose value is undefined. The builder must therefore
    // leave out `captionFit` and `phraseStarts` entirely.
    expect(
      buildProjectionRendererModel({
        state,
        payload,
        // The state names another preset and language, which take precedence.
        preset: { ...DEFAULT_PROJECTION_PRESET, id: "other", language: "de" },
        setup: DEFAULT_PROJECTION_SETUP_STATE,
      }),
    ).toStrictEqual(model);
  }
});

// The texts are English because these cases keep the language of the initial state.
test.each([
  { stageDirectionMode: "show", mode: "cue", text: "A bell.", reason: null },
  { stageDirectionMode: "hide", mode: "empty", text: "", reason: "stage-direction-hidden" },
  { stageDirectionMode: "blackout", mode: "blackout", text: "", reason: "stage-direction-blackout" },
] as const)(
  "shows a stage direction according to mode $mode",
  ({ stageDirectionMode, mode, text, reason }) => {
    // Index 1 is the stage direction l-1. Without a setup, the look comes from the preset alone.
    const model = buildProjectionRendererModel({
      state: { ...createInitialProjectionV1State(), localProjectionIndex: 1 },
      payload,
      preset: { ...DEFAULT_PROJECTION_PRESET, stageDirectionMode },
    });
    // The line counts as a stage direction even when its text is hidden, because its line id is
    // still known.
    expect(model).toMatchObject({ mode, text, isStageDirection: true, roleLabel: null, previousLine: null });
    // A blackout caused by a stage direction keeps the line id "l-1". The operator's blackout in
    // the test above has null there, which tells the two apart.
    expect(model.debug).toEqual({ cueIndex: 1, lineId: "l-1", reason });
  },
);

test("takes shadow, outline and offsets from the setup, or from the preset if there is no setup", () => {
  const input = {
    state: createInitialProjectionV1State(),
    payload,
    preset: { ...DEFAULT_PROJECTION_PRESET, shadow: true, outline: true, verticalAnchor: "bottom" },
  } as const;
  // The preset only has switches for shadow and outline, so true becomes "soft" and "thin". The
  // offsets become 0.
  expect(buildProjectionRendererModel(input).visual).toEqual({
    ...LOOK,
    verticalPosition: "bottom",
    outline: true,
    outlineMode: "thin",
  });
  // Shadow contradicts the preset on purpose: "off" must win over the preset's true.
  const setup = {
    ...DEFAULT_PROJECTION_SETUP_STATE,
    shadowMode: "off",
    outlineMode: "medium",
    offsetYPercent: -12,
  } as const;
  // The position stays at the bottom, because the anchor comes from the preset even if there is a
  // setup.
  expect(buildProjectionRendererModel({ ...input, setup }).visual).toEqual({
    ...LOOK,
    verticalPosition: "bottom",
    shadow: false,
    shadowMode: "off",
    outline: true,
    outlineMode: "medium",
    offsetYPercent: -12,
  });
});

// This model is built without state or payload, so its language "en" is that of the default
// preset.
test("is black while no show is active", () => {
  expect(createBlackProjectionModel()).toStrictEqual({
    ...EMPTY,
    mode: "blackout",
    language: "en",
    debug: { cueIndex: null, lineId: null, reason: "No validated show package is active." },
  });
});

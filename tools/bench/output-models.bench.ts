/*
 * Measures the building of renderer models and snapshots for three outputs, without opening
 * windows. `run` makes one payload and hands the same object to each call of `stepTo`, which times
 * the work for one cue and then checks the result. The first call is reported by itself with a far
 * wider limit, and the later ones together.
 */
import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { PROJECTION_OUTPUT_IDS } from "@lanternquill/projection-core/session/scope";
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { DEFAULT_PROJECTION_SETUP_STATE } from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";
import { buildConfiguredOutputModels } from "../../src/main/projection/output-models";
import { buildProjectionOutputSnapshot } from "../../src/main/projection/output-snapshot";
import { type BenchRow, mostlyBelow } from "./bench-row";

const CUE_COUNT = 100_000;
const STEPS = 5_000;
/**
 * For all three outputs together, not for each of them.
 */
const STEP_AIM_MS = 1;
const FIRST_AIM_MS = 500;
const LANGUAGES = ["en", "fr", "ja"] as const;

export const outputModelsBench = { name: "Models and snapshots of three outputs", run };

async function run(): Promise<BenchRow[]> {
  // Joined strings are slow to read the first time. Parsed ones, like those of a show package, aren't.
  const payload: ProjectionPayload = JSON.parse(JSON.stringify(showOf(CUE_COUNT)));
  const show = `show of ${CUE_COUNT.toLocaleString("en")} cues`;
  // Has to come before the other steps: the first call with this payload includes the measuring of
  // the cues, which would otherwise end up in `timesMs`.
  const firstMs = stepTo(payload, 0);
  // Jumps through the show instead of moving to the neighbouring cue: 0, 7,919, 15,838 and so on,
  // and step 13 wraps from 102,947 to 2,947. The factor shares no divisor with 100,000, so the
  // 5,000 steps reach 5,000 different cues.
  const timesMs = Array.from({ length: STEPS }, (_, step) => stepTo(payload, (step * 7_919) % CUE_COUNT));
  return [
    {
      figure: `First push of a show, which measures its cues, ${show}`,
      measured: `${firstMs.toFixed(0)} ms`,
      aim: `below ${FIRST_AIM_MS} ms`,
      met: firstMs < FIRST_AIM_MS,
    },
    mostlyBelow(`One step on all outputs, ${show}`, timesMs, STEP_AIM_MS),
  ];
}

/** Does the work of one update: builds the models, which all windows share, and the snapshot of each output. */
function stepTo(payload: ProjectionPayload, localProjectionIndex: number): number {
  // Prepared before the clock starts, so the figure covers only the models and snapshots.
  const state = { ...createInitialProjectionV1State(), localProjectionIndex };
  const startedAt = performance.now();
  const shown: ProjectionRendererModel[] = [];
  const outputs = buildConfiguredOutputModels({ profiles, payload, state });
  for (const outputId of PROJECTION_OUTPUT_IDS) {
    const { model } = buildProjectionOutputSnapshot({
      outputId,
      displayId: "1",
      outputs,
      locale: "en",
      revision: localProjectionIndex,
      quickControlsEnabled: true,
      showLive: true,
    });
    shown.push(model);
  }
  const elapsedMs = performance.now() - startedAt;
  // Runs after the time is taken. It keeps a step from passing as fast when an output has no text
  // or is still at another cue.
  if (shown.some(({ debug, text }) => debug.cueIndex !== localProjectionIndex || text === "")) {
    throw new Error("An output shows another cue.");
  }
  return elapsedMs;
}

/**
 * Gives each output its own language. A profile's id is its language, and the output at the same
 * position refers to it by that id, so a new entry in `LANGUAGES` changes both lists.
 */
const profiles: ShowPackageProfilesV1 = {
  kind: "lanternquill.show-package.profiles",
  schemaVersion: 1,
  profiles: LANGUAGES.map((language) => ({
    preset: { ...DEFAULT_PROJECTION_PRESET, id: language, language },
    setup: { ...DEFAULT_PROJECTION_SETUP_STATE, screenCount: "3" },
  })),
  outputs: LANGUAGES.map((language, index) => ({
    outputId: PROJECTION_OUTPUT_IDS[index] ?? "main",
    profileId: language,
    language,
    secondaryLanguage: null,
    expectedDisplayId: null,
  })),
};

/**
 * Each line has a text in all the languages of `LANGUAGES`, as an empty text would fail the check
 * in `stepTo`. The index at the end makes each text unique.
 */
function showOf(cueCount: number): ProjectionPayload {
  return {
    masterLanguage: "en",
    lines: Array.from({ length: cueCount }, (_, index) => ({
      id: `line-${index}`,
      role: "JULIET",
      type: index % 10 === 0 ? "stage_direction" : "dialogue",
      translations: {
        en: `What's in a name? That which we call a rose by any other name would smell as sweet, ${index}.`,
        fr: `Ce que nous appelons une rose embaumerait autant sous un autre nom, ${index}.`,
        ja: `名前に何があるというの。薔薇と呼ばれるあの花は、別の名でも甘く香る。${index}`,
      },
    })),
  };
}

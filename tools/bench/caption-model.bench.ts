/*
 * Measures how long it takes to build what one output displays for one cue, for a small and a very
 * large show. Each show is stepped through twice with the same payload, and only the second pass
 * counts. Every model is checked to be at the requested cue, so a wrong result can't pass as a
 * fast one.
 */
import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { buildProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { DEFAULT_PROJECTION_SETUP_STATE } from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type { BenchRow } from "./bench-row";

const AIM_MS = 0.05;
const STEPS = 20_000;
// The show has no Japanese texts, so the last output falls back to English. That takes longest.
const OUTPUT_LANGUAGES = ["en", "fr", "ja"];

export const captionModelBench = { name: "Caption model", run };

async function run(): Promise<BenchRow[]> {
  return [1_000, 100_000].map((cueCount) => {
    const payload = showOf(cueCount);
    // Warms up: the engine compiles the busy functions during this pass, so its time is dropped.
    stepThrough(payload);
    const modelMs = stepThrough(payload);
    return {
      figure: `One output's model, show of ${cueCount.toLocaleString("en")} cues`,
      measured: `${modelMs.toFixed(4)} ms`,
      aim: `below ${AIM_MS} ms`,
      met: modelMs < AIM_MS,
    };
  });
}

/** Steps through the show with one model for each output, and returns the mean ms of one model. */
function stepThrough(payload: ProjectionPayload): number {
  const state = createInitialProjectionV1State();
  const setup = DEFAULT_PROJECTION_SETUP_STATE;
  const startedAt = performance.now();
  for (let step = 0; step < STEPS; step += 1) {
    // Jumps through the show instead of walking it in order: with 1,000 cues, the steps go to 0,
    // 919, 838 and so on. Because 7,919 shares no factor with either show's length, no cue comes
    // again before all others have had their turn.
    const localProjectionIndex = (step * 7_919) % payload.lines.length;
    for (const language of OUTPUT_LANGUAGES) {
      const model = buildProjectionRendererModel({
        state: { ...state, localProjectionIndex, language },
        payload,
        preset: DEFAULT_PROJECTION_PRESET,
        setup,
      });
      if (model.debug.cueIndex !== localProjectionIndex) throw new Error("The model shows another cue.");
    }
  }
  // Divides by 60,000 models, 20,000 steps for three languages. At the aim of 0.05 ms, a pass
  // takes 3 seconds.
  return (performance.now() - startedAt) / (STEPS * OUTPUT_LANGUAGES.length);
}

function showOf(cueCount: number): ProjectionPayload {
  return {
    masterLanguage: "en",
    characterMap: { NURSE: { en: "Nurse", fr: "La nourrice" } },
    lines: Array.from({ length: cueCount }, (_, index) => ({
      id: `line-${index}`,
      role: index % 3 === 0 ? "NURSE" : "JULIET",
      type: index % 10 === 0 ? "stage_direction" : "dialogue",
      translations: { en: `Who calls, ${index}?`, fr: `Qui appelle, ${index} ?` },
    })),
  };
}

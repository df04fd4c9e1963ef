import type { QlabRoutingMode } from "@lanternquill/runtime-client/qlab/record-fields";
import type { DisplaySettings } from "../display/display-settings";

/** The designer's choices for captions in QLab. They apply to later shows, too, until the window closes. */
export type PlacementChoices = {
  readonly language: string;
  /** The second and the third language. Empty texts for none. */
  readonly extraLanguages: readonly string[];
  readonly routing: QlabRoutingMode;
  /** Whether stage directions are sent to QLab, too. */
  readonly stageMode: "text" | "skip";
  readonly speaker: boolean;
  readonly stage: string;
  /** Stages of the second and the third language. Only used if each language has its own Stage. */
  readonly extraStages: readonly string[];
  /** No Stage is assigned, so that the designer can choose it in QLab. */
  readonly unpatched: boolean;
  readonly layer: number;
  readonly displaySettings: DisplaySettings;
};

export const FIRST_CHOICES: PlacementChoices = {
  language: "en",
  extraLanguages: ["", ""],
  routing: "same_screen",
  stageMode: "text",
  speaker: false,
  stage: "",
  extraStages: ["", ""],
  unpatched: false,
  layer: 1,
  displaySettings: new Map(),
};

/** Removes languages that the show doesn't have, and duplicates. The others keep their position. */
export function normalizeAdditionalLanguages(
  values: readonly string[],
  primary: string,
  available: readonly string[],
): readonly string[] {
  return values.map((language, position) => {
    const isTaken = language === primary || values.indexOf(language) < position;
    return !isTaken && available.includes(language) ? language : "";
  });
}

/** Applies a new choice of languages and their styles. */
export function withDisplay(
  choices: PlacementChoices,
  chosen: readonly string[],
  displaySettings: DisplaySettings,
): PlacementChoices {
  const { language, extraLanguages, routing, stage, extraStages } = choices;
  const [first = language, second = "", third = ""] = chosen;
  const next = { ...choices, language: first, extraLanguages: [second, third], displaySettings };
  if (routing === "same_screen") {
    return { ...next, extraStages: moveStages(extraStages, extraLanguages, next.extraLanguages) };
  }
  const [main = "", ...others] = moveStages(
    [stage, ...extraStages],
    [language, ...extraLanguages],
    [first, second, third],
  );
  return { ...next, stage: main, extraStages: others };
}

/**
 * Languages that stay keep their Stage, so that their captions don't move to another screen. New languages get the
 * remaining Stages.
 */
function moveStages(
  stages: readonly string[],
  before: readonly string[],
  after: readonly string[],
): readonly string[] {
  const stays = (language: string) =>
    language !== "" && before.includes(language) && after.includes(language);
  const left = stages.filter((_, position) => !stays(before[position] ?? ""));
  return after.map((language) =>
    stays(language) ? (stages[before.indexOf(language)] ?? "") : (left.shift() ?? ""),
  );
}

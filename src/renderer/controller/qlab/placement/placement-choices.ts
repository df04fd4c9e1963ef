import type { QlabRoutingMode } from "@lanternquill/runtime-client/qlab/record-fields";
import type { DisplaySettings } from "../display/display-settings";

/** How the designer wants the captions placed in QLab. Kept from show to show for as long as the window lives. */
export type PlacementChoices = {
  readonly language: string;
  /** The second and the third language; empty for none. */
  readonly extraLanguages: readonly string[];
  readonly routing: QlabRoutingMode;
  /** Whether stage directions are placed, too. */
  readonly stageMode: "text" | "skip";
  readonly speaker: boolean;
  readonly stage: string;
  /** Of the second and the third language, while each language has a Stage of its own. */
  readonly extraStages: readonly string[];
  /** The Stage is left for the designer to choose in QLab. */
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

/** Leaves out what the show does not have, and what is placed already. Every language keeps its position. */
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

/** The languages as the designer has chosen them anew, with the look of each. */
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

/** A language that stays takes its Stage along: its captions must not change the screen. New ones get what is left. */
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

import { FIRST_CHOICES, type PlacementChoices } from "./placement-choices";

/**
 * The designer's choices are stored for each project. After a restart, new captions go to the same projectors, and the
 * same captions count as outdated. The styles are stored separately.
 */
export type StoredChoices = Omit<PlacementChoices, "displaySettings">;

const storageKey = (projectId: string) => `qlab-choices:${projectId}`;

/** Returns null if nothing valid is stored. Earlier versions stored no Stages and no layer. */
export function readStoredChoices(projectId: string): StoredChoices | null {
  try {
    const stored = JSON.parse(localStorage.getItem(storageKey(projectId)) ?? "null");
    const { language, extraLanguages, speaker, stageMode, unpatched, routing, extraStages, layer } = stored;
    const [second, third] = extraLanguages;
    const isReadable = [language, second, third].every((tag) => typeof tag === "string") && language !== "";
    if (!isReadable) return null;
    return {
      language,
      extraLanguages: [second, third],
      routing: routing === "separate_screens" ? routing : "same_screen",
      stageMode: stageMode === "skip" ? "skip" : "text",
      speaker: speaker === true,
      stage: textOf(stored.stage),
      extraStages: [textOf(extraStages?.[0]), textOf(extraStages?.[1])],
      unpatched: unpatched === true,
      layer: typeof layer === "number" ? layer : FIRST_CHOICES.layer,
    };
  } catch {
    return null;
  }
}

function textOf(value: unknown): string {
  return typeof value === "string" ? value : "";
}

export function storeChoices(projectId: string, { displaySettings: _, ...choices }: PlacementChoices): void {
  try {
    localStorage.setItem(storageKey(projectId), JSON.stringify(choices));
  } catch {
    // Without storage, the choices are kept until the window closes.
  }
}

import type { PlacementChoices } from "./placement-choices";

/**
 * The choices that decide which captions in QLab count as outdated: their words, and whether they may be on no Stage.
 * An update after a restart has to ask for the same, so they are stored for each project.
 */
export type KeptChoices = Pick<
  PlacementChoices,
  "language" | "extraLanguages" | "speaker" | "stageMode" | "unpatched"
>;

const storageKey = (projectId: string) => `qlab-choices:${projectId}`;

/** Null when nothing was stored, or nothing that can be read. */
export function readKeptChoices(projectId: string): KeptChoices | null {
  try {
    const stored = JSON.parse(localStorage.getItem(storageKey(projectId)) ?? "null");
    const { language, extraLanguages, speaker, stageMode, unpatched } = stored;
    const [second, third] = extraLanguages;
    const isReadable = [language, second, third].every((tag) => typeof tag === "string") && language !== "";
    if (!isReadable) return null;
    return {
      language,
      extraLanguages: [second, third],
      speaker: speaker === true,
      stageMode: stageMode === "skip" ? "skip" : "text",
      unpatched: unpatched === true,
    };
  } catch {
    return null;
  }
}

export function storeKeptChoices(
  projectId: string,
  { language, extraLanguages, speaker, stageMode, unpatched }: KeptChoices,
): void {
  const choices = { language, extraLanguages, speaker, stageMode, unpatched };
  try {
    localStorage.setItem(storageKey(projectId), JSON.stringify(choices));
  } catch {
    // They last as long as the window.
  }
}

import type { PlacementChoices } from "./placement-choices";

/**
 * The choices that decide which captions in QLab count as outdated. They are stored for each project, so that an
 * update after a restart uses the same ones.
 */
export type StoredChoices = Pick<
  PlacementChoices,
  "language" | "extraLanguages" | "speaker" | "stageMode" | "unpatched"
>;

const storageKey = (projectId: string) => `qlab-choices:${projectId}`;

/** Returns null if nothing valid is stored. */
export function readStoredChoices(projectId: string): StoredChoices | null {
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

export function storeChoices(
  projectId: string,
  { language, extraLanguages, speaker, stageMode, unpatched }: StoredChoices,
): void {
  const choices = { language, extraLanguages, speaker, stageMode, unpatched };
  try {
    localStorage.setItem(storageKey(projectId), JSON.stringify(choices));
  } catch {
    // Without storage, the choices are kept until the window closes.
  }
}

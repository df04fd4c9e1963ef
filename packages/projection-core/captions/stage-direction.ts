/** Fields of a script line that determine its kind. Cues, payload lines and QLab lines all have them. */
export type ScriptLineKind = {
  readonly type?: string | null | undefined;
  readonly role?: string | null | undefined;
};

// Scripts come from many editors with different names for stage directions.
export const STAGE_DIRECTION_TERMS: ReadonlySet<string> = new Set([
  "stage direction",
  "stage_direction",
  "stage-direction",
  "stagedirection",
  "stage dir",
  "stage_dir",
  "stage-dir",
  "sd",
  "s.d.",
]);

export function isAccessibilityCaptionLine(line: ScriptLineKind | null | undefined): boolean {
  const kind = (line?.type ?? "")
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, "_");
  return kind === "accessibility_caption";
}

export function isProjectionStageLine(line: ScriptLineKind | null | undefined): boolean {
  if (isAccessibilityCaptionLine(line)) return false;
  return isStageTerm(line?.type) || isStageTerm(line?.role);
}

/** Puts a sound or music caption in brackets, unless the script already has them. */
export function formatAccessibilityCaption(text: string): string {
  const trimmed = text.trim();
  if (trimmed === "") return "";
  const isBracketed = trimmed.startsWith("[") && trimmed.endsWith("]");
  const content = isBracketed ? trimmed.slice(1, -1).trim() : trimmed;
  return `[ ${content} ]`;
}

function isStageTerm(word: string | null | undefined): boolean {
  return STAGE_DIRECTION_TERMS.has((word ?? "").trim().toLowerCase());
}

/** What the classification reads of a script line; cues, payload lines and QLab lines all qualify. */
export type ScriptLineKind = {
  readonly type?: string | null | undefined;
  readonly role?: string | null | undefined;
};

// Scripts arrive from many editors, and each marks its stage directions in its own way.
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

/** Writes a sound or music caption in its brackets, whether or not the script already had them. */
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

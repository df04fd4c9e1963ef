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

const ACCESSIBILITY_CAPTION = "accessibility_caption";

export function isAccessibilityCaptionLine(line: ScriptLineKind | null | undefined): boolean {
  const type = line?.type ?? "";
  // Nearly all types are shorter. Comparing each of 10,000 lines would delay the start of the program.
  if (type.length < ACCESSIBILITY_CAPTION.length) return false;
  const kind = type
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, "_");
  return kind === ACCESSIBILITY_CAPTION;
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

const PREVIEW_LENGTH = 52;
/** Most captions contain only single spaces, so the slower replacement is rarely needed. */
const UNEVEN_SPACE = /\s{2,}|[^\S ]/;

/**
 * Shortens a text for QLab's cue list. May cut a character in half, because the cloud does the same and the results
 * are compared.
 */
function previewText(text: string): string {
  const line = (UNEVEN_SPACE.test(text) ? text.replace(/\s+/g, " ") : text).trim();
  return line.length <= PREVIEW_LENGTH ? line : `${line.slice(0, PREVIEW_LENGTH - 1).trimEnd()}…`;
}

/** The name of a caption in QLab's cue list. */
export function captionName(cue: {
  readonly speaker: string | null;
  readonly text: string;
  readonly cueNumber: string;
}): string {
  const { speaker, text, cueNumber } = cue;
  const heading = `${speaker}\n`;
  const preview = previewText(
    speaker !== null && text.startsWith(heading) ? text.slice(heading.length) : text,
  );
  if (preview === "") return `Cue ${cueNumber}`;
  return speaker === null ? preview : `${speaker} — ${preview}`;
}

type NamedOutput = { readonly label: string | null; readonly language: string };

/** The name of the Text cue for one output of a caption. */
export function captionOutputName(output: NamedOutput, text: string, cueNumber: string): string {
  const preview = previewText(text);
  return preview === "" ? `${outputTitle(output)} cue ${cueNumber}` : `${outputTitle(output)} — ${preview}`;
}

export function outputTitle({ label, language }: NamedOutput): string {
  return label ?? language.toUpperCase();
}

const PREVIEW_LENGTH = 52;
/** Most captions hold single spaces alone, and then no text is built anew. */
const UNEVEN_SPACE = /\s{2,}|[^\S ]/;

/**
 * One short line for a cue list. A long text may end in half a character: the cloud cuts prepared cues the same
 * way, and they are compared.
 */
function previewText(text: string): string {
  const line = (UNEVEN_SPACE.test(text) ? text.replace(/\s+/g, " ") : text).trim();
  return line.length <= PREVIEW_LENGTH ? line : `${line.slice(0, PREVIEW_LENGTH - 1).trimEnd()}…`;
}

/** What QLab's cue list calls a caption. */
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

/** What it calls the Text cue of one output of the caption. */
export function captionOutputName(output: NamedOutput, text: string, cueNumber: string): string {
  const preview = previewText(text);
  return preview === "" ? `${outputTitle(output)} cue ${cueNumber}` : `${outputTitle(output)} — ${preview}`;
}

export function outputTitle({ label, language }: NamedOutput): string {
  return label ?? language.toUpperCase();
}

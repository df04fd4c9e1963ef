import { wrapQlabCaptionText } from "@lanternquill/projection-core/captions/qlab-text-wrap";
import type {
  QlabProjectionCueRow,
  QlabProjectionOutput,
  QlabProjectionPackManifest,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabAuthoringReadbackChild, QlabAuthoringReadbackCue } from "../reading/readback-records";
import { withWholeCharacters } from "../scripts/whole-characters";
import { earlierChildrenOf, outputChildrenOf, outputIdOf } from "./owned-cues";

/**
 * Whether two captions say the same, however their lines are broken. A break may stand for a space or, in
 * Japanese, for nothing.
 */
export function captionTextEqual(actual: string | null, expected: string): boolean {
  const one = withPlainEnds(actual ?? "");
  const other = withPlainEnds(expected);
  let at = 0;
  let otherAt = 0;
  while (at < one.length || otherAt < other.length) {
    if (one[at] === "\n") {
      at = skip(one, at, /\n*/y);
      otherAt = skip(other, otherAt, /\s*/y);
    } else if (other[otherAt] === "\n") {
      otherAt = skip(other, otherAt, /\n*/y);
      at = skip(one, at, /\s*/y);
    } else if (isSpace(one[at]) && isSpace(other[otherAt])) {
      at = skip(one, at, /\s*/y);
      otherAt = skip(other, otherAt, /\s*/y);
    } else if (one[at] === other[otherAt]) {
      at += 1;
      otherAt += 1;
    } else {
      return false;
    }
  }
  return true;
}

function withPlainEnds(text: string): string {
  return text.replace(/\r\n?/g, "\n").trim();
}

function skip(text: string, start: number, run: RegExp): number {
  run.lastIndex = start;
  run.exec(text);
  return run.lastIndex;
}

function isSpace(character: string | undefined): boolean {
  return character !== undefined && /\s/.test(character);
}

/** Whether a placed cue still says what the show says now. Its look does not count. */
export function qlabCaptionTextMatches(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  if (row.qlabCueType === "memo") return captionTextEqual(cue.qName, withWholeCharacters(row.qlab.qName));
  const [firstChild] = captionChildrenOf(cue);
  const onlyText = firstChild?.text ?? cue.text;
  if (row.projectionOutputs.length === 0) return captionTextEqual(onlyText, row.text);
  return row.projectionOutputs.every((output) => {
    const [child, ...others] = outputChildrenOf(cue).filter((other) => outputIdOf(other) === output.id);
    const isItsChild = child !== undefined && others.length === 0;
    const otherText = row.projectionOutputs.length === 1 ? onlyText : null;
    return captionTextEqual(isItsChild ? child.text : otherText, currentTextOf(output, row));
  });
}

/** In the cue's order, whichever layout made them. */
export function captionChildrenOf(cue: QlabAuthoringReadbackCue): readonly QlabAuthoringReadbackChild[] {
  const children = new Set([...outputChildrenOf(cue), ...earlierChildrenOf(cue)]);
  return cue.children.filter((child) => children.has(child));
}

function currentTextOf({ speaker, text, language }: QlabProjectionOutput, row: QlabProjectionCueRow): string {
  const heading = speaker !== null && text.startsWith(`${speaker}\n`) ? speaker : null;
  return [heading, row.textByLanguage[language] ?? text].filter(Boolean).join("\n");
}

/** Breaks the lines of a row for the width and size that its placed cue has in QLab. */
export function retainPlacedCaptionLayout(
  row: QlabProjectionCueRow,
  cue: QlabAuthoringReadbackCue,
  { exportProfile }: QlabProjectionPackManifest,
): QlabProjectionCueRow {
  const projectionOutputs = row.projectionOutputs.map((output) => {
    const child = outputChildrenOf(cue).find((other) => outputIdOf(other) === output.id);
    const { fixedWidth, fontSize } = child ?? earlierChildrenOf(cue)[0] ?? cue;
    const speaker = exportProfile.showSpeakerName ? row.speaker : null;
    const parts = [speaker, row.textByLanguage[output.language]].filter(Boolean);
    return { ...output, text: wrapQlabCaptionText(parts.join("\n"), { canvasWidth: fixedWidth, fontSize }) };
  });
  const [output, ...others] = projectionOutputs;
  return { ...row, projectionOutputs, text: output && others.length === 0 ? output.text : row.text };
}

export const REMOVED_CAPTION_NOTICE = "This caption cue was removed in Orrivane Cue.";

/** Whether a cue already tells the operator that its caption has left the show. */
export function removedCaptionMatches(cue: QlabAuthoringReadbackCue): boolean {
  const texts = cue.qlabCueType === "Text" ? [cue.text] : captionChildrenOf(cue).map(({ text }) => text);
  return cue.notes.includes(REMOVED_CAPTION_NOTICE) && texts.every((text) => text === REMOVED_CAPTION_NOTICE);
}

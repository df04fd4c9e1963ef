import type {
  QlabProjectionCueRow,
  QlabProjectionOutput,
  QlabProjectionPackManifest,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabAuthoringReadbackChild, QlabAuthoringReadbackCue } from "../reading/readback-records";
import { withWholeCharacters } from "../scripts/whole-characters";
import { bridgeChildrenOf, earlierChildrenOf, outputChildrenOf, outputIdOf } from "./owned-cues";
import { expectedOutputText, languagesOfOutput } from "./selected-rows";

/**
 * Whether two captions have the same words, whatever their line breaks. A line break may replace a space or, in
 * Japanese, be added between characters.
 */
export function captionTextEqual(actual: string | null, expected: string): boolean {
  const one = withPlainEnds(actual ?? "");
  const other = withPlainEnds(expected);
  let at = 0;
  let otherAt = 0;
  while (at < one.length || otherAt < other.length) {
    if (isBrokenAt(one, at) && isBrokenAt(other, otherAt)) {
      at = skip(one, at, /\s*/y);
      otherAt = skip(other, otherAt, /\s*/y);
    } else if (one[at] === "\n") {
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

/** Whether the white space at this position contains a line break. */
function isBrokenAt(text: string, start: number): boolean {
  return text.slice(start, skip(text, start, /\s*/y)).includes("\n");
}

function isSpace(character: string | undefined): boolean {
  return character !== undefined && /\s/.test(character);
}

/**
 * Whether a cue in QLab shows the current words of its caption. Ignores line breaks and look, unlike
 * `readbackRowMatches`, which checks a cue that was just written.
 */
export function qlabCaptionTextMatches(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  if (row.qlabCueType === "memo") return captionTextEqual(cue.qName, withWholeCharacters(row.qlab.qName));
  const { projectionOutputs } = row;
  const outputChildren = outputChildrenOf(cue);
  const [firstChild] = captionChildrenOf(cue);
  const onlyText = firstChild?.text ?? cue.text;
  if (projectionOutputs.length === 0) return captionTextEqual(onlyText, row.text);
  const shown = new Set<QlabAuthoringReadbackChild>();
  const isUpToDate = projectionOutputs.every(({ id, text }) => {
    const [child, ...others] = outputChildren.filter((other) => outputIdOf(other) === id);
    const hasOwnChild = child !== undefined && others.length === 0;
    // If there is only one output, it may have had another id when the caption was written.
    const source = hasOwnChild ? child : projectionOutputs.length === 1 ? firstChild : undefined;
    if (source) shown.add(source);
    return captionTextEqual(source?.text ?? (projectionOutputs.length === 1 ? onlyText : null), text);
  });
  // The audience must not keep seeing a language that was removed from the outputs.
  return isUpToDate && outputChildren.every((child) => !child.text || shown.has(child));
}

/** The caption's Text cues in QLab's order, including those that earlier versions of the program created. */
export function captionChildrenOf(cue: QlabAuthoringReadbackCue): readonly QlabAuthoringReadbackChild[] {
  const children = new Set([...outputChildrenOf(cue), ...earlierChildrenOf(cue)]);
  return cue.children.filter((child) => children.has(child));
}

/**
 * Returns the ids of Text and Script cues that the designer has copied from the caption and then rewritten. They still
 * have our notes, so an update would take them for the caption's own.
 */
export function findReusedCues(cue: QlabAuthoringReadbackCue, row?: QlabProjectionCueRow): readonly string[] {
  const newText = row?.projectionOutputs.map(({ text }) => text).join(" ") ?? "";
  // The designer may have changed the original instead of the copy. The caption is the one that resembles the new text, or
  // the first words that we wrote, which are in its name.
  const likeness = ({ qName, text }: QlabAuthoringReadbackChild) => {
    const ours = `${qName} ${newText}`.split(/\s+/);
    const words = (text ?? "").split(/\s+/);
    return words.filter((word) => ours.includes(word)).length ** 2 / words.length;
  };
  const texts = outputChildrenOf(cue)
    .filter(({ text }) => text)
    .toSorted((one, other) => likeness(other) - likeness(one));
  const isReused = (child: QlabAuthoringReadbackChild) => {
    const caption = texts.find((other) => outputIdOf(other) === outputIdOf(child));
    return !captionTextEqual(child.text, caption?.text ?? "");
  };
  const scripts = bridgeChildrenOf(cue);
  const isBridge = ({ scriptSource }: QlabAuthoringReadbackChild) => scriptSource?.includes("lnqPayload");
  const reusedScripts = scripts.some(isBridge) ? scripts.filter((script) => !isBridge(script)) : [];
  return [...texts.filter(isReused), ...reusedScripts].map(({ uniqueId }) => uniqueId);
}

/**
 * Breaks the lines of a row for the width and font size that its cue has in QLab. A text with mixed styles stays if its
 * words are right, because rewriting it would remove the designer's coloured words.
 */
export function retainPlacedCaptionLayout(
  row: QlabProjectionCueRow,
  cue: QlabAuthoringReadbackCue,
  manifest: QlabProjectionPackManifest,
): QlabProjectionCueRow {
  const isOneStage = manifest.exportProfile.projectionRoutingMode === "same_screen";
  const outputs = isOneStage ? besidePlacedTexts(row.projectionOutputs, cue) : row.projectionOutputs;
  const projectionOutputs = outputs.map((output) => {
    const { text: placed, fixedWidth, fontSize: placedSize } = placedTextCueOf(cue, output);
    // An emptied text has no size, and gets that of the row again.
    const fontSize = placed === "" ? output.qlab.displayStyle?.fontSize : placedSize;
    const languages = languagesOfOutput(output, manifest);
    const text = expectedOutputText(row, manifest, languages, { canvasWidth: fixedWidth, fontSize });
    const isKept = placed && placedSize === null && captionTextEqual(placed, text);
    return { ...output, text: isKept ? placed : text };
  });
  const [output, ...others] = projectionOutputs;
  return { ...row, projectionOutputs, text: output && others.length === 0 ? output.text : row.text };
}

/**
 * Moves new languages to positions that are still free. The existing ones keep theirs, which may come from a layout for
 * fewer languages, so that the audience would see one text over the other.
 */
function besidePlacedTexts(
  outputs: readonly QlabProjectionOutput[],
  cue: QlabAuthoringReadbackCue,
): readonly QlabProjectionOutput[] {
  const placed = outputChildrenOf(cue).filter((child) => outputs.some(({ id }) => id === outputIdOf(child)));
  const isCovered = ({ qlab }: QlabProjectionOutput) => placed.some((child) => isSamePosition(child, qlab));
  const isNew = ({ id }: QlabProjectionOutput) => !placed.some((child) => outputIdOf(child) === id);
  const free = outputs.filter((output) => !isNew(output) && !isCovered(output));
  return outputs.map((output) => {
    const position = isNew(output) && isCovered(output) ? free.shift()?.qlab : undefined;
    if (!position) return output;
    const { translationX, translationY } = position;
    return { ...output, qlab: { ...output.qlab, translationX, translationY } };
  });
}

type Position = { readonly translationX?: number | null; readonly translationY: number | null };

/** QLab rounds positions. */
function isSamePosition(one: Position, other: Position): boolean {
  const distance = (from: number | null = 0, to: number | null = 0) => Math.abs((from ?? 0) - (to ?? 0));
  return (
    distance(one.translationX, other.translationX) < 1 && distance(one.translationY, other.translationY) < 1
  );
}

function placedTextCueOf(cue: QlabAuthoringReadbackCue, { id }: QlabProjectionOutput) {
  return outputChildrenOf(cue).find((child) => outputIdOf(child) === id) ?? earlierChildrenOf(cue)[0] ?? cue;
}

export const REMOVED_CAPTION_NOTICE = "This caption cue was removed in Orrivane Cue.";

/** Whether a cue already shows the notice that its caption was removed from the show. */
export function removedCaptionMatches(cue: QlabAuthoringReadbackCue): boolean {
  return (
    cue.notes.includes(REMOVED_CAPTION_NOTICE) &&
    captionTextsOf(cue).every((text) => text === REMOVED_CAPTION_NOTICE)
  );
}

/** The texts of a caption in QLab, one for each of its Text cues. */
export function captionTextsOf(cue: QlabAuthoringReadbackCue): readonly (string | null)[] {
  return cue.qlabCueType === "Text" ? [cue.text] : captionChildrenOf(cue).map(({ text }) => text);
}

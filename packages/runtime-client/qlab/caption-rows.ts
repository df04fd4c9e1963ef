/*
 * Turns script lines into caption rows and hands each finished row to a callback, so that no list
 * of rows builds up here. Each line is first read into a caption with its kind, cue number,
 * speaker and texts, and then built into a row with its text, name, placement, sync message and
 * one entry per output that has text. Lines without a row leave no gap in the row numbers, while
 * the cue index still comes from the script line. No state outlives a call except what the
 * callback keeps.
 */
import { wrapQlabCaptionText } from "@lanternquill/projection-core/captions/qlab-text-wrap";
import {
  formatAccessibilityCaption,
  isAccessibilityCaptionLine,
  isProjectionStageLine,
} from "@lanternquill/projection-core/captions/stage-direction";
import { captionName, captionOutputName } from "./cue-names";
import type { QlabDisplayStyle } from "./display-style";
import { trimmedText } from "./option-values";
import type { QlabProjectionCueRow, QlabProjectionOutput } from "./pack-manifest";
import type { QlabProjectionPackOptions } from "./pack-options";
import type { PackScriptLine } from "./pack-script";
import { CAPTION_POSITION_TRANSLATION_Y, type QlabResolvedProjectionOutput } from "./projection-outputs";

/** How the captions of a show are laid out in QLab. */
export type PackLayout = {
  readonly options: QlabProjectionPackOptions;
  /** The languages that a caption contains. */
  readonly languages: readonly string[];
  readonly outputs: readonly QlabResolvedProjectionOutput[];
};

/** Creates the message by which a caption's GO in QLab moves the show. */
export type CaptionSync = (line: PackScriptLine, cueNumber: string) => QlabProjectionCueRow["dozSync"];

/**
 * Lines and rows are counted separately. For 10 lines with 2 skipped stage directions and 1 line
 * without text, `rowCount` is 7, `skippedLineCount` 3 and `stageDirectionCount` 2.
 */
export type CaptionCounts = {
  readonly rowCount: number;
  readonly syncedCueCount: number;
  readonly skippedLineCount: number;
  readonly missingTranslationCount: number;
  readonly stageDirectionCount: number;
};

/** Passes each row to `takeRow` as soon as it is complete. */
export function buildCaptionRows(
  lines: readonly PackScriptLine[],
  layout: PackLayout,
  syncOf: CaptionSync,
  takeRow: (row: QlabProjectionCueRow) => void,
): CaptionCounts {
  const { options, languages } = layout;
  let rowCount = 0;
  let syncedCueCount = 0;
  let missingTranslationCount = 0;
  let stageDirectionCount = 0;
  for (const line of lines) {
    const caption = readCaption(line, layout);
    if (caption.kind === "stage_direction") {
      // Counted before the mode is checked, so the number also includes stage directions that get
      // no row.
      stageDirectionCount += 1;
      if (options.stageDirectionMode === "skip") continue;
    }
    // Counts languages, not lines: a line that lacks two languages adds 2. A blank translation
    // counts as missing, and so do those of a line that gets no row below. Skipped stage
    // directions never get here.
    missingTranslationCount += languages.filter((language) => !caption.texts.get(language)?.trim()).length;
    // The sequence is one more than the rows built so far. As `rowCount` only grows once a row
    // exists, the rows are numbered 1, 2, 3 even if a line between them is dropped.
    const row = buildCaptionRow(caption, rowCount + 1, layout, syncOf);
    if (!row) continue;
    rowCount += 1;
    // Memo rows have no sync message and therefore don't count as synced.
    if (row.dozSync) syncedCueCount += 1;
    takeRow(row);
  }
  // Covers both reasons for a missing row: the skip mode and an empty text.
  const skippedLineCount = lines.length - rowCount;
  return { rowCount, syncedCueCount, skippedLineCount, missingTranslationCount, stageDirectionCount };
}

/**
 * A script line after its kind is known, so that the row and its outputs are built from the same
 * number, speaker and texts.
 */
type Caption = {
  readonly line: PackScriptLine;
  readonly kind: "dialogue" | "stage_direction" | "accessibility_caption";
  readonly cueNumber: string;
  /** Null except for dialogue. */
  readonly speaker: string | null;
  readonly texts: ReadonlyMap<string, string>;
};

/**
 * Has an entry for each kind of caption, because the row's note is looked up by kind. Dialogue has
 * no note.
 */
const NOTES = {
  dialogue: null,
  stage_direction: "Lanternquill stage direction",
  accessibility_caption: "Lanternquill accessibility caption",
} as const;

function readCaption(line: PackScriptLine, { options, languages }: PackLayout): Caption {
  let kind: Caption["kind"] = "dialogue";
  // The accessibility check comes first. A line that passes both checks is thus an accessibility
  // caption, which the stage direction modes neither skip nor turn into a memo.
  if (isAccessibilityCaptionLine(line)) kind = "accessibility_caption";
  else if (isProjectionStageLine(line)) kind = "stage_direction";
  const texts = new Map<string, string>();
  for (const language of languages) {
    const text = line.translations.get(language);
    // A language without a translation stays out of the map, so `textByLanguage` has no member for
    // it. An empty translation is kept as an empty text.
    if (text === undefined) continue;
    texts.set(language, kind === "accessibility_caption" ? formatAccessibilityCaption(text) : text);
  }
  const speaker = kind === "dialogue" ? line.role : null;
  return { line, kind, cueNumber: cueNumberOf(line, options), speaker, texts };
}

// The members of rows and nested objects are in alphabetical order, as in a show package. Thus a row can be compared
// with the package's text without sorting its members first.

/** Returns null for a line without any text. */
function buildCaptionRow(
  caption: Caption,
  sequence: number,
  layout: PackLayout,
  syncOf: CaptionSync,
): QlabProjectionCueRow | null {
  const { line, kind, cueNumber, speaker, texts } = caption;
  const { options, languages } = layout;
  const isStageDirection = kind === "stage_direction";
  // The memo mode only affects stage directions. A memo row still has its text and name, but no
  // outputs, sync message or position.
  const qlabCueType = isStageDirection && options.stageDirectionMode === "memo" ? "memo" : "text";
  const text = buildCueText(caption, languages, options);
  // Must come before the row is built, so that `syncOf` isn't called for a line that gets no row.
  if (text === "") return null;
  return {
    action: isStageDirection ? "stage_direction" : "show_cue",
    cueNumber,
    dozSync: qlabCueType === "text" ? syncOf(line, cueNumber) : null,
    isStageDirection,
    lineId: line.id,
    notes: NOTES[kind],
    projectionOutputs: qlabCueType === "text" ? buildCaptionOutputs(caption, text, layout) : [],
    qlab: buildRowPlacement(qlabCueType, captionName({ speaker, text, cueNumber }), options),
    qlabCueType,
    sequence,
    speaker,
    stableCueKey: line.id === null ? null : `line:${line.id}`,
    targetIndex: line.index,
    text,
    textByLanguage: Object.fromEntries(texts),
    timecode: null,
  };
}

function buildCaptionOutputs(
  caption: Caption,
  rowText: string,
  { options, languages, outputs }: PackLayout,
): QlabProjectionOutput[] {
  const { speaker, cueNumber } = caption;
  // An output without text yields an empty list, which `flatMap` drops. A row can therefore have
  // fewer outputs than the layout.
  return outputs.flatMap((output) => {
    // If the options define no outputs, there is a single one that shows every language. The second condition only
    // saves time, because the text would be the same.
    const showsRow =
      options.projectionOutputs.length === 0 ||
      (languages.length === 1 && languages[0] === output.language && !output.qlab.displayStyle);
    const text = showsRow
      ? rowText
      : buildCueText(caption, [output.language], options, output.qlab.displayStyle);
    if (text === "") return [];
    return [buildRowOutput(output, { speaker, text, qName: captionOutputName(output, text, cueNumber) })];
  });
}

function buildCueText(
  { speaker, texts }: Caption,
  languages: readonly string[],
  { showSpeakerName }: QlabProjectionPackOptions,
  displayStyle?: QlabDisplayStyle,
): string {
  // The speaker must stay the first part, on a line of its own, because `captionName` removes
  // exactly this heading from the preview. The filter drops a null speaker and missing or blank
  // translations, so they leave no empty lines: "ANNA", "Hello" and a missing third part give
  // "ANNA\nHello".
  const parts = [
    showSpeakerName ? speaker : null,
    ...languages.map((language) => texts.get(language)?.trim()),
  ];
  return wrapQlabCaptionText(parts.filter(Boolean).join("\n"), displayStyle);
}

/** Scripts store their cue numbers as text. A JSON number is ignored. */
function cueNumberOf({ index, seq }: PackScriptLine, options: QlabProjectionPackOptions): string {
  // Line indexes start at 0, cue numbers at 1.
  const generated = String(index + 1);
  if (options.cueNumberMode === "generated") return generated;
  const preserved = trimmedText(seq) || generated;
  // Without an own prefix, a line numbered "12a" becomes "LNQ12a", and an unnumbered line at index
  // 4 becomes "LNQ5". An empty prefix in the options is kept, since only null or undefined selects
  // the default.
  return options.cueNumberMode === "prefixed" ? `${options.cueNumberPrefix ?? "LNQ"}${preserved}` : preserved;
}

export function buildRowOutput(
  { id, language, label, qlab }: QlabResolvedProjectionOutput,
  {
    speaker,
    text,
    qName,
  }: { readonly speaker: string | null; readonly text: string; readonly qName: string },
): QlabProjectionOutput {
  // The members are taken apart so that `qName` can be placed between `layer` and `stageName`.
  // Whatever else `qlab` contains follows at the end in its own order.
  const { captionPosition, layer, stageName, textAlignment, ...translation } = qlab;
  return {
    id,
    label,
    language,
    qlab: { captionPosition, layer, qName, stageName, textAlignment, ...translation },
    speaker,
    text,
  };
}

/** Only Text cues have a position on the stage. */
export function buildRowPlacement(
  qlabCueType: QlabProjectionCueRow["qlabCueType"],
  qName: string,
  options: QlabProjectionPackOptions,
): QlabProjectionCueRow["qlab"] {
  // Other cue types keep the same members with null values, so the shape of the object doesn't
  // depend on the type.
  const isText = qlabCueType === "text";
  return {
    captionPosition: isText ? options.captionPosition : null,
    layer: isText ? options.qlabLayer : null,
    qName,
    stageName: isText ? options.qlabStageName : null,
    textAlignment: isText ? options.textAlignment : null,
    translationY: isText ? CAPTION_POSITION_TRANSLATION_Y[options.captionPosition] : null,
  };
}

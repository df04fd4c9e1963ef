/*
 * Turns selected caption keys into manifest rows, and refuses those that differ from the signed
 * package. Each key is looked up among the signed cues first and among the rows second. A row then
 * has to agree in identity, in its texts by language and finally in the wrapped text of its
 * outputs. That last text is computed from the row's own texts, so it proves something only after
 * these were compared with the signed ones. Any difference ends the whole selection with an
 * AuthoringFailure.
 */
import {
  type QlabTextWrapOptions,
  wrapQlabCaptionText,
} from "@lanternquill/projection-core/captions/qlab-text-wrap";
import { formatAccessibilityCaption } from "@lanternquill/projection-core/captions/stage-direction";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { isFilledText } from "@lanternquill/projection-core/validation/json-values";
import type {
  QlabProjectionCueRow,
  QlabProjectionOutput,
  QlabProjectionPackManifest,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { ImportedPackage } from "../../../packages/imported-package";
import { AuthoringFailure } from "./authoring-failure";

/** The text that a Text cue with these languages must have, including its line breaks. */
export function expectedOutputText(
  { speaker, textByLanguage }: QlabProjectionCueRow,
  { exportProfile }: QlabProjectionPackManifest,
  languages: readonly string[],
  displayStyle?: QlabTextWrapOptions,
): string {
  const texts = languages.map((language) => textByLanguage[language]?.trim());
  // Absent speakers and languages, and texts that are empty after trimming, are dropped before
  // joining, so they leave no blank line. With the speaker shown, KING and an English text but no
  // German one give two lines before wrapping.
  const parts = [exportProfile.showSpeakerName ? speaker : null, ...texts];
  return wrapQlabCaptionText(parts.filter(Boolean).join("\n"), displayStyle);
}

/** If the options define no outputs, there is a single one that shows every language. */
export function languagesOfOutput(
  { language }: Pick<QlabProjectionOutput, "language">,
  manifest: QlabProjectionPackManifest,
): readonly string[] {
  return manifest.exportProfile.projectionOutputs.length > 0 ? [language] : shownLanguagesOf(manifest);
}

/**
 * The order matters, because a text that shows several languages has its lines in this order. With
 * outputs there is one entry for each, so a language that two outputs share appears twice.
 */
export function shownLanguagesOf({ exportProfile }: QlabProjectionPackManifest): readonly string[] {
  const { projectionOutputs, primaryLanguage, secondaryLanguage } = exportProfile;
  if (projectionOutputs.length > 0) return projectionOutputs.map(({ language }) => language);
  return [primaryLanguage, secondaryLanguage].filter(isFilledText);
}

/**
 * The rows of the selected captions in the order of the show, each checked against the signed package.
 * Captions that the options exclude are left out.
 */
export function validateSelectedRows(
  { verified }: ImportedPackage,
  manifest: QlabProjectionPackManifest,
  keys: readonly string[],
): readonly QlabProjectionCueRow[] {
  const signedCues = new Map(verified.cues.cues.map((cue) => [`line:${cue.lineId}`, cue]));
  // Keeps a list for each key instead of the last row, so that a duplicate can be noticed. It is
  // refused only if its key is selected.
  const rowsByKey = new Map<string, QlabProjectionCueRow[]>();
  for (const row of manifest.rows) {
    if (row.stableCueKey === null) continue;
    rowsByKey.set(row.stableCueKey, [...(rowsByKey.get(row.stableCueKey) ?? []), row]);
  }
  const rows: QlabProjectionCueRow[] = [];
  // Repeated keys are not merged: each occurrence adds its row again.
  for (const key of keys) {
    if (!key.startsWith("line:")) {
      throw new AuthoringFailure("invalid_request", "Only signed source cue rows can be selected.");
    }
    const cue = signedCues.get(key);
    if (!cue) throw sourceChanged("A selected cue is not present in the active signed package.");
    const [row, ...others] = rowsByKey.get(key) ?? [];
    // The cue is signed but the manifest has no row for it, which is how an excluded caption
    // looks. The check for a signed cue must come first, or an unknown key would be skipped
    // silently as well.
    if (!row) continue;
    if (others.length > 0) {
      throw sourceChanged("The current QLab export contains a duplicate selected cue key.");
    }
    const mismatch = findMismatch(row, cue, manifest);
    if (mismatch) throw sourceChanged(mismatch);
    rows.push(row);
  }
  // A row without a position would go to the end. Sorting in place is fine here, because the array
  // is local and the manifest keeps its own order.
  const positionOf = ({ targetIndex }: QlabProjectionCueRow) => targetIndex ?? Number.MAX_SAFE_INTEGER;
  return rows.sort((one, other) => positionOf(one) - positionOf(other));
}

function sourceChanged(message: string): AuthoringFailure {
  return new AuthoringFailure("source_changed", message);
}

/** Describes how the row differs from the signed cue. Null when it doesn't. */
function findMismatch(
  row: QlabProjectionCueRow,
  cue: ShowPackageCueV1,
  manifest: QlabProjectionPackManifest,
): string | null {
  const isStageDirection = cue.kind === "stage_direction";
  const isSameCue =
    row.lineId === cue.lineId &&
    row.targetIndex === cue.sequence &&
    row.isStageDirection === isStageDirection;
  if (!isSameCue) return "Selected cue identity did not match the active signed package.";
  if (cue.kind === "other" && row.speaker !== null)
    return "An accessibility caption cannot include a speaker.";
  // Goes through the languages of the row. One that the package lacks has no signed text and is a
  // mismatch. For the kind "other" the signed text is formatted first, so a signed "[thunder]" is
  // expected as "[ thunder ]".
  const isSameText = Object.entries(row.textByLanguage).every(([language, text]) => {
    const signed = signedTextOf(cue, language);
    return (
      signed !== undefined && text === (cue.kind === "other" ? formatAccessibilityCaption(signed) : signed)
    );
  });
  if (!isSameText) return "Selected QLab cue text did not match the active signed package.";
  // Other rows, such as memos, are done once identity and texts agree. What follows concerns the
  // outputs of Text cues.
  if (row.qlabCueType !== "text") return null;
  return manifest.exportProfile.projectionOutputs.length > 0
    ? findOutputMismatch(row, cue, manifest)
    : findTextMismatch(row, manifest);
}

function signedTextOf({ texts }: ShowPackageCueV1, language: string): string | undefined {
  // Looks at own properties only, so that a language called "constructor" doesn't find something
  // inherited.
  return Object.hasOwn(texts, language) ? texts[language] : undefined;
}

function findOutputMismatch(
  row: QlabProjectionCueRow,
  cue: ShowPackageCueV1,
  manifest: QlabProjectionPackManifest,
): string | null {
  const { showSpeakerName, projectionOutputs } = manifest.exportProfile;
  // A speaker's name is shown even where the language has no text, so every output is then
  // expected. Take outputs for English and German and a cue with English only: one output is
  // expected without a heading, and two with it.
  const hasHeading = showSpeakerName && isFilledText(row.speaker);
  const expected = projectionOutputs.filter(
    ({ language }) => hasHeading || isFilledText(signedTextOf(cue, language)),
  );
  if (row.projectionOutputs.length !== expected.length) {
    return "A selected QLab projection output is missing or unexpected.";
  }
  // The counts are equal at this point, so fewer distinct ids means that two outputs share one.
  // The lookup below could then find the same output twice and leave another unchecked.
  if (new Set(row.projectionOutputs.map(({ id }) => id)).size < expected.length) {
    return "The selected QLab projection output identifiers are duplicated.";
  }
  for (const { id, language, qlab } of expected) {
    const output = row.projectionOutputs.find((other) => other.id === id && other.language === language);
    if (!output) return "A selected QLab projection output is missing or unexpected.";
    // The style comes from the output in the export profile, not from the row, so a row can't
    // justify its line breaks with a style of its own.
    if (output.text !== expectedOutputText(row, manifest, [language], qlab.displayStyle)) {
      return "Selected QLab output text did not match signed cue text.";
    }
  }
  return null;
}

/**
 * Used when the profile defines no outputs. One text then holds all shown languages and is wrapped
 * without a display style. The row must have exactly one output with that same text, or none if
 * the text is empty.
 */
function findTextMismatch(row: QlabProjectionCueRow, manifest: QlabProjectionPackManifest): string | null {
  const text = expectedOutputText(row, manifest, shownLanguagesOf(manifest));
  if (row.text !== text) return "Selected QLab text did not match signed cue text.";
  const [output, ...others] = row.projectionOutputs;
  if (text === "") return output ? "The selected QLab output text is unexpected." : null;
  const isExpected = output?.text === text && others.length === 0;
  return isExpected ? null : "The selected QLab output text is missing or unexpected.";
}

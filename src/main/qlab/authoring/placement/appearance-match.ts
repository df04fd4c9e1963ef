import { QLAB_FONT_FAMILIES, type QlabDisplayStyle } from "@lanternquill/runtime-client/qlab/display-style";
import { QLAB_TRANSFER_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { qlabLayer } from "@lanternquill/runtime-client/qlab/record-fields";
import type { QlabAuthoringReadbackChild, QlabAuthoringReadbackCue } from "../reading/readback-records";
import { bridgeChildrenOf, earlierChildrenOf, outputChildrenOf, outputIdOf } from "./owned-cues";
import { isDragged } from "./transfer-marker";

/** A Text cue as it was read from QLab: either a whole caption or a child of a caption's Group. */
export type ReadTextCue = Omit<QlabAuthoringReadbackChild, "scriptSource">;

export type ExpectedAppearance = QlabProjectionCueRow["qlab"] & { readonly useDefaultStage?: unknown };

/** QLab returns some numbers with a rounding error. */
const TOLERANCE = 0.0001;

export function appearanceMatches(cue: ReadTextCue, expected: ExpectedAppearance): boolean {
  return (
    qlabStageMatches(cue, expected) &&
    cue.layer === (expected.layer === null ? null : qlabLayer(expected.layer)) &&
    cue.textAlignment === expected.textAlignment &&
    displayStyleMatches(cue, expected)
  );
}

export function qlabStageMatches(
  { stageName, stageId }: Pick<ReadTextCue, "stageName" | "stageId">,
  expected: Pick<ExpectedAppearance, "stageName" | "useDefaultStage">,
): boolean {
  if (expected.stageName !== null) return stageName === expected.stageName;
  if (typeof expected.useDefaultStage !== "boolean") return true;
  return Boolean(stageId) === expected.useDefaultStage;
}

/**
 * Whether a caption was dragged into QLab, but the drop was interrupted before the captions got their Stages. In that
 * last step, the Script cue loses the marker of the drag.
 */
export function awaitsStages(cue: QlabAuthoringReadbackCue): boolean {
  return (
    isDragged(cue.notes) && bridgeChildrenOf(cue).every(({ notes }) => notes.includes(QLAB_TRANSFER_LABEL))
  );
}

/**
 * Whether the audience wouldn't see a caption because its drop was interrupted. Any other caption without a Stage is the
 * designer's choice.
 */
export function lacksStage(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  if (!awaitsStages(cue)) return false;
  const outputChildren = outputChildrenOf(cue);
  return row.projectionOutputs.some(({ id, qlab }) => {
    const { stageName, useDefaultStage }: ExpectedAppearance = qlab;
    const shown =
      outputChildren.find((child) => outputIdOf(child) === id) ?? earlierChildrenOf(cue)[0] ?? cue;
    return shown.qlabCueType === "Text" && !shown.stageId && (stageName !== null || useDefaultStage === true);
  });
}

/** Removes the Stages from a row. A caption that is dragged into QLab gets its Stage in a later step. */
export function deferQlabStageRouting(row: QlabProjectionCueRow): QlabProjectionCueRow {
  const deferred = <Appearance extends object>(appearance: Appearance) => {
    const { useDefaultStage: _, ...rest } = appearance as Appearance & { useDefaultStage?: unknown };
    return { ...(rest as Appearance), stageName: null };
  };
  return {
    ...row,
    qlab: deferred(row.qlab),
    projectionOutputs: row.projectionOutputs.map((output) => ({ ...output, qlab: deferred(output.qlab) })),
  };
}

export function displayStyleMatches(
  cue: ReadTextCue,
  {
    translationX = 0,
    translationY,
    displayStyle,
  }: Pick<ExpectedAppearance, "translationX" | "translationY" | "displayStyle">,
): boolean {
  if (!displayStyle) return cue.translationY === translationY;
  return (
    isNear(cue.translationX, translationX) &&
    isNear(cue.translationY, translationY) &&
    fontMatches(cue, displayStyle) &&
    isNear(cue.fontSize, displayStyle.fontSize) &&
    cue.textColor?.toLowerCase() === displayStyle.textColor.toLowerCase() &&
    cue.fixedWidth === displayStyle.canvasWidth
  );
}

function isNear(actual: number | null | undefined, expected: number | null): boolean {
  return typeof actual === "number" && expected !== null && Math.abs(actual - expected) < TOLERANCE;
}

function fontMatches(
  { fontFamily, fontName, fontRuns }: ReadTextCue,
  { fontFamily: expected }: QlabDisplayStyle,
): boolean {
  const isExpected = (font: { readonly fontFamily?: string | null; readonly fontName?: string | null }) =>
    QLAB_FONT_FAMILIES.some(
      (choice) =>
        choice.family === expected && font.fontFamily === expected && font.fontName === choice.fontName,
    );
  if (!fontRuns) return isExpected({ fontFamily: fontFamily ?? null, fontName: fontName ?? null });
  // QLab substitutes another font for characters that the chosen one lacks.
  return fontRuns.length > 0 && fontRuns.every((run) => isForeignFont(run) || isExpected(run));
}

/** Whether QLab has substituted a font that the program doesn't offer for captions. */
export function isForeignFont({
  fontFamily,
  fontName,
}: Pick<ReadTextCue, "fontFamily" | "fontName">): boolean {
  return QLAB_FONT_FAMILIES.every((choice) => choice.family !== fontFamily && choice.fontName !== fontName);
}

import type { QlabDisplayStyle } from "./display-style";
import type { QlabCaptionPosition, QlabRoutingMode, QlabTextAlignment } from "./record-fields";
import type { QlabProjectionOutputOption, QlabProjectionPackOptions } from "./resolved-options";

/** One each at the top, in the middle and at the bottom. */
export const MAX_SAME_SCREEN_QLAB_OUTPUTS = 3;

/** In pixels of the QLab stage. Positive values are above the centre. */
export const CAPTION_POSITION_TRANSLATION_Y: Readonly<Record<QlabCaptionPosition, number>> = {
  top_center: 320,
  middle_center: 0,
  bottom_center: -320,
};

/** An output with its position in QLab. */
export type QlabResolvedProjectionOutput = {
  readonly id: string;
  readonly language: string;
  readonly label: string | null;
  readonly qlab: {
    /** Null leaves the choice of the stage to QLab. */
    readonly stageName: string | null;
    readonly layer: number;
    readonly textAlignment: QlabTextAlignment;
    readonly captionPosition: QlabCaptionPosition;
    readonly translationY: number;
    readonly translationX?: number;
    readonly displayStyle?: QlabDisplayStyle;
  };
};

/** Outputs that would cover each other. */
export type QlabProjectionPlacementConflict = {
  readonly stageName: string | null;
  readonly captionPosition: QlabCaptionPosition;
  readonly outputIds: readonly string[];
};

/** Never empty: if the options define no outputs, one is created from them. */
export function resolveQlabProjectionOutputs(
  options: QlabProjectionPackOptions,
): readonly QlabResolvedProjectionOutput[] {
  const { projectionOutputs } = options;
  const outputs = projectionOutputs.length > 0 ? projectionOutputs : [outputOfOptions(options)];
  return outputs.map((output) => ({
    id: output.id,
    language: output.language,
    label: output.label,
    qlab: {
      stageName: output.qlabStageName ?? options.qlabStageName,
      layer: output.qlabLayer,
      textAlignment: output.textAlignment,
      captionPosition: output.captionPosition,
      ...translationOf(output),
    },
  }));
}

function outputOfOptions(options: QlabProjectionPackOptions): QlabProjectionOutputOption {
  const { primaryLanguage, qlabStageName, qlabLayer, textAlignment, captionPosition } = options;
  return {
    id: "projection-1",
    language: primaryLanguage,
    label: null,
    qlabStageName,
    qlabLayer,
    textAlignment,
    captionPosition,
  };
}

function translationOf({ captionPosition, displayStyle }: QlabProjectionOutputOption) {
  if (!displayStyle) return { translationY: CAPTION_POSITION_TRANSLATION_Y[captionPosition] };
  const { horizontalPercent, verticalPercent, canvasWidth, canvasHeight } = displayStyle;
  // Don't reorder these calculations. That could change the last digit, and packs are compared exactly.
  return {
    translationY: ((50 - verticalPercent) * canvasHeight) / 100,
    translationX: ((horizontalPercent - 50) * canvasWidth) / 100,
    displayStyle,
  };
}

/** Returns the message for the first rule that the outputs break, or null. */
export function findQlabProjectionRoutingViolation(
  outputs: readonly QlabResolvedProjectionOutput[],
  routingMode: QlabRoutingMode,
): string | null {
  if (outputs.length <= 1) return null;
  const stages = outputs.map(stageKeyOf);
  const stageCount = new Set(stages).size;
  if (routingMode === "same_screen") {
    if (outputs.length > MAX_SAME_SCREEN_QLAB_OUTPUTS) {
      return "Same-screen QLab projection supports at most three outputs: top, middle, and bottom.";
    }
    return stageCount > 1 ? "Same-screen QLab projection outputs must target one shared screen/stage." : null;
  }
  if (stages.includes("")) {
    return "Separate-screen QLab projection outputs require a screen/stage name for every output.";
  }
  return stageCount < outputs.length
    ? "Separate-screen QLab projection outputs require unique screen/stage names."
    : null;
}

export function findQlabProjectionPlacementConflicts(
  outputs: readonly QlabResolvedProjectionOutput[],
): QlabProjectionPlacementConflict[] {
  const groups = new Map<string, QlabResolvedProjectionOutput[]>();
  for (const output of outputs) {
    const { translationX = 0, translationY } = output.qlab;
    // Outputs without a stage share QLab's default stage.
    const stageKey = stageKeyOf(output) || "__default_qlab_stage__";
    const placement = JSON.stringify([stageKey, translationX, translationY]);
    groups.set(placement, [...(groups.get(placement) ?? []), output]);
  }
  const conflicts: QlabProjectionPlacementConflict[] = [];
  for (const group of groups.values()) {
    const [first, second] = group;
    if (!first || !second) continue;
    conflicts.push({
      stageName: first.qlab.stageName,
      captionPosition: first.qlab.captionPosition,
      outputIds: group.map(({ id }) => id),
    });
  }
  return conflicts;
}

function stageKeyOf(output: QlabResolvedProjectionOutput): string {
  return (output.qlab.stageName ?? "").trim().toLowerCase();
}

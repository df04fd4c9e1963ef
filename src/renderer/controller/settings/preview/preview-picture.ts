import {
  buildRendererVisual,
  type ProjectionRendererModel,
} from "@lanternquill/projection-core/display/renderer-model";
import {
  projectionAutoFitReadableFloor,
  SAFE_MODE_MAX_LINES,
} from "@lanternquill/projection-core/settings/output-setup";
import type { ProjectionSetupCopy } from "@lanternquill/shared-ui/projection-settings/editor-choices";
import { fillText } from "@lanternquill/texts/fill-text";
import { canvasFineness } from "../../../../common/projection-auto-fit";
import type { EditedOutput } from "../use-settings-editor";

/**
 * Returns the picture of a screen in the editor. The look follows the operator's edits at once. The text and its size
 * arrive from the main process a moment later.
 */
export function previewPicture(
  { output, settings: { preset, setup } }: EditedOutput,
  /** Undefined if there is no preview of this cue yet. The picture of another cue must not be shown instead. */
  model: ProjectionRendererModel | undefined,
): ProjectionRendererModel {
  const { fontSizePx } = (model ?? output.model).visual;
  const visual = {
    ...buildRendererVisual(preset, setup),
    fontSizePx,
    maxLines: setup.bestModeEnabled ? SAFE_MODE_MAX_LINES : preset.maxLines,
  };
  if (!model)
    return { ...output.model, visual, mode: "empty", text: "", roleLabel: null, previousLine: null };
  const isMissing = model.mode === "cue" && model.text === "";
  return { ...model, visual, text: isMissing ? `[missing ${model.language}]` : model.text };
}

/** Warns if the captions of a screen are hard to read despite safe mode. */
export function previewWarning(
  { settings }: Pick<EditedOutput, "settings">,
  longCueCount: number,
  { warnings }: ProjectionSetupCopy,
): string | null {
  const { preset, setup } = settings;
  if (!setup.bestModeEnabled) return null;
  if (longCueCount > 0) {
    return `${warnings.safeModeLongCue} ${fillText(warnings.longCueCount, { count: longCueCount })}`;
  }
  const size = Math.floor(projectionAutoFitReadableFloor(preset.outputProfile) * canvasFineness(settings));
  const isSmall = setup.fontSizeMode === "manual" && preset.fontSizePx < size;
  return isSmall ? fillText(warnings.safeModeSmallText, { size }) : null;
}

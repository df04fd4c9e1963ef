import {
  buildRendererVisual,
  type ProjectionRendererModel,
} from "@lanternquill/projection-core/display/renderer-model";
import { projectionAutoFitReadableFloor } from "@lanternquill/projection-core/settings/output-setup";
import type { ProjectionSetupCopy } from "@lanternquill/shared-ui/projection-settings/editor-choices";
import { SAFE_MODE_MAX_LINES } from "@lanternquill/shared-ui/projection-settings/settings-edits";
import { fillText } from "@lanternquill/texts/fill-text";
import type { EditedOutput } from "../use-settings-editor";

/**
 * What the editor draws of a screen. The look follows the operator's edit at once; texts and their size come from the
 * main process a moment later.
 */
export function previewPicture(
  { output, settings: { preset, setup } }: EditedOutput,
  /** Without its own picture of this cue a screen must not show that of another one. */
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

/** What keeps the captions of a screen from being read easily, though safe mode is on. */
export function previewWarning(
  { output, settings: { preset, setup } }: EditedOutput,
  model: ProjectionRendererModel | undefined,
  hasLongCue: boolean,
  { warnings }: ProjectionSetupCopy,
): string | null {
  if (!setup.bestModeEnabled) return null;
  if (hasLongCue) return warnings.safeModeLongCue;
  const size = projectionAutoFitReadableFloor(preset.outputProfile);
  const isSmall = (model ?? output.model).visual.fontSizePx < size;
  return setup.fontSizeMode === "manual" && isSmall ? fillText(warnings.safeModeSmallText, { size }) : null;
}

/*
 * Draws the preview surface with a tone that depends on whether the show is live, and exposes the
 * mode and the index of the cue as data attributes.
 */
import type { OperatorPreviewPanelActions, OperatorPreviewPanelModel } from "./console-records";
import { OperatorPreviewSurface } from "./operator-preview-surface";

export type OperatorPreviewPanelProps = OperatorPreviewPanelModel & OperatorPreviewPanelActions;

/** Fills the workspace beside the cues. */
export function OperatorPreviewPanel({ previewSurfaceMode, index, showLive }: OperatorPreviewPanelProps) {
  return (
    <OperatorPreviewSurface
      tone={showLive ? "live" : "pre_live"}
      data-preview-mode={previewSurfaceMode}
      data-preview-cue-index={index}
    />
  );
}

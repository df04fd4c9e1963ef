/*
 * Builds the preview panel from the console's model: a toolbar, the messages, and then either the
 * projection outputs or the phones. The panel has no state of its own. A change of mode goes out
 * through the model's action and comes back as a new prop, which switches both the toolbar's
 * controls and the content. An error is shown in the toolbar and doesn't replace the previews.
 */
import { ProjectionPreviewCanvas } from "../../projection-canvas/projection-preview-canvas";
import type {
  OperatorPreviewContent,
  OperatorPreviewPanelActions,
  OperatorPreviewPanelModel,
  OperatorProjectionOutputPreview,
} from "../console-records";
import { OperatorMobilePreviewGrid, OperatorMobilePreviewItem } from "./operator-mobile-preview-grid";
import type { OperatorOutputPreview } from "./operator-output-preview-card";
import { OperatorOutputPreviewGrid } from "./operator-output-preview-grid";
import { OperatorPhoneFrame } from "./operator-phone-frame";
import { OperatorPreviewModeToolbar } from "./operator-preview-mode-toolbar";
import { OperatorPreviewSurface } from "./operator-preview-surface";
import { PhonePreviewControls } from "./phone-preview-controls";
import { PreviewMessages } from "./preview-messages";
import { PortableMobileCuePreview } from "./viewer-cue-preview";

/**
 * Model and actions in one object, because the panel spreads it into the messages and the phone
 * controls, which pick what they need.
 */
export type OperatorPreviewPanelProps = OperatorPreviewPanelModel & OperatorPreviewPanelActions;

/** Previews beside the cues, of what the audience sees or will see once the show is live. */
export function OperatorPreviewPanel(panel: OperatorPreviewPanelProps) {
  const { copy, previewSurfaceMode: mode, orientation, screens, portablePreview } = panel;
  // The error is null if there is none. With no outputs, the count 0 gives way to the text that
  // setup is required. The phone models are looked up by index, and a phone without one gets null,
  // so there may be fewer models than screens.
  const { projectionOutputs, mobileModels, error } = portablePreview;
  // Any other mode shows the phones.
  const isProjection = mode === "projection";
  return (
    <OperatorPreviewSurface
      tone={panel.showLive ? "live" : "pre_live"}
      data-preview-mode={mode}
      data-preview-cue-index={panel.index}
    >
      <OperatorPreviewModeToolbar copy={copy} mode={mode} onModeChange={panel.setPreviewSurfaceMode}>
        {error !== null && (
          <p className="lnq-operator-preview-error" role="status">
            {error}
          </p>
        )}
        {isProjection ? (
          <span>
            {copy.screensLabel} / {projectionOutputs.length || copy.setupRequired}
          </span>
        ) : (
          <PhonePreviewControls {...panel} />
        )}
      </OperatorPreviewModeToolbar>
      <PreviewMessages {...panel} />
      <div className="lnq-operator-preview-content">
        {isProjection ? (
          <OperatorOutputPreviewGrid
            outputs={projectionOutputs.map((output) => outputPreview(output, portablePreview))}
          />
        ) : (
          <OperatorMobilePreviewGrid orientation={orientation} screenCount={screens}>
            {Array.from({ length: screens }, (_, slot) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: phones are identified by their index
              <OperatorMobilePreviewItem key={slot} index={slot}>
                <OperatorPhoneFrame orientation={orientation}>
                  <PortableMobileCuePreview model={mobileModels[slot] ?? null} />
                </OperatorPhoneFrame>
              </OperatorMobilePreviewItem>
            ))}
          </OperatorMobilePreviewGrid>
        )}
      </div>
    </OperatorPreviewSurface>
  );
}

/**
 * Turns an output of the model into what a card needs. The preview content is shared by all
 * outputs and supplies the texts that the canvas gets besides the output's own model.
 */
function outputPreview(
  output: OperatorProjectionOutputPreview,
  { standbyText, testCardLabel, testCardText }: OperatorPreviewContent,
): OperatorOutputPreview {
  const { outputId, title, model, sourceWidth, sourceHeight } = output;
  // The spread carries over the title, state and sizes that the card reads. The output's id
  // becomes the card's id, by which the grid remembers the selection, so it has to stay the same
  // between renders.
  return {
    ...output,
    id: outputId,
    content: (
      <ProjectionPreviewCanvas
        model={model}
        outputLabel={title}
        sourceWidth={sourceWidth}
        sourceHeight={sourceHeight}
        standbyText={standbyText}
        testCardLabel={testCardLabel}
        testCardText={testCardText}
      />
    ),
  };
}

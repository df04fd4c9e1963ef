/*
 * Picks the messages above the previews from the state of the show. The prompt to go live can
 * stand beside one notice, but the hidden-audience notice and the blackout notice exclude each
 * other.
 */
import type { OperatorPreviewPanelModel } from "./console-records";

type PreviewMessagesProps = Pick<
  OperatorPreviewPanelModel,
  | "copy"
  | "previewSurfaceMode"
  | "showLive"
  | "audienceStateReady"
  | "goLiveAvailable"
  | "blackoutActive"
  | "blackoutNotice"
>;

/** Tells that the audience sees something else than the previews show. */
export function PreviewMessages({
  copy,
  previewSurfaceMode,
  showLive,
  audienceStateReady,
  goLiveAvailable,
  blackoutActive,
  blackoutNotice,
}: PreviewMessagesProps) {
  // False as well while the audience state isn't ready, so neither waiting message appears then.
  // The blackout notice doesn't depend on it.
  const isWaitingForLive = !showLive && audienceStateReady;
  return (
    <>
      {isWaitingForLive && goLiveAvailable && (
        <p className="lnq-operator-preview-prompt">
          <span aria-hidden="true">↑↑↑↑↑↑↑</span>
          {copy.preLivePrompt}
        </p>
      )}
      {isWaitingForLive && previewSurfaceMode === "mobile" && !blackoutActive && (
        <p className="lnq-operator-preview-notice">{copy.audienceHiddenPrompt}</p>
      )}
      {blackoutActive && (
        <p className="lnq-operator-preview-notice lnq-operator-preview-notice--blackout">{blackoutNotice}</p>
      )}
    </>
  );
}

/*
 * Picks the messages to show from flags in its props and keeps no state. The two hints for a show
 * that isn't live also need the audience state to be ready, while the blackout notice depends on
 * `blackoutActive` alone, so it can appear together with the prompt to go live.
 */
import type { OperatorPreviewPanelModel } from "../console-records";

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

/** Explains that the audience sees something else than the previews show. */
export function PreviewMessages({
  copy,
  previewSurfaceMode,
  showLive,
  audienceStateReady,
  goLiveAvailable,
  blackoutActive,
  blackoutNotice,
}: PreviewMessagesProps) {
  const isWaitingForLive = !showLive && audienceStateReady;
  return (
    <>
      {isWaitingForLive && goLiveAvailable && (
        <p className="lnq-operator-preview-prompt">
          <span aria-hidden="true">↑↑↑↑↑↑↑</span>
          {onOneLine(copy.preLivePrompt)}
        </p>
      )}
      {isWaitingForLive && previewSurfaceMode === "mobile" && !blackoutActive && (
        <p className="lnq-operator-preview-notice">{onOneLine(copy.audienceHiddenPrompt)}</p>
      )}
      {blackoutActive && (
        <p className="lnq-operator-preview-notice lnq-operator-preview-notice--blackout">{blackoutNotice}</p>
      )}
    </>
  );
}

/** Keeps the button's name "Go Live" on one line. */
function onOneLine(prompt: string): string {
  // Replaces the first occurrence only. A prompt without this exact text stays as it is.
  return prompt.replace("Go Live", "Go\u00a0Live");
}

/*
 * Combines the draft's styles with the texts of one cue, or with a test card, and hands the result
 * to the canvas drawing. The cue hook supplies the rows, the cursor and the reading status, and
 * the buttons move that cursor. Whether the test card is shown is the only state kept here. Since
 * styles are read from the draft on each render, edits show up before they are applied.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { fillText } from "@lanternquill/texts/fill-text";
import { useState } from "react";
import type { QlabBridge } from "../../../../common/contract/controller-bridge";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import { qlabDisplaySettingsCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";
import { CanvasPreview } from "./canvas-preview";
import { type DisplayDraft, styleOf } from "./display-draft";
import { previewText, testCardText } from "./preview-text";
import { usePreviewCue } from "./use-preview-cue";

type LayoutPreviewProps = {
  readonly qlab: Pick<QlabBridge, "queryLibrary">;
  readonly view: QlabView;
  readonly draft: DisplayDraft;
};

/** Previews the show's captions as QLab will lay them out. */
export function LayoutPreview({ qlab, view, draft }: LayoutPreviewProps) {
  const { locale, choices } = view;
  const cue = usePreviewCue(qlab, view, draft.languages);
  const [isTestCard, setIsTestCard] = useState(false);
  const { labels, actions } = getDozCopy(locale).projectionV1.projectionSetup;
  const copy = qlabPageCopy(locale);
  const { preview, clipping } = qlabDisplaySettingsCopy(locale);
  const isPending = cue.status === "pending";

  // The edited language's style sets the size of the canvas on which all shown captions are drawn.
  const canvas = styleOf(draft, draft.edited);
  // On separate Stages, only one language is visible.
  const shown = choices.routing === "separate_screens" ? [draft.edited] : draft.languages;
  const captions = shown.map((language) => {
    const style = styleOf(draft, language);
    // The test card states the canvas size, whereas a cue's text is wrapped with the style of its
    // own language. Without a text in that language, a notice takes its place.
    const text = isTestCard
      ? testCardText(locale, language, canvas)
      : previewText(cue.rows.get(language), style, choices.speaker);
    return { language, style, text: text ?? copy.reasonTranslationMissing };
  });
  // Looks only at the position, not at the length of the text. The note appears below 8 or above
  // 92 percent vertically, and below 10 or above 90 horizontally; exactly 8 or 92 doesn't trigger
  // it.
  const isNearEdge = captions.some(
    ({ style: { horizontalPercent, verticalPercent } }) =>
      Math.abs(verticalPercent - 50) > 42 || Math.abs(horizontalPercent - 50) > 40,
  );

  // The cursor counts from zero: cursor 4 of 12 cues gives "5 / 12". An empty list gives "0 / 0"
  // instead of "1 / 0".
  const position = `${cue.count === 0 ? 0 : cue.cursor + 1} / ${cue.count}`;
  let status = fillText(labels.previewCue, { position });
  // A failure or a running read replaces the position.
  if (cue.status === "failed") status = dodazezevCopy(locale).actionFailed;
  else if (isPending) status = copy.working;
  // Leaves the test card first, as the cue's text would otherwise stay hidden behind it.
  const step = (by: 1 | -1) => {
    setIsTestCard(false);
    cue.step(by);
  };
  return (
    <div className="qlab-display__preview">
      <h3>{preview}</h3>
      <CanvasPreview canvas={canvas} captions={captions} isTestCard={isTestCard} />
      <div className="qlab-row">
        <p role="status">{status}</p>
        {cue.status === "failed" && (
          <button type="button" className="button" onClick={cue.readAgain}>
            {copy.refresh}
          </button>
        )}
      </div>
      <div className="qlab-row">
        <button
          type="button"
          className="button"
          disabled={isPending || cue.count === 0}
          onClick={async () => {
            // The test card stays if no longest cue could be shown, so it is only left after the
            // search has reported success.
            if (await cue.showLongest(draft.edited)) setIsTestCard(false);
          }}
        >
          {actions.longestSentence}
        </button>
        <button
          type="button"
          className="button"
          disabled={isPending || cue.cursor === 0}
          onClick={() => step(-1)}
        >
          {actions.previousCue}
        </button>
        <button
          type="button"
          className="button"
          disabled={isPending || cue.cursor + 1 >= cue.count}
          onClick={() => step(1)}
        >
          {actions.nextCue}
        </button>
        <button
          type="button"
          className="button"
          aria-pressed={isTestCard}
          onClick={() => setIsTestCard(!isTestCard)}
        >
          {actions.testCard}
        </button>
      </div>
      {isNearEdge && <p className="qlab-note">{clipping}</p>}
    </div>
  );
}

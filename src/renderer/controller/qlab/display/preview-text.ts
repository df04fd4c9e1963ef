/*
 * Builds the two kinds of text for the preview: a cue as it will be wrapped, and the test card's
 * description of its language and canvas.
 */
import { wrapQlabCaptionText } from "@lanternquill/projection-core/captions/qlab-text-wrap";
import type { QlabDisplayStyle } from "@lanternquill/runtime-client/qlab/display-style";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { formatLanguageLabel } from "@lanternquill/shared-ui/projection-settings/language-label";
import { leftToRight } from "@lanternquill/texts/text-direction";
import type { QlabLibraryRow } from "../../../../common/qlab/window-contract";

/** Returns the text with the line breaks for QLab, or null if there is none in this language. */
export function previewText(
  row: QlabLibraryRow | undefined,
  style: QlabDisplayStyle,
  showsSpeaker: boolean,
): string | null {
  // An empty text counts as missing too, so the caller shows its notice instead of a blank
  // caption.
  if (!row?.text) return null;
  // Stage directions and accessibility captions never get a speaker's name, even if names are
  // switched on.
  const isSpoken = row.kind !== "stage_direction" && !row.accessibilityCaption;
  const speaker = showsSpeaker && isSpoken ? row.roleLabel : null;
  // The speaker goes on a line above the text. A missing or empty name is filtered out, so that no
  // blank line remains. Joining comes before wrapping, so a long name is wrapped as well.
  return wrapQlabCaptionText([speaker, row.text].filter(Boolean).join("\n"), style);
}

export function testCardText(locale: string, language: string, canvas: QlabDisplayStyle): string {
  const { testCardText: text } = getDozCopy(locale).projectionV1.projectionWindow;
  // Keeps the width before the height when the surrounding text runs from right to left.
  const size = leftToRight(`${canvas.canvasWidth} × ${canvas.canvasHeight}`);
  return `${text}\n${formatLanguageLabel(language, locale)} · ${size}`;
}

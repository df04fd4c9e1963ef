/*
 * Turns a renderer model into the content of a phone's screen. The model's current and previous
 * lines are converted to the shapes that `CueDisplay` takes, then drawn in a shell whose CSS
 * variables set the font sizes. In empty and blackout mode nothing is rendered, not even the
 * shell.
 */
import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { memo } from "react";
import { CueDisplay } from "../../cue-display/cue-display";
import type { CueLine, LingeringLine } from "../../cue-display/cue-line";
import { customProperties } from "../custom-properties";

const PHONE_FONT_SIZE_PX = 16;

type PortableMobileCuePreviewProps = { readonly model: ProjectionRendererModel | null };

/** Content of one phone's screen. Empty if there is no model. */
export const PortableMobileCuePreview = memo(function PortableMobileCuePreview({
  model,
}: PortableMobileCuePreviewProps) {
  if (!model || model.mode === "empty" || model.mode === "blackout") return null;
  return (
    <ViewerCuePreview
      line={cueLine(model)}
      previous={lingeringLine(model)}
      language={model.language}
      fontSize={PHONE_FONT_SIZE_PX}
    />
  );
});

function cueLine({ mode, text, language, roleLabel, ...model }: ProjectionRendererModel): CueLine | null {
  // Without a cue or a line id there is no current line, but the shell is still drawn and the
  // previous line can linger, because `lingeringLine` doesn't look at the mode.
  if (mode !== "cue" || !model.debug.lineId) return null;
  return {
    id: model.debug.lineId,
    role: roleLabel,
    type: model.isStageDirection ? "stage_direction" : null,
    translations: { [language]: text },
  };
}

function lingeringLine({ previousLine }: ProjectionRendererModel): LingeringLine | null {
  if (!previousLine) return null;
  const { text, sameRole, roleLabel } = previousLine;
  return { text, sameRole, prevRole: roleLabel };
}

type ViewerCuePreviewProps = {
  readonly line: CueLine | null;
  readonly previous: LingeringLine | null;
  readonly language: string;
  /** px */
  readonly fontSize: number;
};

/** The screen of an audience phone. */
export function ViewerCuePreview({ line, previous, language, fontSize }: ViewerCuePreviewProps) {
  // Keeps the size between 6 and 96 px. Lingering text is 2 px smaller but has the same lower
  // limit: 16 gives 14, and 7 gives 6 instead of 5.
  const textSize = Math.min(96, Math.max(6, fontSize));
  return (
    <div
      className="viewer-preview-shell"
      lang={language}
      style={customProperties({
        "--viewer-font-size": `${textSize}px`,
        "--viewer-stage-font-size": `${textSize}px`,
        "--viewer-linger-font-size": `${Math.max(6, textSize - 2)}px`,
        "--viewer-role-font-size": "14px",
      })}
    >
      <CueDisplay line={line} language={language} previous={previous} />
    </div>
  );
}

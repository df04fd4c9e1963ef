import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { OperatorOutputPreviewCard } from "@lanternquill/shared-ui/operator-console/previews/operator-output-preview-card";
import { ProjectionPreviewCanvas } from "@lanternquill/shared-ui/projection-canvas/projection-preview-canvas";
import { fillText } from "@lanternquill/texts/fill-text";
import { formatSignedPercent } from "@lanternquill/texts/signed-percent";
import { outputLetter } from "../../../../common/output-letter";
import { outputName } from "../../outputs/output-name";
import type { EditedOutput } from "../use-settings-editor";
import { previewPicture } from "./preview-picture";
import { SafeAreaGuide } from "./safe-area-guide";

/** Beyond this offset, captions may leave the safe area. */
const FAR_OFFSET_PERCENT = 12;

type PreviewScreenProps = {
  readonly locale: string;
  readonly screen: EditedOutput;
  readonly model: ProjectionRendererModel | undefined;
  readonly hasGuide: boolean;
  /** For example "16:9 Projector". */
  readonly shape: string;
  /** With several screens, the operator can choose the one to enlarge. Null if there is only one. */
  readonly choice: { readonly isFocused: boolean; readonly focus: () => void } | null;
  readonly onScale: ((scale: number) => void) | undefined;
};

export function PreviewScreen({ locale, screen, model, choice, ...props }: PreviewScreenProps) {
  const { output, settings } = screen;
  const { projectionSetup, projectionWindow } = getDozCopy(locale).projectionV1;
  const { labels, warnings } = projectionSetup;
  const { width, height } = resolveOutputCanvas(settings);
  const picture = previewPicture(screen, model);
  const { verticalAnchor, horizontalAlign, safeAreaPercent } = settings.preset;
  const { offsetXPercent, offsetYPercent } = settings.setup;
  const name = outputName(output.outputId, locale);
  const isFar = Math.max(Math.abs(offsetXPercent), Math.abs(offsetYPercent)) > FAR_OFFSET_PERCENT;
  const notes = [
    fillText(labels.safeAreaSummary, { profile: props.shape, percent: safeAreaPercent }),
    fillText(labels.subtitleAreaSummary, {
      vertical: verticalAnchor,
      align: horizontalAlign,
      x: formatSignedPercent(offsetXPercent),
      y: formatSignedPercent(offsetYPercent),
    }),
  ];
  return (
    <OperatorOutputPreviewCard
      output={{
        id: output.outputId,
        title: name,
        metadata: `${output.language} · ${width} × ${height}`,
        state: choice ? (choice.isFocused ? labels.focusedPreview : labels.clickToFocus) : "",
        stateTone: choice?.isFocused ? "ready" : "muted",
        sourceWidth: width,
        sourceHeight: height,
        aspectRatio: `${width} / ${height}`,
        notes: props.hasGuide ? notes : [],
        content: (
          <>
            <ProjectionPreviewCanvas
              model={picture}
              sourceWidth={width}
              sourceHeight={height}
              outputLabel={outputLetter(output.outputId)}
              standbyText={projectionWindow.standbyShortText}
              testCardLabel={projectionWindow.testCardLabel}
              testCardText={projectionWindow.testCardText}
              onScale={props.onScale}
            />
            {props.hasGuide && <SafeAreaGuide visual={picture.visual} width={width} height={height} />}
            {props.hasGuide && isFar && (
              <span className="live-preview__edge settings-status" data-tone="warning">
                {warnings.nearSafeAreaEdge}
              </span>
            )}
            {picture.mode === "blackout" && (
              <span role="img" aria-label={fillText(labels.blackoutPreviewAria, { label: name })} />
            )}
          </>
        ),
      }}
      focused={choice?.isFocused ?? false}
      interactive={choice !== null}
      onFocus={() => choice?.focus()}
    />
  );
}

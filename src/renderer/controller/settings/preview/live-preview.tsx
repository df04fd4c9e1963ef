import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import { useAnnouncedChange } from "@lanternquill/shared-ui/announcements/use-announcement";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { customProperties } from "@lanternquill/shared-ui/operator-console/custom-properties";
import {
  buildScreenProfiles,
  type ProjectionSetupCopy,
} from "@lanternquill/shared-ui/projection-settings/editor-choices";
import { normalizeScreenDimension } from "@lanternquill/shared-ui/projection-settings/editor-numbers";
import { fillText } from "@lanternquill/texts/fill-text";
import type { ReactNode } from "react";
import type { EditedOutput, useSettingsEditor } from "../use-settings-editor";
import { previewWarning } from "./preview-picture";
import { PreviewScreen } from "./preview-screen";
import type { Calibration } from "./use-calibration";
import type { useNativePreviewCue } from "./use-native-preview-cue";

type LivePreviewProps = {
  readonly locale: string;
  readonly editor: ReturnType<typeof useSettingsEditor>;
  readonly mode: Calibration["mode"];
  readonly previews: ReturnType<typeof useNativePreviewCue>["previews"];
  /** For example "3 / 120". */
  readonly cuePosition: string;
  /** Describes the scale at which the edited screen is drawn. */
  readonly scaleLabel: string;
  readonly onScale: (scale: number) => void;
  readonly children: ReactNode;
};

/** Preview of every screen. It uses the same drawing code as the outputs, so even the line breaks are the same. */
export function LivePreview(props: LivePreviewProps) {
  const { locale, editor, mode, previews, cuePosition } = props;
  const { visible, selected, selectOutput } = editor;
  const copy = getDozCopy(locale).projectionV1.projectionSetup;
  const { sections, labels } = copy;
  const position = fillText(labels.previewCue, { position: cuePosition });
  useAnnouncedChange(position);
  if (!selected) return null;
  const { longCueCount = 0 } = previews?.get(selected.output.outputId) ?? {};
  const warning = previewWarning(selected, longCueCount, copy);
  const isChoice = visible.length > 2;
  const ordered = isChoice ? [selected, ...visible.filter((one) => one !== selected)] : visible;
  return (
    <section className="settings-section live-preview">
      <header>
        <div>
          <h2>{sections.livePreview}</h2>
          <p>{position}</p>
        </div>
        {warning && (
          <p className="settings-status" data-tone="warning" role="status">
            <strong>{labels.safeModePrefix}</strong> {warning}
          </p>
        )}
        <p className="muted">
          {screenShapeLabel(selected, copy)} · {props.scaleLabel}
        </p>
      </header>
      <div
        className="live-preview__screens"
        data-count={visible.length}
        style={customProperties({ "--single-screen-width": singleScreenWidth(selected) })}
      >
        {ordered.map((screen) => {
          const { outputId } = screen.output;
          return (
            <PreviewScreen
              key={outputId}
              locale={locale}
              screen={screen}
              // Show the previews only when all have arrived. Otherwise a caption could seem to be missing on some
              // screens.
              model={previews?.size === visible.length ? previews.get(outputId)?.model : undefined}
              hasGuide={mode === "safe_area"}
              shape={screenShapeLabel(screen, copy)}
              choice={
                isChoice ? { isFocused: screen === selected, focus: () => selectOutput(outputId) } : null
              }
              onScale={screen === selected ? props.onScale : undefined}
            />
          );
        })}
      </div>
      {props.children}
    </section>
  );
}

function screenShapeLabel({ settings: { preset, setup } }: EditedOutput, copy: ProjectionSetupCopy): string {
  if (preset.outputProfile === "custom") {
    const width = normalizeScreenDimension(setup.customScreenWidth, "1920");
    const height = normalizeScreenDimension(setup.customScreenHeight, "1080");
    return fillText(copy.screenProfiles.customWithSize, { width, height });
  }
  const profiles = buildScreenProfiles(copy);
  return profiles.find(({ value }) => value === preset.outputProfile)?.label ?? "";
}

/** Width of a single screen in the preview. A tall screen gets less, or its surroundings would be mostly black. */
function singleScreenWidth({ settings }: EditedOutput): string {
  const { width, height } = resolveOutputCanvas(settings);
  const aspectRatio = width / height;
  if (aspectRatio < 1.5) return "36%";
  if (aspectRatio < 2.4) return "52%";
  return aspectRatio < 4 ? "62%" : "76%";
}

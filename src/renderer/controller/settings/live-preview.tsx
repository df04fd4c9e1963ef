import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { OperatorOutputPreviewGrid } from "@lanternquill/shared-ui/operator-console/operator-output-preview-grid";
import { ProjectionPreviewCanvas } from "@lanternquill/shared-ui/projection-canvas/projection-preview-canvas";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { outputName } from "../console/output-name";
import type { useNativePreviewCue } from "./use-native-preview-cue";
import type { useSettingsEditor } from "./use-settings-editor";

type LivePreviewProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly editor: ReturnType<typeof useSettingsEditor>;
  readonly models: ReturnType<typeof useNativePreviewCue>["models"];
};

/** Every screen as the audience will see it, to the line break: it is the same drawing. */
export function LivePreview({ snapshot: { locale }, editor, models }: LivePreviewProps) {
  const { projectionSetup, projectionWindow } = getDozCopy(locale).projectionV1;
  const { sections, labels, warnings } = projectionSetup;
  const { visible, selected, hasLongCue, selectOutput } = editor;
  const select = (id: string) => {
    const chosen: ProjectionOutputId | undefined = visible.find(({ output }) => output.outputId === id)
      ?.output.outputId;
    if (chosen) selectOutput(chosen);
  };
  return (
    <section className="live-preview">
      <h2>{sections.livePreview}</h2>
      {hasLongCue && selected?.settings.setup.bestModeEnabled && (
        <p className="settings-save-state" data-failed role="status">
          <strong>{labels.safeModePrefix}</strong> {warnings.safeModeLongCue}
        </p>
      )}
      <div className="live-preview__screens">
        <OperatorOutputPreviewGrid
          focusedId={selected?.output.outputId}
          onFocus={select}
          outputs={visible.map(({ output }) => {
            const { outputId, language, settings } = output;
            const { width, height } = resolveOutputCanvas(settings);
            // Without its own picture of this cue a screen must not show that of another one.
            const model = models?.get(outputId) ?? {
              ...output.model,
              text: "",
              roleLabel: null,
              previousLine: null,
            };
            return {
              id: outputId,
              title: outputName(outputId, locale),
              metadata: `${language} · ${width} × ${height}`,
              state: "",
              stateTone: "muted" as const,
              sourceWidth: width,
              sourceHeight: height,
              aspectRatio: `${width} / ${height}`,
              content: (
                <ProjectionPreviewCanvas
                  model={model}
                  sourceWidth={width}
                  sourceHeight={height}
                  outputLabel={outputName(outputId, locale)}
                  standbyText={projectionWindow.standbyShortText}
                  testCardLabel={projectionWindow.testCardLabel}
                  testCardText={projectionWindow.testCardText}
                />
              ),
            };
          })}
        />
      </div>
    </section>
  );
}

import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { ProjectionSetupHeader } from "@lanternquill/shared-ui/projection-settings/setup-header";
import { useEffect, useRef, useState } from "react";
import { createRoot } from "react-dom/client";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { presentSettingsFailure } from "../../../common/texts/action-failures";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { outputName } from "../console/output-name";
import { ProjectionSetupCalibrationToolbar } from "./calibration-toolbar";
import { LivePreview } from "./live-preview";
import { PreviewCueControls } from "./preview-cue-controls";
import { PreviewOptions } from "./preview-options";
import { type DisplaySelections, ProjectionOutputMapping } from "./projection-output-mapping";
import { SettingsFiles, showIdentity } from "./settings-files";
import { SettingsSections } from "./settings-sections";
import { ShowReadinessPanel } from "./show-readiness-panel";
import { useCalibration } from "./use-calibration";
import { useLeaving } from "./use-leaving";
import { useNativePreviewCue } from "./use-native-preview-cue";
import { useSettingsEditor } from "./use-settings-editor";

type ProjectionSettingsOptions = {
  readonly root: HTMLElement;
  readonly bridge: ControllerBridge;
  /** Ends when the page has gone to the console, or has stayed. */
  readonly onReturnToConsole: () => Promise<void>;
  /** Takes a finished line; an empty one clears the last. */
  readonly reportError: (message: string) => void;
};

export type ProjectionSettingsPanel = {
  readonly render: (snapshot: DodazezevSnapshot, active: boolean) => void;
};

/** Prepares the outputs of the open show. */
export function createProjectionSettingsPanel(options: ProjectionSettingsOptions): ProjectionSettingsPanel {
  const root = createRoot(options.root);
  return {
    render: (snapshot, active) => {
      const { package: activePackage } = snapshot;
      options.root.hidden = activePackage === null;
      // The operator's choices end with the show that they were made for.
      root.render(
        activePackage && (
          <NativeProjectionSettings
            key={showIdentity(snapshot)}
            {...options}
            snapshot={snapshot}
            active={active}
          />
        ),
      );
    },
  };
}

type NativeProjectionSettingsProps = Omit<ProjectionSettingsOptions, "root"> & {
  readonly snapshot: DodazezevSnapshot;
  /** The operator is looking at the settings. */
  readonly active: boolean;
};

function NativeProjectionSettings({
  bridge,
  snapshot,
  active,
  onReturnToConsole,
  reportError,
}: NativeProjectionSettingsProps) {
  const [selections, setSelections] = useState<DisplaySelections>({});
  const hasPreviewFailed = useRef(false);
  const { locale, phase, projection } = snapshot;
  const copy = dodazezevCopy(locale);
  const isLive = phase === "live";

  const report = (result: DodazezevActionResult | undefined, operation: string) =>
    reportError(result ? presentSettingsFailure(copy.actionFailed, result, operation) : "");

  const editor = useSettingsEditor(bridge, snapshot, report);
  const { writer } = editor;
  // Sizes that are still being worked out must not arrive after the operator has gone.
  useEffect(() => {
    if (!active) writer.claim();
  }, [active, writer]);
  const [files] = useState(() => new SettingsFiles(bridge, writer, showIdentity(snapshot)));
  const leaving = useLeaving({
    bridge,
    files,
    openOutputIds: editor.visible.flatMap(({ output }) => (output.open ? [output.outputId] : [])),
    onReturnToConsole,
    report,
  });
  const enabledOutputs = projection.outputs.filter(({ enabled }) => enabled);
  const calibration = useCalibration(bridge, enabledOutputs[0], (failure) => report(failure, "calibration"));
  const { mode } = calibration;
  const { count, currentIndex } = projection.cueContext;
  const isPresenting = active && !isLive && !leaving.isLeaving;
  const preview = useNativePreviewCue(
    bridge,
    {
      isActive: active,
      settingsKey: JSON.stringify([
        projection.outputs.map(({ settings: { preset, setup } }) => [preset, setup]),
        projection.operatorOptions,
      ]),
      presentOnOutput: isPresenting,
      outputIds: enabledOutputs.map(({ outputId }) => outputId),
      initialCueIndex: currentIndex ?? 0,
      cueCount: count,
      presentation: mode === "test_card" || mode === "blackout" ? mode : "cue",
      safeAreaGuideActive: mode === "safe_area",
    },
    (diagnosticCode) => {
      // Only its own message: a failure of something else stays until that works again.
      if (diagnosticCode) report({ ok: false, code: "internal_error", diagnosticCode }, "preview");
      else if (hasPreviewFailed.current) reportError("");
      hasPreviewFailed.current = diagnosticCode !== null;
    },
  );
  const outputs = projection.outputs.map((output) => ({
    ...output,
    model: (isPresenting && preview.models?.get(output.outputId)) || output.model,
  }));

  const run = async (request: Promise<DodazezevActionResult>, operation: string) => {
    const result = await request.catch((): DodazezevActionResult => ({ ok: false, code: "internal_error" }));
    report(result.ok ? undefined : result, operation);
  };
  const restarted = projection.outputs.filter(
    ({ open, recovery }) => open && recovery === "output_reopened_black",
  );
  const selectDisplay = async (outputId: ProjectionOutputId, displayId: string) => {
    setSelections((chosen) => ({ ...chosen, [outputId]: displayId }));
    const result = await bridge.rememberProjectionDisplay(outputId, displayId).catch(
      (): DodazezevActionResult => ({
        ok: false,
        code: "internal_error",
        diagnosticCode: "DODAZEZEV_SETTINGS_SAVE_DISPLAY_FAILED",
      }),
    );
    if (!result.ok) report(result, "save");
  };
  return (
    <div className="projection-settings">
      <ProjectionSetupHeader
        copy={getDozCopy(locale).projectionV1.projectionSetup}
        statusLabel={isLive ? copy.live : null}
        isLeaving={leaving.isLeaving}
        hasSaveFailed={leaving.hasSaveFailed}
        onTurnOff={() => void leaving.turnOff()}
        onBackWithoutSaving={() => void leaving.backWithoutSaving()}
        onSaveAndBack={() => void leaving.saveAndBack()}
      />
      <LivePreview snapshot={snapshot} editor={editor} models={preview.models} />
      <PreviewOptions
        locale={locale}
        hidesNames={editor.selected?.settings.preset.showCharacterNames === false}
        skipsStageDirections={projection.operatorOptions.skipStageDirections}
        onHideNames={(hides) => editor.edit.preset({ showCharacterNames: !hides })}
        onSkipStageDirections={(skips) =>
          void run(
            bridge.applyOperatorAction({ type: "set_skip_stage_directions", active: skips }),
            "calibration",
          )
        }
      />
      {restarted.length > 0 && (
        <button
          type="button"
          className="button"
          title={copy.recoveryBlack}
          onClick={() => void run(bridge.reactivateProjection(), "reactivate")}
        >
          {copy.reactivate} · {restarted.map(({ outputId }) => outputName(outputId, locale)).join(", ")}
        </button>
      )}
      <SettingsSections snapshot={snapshot} editor={editor} files={files} report={report} />
      <ProjectionOutputMapping
        bridge={bridge}
        snapshot={{ ...snapshot, projection: { ...projection, outputs } }}
        selections={selections}
        onSelectDisplay={(outputId, displayId) => void selectDisplay(outputId, displayId)}
        reportError={reportError}
      />
      {/* During a show its own picture stays on the outputs. */}
      {!isLive && (
        <section className="calibration">
          <ProjectionSetupCalibrationToolbar locale={locale} calibration={calibration} />
          <PreviewCueControls
            locale={locale}
            cueIndex={preview.cueIndex}
            cueCount={count}
            onStep={(direction) => {
              calibration.showCue();
              preview.stepCue(direction);
            }}
            onShowLongest={() => {
              calibration.showCue();
              preview.showLongest();
            }}
          />
        </section>
      )}
      <ShowReadinessPanel snapshot={snapshot} />
    </div>
  );
}

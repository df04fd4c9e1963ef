import { useRef } from "react";
import type { DodazezevActionResult } from "../../../../common/contract/action-result";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import type { useSettingsEditor } from "../use-settings-editor";
import { useCalibration } from "./use-calibration";
import { useNativePreviewCue } from "./use-native-preview-cue";

type SettingsPreviewOptions = {
  readonly bridge: Pick<ControllerBridge, "applyOperatorAction" | "getProjectionSettingsPreview">;
  readonly snapshot: DodazezevSnapshot;
  readonly editor: ReturnType<typeof useSettingsEditor>;
  /** Whether the settings are the selected surface. */
  readonly isActive: boolean;
  /** The operator is returning to the console, so the outputs must show the show again. */
  readonly isLeaving: boolean;
  /** Shows the failure. Without one, clears the last message. */
  readonly report: (failure: DodazezevActionResult | undefined, operation: string) => void;
};

/** The cue and the test image with which the screens are set up. Until the show is live, the outputs show them too. */
export function useSettingsPreview(options: SettingsPreviewOptions) {
  const { bridge, snapshot, editor, isActive, isLeaving, report } = options;
  const { phase, projection } = snapshot;
  const { count, currentIndex } = projection.cueContext;
  const isLive = phase === "live";
  const isPresenting = isActive && !isLive && !isLeaving;
  const hasFailed = useRef(false);
  const calibration = useCalibration({
    bridge,
    isLive,
    isGuideOn: editor.selected?.output.model.safeAreaGuideActive ?? false,
    report: (failure) => report(failure, "calibration"),
  });
  const { mode } = calibration;
  const cue = useNativePreviewCue(
    bridge,
    {
      isActive,
      settingsKey: JSON.stringify([
        projection.outputs.map(({ settings: { preset, setup } }) => [preset, setup]),
        projection.operatorOptions,
      ]),
      presentOnOutput: isPresenting,
      outputIds: editor.visible.map(({ output }) => output.outputId),
      initialCueIndex: currentIndex ?? 0,
      cueCount: count,
      presentation: mode === "test_card" || mode === "blackout" ? mode : "cue",
      safeAreaGuideActive: mode === "safe_area",
    },
    (diagnosticCode) => {
      // Clear only a message about the preview. Other failures stay until their own operation succeeds.
      if (diagnosticCode) report({ ok: false, code: "internal_error", diagnosticCode }, "preview");
      else if (hasFailed.current) report(undefined, "preview");
      hasFailed.current = diagnosticCode !== null;
    },
  );
  return {
    calibration,
    previews: cue.previews,
    cuePosition: count > 0 ? `${cue.cueIndex + 1} / ${count}` : "0 / 0",
    /** The outputs with the picture that they really show. */
    outputs: projection.outputs.map((output) => ({
      ...output,
      model: (isPresenting && cue.previews?.get(output.outputId)?.model) || output.model,
    })),
    stepCue: (direction: -1 | 1) => {
      calibration.showCue();
      cue.stepCue(direction);
    },
    showLongest: () => {
      calibration.end();
      cue.showLongest();
    },
  };
}

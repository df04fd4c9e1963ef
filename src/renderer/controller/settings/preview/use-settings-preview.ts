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
  /** The operator is looking at it. */
  readonly isActive: boolean;
  /** On the way to the console, the outputs get their show back. */
  readonly isLeaving: boolean;
  /** Without a failure it takes back the last message. */
  readonly report: (failure: DodazezevActionResult | undefined, operation: string) => void;
};

/** The cue and the test on which the screens are set up. Until the show is live, the outputs show them as well. */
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
      // Only its own message: a failure of something else stays until that works again.
      if (diagnosticCode) report({ ok: false, code: "internal_error", diagnosticCode }, "preview");
      else if (hasFailed.current) report(undefined, "preview");
      hasFailed.current = diagnosticCode !== null;
    },
  );
  return {
    calibration,
    previews: cue.previews,
    cuePosition: count > 0 ? `${cue.cueIndex + 1} / ${count}` : "0 / 0",
    /** The outputs with what is really on them. */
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

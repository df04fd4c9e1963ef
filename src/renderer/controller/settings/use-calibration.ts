import { useState } from "react";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";

/** What the outputs show before the show is live, so that it can be checked from the house. */
export type CalibrationMode = "safe_area" | "test_card" | "cue" | "blackout";

export type Calibration = {
  /** The test that is on. Without one the outputs show the current cue, too. */
  readonly mode: CalibrationMode | null;
  /** Turns a test on in place of the one before it, or the same one off. */
  readonly toggle: (mode: CalibrationMode) => Promise<void>;
  /** Ends the test, so that another cue can be seen. The safe-area guide stays around it. */
  readonly showCue: () => void;
};

/**
 * The safe-area guide belongs to the show's state, since every projection window has a switch for it as well. The
 * other tests are this page's own, and reach the outputs as previews.
 */
export function useCalibration(
  bridge: Pick<ControllerBridge, "applyOperatorAction">,
  output: ProjectionOutputRuntime | undefined,
  report: (failure?: DodazezevActionResult) => void,
): Calibration {
  const [chosen, setChosen] = useState<CalibrationMode | null>(null);
  const mode = chosen ?? (output?.model.safeAreaGuideActive ? "safe_area" : null);

  const showGuide = async (active: boolean): Promise<boolean> => {
    const result = await bridge
      .applyOperatorAction({ type: "set_safe_area_guide", active })
      .catch((): DodazezevActionResult => ({ ok: false, code: "internal_error" }));
    report(result.ok ? undefined : result);
    return result.ok;
  };
  const toggle = async (wanted: CalibrationMode): Promise<void> => {
    const isOn = mode === wanted;
    const changesGuide = wanted === "safe_area" || mode === "safe_area";
    if (changesGuide && !(await showGuide(wanted === "safe_area" && !isOn))) return;
    setChosen(isOn ? null : wanted);
  };
  return { mode, toggle, showCue: () => setChosen(null) };
}

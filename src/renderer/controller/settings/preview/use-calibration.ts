import { useState } from "react";
import type { DodazezevActionResult } from "../../../../common/contract/action-result";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";

/** What the outputs show before the show is live, so that it can be checked from the house. */
export type CalibrationMode = "safe_area" | "test_card" | "cue" | "blackout";

export type Calibration = {
  /** The test that is on. Without one the current cue is shown, too. */
  readonly mode: CalibrationMode | null;
  /** Turns a test on in place of the one before it, or the same one off. */
  readonly toggle: (mode: CalibrationMode) => Promise<void>;
  /** Ends the test, so that another cue can be seen. The safe-area guide stays around it. */
  readonly showCue: () => void;
  readonly end: () => void;
};

type CalibrationOptions = {
  readonly bridge: Pick<ControllerBridge, "applyOperatorAction">;
  readonly isLive: boolean;
  /** On the outputs. */
  readonly isGuideOn: boolean;
  readonly report: (failure?: DodazezevActionResult) => void;
};

/**
 * The safe-area guide of the outputs belongs to the show's state, since every projection window has a switch for it
 * as well. The other tests are this page's own, and reach the outputs as previews. During a show all of them are
 * seen in the editor alone.
 */
export function useCalibration({ bridge, isLive, isGuideOn, report }: CalibrationOptions): Calibration {
  const [chosen, setChosen] = useState<CalibrationMode | null>(null);
  const isOwn = isLive || chosen !== "safe_area";
  const mode = (isOwn && chosen) || (isGuideOn && !isLive ? "safe_area" : null);

  const showGuide = async (active: boolean): Promise<boolean> => {
    const result = await bridge
      .applyOperatorAction({ type: "set_safe_area_guide", active })
      .catch((): DodazezevActionResult => ({ ok: false, code: "internal_error" }));
    report(result.ok ? undefined : result);
    return result.ok;
  };
  const toggle = async (wanted: CalibrationMode): Promise<void> => {
    const next = mode === wanted ? null : wanted;
    const changesGuide = !isLive && (wanted === "safe_area" || mode === "safe_area");
    if (changesGuide && !(await showGuide(next === "safe_area"))) return;
    setChosen(next);
  };
  return {
    mode,
    toggle,
    showCue: () => setChosen((test) => (test === "safe_area" ? test : null)),
    end: () => setChosen(null),
  };
}

import { useEffect, useState } from "react";
import type { OperatorProjectionOutputPreview } from "../console-records";

type OutputState = Pick<OperatorProjectionOutputPreview, "state" | "stateTone">;

const WARNING_DELAY_MS = 1000;

/**
 * Delays warnings about an output until they have lasted for a moment. After each cue, an output isn't ready until it
 * has drawn it, and that warning would flash all evening. All other states are shown at once.
 */
export function useSteadyState({ state, stateTone }: OutputState): OutputState {
  const [steady, setSteady] = useState<OutputState>({ state, stateTone });
  const isWarning = stateTone === "warning";
  useEffect(() => {
    const timer = setTimeout(() => setSteady({ state, stateTone }), isWarning ? WARNING_DELAY_MS : 0);
    return () => clearTimeout(timer);
  }, [state, stateTone, isWarning]);
  return isWarning ? steady : { state, stateTone };
}

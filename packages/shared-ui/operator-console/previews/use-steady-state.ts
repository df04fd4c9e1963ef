import { useEffect, useState } from "react";
import type { OperatorProjectionOutputPreview } from "../console-records";

type OutputState = Pick<OperatorProjectionOutputPreview, "state" | "stateTone">;

const WORTH_A_GLANCE_MS = 1000;

/**
 * An output is not ready from each new cue until it has drawn it, a moment later. Shown at once, that would flash in
 * the operator's eye all evening, so a warning comes only when it lasts. Everything else is shown as it is.
 */
export function useSteadyState({ state, stateTone }: OutputState): OutputState {
  const [steady, setSteady] = useState<OutputState>({ state, stateTone });
  const isWarning = stateTone === "warning";
  useEffect(() => {
    const timer = setTimeout(() => setSteady({ state, stateTone }), isWarning ? WORTH_A_GLANCE_MS : 0);
    return () => clearTimeout(timer);
  }, [state, stateTone, isWarning]);
  return isWarning ? steady : { state, stateTone };
}

import { startTransition } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { NativeOperatorConsoleView } from "./native-operator-console-view";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-options";

/** Renders the shared operator console into the page. It stays mounted while hidden, so it keeps its state. */
export function createNativeOperatorHost(options: NativeOperatorHostOptions): {
  readonly sync: (input: NativeOperatorHostInput) => void;
} {
  // Reported like an uncaught error, so that the diagnostics log contains its position.
  const root = createRoot(options.root, { onCaughtError: (error) => reportError(error) });
  let phase: DodazezevSnapshot["phase"] | null = null;
  return {
    sync: (input) => {
      const draw = () => root.render(<NativeOperatorConsoleView {...input} options={options} />);
      const isFirst = phase === null;
      const hasPhaseChanged = phase !== input.snapshot.phase;
      phase = input.snapshot.phase;
      // The console is hidden at the start, so let the browser paint the list of shows first.
      if (isFirst && input.selectedSurface !== "console") startTransition(draw);
      // Draw a change of phase at once. A key pressed before that would move the preview cue instead of the show.
      else if (hasPhaseChanged) flushSync(draw);
      else draw();
    },
  };
}

import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { NativeOperatorConsoleView } from "./native-operator-console-view";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-options";

/** Renders the shared operator console into the page. It stays mounted while hidden, so it keeps its state. */
export function createNativeOperatorHost(options: NativeOperatorHostOptions): {
  readonly sync: (input: NativeOperatorHostInput) => void;
} {
  const root = createRoot(options.root);
  let phase: DodazezevSnapshot["phase"] | null = null;
  return {
    sync: (input) => {
      const draw = () => root.render(<NativeOperatorConsoleView {...input} options={options} />);
      const isSamePhase = phase === input.snapshot.phase;
      phase = input.snapshot.phase;
      // On a change of phase, draw at once. A key pressed before that would still move the preview cue and not the
      // show.
      if (isSamePhase) draw();
      else flushSync(draw);
    },
  };
}

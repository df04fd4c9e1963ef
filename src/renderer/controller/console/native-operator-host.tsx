import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { NativeOperatorConsoleView } from "./native-operator-console-view";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-options";

/** Puts the shared operator console into the page. It stays in place, and keeps its state, while hidden. */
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
      // A key pressed before the controls are drawn anew would still move the preview, and be lost to the show.
      if (isSamePhase) draw();
      else flushSync(draw);
    },
  };
}

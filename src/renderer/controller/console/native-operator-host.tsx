import { createRoot } from "react-dom/client";
import { NativeOperatorConsoleView } from "./native-operator-console-view";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-options";

/** Puts the shared operator console into the page. It stays in place, and keeps its state, while hidden. */
export function createNativeOperatorHost(options: NativeOperatorHostOptions): {
  readonly sync: (input: NativeOperatorHostInput) => void;
} {
  const root = createRoot(options.root);
  return { sync: (input) => root.render(<NativeOperatorConsoleView {...input} options={options} />) };
}

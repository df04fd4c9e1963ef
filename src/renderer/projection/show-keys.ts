import { normalizeProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { ToolbarVisibility } from "./toolbar-visibility";

/** Forwards the keys that run the show to the console, unless the focused control of the toolbar needs them. */
export function passShowKeys(
  bridge: Pick<ProjectionBridge, "pressShowKey">,
  visibility: ToolbarVisibility,
): void {
  const pass = (event: KeyboardEvent) => {
    if (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    if (usesKey(visibility.keyboardControl, event.key)) return;
    const code = normalizeProjectionOperatorShortcutCode(event);
    if (code === null) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.repeat) return;
    bridge.pressShowKey(code);
    visibility.returnToShow();
  };
  addEventListener("keydown", pass, { capture: true });
}

function usesKey(control: Element | null, key: string): boolean {
  if (key === " " || key === "Enter") return control?.matches("button, input") ?? false;
  return key.startsWith("Arrow") && control?.id === "projection-window-drag";
}

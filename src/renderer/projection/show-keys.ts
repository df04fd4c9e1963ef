import { normalizeProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { ToolbarVisibility } from "./toolbar-visibility";

/**
 * Passes the keys that may run the show on to the console. A control of the toolbar gets them only when the operator
 * has reached it with the Tab key: a button that was clicked keeps the focus, but nobody types into it.
 */
export function passShowKeys(
  bridge: Pick<ProjectionBridge, "pressShowKey">,
  visibility: ToolbarVisibility,
): void {
  let isFocusByKeyboard = false;
  addEventListener(
    "pointerdown",
    () => {
      isFocusByKeyboard = false;
    },
    { capture: true },
  );
  addEventListener(
    "keydown",
    (event) => {
      if (event.key === "Tab") isFocusByKeyboard = true;
      if (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
      if (isFocusByKeyboard && usesKey(document.activeElement, event.key)) return;
      const code = normalizeProjectionOperatorShortcutCode(event);
      if (code === null) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (event.repeat) return;
      bridge.pressShowKey(code);
      visibility.returnToShow();
    },
    { capture: true },
  );
}

function usesKey(focused: Element | null, key: string): boolean {
  if (key === " " || key === "Enter") return focused?.matches("button, input") ?? false;
  return key.startsWith("Arrow") && focused?.id === "projection-window-drag";
}

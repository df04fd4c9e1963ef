/*
 * Listens for keys on the whole window and passes those that run the show to the bridge. A key
 * with a modifier, a key that the focused control needs and a key without a show code are left to
 * the page.
 */
import { normalizeProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { DrawnSnapshot } from "./drawn-snapshot";
import { isMoveHandleFocused } from "./toolbar-use";
import type { ToolbarVisibility } from "./toolbar-visibility";

/** Forwards the keys that run the show to the console, unless the focused control of the toolbar needs them. */
export function passShowKeys(
  bridge: Pick<ProjectionBridge, "pressShowKey">,
  drawn: DrawnSnapshot,
  visibility: ToolbarVisibility,
): void {
  const isNeededHere = (key: string): boolean => {
    const isLive = drawn.latestSnapshot?.quickControls.liveLocked ?? false;
    // Arrows belong to the focused move handle only while the show isn't locked live.
    if (key.startsWith("Arrow")) return !isLive && isMoveHandleFocused();
    const isPress = key === " " || key === "Enter";
    return isPress && (visibility.keyboardControl?.matches("button, input") ?? false);
  };
  const pass = (event: KeyboardEvent) => {
    if (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    if (isNeededHere(event.key)) return;
    const code = normalizeProjectionOperatorShortcutCode(event);
    if (code === null) return;
    event.preventDefault();
    // Together with the capture phase, this keeps a show key from also working a control.
    event.stopImmediatePropagation();
    // Checked after the key is stopped, so holding it down is swallowed but sent only once.
    if (event.repeat) return;
    bridge.pressShowKey(code);
    visibility.returnToShow();
  };
  addEventListener("keydown", pass, { capture: true });
}

import type { ProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { OperatorAuxiliaryCopy } from "../copy/auxiliary-copy";
import type { KeyboardLayout } from "./use-keyboard-layout";

type KeyNames = Pick<OperatorAuxiliaryCopy, "pageUpKey" | "pageDownKey" | "spaceKey">;

/** Returns what is printed on the key. Codes refer to an American keyboard: on a German one, "KeyY" is Z. */
export function shortcutCodeLabel(
  code: ProjectionOperatorShortcutCode,
  keyNames: KeyNames,
  layout: KeyboardLayout,
): string {
  switch (code) {
    case "ArrowLeft":
      return "←";
    case "ArrowRight":
      return "→";
    case "ArrowUp":
      return "↑";
    case "ArrowDown":
      return "↓";
    case "PageUp":
      return keyNames.pageUpKey;
    case "PageDown":
      return keyNames.pageDownKey;
    case "Space":
      return keyNames.spaceKey;
    default:
      return (
        (code.startsWith("Key") && layout.get(code)?.toUpperCase()) ||
        code.replace(/^(?:Key|Digit)(?=.$)/, "")
      );
  }
}

import type { ProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { OperatorAuxiliaryCopy } from "../copy/auxiliary-copy";

type KeyNames = Pick<OperatorAuxiliaryCopy, "pageUpKey" | "pageDownKey" | "spaceKey">;

/** What is printed on the key. */
export function shortcutCodeLabel(code: ProjectionOperatorShortcutCode, keyNames: KeyNames): string {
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
      return code.replace(/^(?:Key|Digit)(?=.$)/, "");
  }
}

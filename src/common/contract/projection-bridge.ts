import type { ProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { ProjectionOutputSnapshot } from "./projection-snapshot";
import type { PROJECTION_WINDOW_REQUESTS } from "./requests/projection-window-requests";
import type { BridgeMethods } from "./requests/window-request";

/** A projection page's access to the main process. Each request applies to the window's own output. */
export interface ProjectionBridge extends BridgeMethods<typeof PROJECTION_WINDOW_REQUESTS> {
  setControlsMenuOpen(open: boolean): void;
  /** Makes the console handle a key as if it had been pressed there. */
  pressShowKey(code: ProjectionOperatorShortcutCode): void;
  /** Gives the keyboard focus back to the operator's console. */
  returnKeyboard(): void;
  /** Each subscription returns a function that ends it. */
  onCloseControlsMenu(listener: () => void): () => void;
  onSnapshot(listener: (snapshot: ProjectionOutputSnapshot) => void): () => void;
}

declare global {
  var lanternquillProjection: ProjectionBridge | undefined;
}

import type { ProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { ProjectionOutputSnapshot } from "./projection-snapshot";
import type { PROJECTION_WINDOW_REQUESTS } from "./requests/projection-window-requests";
import type { BridgeMethods } from "./requests/window-request";

/** All that the page of a projection window can reach. Each request is about the window's own output. */
export interface ProjectionBridge extends BridgeMethods<typeof PROJECTION_WINDOW_REQUESTS> {
  setControlsMenuOpen(open: boolean): void;
  /** Lets the console act on a key as if it had been pressed there. */
  pressShowKey(code: ProjectionOperatorShortcutCode): void;
  /** Gives the keyboard back to the operator's console. */
  returnKeyboard(): void;
  /** Subscriptions give back the function that ends them. */
  onCloseControlsMenu(listener: () => void): () => void;
  onSnapshot(listener: (snapshot: ProjectionOutputSnapshot) => void): () => void;
}

declare global {
  var lanternquillProjection: ProjectionBridge | undefined;
}

import type { DodazezevActionResult } from "./action-result";
import type { ProjectionQuickAction } from "./projection-quick-action";
import type { ProjectionOutputSnapshot, ProjectionRenderAcknowledgement } from "./projection-snapshot";

/** All that the page of a projection window can reach. Each request is about the window's own output. */
export interface ProjectionBridge {
  getSnapshot(): Promise<ProjectionOutputSnapshot>;
  toggleFullscreen(): Promise<DodazezevActionResult>;
  closeWindow(): Promise<DodazezevActionResult>;
  applyQuickAction(action: ProjectionQuickAction): Promise<DodazezevActionResult>;
  acknowledgeRender(acknowledgement: ProjectionRenderAcknowledgement): Promise<void>;
  setControlsMenuOpen(open: boolean): void;
  /** Subscriptions give back the function that ends them. */
  onCloseControlsMenu(listener: () => void): () => void;
  onSnapshot(listener: (snapshot: ProjectionOutputSnapshot) => void): () => void;
}

declare global {
  var lanternquillProjection: ProjectionBridge | undefined;
}

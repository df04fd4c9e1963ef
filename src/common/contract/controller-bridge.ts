import type { ProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import type { QLAB_IPC } from "../qlab/qlab-requests";
import type { QlabWorkspaceSnapshot } from "../qlab/window-contract";
import type { DodazezevActionResult } from "./action-result";
import type { DodazezevSnapshot } from "./controller-snapshot";
import type { DODAZEZEV_IPC } from "./requests/controller-requests";
import type { BridgeMethods } from "./requests/window-request";
import type { ProjectionSettingsView } from "./settings-view";

type Result = Promise<DodazezevActionResult>;

/** Ends a subscription. */
type Unsubscribe = () => void;

/** The controller page's access to QLab: one method for each request, and a subscription. */
export interface QlabBridge extends BridgeMethods<typeof QLAB_IPC> {
  onChanged(listener: (snapshot: QlabWorkspaceSnapshot) => void): Unsubscribe;
}

/** The controller page's access to the main process: one method for each request, and the methods below. */
export interface ControllerBridge extends BridgeMethods<typeof DODAZEZEV_IPC> {
  readonly qlab: QlabBridge;

  onSnapshot(listener: (snapshot: DodazezevSnapshot) => void): Unsubscribe;
  /** Reports keys that were pressed while a projection window had the keyboard focus. */
  onShowKey(listener: (code: ProjectionOperatorShortcutCode) => void): Unsubscribe;

  rememberProjectionDisplay(outputId: ProjectionSettingsView["selectedOutputId"], displayId: string): Result;
  rememberProjectionSettingsView(view: ProjectionSettingsView): Result;

  openCloudWorkspace(jobId: string, destination: "editor"): Result;
  openCloudDeployment(projectId: string): Result;
  openCloudDashboard(): Result;
}

declare global {
  var lanternquillDodazezev: ControllerBridge | undefined;
}

/*
 * Builds the frozen object through which the controller page talks to the main process. Most
 * methods are generated from the request tables, while those that need a fixed field or share a
 * request are written out by hand. Everything goes through one checked channel, which validates
 * records, replies and pushes.
 */
import type { ControllerBridge, QlabBridge } from "../common/contract/controller-bridge";
import { DODAZEZEV_IPC } from "../common/contract/requests/controller-requests";
import { CONTROLLER_SNAPSHOT_PUSH, SHOW_KEY_PUSH } from "../common/contract/requests/show-requests";
import { QLAB_CHANGED_PUSH, QLAB_IPC } from "../common/qlab/qlab-requests";
import { createCheckedChannel } from "./checked-channel";
import type { PageChannel } from "./page-channel";

export function createControllerBridge(channel: PageChannel): ControllerBridge {
  const { ask, methodsFor, subscribe } = createCheckedChannel(channel);
  const { rememberProjectionPreferences, openCloudWorkspace } = DODAZEZEV_IPC;
  return Object.freeze<ControllerBridge>({
    ...methodsFor(DODAZEZEV_IPC),
    qlab: Object.freeze<QlabBridge>({
      ...methodsFor(QLAB_IPC),
      onChanged: (listener) => subscribe(QLAB_CHANGED_PUSH, listener),
    }),
    onSnapshot: (listener) => subscribe(CONTROLLER_SNAPSHOT_PUSH, listener),
    onShowKey: (listener) => subscribe(SHOW_KEY_PUSH, listener),

    // Both preference methods send the same request; `type` tells the main process which kind of
    // record it gets.
    rememberProjectionDisplay: (outputId, displayId) =>
      ask(rememberProjectionPreferences, { type: "display", outputId, displayId }),
    rememberProjectionSettingsView: (view) =>
      ask(rememberProjectionPreferences, { type: "settings_view", view }),

    // Handwritten methods come after the spread, so they would replace generated ones of the same
    // name.
    openCloudWorkspace: (jobId, destination) => ask(openCloudWorkspace, { jobId, destination }),
    openCloudDeployment: (projectId) => ask(openCloudWorkspace, { projectId, destination: "deployment" }),
    openCloudDashboard: () => ask(openCloudWorkspace, { destination: "dashboard" }),
  });
}

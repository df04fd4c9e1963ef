import { DODAZEZEV_IPC } from "../common/contract/channels";
import type { ProjectionBridge } from "../common/contract/projection-bridge";
import { ProjectionQuickActionSchema } from "../common/contract/projection-quick-action";
import {
  ProjectionOutputSnapshotSchema,
  ProjectionRenderAcknowledgementSchema,
} from "../common/contract/projection-snapshot";
import { createCheckedChannel } from "./checked-channel";
import type { PageChannel } from "./page-channel";

export function createProjectionBridge(channel: PageChannel): ProjectionBridge {
  const { ask, act, actWith, subscribe } = createCheckedChannel(channel);
  return Object.freeze<ProjectionBridge>({
    getSnapshot: () => ask(DODAZEZEV_IPC.getProjectionSnapshot, ProjectionOutputSnapshotSchema),
    toggleFullscreen: () => act(DODAZEZEV_IPC.toggleFullscreen),
    closeWindow: () => act(DODAZEZEV_IPC.closeWindow),
    applyQuickAction: (action) =>
      actWith(DODAZEZEV_IPC.applyQuickAction, ProjectionQuickActionSchema, action),
    acknowledgeRender: async (acknowledgement) => {
      const record = ProjectionRenderAcknowledgementSchema.parse(acknowledgement);
      await channel.invoke(DODAZEZEV_IPC.acknowledgeRender, record);
    },
    setControlsMenuOpen: (open) => channel.send(DODAZEZEV_IPC.setControlsMenuOpen, open === true),
    onCloseControlsMenu: (listener) => channel.on(DODAZEZEV_IPC.closeControlsMenu, () => listener()),
    onSnapshot: (listener) =>
      subscribe(DODAZEZEV_IPC.projectionSnapshot, ProjectionOutputSnapshotSchema, listener),
  });
}

/*
 * Builds the projection page's frozen bridge. Requests and subscriptions go through the checked
 * channel, while messages that need no reply are sent directly on the page channel.
 */
import type { ProjectionBridge } from "../common/contract/projection-bridge";
import {
  CLOSE_CONTROLS_MENU_PUSH,
  CONTROLS_MENU_MESSAGE,
  PROJECTION_SNAPSHOT_PUSH,
  PROJECTION_WINDOW_REQUESTS,
  RETURN_KEYBOARD_MESSAGE,
  SHOW_KEY_MESSAGE,
} from "../common/contract/requests/projection-window-requests";
import { createCheckedChannel } from "./checked-channel";
import type { PageChannel } from "./page-channel";

export function createProjectionBridge(channel: PageChannel): ProjectionBridge {
  const { methodsFor, subscribe } = createCheckedChannel(channel);
  return Object.freeze<ProjectionBridge>({
    ...methodsFor(PROJECTION_WINDOW_REQUESTS),
    // No schema is applied on this path, so the comparison ensures that a real boolean is sent.
    setControlsMenuOpen: (open) => channel.send(CONTROLS_MENU_MESSAGE, open === true),
    pressShowKey: (code) => channel.send(SHOW_KEY_MESSAGE, code),
    returnKeyboard: () => channel.send(RETURN_KEYBOARD_MESSAGE),
    // The wrapper drops the payload, so the listener gets no arguments.
    onCloseControlsMenu: (listener) => subscribe(CLOSE_CONTROLS_MENU_PUSH, () => listener()),
    onSnapshot: (listener) => subscribe(PROJECTION_SNAPSHOT_PUSH, listener),
  });
}

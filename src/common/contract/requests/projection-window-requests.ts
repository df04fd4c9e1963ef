import * as z from "zod";
import { type ProjectionQuickAction, ProjectionQuickActionSchema } from "../projection-quick-action";
import {
  ProjectionOutputSnapshotSchema,
  type ProjectionRenderAcknowledgement,
  ProjectionRenderAcknowledgementSchema,
} from "../projection-snapshot";
import {
  command,
  commandWith,
  NoReplySchema,
  question,
  questionWith,
  type WindowPush,
} from "./window-request";

export const PROJECTION_TOOLBAR_REQUESTS = {
  toggleFullscreen: command("projection-window:toggle-fullscreen", "projection"),
  closeWindow: command("projection-window:close", "projection"),
  applyQuickAction: commandWith(
    "projection-window:apply-quick-action",
    "projection",
    ProjectionQuickActionSchema,
    (action: ProjectionQuickAction) => action,
  ),
} as const;

export const PROJECTION_DRAWING_REQUESTS = {
  getSnapshot: question("projection-window:get-snapshot", "projection", ProjectionOutputSnapshotSchema),
  acknowledgeRender: questionWith(
    "projection-window:acknowledge-render",
    "projection",
    { argument: ProjectionRenderAcknowledgementSchema, reply: NoReplySchema },
    (acknowledgement: ProjectionRenderAcknowledgement) => acknowledgement,
  ),
} as const;

/** All requests of a projection window. Each concerns the window's own output. */
export const PROJECTION_WINDOW_REQUESTS = {
  ...PROJECTION_DRAWING_REQUESTS,
  ...PROJECTION_TOOLBAR_REQUESTS,
} as const;

/** A one-way message with a boolean: nothing waits for an answer. */
export const CONTROLS_MENU_MESSAGE = "projection-window:set-controls-menu-open";

/** The operator has stopped using the window. One-way, too, and without a value. */
export const RETURN_KEYBOARD_MESSAGE = "projection-window:return-keyboard";

/** A key that may run the show was pressed in the window. One-way, with the key's code. */
export const SHOW_KEY_MESSAGE = "projection-window:press-show-key";

export const PROJECTION_SNAPSHOT_PUSH = {
  name: "projection-window:snapshot",
  payload: ProjectionOutputSnapshotSchema,
} satisfies WindowPush;

/** Says nothing more than that it happened. */
export const CLOSE_CONTROLS_MENU_PUSH = {
  name: "projection-window:close-controls-menu",
  payload: z.unknown(),
} satisfies WindowPush;

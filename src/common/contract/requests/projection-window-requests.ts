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

/** All requests of a projection window. Each applies to the window's own output. */
export const PROJECTION_WINDOW_REQUESTS = {
  ...PROJECTION_DRAWING_REQUESTS,
  ...PROJECTION_TOOLBAR_REQUESTS,
} as const;

/** One-way message with a boolean. */
export const CONTROLS_MENU_MESSAGE = "projection-window:set-controls-menu-open";

/** One-way message without a value: the operator has finished using the window. */
export const RETURN_KEYBOARD_MESSAGE = "projection-window:return-keyboard";

/** One-way message with the code of a key that may control the show. */
export const SHOW_KEY_MESSAGE = "projection-window:press-show-key";

export const PROJECTION_SNAPSHOT_PUSH = {
  name: "projection-window:snapshot",
  payload: ProjectionOutputSnapshotSchema,
} satisfies WindowPush;

/** A push without a value. */
export const CLOSE_CONTROLS_MENU_PUSH = {
  name: "projection-window:close-controls-menu",
  payload: z.unknown(),
} satisfies WindowPush;

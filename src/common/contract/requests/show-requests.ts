/*
 * Declares the requests that a page can send about the show and the interface language, and two
 * messages that the main process sends unasked. A request entry joins a message name, a log area
 * and the schemas for argument and reply. Where a method takes arguments, its record function
 * turns them into the object that the argument schema checks. BridgeMethods derives the page's
 * method types from these record functions, so changing their parameters changes what pages must
 * pass. The actions share one result schema, while getSnapshot and searchCues bring their own
 * reply schemas.
 */
import {
  isSupportedProjectionOperatorShortcutCode,
  type ProjectionOperatorShortcutCode,
} from "@lanternquill/projection-core/operator/shortcuts";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { type DodazezevUiLocale, DodazezevUiLocaleSchema } from "../../ui-locale";
import { DodazezevSnapshotSchema } from "../controller-snapshot";
import { CueSearchRequestSchema, CueSearchResponseSchema, type CueSearchWindow } from "../cue-search";
import { DisplayIdSchema, ProjectionOutputIdSchema } from "../field-rules";
import { type DodazezevOperatorAction, DodazezevOperatorActionSchema } from "../operator-action";
import { command, commandWith, question, questionWith, type WindowPush } from "./window-request";

/**
 * Strict like the other request records here: an unknown key makes parsing fail instead of being
 * dropped.
 */
export const OpenCachedPackageRequestSchema = z.strictObject({ packageId: UuidSchema });

/**
 * Both ids are required. The bridge method takes displayId as a plain string, so its form is only
 * checked when this schema runs.
 */
export const OpenProjectionRequestSchema = z.strictObject({
  outputId: ProjectionOutputIdSchema,
  displayId: DisplayIdSchema,
});

export const CloseProjectionRequestSchema = z.strictObject({ outputId: ProjectionOutputIdSchema });

export const SetLocaleRequestSchema = z.strictObject({ locale: DodazezevUiLocaleSchema });

/** Requests about the running show, its outputs, and the program itself. */
export const SHOW_REQUESTS = {
  getSnapshot: question("show:get-snapshot", "other", DodazezevSnapshotSchema),
  openCachedPackage: commandWith(
    "show:open-cached-package",
    "cache",
    OpenCachedPackageRequestSchema,
    (packageId: string) => ({ packageId }),
  ),
  retryLocalCache: command("show:retry-local-cache", "cache"),
  searchCues: questionWith(
    "show:search-cues",
    "other",
    { argument: CueSearchRequestSchema, reply: CueSearchResponseSchema },
    (query: string, window?: CueSearchWindow) => ({ query, ...(window !== undefined && { window }) }),
  ),
  openProjection: commandWith(
    "show:open-projection",
    "projection",
    OpenProjectionRequestSchema,
    (outputId: ProjectionOutputId, displayId: string) => ({ outputId, displayId }),
  ),
  closeProjection: commandWith(
    "show:close-projection",
    "projection",
    CloseProjectionRequestSchema,
    (outputId: ProjectionOutputId) => ({ outputId }),
  ),
  applyOperatorAction: commandWith(
    "show:apply-operator-action",
    "doz",
    DodazezevOperatorActionSchema,
    (action: DodazezevOperatorAction) => action,
  ),
  confirmQuit: command("application:confirm-quit", "shutdown"),
  cancelQuit: command("application:cancel-quit", "shutdown"),
} as const;

/**
 * A table of its own, so that a bridge can offer the language choice without the show's requests.
 */
export const LOCALE_REQUESTS = {
  setLocale: commandWith(
    "application:set-locale",
    "other",
    SetLocaleRequestSchema,
    (locale: DodazezevUiLocale) => ({ locale }),
  ),
} as const;

/** Sends the code of a key that was pressed while a projection window had the keyboard focus. */
export const SHOW_KEY_PUSH = {
  name: "show:key-pressed",
  payload: z.custom<ProjectionOperatorShortcutCode>(
    (code) => typeof code === "string" && isSupportedProjectionOperatorShortcutCode(code),
  ),
} satisfies WindowPush;

/**
 * Has the same schema as the reply of getSnapshot, so a page can handle pushed and requested
 * snapshots alike.
 */
export const CONTROLLER_SNAPSHOT_PUSH = {
  name: "show:snapshot",
  payload: DodazezevSnapshotSchema,
} satisfies WindowPush;

import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { ProjectionPresetSchema } from "@lanternquill/projection-core/settings/preset-schema";
import { ProjectionSetupSchema } from "@lanternquill/projection-core/settings/setup-schema";
import * as z from "zod";
import { DodazezevActionResultSchema } from "../action-result";
import type { DeepReadonly } from "../deep-readonly";
import { DisplayIdSchema, ProjectionOutputIdSchema } from "../field-rules";
import {
  type ProjectionSettingsPreviewRequest,
  ProjectionSettingsPreviewRequestSchema,
  ProjectionSettingsPreviewResultSchema,
} from "../settings-preview";
import { ProjectionSettingsViewSchema } from "../settings-view";
import { command, commandWith, questionWith, type WindowRequest } from "./window-request";

export const UpdateProjectionSettingsRequestSchema = z.strictObject({
  outputId: ProjectionOutputIdSchema,
  preset: ProjectionPresetSchema,
  setup: ProjectionSetupSchema,
});

export type UpdateProjectionSettingsRequest = DeepReadonly<
  z.infer<typeof UpdateProjectionSettingsRequestSchema>
>;

/** For requests that save, export or import the settings of one output. */
export const ProjectionSettingsFileRequestSchema = z.strictObject({ outputId: ProjectionOutputIdSchema });

export const RestoreProjectionSettingsRequestSchema = ProjectionSettingsFileRequestSchema;

export const ProjectionPreferencesRequestSchema = z.discriminatedUnion("type", [
  z.strictObject({
    type: z.literal("display"),
    outputId: ProjectionOutputIdSchema,
    displayId: DisplayIdSchema,
  }),
  z.strictObject({ type: z.literal("settings_view"), view: ProjectionSettingsViewSchema }),
]);

const ofOutput = (outputId: ProjectionOutputId) => ({ outputId });

/** Requests about the look of the outputs. */
export const SETTINGS_REQUESTS = {
  /** Has no `record`, because two methods of the bridge send it. */
  rememberProjectionPreferences: {
    name: "show:remember-projection-preferences",
    area: "projection",
    argument: ProjectionPreferencesRequestSchema,
    reply: DodazezevActionResultSchema,
  } satisfies WindowRequest,
  reactivateProjection: command("show:reactivate-projection", "projection"),
  updateProjectionSettings: commandWith(
    "projection-settings:update",
    "settings",
    UpdateProjectionSettingsRequestSchema,
    (request: UpdateProjectionSettingsRequest) => request,
  ),
} as const;

export const SETTINGS_PREVIEW_REQUESTS = {
  getProjectionSettingsPreview: questionWith(
    "projection-settings:get-preview",
    "settings",
    { argument: ProjectionSettingsPreviewRequestSchema, reply: ProjectionSettingsPreviewResultSchema },
    (
      outputId: ProjectionOutputId,
      target: ProjectionSettingsPreviewRequest["target"],
      contentLane?: ProjectionSettingsPreviewRequest["contentLane"],
      presentation?: ProjectionSettingsPreviewRequest["presentation"],
      safeAreaGuideActive?: boolean,
      presentOnOutput?: boolean,
      language?: string,
    ) => ({
      outputId,
      target,
      contentLane,
      presentation,
      safeAreaGuideActive,
      presentOnOutput,
      ...(language !== undefined && { language }),
    }),
  ),
  endProjectionSettingsPreview: command("projection-settings:end-preview", "settings"),
} as const;

export const SETTINGS_FILE_REQUESTS = {
  saveProjectionSettings: commandWith(
    "projection-settings:save",
    "settings",
    ProjectionSettingsFileRequestSchema,
    ofOutput,
  ),
  exportProjectionSettings: commandWith(
    "projection-settings:export",
    "settings",
    ProjectionSettingsFileRequestSchema,
    ofOutput,
  ),
  importProjectionSettings: commandWith(
    "projection-settings:import",
    "settings",
    ProjectionSettingsFileRequestSchema,
    ofOutput,
  ),
  restoreProjectionSettings: commandWith(
    "projection-settings:restore",
    "settings",
    RestoreProjectionSettingsRequestSchema,
    ofOutput,
  ),
} as const;

import { ProjectionPresetSchema } from "@lanternquill/projection-core/settings/preset-schema";
import { ProjectionSetupSchema } from "@lanternquill/projection-core/settings/setup-schema";
import { Sha256Schema, UuidSchema } from "@lanternquill/projection-core/show-package/field-rules";
import * as z from "zod";
import { DodazezevUiLocaleSchema } from "../ui-locale";
import type { DeepReadonly } from "./deep-readonly";
import { DisplayIdSchema, ProjectionOutputIdSchema } from "./field-rules";
import { ProjectionSettingsViewSchema } from "./settings-view";

export const OpenCachedPackageRequestSchema = z.strictObject({ packageId: UuidSchema });

export const OpenProjectionRequestSchema = z.strictObject({
  outputId: ProjectionOutputIdSchema,
  displayId: DisplayIdSchema,
});

const OutputRequestSchema = z.strictObject({ outputId: ProjectionOutputIdSchema });

export const CloseProjectionRequestSchema = OutputRequestSchema;
export const RestoreProjectionSettingsRequestSchema = OutputRequestSchema;
/** Saving, exporting and importing the settings of one output. */
export const ProjectionSettingsFileRequestSchema = OutputRequestSchema;

export const UpdateProjectionSettingsRequestSchema = z.strictObject({
  outputId: ProjectionOutputIdSchema,
  preset: ProjectionPresetSchema,
  setup: ProjectionSetupSchema,
});

export type UpdateProjectionSettingsRequest = DeepReadonly<
  z.infer<typeof UpdateProjectionSettingsRequestSchema>
>;

export const ProjectionPreferencesRequestSchema = z.discriminatedUnion("type", [
  z.strictObject({
    type: z.literal("display"),
    outputId: ProjectionOutputIdSchema,
    displayId: DisplayIdSchema,
  }),
  z.strictObject({ type: z.literal("settings_view"), view: ProjectionSettingsViewSchema }),
]);

/** Downloads a package, and activates one that waits for it. */
export const DownloadCloudPackageRequestSchema = z.strictObject({
  jobId: UuidSchema,
  requireFullSync: z.boolean().default(false),
  /** The waiting subtitle update to apply to the live show. */
  pendingId: UuidSchema.optional(),
});

export const UnlockShowRequestSchema = z.strictObject({ password: z.string().min(1).max(512) });

export const OpenCloudWorkspaceRequestSchema = z.union([
  z.strictObject({ jobId: UuidSchema, destination: z.literal("editor") }),
  z.strictObject({ projectId: UuidSchema, destination: z.literal("deployment") }),
  z.strictObject({ destination: z.literal("dashboard") }),
]);

/** "previous" goes back to the version before this one. */
export const UpdateKindSchema = z.enum(["current", "previous"]);

export type UpdateKind = z.infer<typeof UpdateKindSchema>;

export const DownloadUpdateRequestSchema = z.strictObject({ kind: UpdateKindSchema });

export const InstallUpdateRequestSchema = z.strictObject({
  candidateId: Sha256Schema,
  kind: UpdateKindSchema.default("current"),
});

export const SetLocaleRequestSchema = z.strictObject({ locale: DodazezevUiLocaleSchema });

export const CopyAudienceUrlRequestSchema = z.strictObject({ url: z.url().max(2048) });

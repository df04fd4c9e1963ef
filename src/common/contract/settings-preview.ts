import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import {
  CountSchema,
  CueIndexSchema,
  LanguageTagSchema,
  PositiveIntegerSchema,
  ProjectionOutputIdSchema,
  SupportCodeSchema,
} from "./field-rules";
import { ProjectionRendererModelSchema } from "./renderer-model-schema";

export const ProjectionSettingsPreviewRequestSchema = z
  .strictObject({
    outputId: ProjectionOutputIdSchema,
    contentLane: z.enum(["projector", "mobile"]).default("projector"),
    language: LanguageTagSchema.optional(),
    presentation: z.enum(["cue", "blackout", "test_card"]).default("cue"),
    safeAreaGuideActive: z.boolean().default(false),
    /** Shows the preview on the output as well, not only in the settings. */
    presentOnOutput: z.boolean().default(false),
    /** Index of a cue, or "longest" for the show's longest cue. */
    target: z.union([CueIndexSchema, z.literal("longest")]),
  })
  .refine(({ contentLane, language }) => language === undefined || contentLane === "mobile", {
    path: ["language"],
    message: "A preview language override is mobile-only.",
  });

export type ProjectionSettingsPreviewRequest = DeepReadonly<
  z.infer<typeof ProjectionSettingsPreviewRequestSchema>
>;

export const ProjectionSettingsPreviewSchema = z
  .strictObject({
    /** Number of cues in the show. */
    count: PositiveIntegerSchema,
    cueIndex: CountSchema,
    /** Visual length of the cue. For the longest cue, the one from which the automatic font size is calculated. */
    visualUnits: z.number().min(0),
    /** Number of cues that are too long to be readable in safe mode. */
    longCueCount: CountSchema,
    model: ProjectionRendererModelSchema,
  })
  .refine(
    ({ count, cueIndex }) => cueIndex < count,
    "Settings preview cue index must be within the prepared show.",
  );

export type ProjectionSettingsPreview = DeepReadonly<z.infer<typeof ProjectionSettingsPreviewSchema>>;

export const ProjectionSettingsPreviewResultSchema = z.discriminatedUnion("ok", [
  z.strictObject({ ok: z.literal(true), code: z.literal("ok"), preview: ProjectionSettingsPreviewSchema }),
  z.strictObject({
    ok: z.literal(false),
    code: z.enum(["invalid_request", "not_ready", "display_missing", "internal_error"]),
    diagnosticCode: SupportCodeSchema.optional(),
  }),
]);

export type ProjectionSettingsPreviewResult = DeepReadonly<
  z.infer<typeof ProjectionSettingsPreviewResultSchema>
>;

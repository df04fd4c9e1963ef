/*
 * Checks the remembered view of the projection settings and derives its read-only types from the
 * same schemas.
 */
import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { LanguageTagSchema, ProjectionOutputIdSchema } from "./field-rules";

/**
 * The number of screens and the number of languages are limited separately, not compared: three
 * screens with one language is valid. An empty language list is refused.
 */
export const ConsolePreviewPreferenceSchema = z.strictObject({
  mode: z.enum(["mobile", "projection"]),
  orientation: z.enum(["horizontal", "vertical"]),
  screens: z.int().min(1).max(3),
  languages: z.array(LanguageTagSchema).min(1).max(3),
});

export type ConsolePreviewPreference = DeepReadonly<z.infer<typeof ConsolePreviewPreferenceSchema>>;

/** The view of the projection settings that the operator used last, saved for each show. */
export const ProjectionSettingsViewSchema = z.strictObject({
  consolePreview: ConsolePreviewPreferenceSchema.optional(),
  mode: z.enum(["unified", "per-screen"]),
  selectedOutputId: ProjectionOutputIdSchema,
});

export type ProjectionSettingsView = DeepReadonly<z.infer<typeof ProjectionSettingsViewSchema>>;

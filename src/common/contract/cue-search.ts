import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { CountSchema, CueIndexSchema, SupportCodeSchema } from "./field-rules";

/** With `window`, returns a section of the timeline. Otherwise searches the cues. */
export const CueSearchRequestSchema = z
  .strictObject({
    query: z.string().trim().max(128),
    window: z.strictObject({ offset: CueIndexSchema, limit: z.int().min(1).max(1000) }).optional(),
  })
  .refine(
    ({ query, window }) => window === undefined || query === "",
    "Only timeline reads accept a window.",
  );

export type CueSearchRequest = DeepReadonly<z.infer<typeof CueSearchRequestSchema>>;

export type CueSearchWindow = NonNullable<CueSearchRequest["window"]>;

export const CueSearchResultsSchema = z
  .array(
    z.strictObject({
      lineId: z.string().min(1).max(256),
      /** The cue's index in the show. */
      sequence: CountSchema,
      cueNumber: z.string().max(64).nullable(),
      roleLabel: z.string().max(512).nullable(),
      text: z.string().max(240),
      /** Language of the text. Differs from the requested one if there is no translation. */
      language: z.string().max(64),
      isStageDirection: z.boolean(),
      isAccessibilityCaption: z.boolean(),
    }),
  )
  .max(1000);

export type CueSearchResult = DeepReadonly<z.infer<typeof CueSearchResultsSchema>[number]>;

export const CueSearchResponseSchema = z.discriminatedUnion("ok", [
  z.strictObject({ ok: z.literal(true), results: CueSearchResultsSchema }),
  z.strictObject({
    ok: z.literal(false),
    code: z.enum(["invalid_request", "not_ready", "internal_error"]),
    diagnosticCode: SupportCodeSchema.optional(),
  }),
]);

export type CueSearchResponse = DeepReadonly<z.infer<typeof CueSearchResponseSchema>>;

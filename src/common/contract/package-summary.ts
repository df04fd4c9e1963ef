import { UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { LanguageTagSchema, PositiveIntegerSchema } from "./field-rules";

export const DodazezevPackageSummarySchema = z.strictObject({
  packageId: z.string(),
  projectId: UuidSchema,
  showId: z.string(),
  jobId: z.string(),
  revisionId: z.string(),
  showName: z.string().trim().min(1).max(512).nullable(),
  cueCount: PositiveIntegerSchema,
  languages: z.array(LanguageTagSchema).min(1).max(64),
  notAfter: z.string(),
});

export type DodazezevPackageSummary = DeepReadonly<z.infer<typeof DodazezevPackageSummarySchema>>;

/** Summary of a package in the cache. Fields may be missing if it is damaged. */
export const CachedPackageSummarySchema = DodazezevPackageSummarySchema.extend({
  projectId: UuidSchema.nullable(),
  languages: z.array(LanguageTagSchema).max(64),
  /** Creation time of the package. Null if it can't be read. */
  createdAt: z.string().nullable().default(null),
  cacheStatus: z.enum(["ready", "expired", "invalid", "unavailable"]),
  /** Whether the password can be checked without the cloud. */
  offlinePasswordReady: z.boolean().default(false),
});

export type CachedPackageSummary = DeepReadonly<z.infer<typeof CachedPackageSummarySchema>>;

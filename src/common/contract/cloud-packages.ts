import { Sha256Schema, UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { CloudVersionSchema, CountSchema, LanguageTagSchema, PositiveIntegerSchema } from "./field-rules";

const UtcDateTimeSchema = z.iso.datetime();
const ProjectNameSchema = z.string().min(1).max(512);
const ProjectStatusSchema = z.enum(["draft", "active", "archived"]);

/** The subtitle updater returns more fields than the window needs. The others are removed here. */
const OperatorUpdateSchema = z.object({
  enabled: z.boolean(),
  pending: z
    .object({ id: UuidSchema, expectedVersion: PositiveIntegerSchema, applying: z.boolean() })
    .nullable(),
  applying: z.boolean(),
  progress: z.enum(["updating", "recovering"]).nullable(),
  error: z.string().nullable(),
  checkError: z.string().nullable(),
  outcome: z
    .discriminatedUnion("status", [
      z.strictObject({ status: z.literal("applied") }),
      z.strictObject({ status: z.literal("retained"), pendingId: UuidSchema }),
    ])
    .nullable(),
  canApply: z.boolean(),
});

const ContentUpdateSchema = z.strictObject({
  jobId: UuidSchema,
  contentRevision: CloudVersionSchema,
  deploymentGeneration: CloudVersionSchema,
  updatedAt: z.iso.datetime({ offset: true }),
  status: z.enum(["downloading", "ready", "error"]),
  changedLineCount: CountSchema.nullable(),
  failureCode: z
    .enum([
      "download_failed",
      "verification_failed",
      "revision_mismatch",
      "package_changed",
      "line_sequence_changed",
      "apply_failed",
      "resync_required",
    ])
    .nullable(),
  canApply: z.boolean(),
  /** "required_by_phones": the phones stay dark until the update is installed, which happens automatically. */
  reasonKey: z.enum(["safe_state_required", "not_ready", "required_by_phones"]).optional(),
});

const CloudFailureSchema = z.strictObject({
  operation: z.enum(["list", "download", "offline_admission", "verify", "cache", "activate"]),
  kind: z.enum([
    "invalid_credential",
    "invalid_response",
    "transient",
    "verification",
    "wrong_date",
    "local_storage",
  ]),
  httpStatus: z.int().min(400).max(599).nullable(),
  invalidFields: z.array(z.string().regex(/^[A-Za-z.]{1,128}$/)).max(8),
});

export const CloudPackageRowSchema = z.strictObject({
  jobId: UuidSchema,
  projectId: UuidSchema,
  scriptId: UuidSchema.nullable(),
  projectName: ProjectNameSchema.nullable(),
  projectStatus: ProjectStatusSchema.optional(),
  audienceUrl: z.url().nullish(),
  readyAt: UtcDateTimeSchema.nullable(),
  updatedAt: UtcDateTimeSchema.nullable(),
  notAfter: UtcDateTimeSchema,
  sourceRevisionId: Sha256Schema.nullish(),
  languages: z.array(LanguageTagSchema).max(64),
  cueCount: CountSchema.nullable(),
});

/** A project of the account that has nothing to download. */
export const UnavailableProjectSchema = z.strictObject({
  projectId: UuidSchema,
  projectName: ProjectNameSchema,
  projectStatus: ProjectStatusSchema.optional(),
  updatedAt: UtcDateTimeSchema,
});

/** Show packages that the cloud account offers, with the state of downloads and updates. */
export const CloudPackagesSchema = z.strictObject({
  audienceLink: z
    .strictObject({
      jobId: UuidSchema,
      status: z.enum(["checking", "verified", "unverified", "unavailable"]),
    })
    .optional(),
  status: z.enum(["idle", "loading", "ready", "downloading", "error"]),
  generatedAt: UtcDateTimeSchema.nullable(),
  downloadingJobId: UuidSchema.nullable(),
  /** From 0 to 1. Null if unknown. */
  downloadedShare: z.number().min(0).max(1).nullable().default(null),
  pendingJobIds: z.array(UuidSchema).max(100).default([]),
  operatorUpdate: OperatorUpdateSchema.optional(),
  contentUpdate: ContentUpdateSchema.nullable().default(null),
  cancelAvailable: z.boolean().default(false),
  failure: CloudFailureSchema.nullish(),
  packages: z.array(CloudPackageRowSchema).max(100),
  unavailableProjects: z.array(UnavailableProjectSchema).max(100),
});

export type CloudPackages = DeepReadonly<z.infer<typeof CloudPackagesSchema>>;

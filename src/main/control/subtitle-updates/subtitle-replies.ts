/*
 * Defines what the service and the control targets may answer, and sorts what went wrong when they
 * don't. The schemas check replies before the updater acts on them. `isTransientFailure` decides
 * whether a pass over the targets can tolerate a failure, and `subtitleFailureCode` turns any
 * error into a short text for the log.
 */
import { UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { CloudVersionSchema } from "../../../common/contract/field-rules";
import { ExchangeError } from "../../cloud/exchange/exchange-error";
import { SubtitleServiceError } from "./subtitle-transport";
import { SubtitleUpdateError } from "./subtitle-update-error";

/** A correction that needs the operator's approval. */
const PendingEditSchema = z.object({
  id: UuidSchema,
  /** Content revision that it replaces. */
  expectedVersion: CloudVersionSchema,
  applying: z.boolean(),
});

export type PendingEdit = Readonly<z.infer<typeof PendingEditSchema>>;

export const CentralReplySchema = z.object({
  pending: PendingEditSchema.nullable(),
  deploymentGeneration: CloudVersionSchema,
  contentRevision: CloudVersionSchema,
});

/**
 * `stagedRevision` may be null or absent. The updater treats both as nothing staged and then
 * refuses to go on.
 */
export const RegionalReplySchema = z.object({
  status: z.enum(["applied", "retained"]),
  pendingId: UuidSchema.nullable(),
  deploymentGeneration: CloudVersionSchema,
  /** Content revision that the region's phones show. */
  contentRevision: CloudVersionSchema,
  stagedRevision: CloudVersionSchema.nullish(),
});

export type RegionalReply = Readonly<z.infer<typeof RegionalReplySchema>>;

/** Whether the next request may succeed. */
export function isTransientFailure(error: unknown): boolean {
  // A 503 is transient, but a 403 or 409 is not. A reply that fails its schema matches neither
  // line and so counts as permanent.
  if (error instanceof SubtitleServiceError) return TRANSIENT_STATUSES.has(error.httpStatus);
  return error instanceof ExchangeError && error.transportFailure !== null;
}

const TRANSIENT_STATUSES: ReadonlySet<number> = new Set([408, 429, 500, 502, 503, 504]);

/**
 * Taken from the schema, so a field added there can be named in the log without a change here.
 */
const REPORTED_FIELDS: ReadonlySet<unknown> = new Set(Object.keys(RegionalReplySchema.shape));
const REPORTED_REASONS: ReadonlySet<string> = new Set([
  "invalid_type",
  "too_small",
  "too_big",
  "invalid_value",
  "invalid_format",
]);
const MAX_REPORTED_ISSUES = 8;

/** Describes a failure for the log. Only names from closed lists, never a value. */
export function subtitleFailureCode(error: unknown): string {
  if (error instanceof SubtitleServiceError && error.httpStatus >= 400 && error.httpStatus <= 599) {
    return `HTTP_${error.httpStatus}`;
  }
  if (error instanceof SubtitleUpdateError) return `TRANSPORT_OR_AUTHORITY cause=${error.code}`;
  if (!(error instanceof z.ZodError)) return "TRANSPORT_OR_AUTHORITY";
  const issues = error.issues.slice(0, MAX_REPORTED_ISSUES).map(({ path, code, input }) => {
    // A string in `stagedRevision` gives `stagedRevision_invalid_type_string`. A nested path, or a
    // field that only the central reply has, such as `pending`, is logged as `response`, because a
    // path can contain text from the reply.
    const field = path.length === 1 && REPORTED_FIELDS.has(path[0]) ? path[0] : "response";
    return `${String(field)}_${REPORTED_REASONS.has(code) ? code : "invalid"}_${typeNameOf(input)}`;
  });
  return `INVALID_SCHEMA_${issues.join("_")}`;
}

/** An issue contains its input only with `reportInput`. */
function typeNameOf(input: unknown): string {
  // `typeof` would give "object" for null and for arrays, which would hide the usual mistakes in a
  // reply.
  if (input === null) return "null";
  return Array.isArray(input) ? "array" : typeof input;
}

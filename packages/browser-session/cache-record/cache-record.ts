/*
 * Builds the record that pairs a cache envelope with its materialized payload, and checks such a
 * record again after it has been read from storage. Both paths require a complete payload, an
 * equal payload inside the envelope and an envelope without faults, and they collect errors in
 * that order. Payloads are reduced by one schema to known fields in a fixed order, which makes
 * their JSON texts comparable. Faults inside the envelope come from validateCacheEnvelope and
 * travel as details of a single record error.
 */
import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import * as z from "zod";
import {
  type CacheEnvelopeError,
  type CacheEnvelopeExpectations,
  type LocalProjectionCacheEnvelope,
  validateCacheEnvelope,
} from "./envelope";
import type { MaterializedProjectionPayload } from "./materialized-payload";

/**
 * Stored records carry this text. Changing it makes existing ones fail with "invalid_record_kind"
 * before anything else in them is looked at.
 */
export const LOCAL_PROJECTION_CACHE_RECORD_V1_KIND = "lanternquill.local_projection_cache_record_v1";

/** The stored record. It is only valid if `materializedPayload` equals the payload in the envelope. */
export type LocalProjectionCacheRecordV1 = {
  readonly kind: typeof LOCAL_PROJECTION_CACHE_RECORD_V1_KIND;
  readonly envelope: LocalProjectionCacheEnvelope;
  readonly materializedPayload: MaterializedProjectionPayload;
};

export type LocalProjectionCacheRecordError = {
  readonly code: "invalid_record_kind" | "payload_incomplete" | "payload_mismatch" | "invalid_envelope";
  readonly field: "kind" | "materializedPayload.materializedComplete" | "envelope.payload" | "envelope";
  readonly message: string;
  /** Undefined if the record has no envelope at all. */
  readonly envelopeErrors?: readonly CacheEnvelopeError[];
};

/**
 * Testing `ok`, or whether `record` is null, tells the compiler which variant it has. A refused
 * record comes with at least one error.
 */
export type LocalProjectionCacheRecordResult =
  | { readonly ok: true; readonly record: LocalProjectionCacheRecordV1; readonly errors: readonly [] }
  | {
      readonly ok: false;
      readonly record: null;
      readonly errors: readonly LocalProjectionCacheRecordError[];
    };

const TextOrNullSchema = z.string().nullable();

/**
 * Parsing drops unknown keys and writes the others in the order given here, in the cues too. The
 * comparison of payloads relies on both effects, so a field added to the payload type must be
 * added here or differences in it go unnoticed.
 */
const MaterializedPayloadSchema = z.object({
  masterLanguage: z.string(),
  selectedLanguage: z.string(),
  cues: z.array(
    z.object({
      id: z.string(),
      role: TextOrNullSchema,
      roleLabel: TextOrNullSchema,
      type: TextOrNullSchema,
      text: TextOrNullSchema,
      textSource: z.enum(["selected_language", "master_fallback", "missing_selected_language"]),
    }),
  ),
  cueCount: z.number(),
  selectedLanguageLineCount: z.number(),
  fallbackLineCount: z.number(),
  missingLineCount: z.number(),
  fallbackLineIds: z.array(z.string()),
  missingLineIds: z.array(z.string()),
  materializedComplete: z.boolean(),
});

/** Returns the known fields of a stored payload in a fixed order, or null if one is invalid. */
export function readMaterializedPayload(value: unknown): MaterializedProjectionPayload | null {
  // A failed parse has no data, which becomes null instead of an exception.
  return MaterializedPayloadSchema.safeParse(value).data ?? null;
}

export function prepareLocalProjectionCacheRecordV1({
  envelope,
  materializedPayload,
  now,
}: {
  readonly envelope: LocalProjectionCacheEnvelope;
  readonly materializedPayload: MaterializedProjectionPayload;
  /** ms since 1970 */
  readonly now?: (() => number) | undefined;
}): LocalProjectionCacheRecordResult {
  // Errors are gathered so that the caller learns of an incomplete payload, a mismatch and a bad
  // envelope in one call.
  const errors: LocalProjectionCacheRecordError[] = [];
  if (!materializedPayload.materializedComplete) {
    errors.push(incomplete("Materialized payload must be complete before cache-record preparation."));
  }
  if (!isSamePayload(envelope.payload, materializedPayload)) {
    errors.push(mismatch("Envelope payload must structurally match the provided materialized payload."));
  }
  // Only the clock is passed on, so no particular show, job, build or language is required here.
  // An envelope that has already expired is still refused. If `now` is undefined, the validator
  // falls back to Date.now.
  errors.push(...envelopeFailure(envelope, { now }));
  if (errors.length > 0) return { ok: false, record: null, errors };
  const kind = LOCAL_PROJECTION_CACHE_RECORD_V1_KIND;
  // The record refers to the objects it was given and doesn't copy them, so a later change to the
  // payload would show in both places.
  return { ok: true, record: { kind, envelope, materializedPayload }, errors: [] };
}

/** Validates a record that was read from storage. */
export function validateLocalProjectionCacheRecordV1(
  record: unknown,
  expectations: CacheEnvelopeExpectations = {},
): { readonly valid: boolean; readonly errors: readonly LocalProjectionCacheRecordError[] } {
  const errors = recordErrors(record, expectations);
  return { valid: errors.length === 0, errors };
}

function recordErrors(
  record: unknown,
  expectations: CacheEnvelopeExpectations,
): readonly LocalProjectionCacheRecordError[] {
  // With a wrong kind the remaining fields have no known meaning, so this is the only error
  // returned.
  if (!isJsonObject(record) || record.kind !== LOCAL_PROJECTION_CACHE_RECORD_V1_KIND) {
    const message = `Cache record kind must be "${LOCAL_PROJECTION_CACHE_RECORD_V1_KIND}".`;
    return [{ code: "invalid_record_kind", field: "kind", message }];
  }
  const { envelope } = record;
  const payload = readMaterializedPayload(record.materializedPayload);
  // An unreadable payload and one that is marked incomplete give the same error.
  const errors = payload?.materializedComplete
    ? []
    : [incomplete("Cache record materialized payload must remain complete.")];
  if (!isJsonObject(envelope)) {
    const message = "Cache record envelope is missing or invalid.";
    // This error has no `envelopeErrors`, because there is no object to validate. The readiness
    // code uses that to tell it from a failed validation.
    return [...errors, { code: "invalid_envelope", field: "envelope", message }];
  }
  // An unreadable payload has been reported above. Comparing it too would add a mismatch for the
  // same fault.
  if (payload && !isSamePayload(envelope.payload, payload)) {
    errors.push(mismatch("Cache record envelope payload must structurally match materializedPayload."));
  }
  return [...errors, ...envelopeFailure(envelope, expectations)];
}

function isSamePayload(one: unknown, other: unknown): boolean {
  const payload = readMaterializedPayload(one);
  // The null check must come first: two unreadable payloads would both become "null" and count as
  // equal. Keys may be stored in any order, but the order of the cues and of the line ids matters.
  return payload !== null && JSON.stringify(payload) === JSON.stringify(readMaterializedPayload(other));
}

function envelopeFailure(
  envelope: unknown,
  expectations: CacheEnvelopeExpectations,
): readonly LocalProjectionCacheRecordError[] {
  const { errors: envelopeErrors } = validateCacheEnvelope(envelope, expectations);
  if (envelopeErrors.length === 0) return [];
  const message = "Local projection cache envelope failed validation.";
  // However many faults the envelope has, the record gets one error, with the individual faults
  // attached.
  return [{ code: "invalid_envelope", field: "envelope", message, envelopeErrors }];
}

function incomplete(message: string): LocalProjectionCacheRecordError {
  return { code: "payload_incomplete", field: "materializedPayload.materializedComplete", message };
}

function mismatch(message: string): LocalProjectionCacheRecordError {
  return { code: "payload_mismatch", field: "envelope.payload", message };
}

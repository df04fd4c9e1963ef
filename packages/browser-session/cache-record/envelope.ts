/*
 * Defines the stored envelope and checks an unknown value against that shape, the clock and the
 * caller's expectations. The validator walks through the fields and adds an error for each rule
 * that fails, so one call reports several faults in a fixed order. A rule that can't be judged
 * because its value is missing passes, since the missing value gets its own error. The payload and
 * the preset are only checked for presence; comparing the payload is left to the record code.
 */
import { parseDateTime } from "@lanternquill/projection-core/validation/field-rules";
import { isFilledText, isJsonObject } from "@lanternquill/projection-core/validation/json-values";

export const CACHE_ENVELOPE_KIND = "lanternquill.local_projection_cache";
/**
 * New envelopes get this version and the validator expects it by default. Raising it makes
 * envelopes stored with the previous number fail with "wrong_schema_version".
 */
export const CURRENT_CACHE_SCHEMA_VERSION = 1;

/**
 * Accepts exactly 64 hex digits in either case. Don't add the g flag: `test` would then remember
 * its position between calls and could reject a correct digest.
 */
export const SHA256_HEX_RE = /^[0-9a-f]{64}$/i;

/** A show in one caption language with its preset, valid for a limited time. */
export type LocalProjectionCacheEnvelope = {
  readonly kind: typeof CACHE_ENVELOPE_KIND;
  readonly schemaVersion: number;
  readonly appBuildId: string;
  readonly showId: string;
  readonly jobId: string;
  readonly language: string;
  readonly payloadSha256: string;
  readonly presetSha256: string;
  readonly createdAt: string;
  readonly expiresAt: string;
  /**
   * Untyped because the value may come from storage. Read it through the schema in the record code
   * before using its fields.
   */
  readonly payload: unknown;
  readonly preset: unknown;
};

/**
 * "missing_required_field" also covers a value that is present but unusable, such as a date that
 * can't be parsed or a version that isn't a finite number.
 */
export type CacheEnvelopeErrorCode =
  | "invalid_kind"
  | "missing_required_field"
  | "missing_checksum"
  | "expired"
  | "wrong_show"
  | "wrong_job"
  | "wrong_build"
  | "wrong_schema_version"
  | "language_mismatch";

export type CacheEnvelopeError = {
  readonly code: CacheEnvelopeErrorCode;
  /** Undefined if there is no envelope at all. */
  readonly field?: keyof LocalProjectionCacheEnvelope;
  readonly message: string;
};

export type CacheEnvelopeExpectations = {
  /** ms since 1970 */
  readonly now?: (() => number) | undefined;
  /**
   * Leaving out one of the expected values skips its comparison.
   */
  readonly expectedShowId?: string | undefined;
  readonly expectedJobId?: string | undefined;
  readonly expectedAppBuildId?: string | undefined;
  readonly expectedLanguage?: string | undefined;
};

/** Returns all faults of a stored envelope. Doesn't check the digests against the contents. */
export function validateCacheEnvelope(
  raw: unknown,
  {
    now = Date.now,
    expectedSchemaVersion = CURRENT_CACHE_SCHEMA_VERSION,
    ...expected
  }: CacheEnvelopeExpectations & { readonly expectedSchemaVersion?: number | undefined } = {},
): { readonly valid: boolean; readonly errors: readonly CacheEnvelopeError[] } {
  // Returns at once, as there are no fields to read. This error is the one without a `field`.
  if (!isJsonObject(raw)) {
    const message = "Cache envelope must be a plain object.";
    return { valid: false, errors: [{ code: "invalid_kind", message }] };
  }
  const errors: CacheEnvelopeError[] = [];
  const { schemaVersion, createdAt, expiresAt, language } = raw;
  // Records a fault and goes on, so the order of the calls below is the order of the reported
  // errors.
  const check = (
    isRight: boolean,
    code: CacheEnvelopeErrorCode,
    field: keyof LocalProjectionCacheEnvelope,
    message: string,
  ) => {
    if (!isRight) errors.push({ code, field, message });
  };
  /** True for a missing value too, which is reported as a separate error. */
  const isAsExpected = (field: keyof LocalProjectionCacheEnvelope, value: string | undefined) =>
    value === undefined || !isFilledText(raw[field]) || raw[field] === value;

  check(
    raw.kind === CACHE_ENVELOPE_KIND,
    "invalid_kind",
    "kind",
    `Cache envelope kind must be "${CACHE_ENVELOPE_KIND}".`,
  );
  for (const field of ["appBuildId", "showId", "jobId", "language", "createdAt", "expiresAt"] as const) {
    const message = `Missing or empty required field: "${field}".`;
    check(isFilledText(raw[field]), "missing_required_field", field, message);
  }
  // An absent date passes here because the loop above has already reported it.
  check(
    !isFilledText(createdAt) || !Number.isNaN(parseDateTime(createdAt)),
    "missing_required_field",
    "createdAt",
    '"createdAt" is not a valid ISO date string.',
  );
  for (const field of ["payload", "preset"] as const) {
    const message = `Missing required field: "${field}".`;
    // Null is a permitted value, for instance for a show without a preset. Only undefined is a
    // fault.
    check(raw[field] !== undefined, "missing_required_field", field, message);
  }
  check(
    Number.isFinite(schemaVersion),
    "missing_required_field",
    "schemaVersion",
    'Missing or invalid required field: "schemaVersion".',
  );
  for (const field of ["payloadSha256", "presetSha256"] as const) {
    const digest = raw[field];
    const isDigest = typeof digest === "string" && SHA256_HEX_RE.test(digest);
    const message = `${field} checksum is missing or is not a SHA-256 hex digest.`;
    check(isDigest, "missing_checksum", field, message);
  }
  if (isFilledText(expiresAt)) {
    const end = parseDateTime(expiresAt);
    const message = '"expiresAt" is not a valid ISO date string.';
    check(!Number.isNaN(end), "missing_required_field", "expiresAt", message);
    // The last valid moment is the expiry itself: with an end of 1000, a clock at 1000 passes and
    // one at 1001 gives "expired". An invalid date is let through, as the check above has reported
    // it.
    check(Number.isNaN(end) || now() <= end, "expired", "expiresAt", "Cache envelope has expired.");
  }
  check(
    isAsExpected("showId", expected.expectedShowId),
    "wrong_show",
    "showId",
    "Cache envelope showId does not match the expected show.",
  );
  check(
    isAsExpected("jobId", expected.expectedJobId),
    "wrong_job",
    "jobId",
    "Cache envelope jobId does not match the expected job.",
  );
  check(
    isAsExpected("appBuildId", expected.expectedAppBuildId),
    "wrong_build",
    "appBuildId",
    "Cache envelope appBuildId does not match the current app build.",
  );
  // A version of 2 is reported here, while the text "2" was already reported as invalid and is
  // skipped.
  check(
    typeof schemaVersion !== "number" || schemaVersion === expectedSchemaVersion,
    "wrong_schema_version",
    "schemaVersion",
    `Cache envelope schemaVersion ${schemaVersion} does not match expected ${expectedSchemaVersion}.`,
  );
  // Tags are compared as plain text, so "DE" doesn't match "de". Callers must use the same
  // spelling as the envelope.
  check(
    isAsExpected("language", expected.expectedLanguage),
    "language_mismatch",
    "language",
    `Cache envelope language "${language}" does not match expected "${expected.expectedLanguage}".`,
  );
  return { valid: errors.length === 0, errors };
}

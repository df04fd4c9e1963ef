/*
 * Translates the validation of a cache record into reasons and messages that block a show,
 * together with counts of its cues. The candidate is validated first, then its payload is read
 * separately, so that counts are available even for a record that failed. Issues are gathered from
 * the missing candidate, the record errors and the payload, in that order, and repeats are
 * dropped. The language counts as materialized only if the record is valid and the stored counts
 * agree that the cues have texts.
 */
import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import {
  type LocalProjectionCacheRecordError,
  readMaterializedPayload,
  validateLocalProjectionCacheRecordV1,
} from "./cache-record";
import type { CacheEnvelopeErrorCode, CacheEnvelopeExpectations } from "./envelope";
import type { MaterializedProjectionPayload } from "./materialized-payload";

export type ProjectionCacheBlockingReason =
  | "missing_cache_record"
  | "invalid_record_kind"
  | "cache_payload_incomplete"
  | "cache_payload_mismatch"
  | "invalid_cache_envelope"
  | "cache_envelope_expired"
  | "cache_wrong_show"
  | "cache_wrong_job"
  | "cache_wrong_build"
  | "cache_language_mismatch"
  | "materialized_payload_incomplete"
  | "materialized_language_incomplete";

type PayloadCounts = Pick<
  MaterializedProjectionPayload,
  | "cueCount"
  | "selectedLanguageLineCount"
  | "fallbackLineCount"
  | "missingLineCount"
  | "fallbackLineIds"
  | "missingLineIds"
  | "materializedComplete"
>;

export type ProjectionCacheReadinessSignals = PayloadCounts & {
  readonly cacheRecordValid: boolean;
  /**
   * Follows the result for the whole record, so a fault outside the envelope makes it false too.
   */
  readonly cacheEnvelopeValid: boolean;
  readonly languageMaterialized: boolean;
  /**
   * The cues that have a text, whether in the selected or in the master language.
   */
  readonly loadedCueCount: number;
  /**
   * A reason can occur more than once, for example if two envelope fields are missing. The entry
   * at the same index of `blockingMessages` tells them apart.
   */
  readonly blockingReasons: readonly ProjectionCacheBlockingReason[];
  /** Messages for the operator, one for each reason. */
  readonly blockingMessages: readonly string[];
  /** Fields for the input of the readiness checks. */
  readonly readinessInputPatch: Pick<
    ProjectionCacheReadinessSignals,
    "languageMaterialized" | "cueCount" | "loadedCueCount" | "cacheEnvelopeValid"
  >;
};

export type ProjectionCacheReadinessInput = CacheEnvelopeExpectations & {
  /**
   * Accepts whatever was found in storage. Undefined and null both mean that there is no record.
   */
  readonly cacheRecordCandidate?: unknown;
};

type BlockingIssue = { readonly reason: ProjectionCacheBlockingReason; readonly message: string };

const REASONS_BY_RECORD_ERROR = {
  invalid_record_kind: "invalid_record_kind",
  payload_incomplete: "cache_payload_incomplete",
  payload_mismatch: "cache_payload_mismatch",
  invalid_envelope: "invalid_cache_envelope",
} as const;

/**
 * The Record type makes the compiler demand an entry here for each new envelope error code.
 */
const REASONS_BY_ENVELOPE_ERROR: Readonly<Record<CacheEnvelopeErrorCode, ProjectionCacheBlockingReason>> = {
  invalid_kind: "invalid_cache_envelope",
  missing_required_field: "invalid_cache_envelope",
  missing_checksum: "invalid_cache_envelope",
  wrong_schema_version: "invalid_cache_envelope",
  expired: "cache_envelope_expired",
  wrong_show: "cache_wrong_show",
  wrong_job: "cache_wrong_job",
  wrong_build: "cache_wrong_build",
  language_mismatch: "cache_language_mismatch",
};

/**
 * Used if no payload can be read. Its false completeness flag keeps an absent payload from looking
 * like a finished one.
 */
const NO_COUNTS: PayloadCounts = {
  cueCount: 0,
  selectedLanguageLineCount: 0,
  fallbackLineCount: 0,
  missingLineCount: 0,
  fallbackLineIds: [],
  missingLineIds: [],
  materializedComplete: false,
};

/** Decides whether a show can be run from a cache record, and gives the reasons if it can't. */
export function evaluateProjectionCacheReadinessSignals({
  cacheRecordCandidate: candidate,
  ...expectations
}: ProjectionCacheReadinessInput): ProjectionCacheReadinessSignals {
  const { valid, errors } = validateLocalProjectionCacheRecordV1(candidate, expectations);
  // Doesn't depend on `valid`: an expired record with two cues still reports a count of 2.
  const payload = isJsonObject(candidate) ? readMaterializedPayload(candidate.materializedPayload) : null;
  const counts = payload ?? NO_COUNTS;
  const { cueCount, selectedLanguageLineCount, fallbackLineCount, missingLineCount } = counts;
  const loadedCueCount = selectedLanguageLineCount + fallbackLineCount;
  // The order here is the order shown to the operator. A missing candidate gives two issues, as
  // the validator also reports its kind as invalid.
  const issues = withoutRepeats([
    ...(candidate === undefined || candidate === null
      ? [{ reason: "missing_cache_record", message: "Projection cache record is missing." } as const]
      : []),
    ...errors.flatMap(issuesOfRecordError),
    ...(payload ? issuesOfPayload(payload) : []),
  ]);
  // A record of the right kind can still hold an unreadable payload. It then gets this reason in
  // addition to the incomplete payload, unless the kind has been reported already.
  if (!valid && !payload && !issues.some(({ reason }) => reason === "invalid_record_kind")) {
    issues.push({ reason: "invalid_record_kind", message: "Projection cache record shape is invalid." });
  }
  // The payload comes from storage, so its flag isn't enough by itself: the stored counts must fit
  // together and there must be at least as many cues as `cueCount` says.
  const languageMaterialized =
    valid &&
    payload?.materializedComplete === true &&
    cueCount > 0 &&
    missingLineCount === 0 &&
    loadedCueCount >= cueCount &&
    payload.cues.length >= cueCount;
  return {
    cacheRecordValid: valid,
    cacheEnvelopeValid: valid,
    languageMaterialized,
    cueCount,
    loadedCueCount,
    selectedLanguageLineCount,
    fallbackLineCount,
    missingLineCount,
    fallbackLineIds: counts.fallbackLineIds,
    missingLineIds: counts.missingLineIds,
    materializedComplete: counts.materializedComplete,
    blockingReasons: issues.map(({ reason }) => reason),
    blockingMessages: issues.map(({ message }) => message),
    readinessInputPatch: { languageMaterialized, cueCount, loadedCueCount, cacheEnvelopeValid: valid },
  };
}

function issuesOfRecordError({
  code,
  message,
  envelopeErrors,
}: LocalProjectionCacheRecordError): readonly BlockingIssue[] {
  // If the envelope was validated, its individual faults replace the general message, so an
  // expired envelope gives "cache_envelope_expired" and not "invalid_cache_envelope".
  if (!envelopeErrors) return [{ reason: REASONS_BY_RECORD_ERROR[code], message }];
  return envelopeErrors.map((error) => ({
    reason: REASONS_BY_ENVELOPE_ERROR[error.code],
    message: error.message,
  }));
}

function issuesOfPayload(payload: MaterializedProjectionPayload): readonly BlockingIssue[] {
  const { cueCount, selectedLanguageLineCount, fallbackLineCount, missingLineCount, missingLineIds } =
    payload;
  const issues: BlockingIssue[] = [];
  if (!payload.materializedComplete) {
    // The counts are shown only if lines are missing. Two lines without any text give " (0/2);
    // fallback=0, missing=2", while an empty script gives the sentence without numbers.
    const counts =
      missingLineCount > 0
        ? ` (${selectedLanguageLineCount}/${cueCount}); fallback=${fallbackLineCount}, missing=${missingLineCount}`
        : "";
    const message = `Selected language materialization is incomplete${counts}.`;
    issues.push({ reason: "materialized_payload_incomplete", message });
  }
  // Tested separately from the flag above, so lines without a text give two issues: one with the
  // counts and one with the ids to look for.
  if (missingLineCount > 0) {
    const ids = missingLineIds.join(", ");
    const message = `Selected language is not fully materialized (missing line ids: ${ids}).`;
    issues.push({ reason: "materialized_language_incomplete", message });
  }
  return issues;
}

function withoutRepeats(issues: readonly BlockingIssue[]): BlockingIssue[] {
  // Keeps the first of equal issues and so preserves their order. Reason and message must both
  // match, because different faults can share a reason. The result is a new array, which lets the
  // caller add to it.
  return issues.filter(
    ({ reason, message }, index) =>
      issues.findIndex((issue) => issue.reason === reason && issue.message === message) === index,
  );
}

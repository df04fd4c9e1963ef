import * as z from "zod";

// Validation rules for fields that occur in several kinds of documents.

/** Maximum number of cues in a show. */
export const MAX_CUES = 100_000;

export const IdentifierSchema = z.string().trim().min(1).max(256);

/** Accepts all UUID versions, because the service may change the version of its ids. */
export const UuidSchema = z.guid();

const TIMESTAMP = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}\.\d{3}Z$/;

/** A time in a single exact format, so that equal times are equal strings. */
export const TimestampSchema = z
  .string()
  .regex(TIMESTAMP, { abort: true })
  .refine(isExactInstant, "Timestamp must be a calendar-valid ISO instant.");

// `Date` converts 30 February to a day in March, so the result is compared with the text.
function isExactInstant(text: string): boolean {
  const instant = new Date(text);
  return !Number.isNaN(instant.getTime()) && instant.toISOString() === text;
}

const DateTimeSchema = z.union([z.iso.datetime({ offset: true, local: true }), z.iso.date()]);

/** Returns ms since 1970, or NaN for invalid dates such as 30 February. */
export function parseDateTime(text: unknown): number {
  const parsed = DateTimeSchema.safeParse(text);
  return parsed.success ? Date.parse(parsed.data) : Number.NaN;
}

const LANGUAGE_START = /^[A-Za-z]{2,3}(?:-|$)/;
const NO_LANGUAGE_LETTER = /[^A-Za-z0-9-]/;
const SUBTAG_TOO_SHORT_OR_LONG = /-(?:[^-]?(?:-|$)|[^-]{9})/;

/**
 * Two or three letters, followed by subtags of two to eight characters. Uses several patterns, because a single one
 * would fail on a text of several MB.
 */
export const LanguageCodeSchema = z
  .string()
  .refine(
    (code) =>
      LANGUAGE_START.test(code) && !NO_LANGUAGE_LETTER.test(code) && !SUBTAG_TOO_SHORT_OR_LONG.test(code),
    "Expected a language code.",
  );

export const Sha256Schema = z.string().regex(/^[a-f0-9]{64}$/);

export const SemanticVersionSchema = z
  .string()
  .regex(/^(0|[1-9]\d*)\.(0|[1-9]\d*)\.(0|[1-9]\d*)(?:-[0-9A-Za-z.-]+)?(?:\+[0-9A-Za-z.-]+)?$/);

export const Base64UrlSchema = z.string().regex(/^[A-Za-z0-9_-]+$/);

export const CueTextSchema = z.string().max(100_000);

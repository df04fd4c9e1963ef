import * as z from "zod";

// The rules that every document of a show package shares for its fields.

/** The most cues that a show holds. */
export const MAX_CUES = 100_000;

export const IdentifierSchema = z.string().trim().min(1).max(256);

/** Any 8-4-4-4-12 form: the service decides which version its ids carry. */
export const UuidSchema = z.guid();

const TIMESTAMP = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}\.\d{3}Z$/;

/** An instant in its one exact spelling, so that equal instants are equal texts. */
export const TimestampSchema = z
  .string()
  .regex(TIMESTAMP, { abort: true })
  .refine(isExactInstant, "Timestamp must be a calendar-valid ISO instant.");

// Reading rolls 30 February over into March; writing the instant back shows it.
function isExactInstant(text: string): boolean {
  const instant = new Date(text);
  return !Number.isNaN(instant.getTime()) && instant.toISOString() === text;
}

const DateTimeSchema = z.union([z.iso.datetime({ offset: true, local: true }), z.iso.date()]);

/** ms since 1970. Not a number for what no calendar has, such as 30 February. */
export function parseDateTime(text: unknown): number {
  const parsed = DateTimeSchema.safeParse(text);
  return parsed.success ? Date.parse(parsed.data) : Number.NaN;
}

const LANGUAGE_START = /^[A-Za-z]{2,3}(?:-|$)/;
const NO_LANGUAGE_LETTER = /[^A-Za-z0-9-]/;
const SUBTAG_TOO_SHORT_OR_LONG = /-(?:[^-]?(?:-|$)|[^-]{9})/;

/** Two or three letters, then subtags of two to eight. One pattern for all fails at a text of several MB. */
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

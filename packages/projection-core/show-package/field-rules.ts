import * as z from "zod";

// The rules that every document of a show package shares for its fields.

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

export const LanguageCodeSchema = z.string().regex(/^[A-Za-z]{2,3}(?:-[A-Za-z0-9]{2,8})*$/);

export const Sha256Schema = z.string().regex(/^[a-f0-9]{64}$/);

export const SemanticVersionSchema = z
  .string()
  .regex(/^(0|[1-9]\d*)\.(0|[1-9]\d*)\.(0|[1-9]\d*)(?:-[0-9A-Za-z.-]+)?(?:\+[0-9A-Za-z.-]+)?$/);

export const Base64UrlSchema = z.string().regex(/^[A-Za-z0-9_-]+$/);

export const CueTextSchema = z.string().max(100_000);

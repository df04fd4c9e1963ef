import { PROJECTION_OUTPUT_IDS } from "@lanternquill/projection-core/session/scope";
import { MAX_CUES } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";

// Validation rules for fields that occur in several messages between the windows and the main process.

export const ProjectionOutputIdSchema = z.enum(PROJECTION_OUTPUT_IDS);

/** Only checks the format. `isDodazezevSupportCode` checks whether the code exists. */
export const SupportCodeSchema = z.string().regex(/^DODAZEZEV_[A-Z0-9_]{1,96}$/);

const MAX_LANGUAGE_TAG_LENGTH = 35;

export const LanguageTagSchema = z.string().min(1).max(MAX_LANGUAGE_TAG_LENGTH);

/** Shortens a language tag that is too long for the windows, by removing its last subtags. */
export function shortLanguageTag(tag: string): string {
  if (tag.length <= MAX_LANGUAGE_TAG_LENGTH) return tag;
  return tag.slice(0, MAX_LANGUAGE_TAG_LENGTH + 1).replace(/-[^-]*$/, "");
}

export const HexColorSchema = z.string().regex(/^#[0-9a-fA-F]{6}$/);

/** The system's id of a display, as a string. */
export const DisplayIdSchema = z.string().min(1).max(64);

/** Index of a cue in the show. */
export const CueIndexSchema = z
  .int()
  .min(0)
  .max(MAX_CUES - 1);

/** A count or an index. */
export const CountSchema = z.int().min(0);

export const PositiveIntegerSchema = z.int().min(1);

/** Content or deployment revision: a 32-bit integer in the service's database. */
export const CloudVersionSchema = z.int().min(1).max(2_147_483_647);

/** Position and size in the desktop's units. */
export const BoundsSchema = z.strictObject({
  x: z.int(),
  y: z.int(),
  width: PositiveIntegerSchema,
  height: PositiveIntegerSchema,
});

import { PROJECTION_OUTPUT_IDS } from "@lanternquill/projection-core/session/scope";
import { MAX_CUES } from "@lanternquill/projection-core/show-package/field-rules";
import * as z from "zod";

// The rules that several records between the windows and the main process share for their fields.

export const ProjectionOutputIdSchema = z.enum(PROJECTION_OUTPUT_IDS);

/** Only the form: which codes exist, the catalogue of support codes tells. */
export const SupportCodeSchema = z.string().regex(/^DODAZEZEV_[A-Z0-9_]{1,96}$/);

const MAX_LANGUAGE_TAG_LENGTH = 35;

export const LanguageTagSchema = z.string().min(1).max(MAX_LANGUAGE_TAG_LENGTH);

/** A show may name its language with more subtags than the windows take. The first ones say the most. */
export function shortLanguageTag(tag: string): string {
  if (tag.length <= MAX_LANGUAGE_TAG_LENGTH) return tag;
  return tag.slice(0, MAX_LANGUAGE_TAG_LENGTH + 1).replace(/-[^-]*$/, "");
}

export const HexColorSchema = z.string().regex(/^#[0-9a-fA-F]{6}$/);

/** The system's own id of a display, as text. */
export const DisplayIdSchema = z.string().min(1).max(64);

/** The place of a cue in the show, from 0. */
export const CueIndexSchema = z
  .int()
  .min(0)
  .max(MAX_CUES - 1);

/** Counts, and positions counted from 0. */
export const CountSchema = z.int().min(0);

export const PositiveIntegerSchema = z.int().min(1);

/** Of texts and deployments: what the service's database can count to. */
export const CloudVersionSchema = z.int().min(1).max(2_147_483_647);

/** In the desktop's coordinates. */
export const BoundsSchema = z.strictObject({
  x: z.int(),
  y: z.int(),
  width: PositiveIntegerSchema,
  height: PositiveIntegerSchema,
});

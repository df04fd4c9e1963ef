/*
 * Describes the commands as schemas that are checked at run time, and derives the static type from
 * the same schemas, so that the two can't drift apart. The value of `type` selects the variant,
 * and an unknown key is refused in the command as well as in its payload.
 */
import * as z from "zod";

const CueIndexSchema = z.int().min(0);
/**
 * Null names no line. In `show_live` the key may also be missing, which leaves the current line as
 * it is.
 */
const LineIdSchema = z.string().max(512).nullable();
const RevisionSchema = z.int().min(1).max(2_147_483_647);
const ActiveSchema = z.strictObject({ active: z.boolean() });

/**
 * Spread into each variant, so that a command can be acknowledged by its id and sequence number
 * whatever its type.
 */
const envelope = {
  publisherId: z.string(),
  publishSequence: z.int().min(1),
  commandId: z.uuid(),
};

/** Commands that a station can send to the phones. */
export const CommandSchema = z.discriminatedUnion("type", [
  z.strictObject({
    type: z.literal("move_to_sequence"),
    index: CueIndexSchema,
    lineId: LineIdSchema,
    contentRevision: RevisionSchema.optional(),
    ...envelope,
  }),
  z.strictObject({
    type: z.literal("show_live"),
    index: CueIndexSchema.optional(),
    lineId: LineIdSchema.optional(),
    payload: z.strictObject({ active: z.boolean(), broadcastId: z.string().max(128).optional() }),
    contentRevision: RevisionSchema.optional(),
    ...envelope,
  }),
  z.strictObject({ type: z.literal("viewer_blackout"), payload: ActiveSchema, ...envelope }),
  z.strictObject({ type: z.literal("viewer_hide_character_names"), payload: ActiveSchema, ...envelope }),
  z.strictObject({
    type: z.literal("viewer_show_previous_line"),
    payload: z.strictObject({ showPreviousLine: z.boolean() }),
    ...envelope,
  }),
  z.strictObject({
    type: z.literal("show_intermission"),
    payload: z.strictObject({ active: z.boolean(), until: z.int().min(1).nullable() }),
    ...envelope,
  }),
]);

export type Command = Readonly<z.infer<typeof CommandSchema>>;

import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { CountSchema } from "./field-rules";

const active = z.boolean();

/** Actions of the operator in the running show. */
export const DodazezevOperatorActionSchema = z.discriminatedUnion("type", [
  z.strictObject({
    type: z.literal("go_live"),
    /** Index of the cue to start with. By default, the show starts at its current cue. */
    sequence: CountSchema.optional(),
    /** "local" only uses the outputs of this computer, without the cloud. */
    audience: z.literal("local").optional(),
    /** The show package that the operator saw on going live. */
    packageId: z.string().max(512).optional(),
  }),
  z.strictObject({ type: z.literal("end_show") }),
  z.strictObject({ type: z.literal("leave_show") }),
  z.strictObject({ type: z.literal("previous") }),
  z.strictObject({ type: z.literal("next") }),
  z.strictObject({ type: z.literal("jump"), sequence: CountSchema }),
  z.strictObject({ type: z.literal("blackout") }),
  z.strictObject({ type: z.literal("toggle_blackout") }),
  z.strictObject({ type: z.literal("standby") }),
  z.strictObject({ type: z.literal("test_card") }),
  z.strictObject({ type: z.literal("reactivate") }),
  z.strictObject({ type: z.literal("set_safe_area_guide"), active }),
  z.strictObject({ type: z.literal("set_low_glare_mode"), active }),
  z.strictObject({ type: z.literal("set_skip_stage_directions"), active }),
  z.strictObject({ type: z.literal("set_hide_character_names"), active }),
  z.strictObject({ type: z.literal("set_show_previous_line"), active }),
  z.strictObject({ type: z.literal("start_intermission") }),
  z.strictObject({ type: z.literal("extend_intermission") }),
  z.strictObject({ type: z.literal("end_intermission") }),
]);

export type DodazezevOperatorAction = DeepReadonly<z.infer<typeof DodazezevOperatorActionSchema>>;

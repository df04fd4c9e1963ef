import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { HexColorSchema } from "./field-rules";
import { OffsetPercentSchema } from "./renderer-model-schema";

const offsetStep = z.literal([-2, 2]);

/**
 * Actions of a projection window's toolbar. They apply to its own output, except the safe-area guide, which all outputs
 * share.
 */
export const ProjectionQuickActionSchema = z.discriminatedUnion("type", [
  z.strictObject({ type: z.literal("change_font_size"), delta: z.literal([-1, 1]) }),
  z.strictObject({ type: z.literal("auto_font_size") }),
  z.strictObject({ type: z.literal("reset_offsets") }),
  z.strictObject({ type: z.literal("nudge_horizontal"), delta: offsetStep }),
  z.strictObject({ type: z.literal("nudge_vertical"), delta: offsetStep }),
  z.strictObject({ type: z.literal("set_vertical_offset"), value: OffsetPercentSchema }),
  z.strictObject({ type: z.literal("move_window"), direction: z.enum(["left", "right", "up", "down"]) }),
  z.strictObject({ type: z.literal("toggle_safe_area_guide") }),
  z.strictObject({ type: z.literal("set_text_color"), color: HexColorSchema }),
  z.strictObject({ type: z.literal("toggle_transparent_background") }),
]);

export type ProjectionQuickAction = DeepReadonly<z.infer<typeof ProjectionQuickActionSchema>>;

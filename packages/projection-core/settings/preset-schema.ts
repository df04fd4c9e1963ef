import * as z from "zod";
import { IdentifierSchema, LanguageCodeSchema } from "../validation/field-rules";

const ColorSchema = z.string().regex(/^#[0-9a-fA-F]{6}$/);
const NameSchema = z.string().trim().min(1).max(256);

/**
 * Look of the captions on one output. This is also the format of saved settings and of signed show packages, so a new
 * field needs a default. Without one, all existing settings and packages would be invalid.
 */
export const ProjectionPresetSchema = z.strictObject({
  id: IdentifierSchema,
  name: NameSchema,
  outputProfile: z.enum(["16:9", "4:3", "ultrawide", "led-strip", "custom"]),
  language: LanguageCodeSchema,
  fontFamily: NameSchema,
  fontSizePx: z.number().min(18).max(140),
  fontWeight: z.literal([400, 500, 600, 700]),
  lineHeight: z.number().min(1).max(1.8),
  textColor: ColorSchema,
  backgroundColor: ColorSchema,
  blackoutColor: ColorSchema,
  shadow: z.boolean(),
  outline: z.boolean(),
  verticalAnchor: z.enum(["top", "middle", "bottom"]),
  horizontalAlign: z.enum(["left", "center", "right"]),
  safeAreaPercent: z.number().min(0).max(30),
  maxWidthPercent: z.number().min(40).max(100),
  maxLines: z.int().min(1).max(50),
  showCharacterNames: z.boolean(),
  stageDirectionMode: z.enum(["show", "hide", "blackout"]),
});

export type ProjectionPreset = Readonly<z.infer<typeof ProjectionPresetSchema>>;

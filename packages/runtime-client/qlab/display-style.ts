import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import * as z from "zod";

/** `fontName` is the name that QLab's Text cues use. The first family is the default. */
export const QLAB_FONT_FAMILIES = [
  { family: "Helvetica Neue", fontName: "HelveticaNeue-Bold", fontStyle: "Bold" },
  { family: "Arial", fontName: "ArialMT", fontStyle: "Regular" },
  { family: "Times New Roman", fontName: "TimesNewRomanPSMT", fontStyle: "Regular" },
  { family: "Menlo", fontName: "Menlo-Regular", fontStyle: "Regular" },
] as const;

const FAMILIES = QLAB_FONT_FAMILIES.map(({ family }) => family);
const TEXT_COLOR = /^#[0-9a-f]{6}$/i;
const FONT_SIZE = { min: 1, max: 1000 };
const PERCENT = { min: 0, max: 100 };
const CANVAS_SIDE = { min: 320, max: 16_384 };

/** The look of the Text cues of one projection output. */
export const QlabDisplayStyleSchema = z.strictObject({
  fontFamily: z.enum(FAMILIES),
  /** In pixels of the canvas. */
  fontSize: z.number().min(FONT_SIZE.min).max(FONT_SIZE.max),
  textColor: z.string().regex(TEXT_COLOR),
  /** Position of the caption's centre: 0 is the left edge of the canvas, 100 the right one. */
  horizontalPercent: z.number().min(PERCENT.min).max(PERCENT.max),
  /** 0 is the top edge, 100 the bottom one. */
  verticalPercent: z.number().min(PERCENT.min).max(PERCENT.max),
  /** Both sides of the canvas are in pixels of the QLab stage. */
  canvasWidth: z.int().min(CANVAS_SIDE.min).max(CANVAS_SIDE.max),
  canvasHeight: z.int().min(CANVAS_SIDE.min).max(CANVAS_SIDE.max),
});

export type QlabDisplayStyle = Readonly<z.infer<typeof QlabDisplayStyleSchema>>;

const DEFAULT_STYLE: QlabDisplayStyle = {
  fontFamily: "Helvetica Neue",
  fontSize: 72,
  textColor: "#ffffff",
  horizontalPercent: 50,
  verticalPercent: 50,
  canvasWidth: 1920,
  canvasHeight: 1080,
};

/** Distributes up to three outputs over the height of the canvas. */
export function buildDefaultQlabDisplayStyle(outputIndex: number, outputCount: number): QlabDisplayStyle {
  let rows = [25, 50, 75];
  if (outputCount <= 1) rows = [50];
  else if (outputCount === 2) rows = [25, 75];
  return { ...DEFAULT_STYLE, verticalPercent: rows[outputIndex] ?? DEFAULT_STYLE.verticalPercent };
}

type StyleNumber = Exclude<keyof QlabDisplayStyle, "fontFamily" | "textColor">;

/** Replaces invalid fields by defaults. Returns null if the value isn't an object. */
export function normalizeQlabDisplayStyle(value: unknown): QlabDisplayStyle | null {
  if (!isJsonObject(value)) return null;
  const { textColor } = value;
  const number = (field: StyleNumber, { min, max }: { min: number; max: number }) => {
    const given = value[field];
    const usable = typeof given === "number" && Number.isFinite(given) ? given : DEFAULT_STYLE[field];
    return Math.min(max, Math.max(min, usable));
  };
  return {
    fontFamily: FAMILIES.find((family) => family === value.fontFamily) ?? DEFAULT_STYLE.fontFamily,
    fontSize: number("fontSize", FONT_SIZE),
    textColor:
      typeof textColor === "string" && TEXT_COLOR.test(textColor)
        ? textColor.toLowerCase()
        : DEFAULT_STYLE.textColor,
    horizontalPercent: number("horizontalPercent", PERCENT),
    verticalPercent: number("verticalPercent", PERCENT),
    canvasWidth: number("canvasWidth", CANVAS_SIDE),
    canvasHeight: number("canvasHeight", CANVAS_SIDE),
  };
}

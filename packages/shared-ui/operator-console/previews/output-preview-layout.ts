type Size = { readonly width: number; readonly height: number };

/** An output with at least this aspect ratio is an LED strip. */
export const LED_ASPECT_RATIO_FLOOR = 4;

const USUAL_ASPECT_RATIO = 16 / 9;

/** Returns the largest box with the given aspect ratio that fits into a slot, in px. */
export function containOperatorPreviewAspectRatio(
  slotWidth: number,
  slotHeight: number,
  aspectRatio: number,
): Size {
  const width = Math.max(1, slotWidth);
  const height = Math.max(1, slotHeight);
  const ratio = Number.isFinite(aspectRatio) && aspectRatio > 0 ? aspectRatio : USUAL_ASPECT_RATIO;
  return height * ratio <= width ? { width: height * ratio, height } : { width, height: width / ratio };
}

export type OperatorOutputPreviewLayout = "empty" | "single" | "split" | "stacked" | "focused";

type OutputShape = { readonly sourceWidth: number; readonly sourceHeight: number };

export function resolveOperatorOutputPreviewLayout(
  outputs: readonly OutputShape[],
): OperatorOutputPreviewLayout {
  if (outputs.length <= 2) return (["empty", "single", "split"] as const)[outputs.length] ?? "empty";
  return outputs.every(isLedStrip) ? "stacked" : "focused";
}

function isLedStrip({ sourceWidth, sourceHeight }: OutputShape): boolean {
  return sourceHeight > 0 && sourceWidth / sourceHeight >= LED_ASPECT_RATIO_FLOOR;
}

import {
  calculateProjectionAutoFitFontSize,
  PROJECTION_SETUP_LIMITS,
  type ProjectionSettings,
  resolveOutputCanvas,
} from "@lanternquill/projection-core/settings/output-setup";

/** px of a canvas 1920 px wide. A show's automatic size stays above this, however long its longest caption is. */
export const NATIVE_READABLE_FONT_SIZE = { standard: 50, ledStrip: 40 } as const;

/** px */
const USUAL_CANVAS = { width: 1920, height: 1080 } as const;

/**
 * How many px of an output's canvas make up one px of a usual one. Its captions have to be larger by as much to be
 * read from the same seat. A canvas that is only wider, or only higher, shows a larger picture and not a finer one.
 */
export function canvasFineness(settings: ProjectionSettings): number {
  const canvas = resolveOutputCanvas(settings);
  const widthShare = canvas.width / USUAL_CANVAS.width;
  if (widthShare < 1) return widthShare;
  return Math.max(1, Math.min(widthShare, canvas.height / USUAL_CANVAS.height));
}

export type NativeProjectionAutoFitResult = {
  readonly fontSizePx: number;
  readonly rawFontSizePx: number;
  /** The longest cue needs a smaller size than a readable one, by an estimate that is on the safe side. */
  readonly requiresCueEdit: boolean;
};

/** The automatic font size as it is applied to an output. */
export function calculateNativeProjectionAutoFit(
  settings: ProjectionSettings,
  longestCueVisualUnits: number,
): NativeProjectionAutoFitResult {
  const { preset } = settings;
  const { min, max } = PROJECTION_SETUP_LIMITS.fontSizePx;
  const fineness = canvasFineness(settings);
  // Worked out for a canvas of the usual fineness, since the largest automatic size is meant for that.
  const scale = Math.max(1, fineness);
  const canvas = resolveOutputCanvas(settings);
  const usualFontSizePx = calculateProjectionAutoFitFontSize({
    outputProfile: preset.outputProfile,
    lineHeight: preset.lineHeight,
    maxLines: preset.maxLines,
    maxWidthPercent: preset.maxWidthPercent,
    safeAreaPercent: preset.safeAreaPercent,
    customScreenWidth: String(canvas.width / scale),
    customScreenHeight: String(canvas.height / scale),
    longestCueVisualUnits,
  });
  const rawFontSizePx = Math.min(max, Math.floor(usualFontSizePx * scale));
  const { standard, ledStrip } = NATIVE_READABLE_FONT_SIZE;
  const usualFloor = preset.outputProfile === "led-strip" ? ledStrip : standard;
  const floor = Math.min(max, Math.max(min, Math.floor(usualFloor * fineness)));
  return {
    fontSizePx: Math.max(rawFontSizePx, floor),
    rawFontSizePx,
    requiresCueEdit: rawFontSizePx < floor,
  };
}

import {
  calculateProjectionAutoFitFontSize,
  PROJECTION_SETUP_LIMITS,
  type ProjectionSettings,
  resolveOutputCanvas,
} from "@lanternquill/projection-core/settings/output-setup";

/**
 * Minimum automatic font size, in px of a canvas that is 1920 px wide. It applies however long the longest caption is.
 */
export const NATIVE_READABLE_FONT_SIZE = { standard: 50, ledStrip: 40 } as const;

/** In px. */
const USUAL_CANVAS = { width: 1920, height: 1080 } as const;

/**
 * Returns how many px of an output's canvas correspond to one px of a standard canvas. The captions must be larger by
 * this factor to be readable from the same seat. If the canvas is larger in only one direction, the factor stays 1,
 * because the picture gets larger instead of finer.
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
  /** Whether the longest cue would need a size that is too small to read. The estimate is conservative. */
  readonly requiresCueEdit: boolean;
};

/** Calculates the automatic font size that is applied to an output. */
export function calculateNativeProjectionAutoFit(
  settings: ProjectionSettings,
  longestCueVisualUnits: number,
): NativeProjectionAutoFitResult {
  const { preset } = settings;
  const { min, max } = PROJECTION_SETUP_LIMITS.fontSizePx;
  const fineness = canvasFineness(settings);
  // Calculated for a canvas of standard resolution, because the maximum automatic size refers to that.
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

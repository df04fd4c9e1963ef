import { captionArea } from "@lanternquill/projection-core/display/style-vars";
import {
  calculateProjectionAutoFitFontSize,
  PROJECTION_SETUP_LIMITS,
  type ProjectionSettings,
  resolveOutputCanvas,
  SAFE_MODE_MAX_LINES,
} from "@lanternquill/projection-core/settings/output-setup";

/** Font sizes, in px of a standard canvas, that the audience can read from every seat. */
export const NATIVE_READABLE_FONT_SIZE = { standard: 50, ledStrip: 40 } as const;

/** In px. */
const USUAL_CANVAS = { width: 1920, height: 1080 } as const;

/**
 * Returns how many px of a custom canvas correspond to one px of a standard canvas. Captions that differ by this factor
 * are equally readable from the same seat. If the canvas is larger in only one direction, the factor stays 1, because
 * the picture gets larger instead of finer.
 */
export function canvasFineness(settings: ProjectionSettings): number {
  if (settings.preset.outputProfile !== "custom") return 1;
  const { width, height } = resolveOutputCanvas(settings);
  const widthShare = width / USUAL_CANVAS.width;
  return widthShare < 1 ? widthShare : Math.max(1, Math.min(widthShare, height / USUAL_CANVAS.height));
}

/** Returns the minimum automatic font size of an output, in px. It applies however long the longest caption is. */
export function readableFontSize(settings: ProjectionSettings): number {
  const { preset } = settings;
  const { min, max } = PROJECTION_SETUP_LIMITS.fontSizePx;
  const { standard, ledStrip } = NATIVE_READABLE_FONT_SIZE;
  const readablePx = (preset.outputProfile === "led-strip" ? ledStrip : standard) * canvasFineness(settings);
  // On a very low canvas, two lines of that size wouldn't fit.
  const { heightPx } = captionArea(preset, resolveOutputCanvas(settings));
  const twoLinesPx = heightPx / (SAFE_MODE_MAX_LINES * preset.lineHeight);
  return Math.min(max, Math.max(min, Math.floor(Math.min(readablePx, twoLinesPx))));
}

export type NativeProjectionAutoFitResult = {
  readonly fontSizePx: number;
  readonly rawFontSizePx: number;
  /** Whether the longest cue would probably need a size that is too small to read. */
  readonly requiresCueEdit: boolean;
};

/** Calculates the automatic font size that is applied to an output. */
export function calculateNativeProjectionAutoFit(
  settings: ProjectionSettings,
  longestCueVisualUnits: number,
): NativeProjectionAutoFitResult {
  const { preset, setup } = settings;
  const canvas = resolveOutputCanvas(settings);
  // Fine canvases are calculated in standard resolution, because the maximum automatic size refers to that.
  const scale = Math.max(1, canvasFineness(settings));
  const usualFontSizePx = calculateProjectionAutoFitFontSize({
    outputProfile: preset.outputProfile,
    lineHeight: preset.lineHeight,
    maxLines: setup.bestModeEnabled ? SAFE_MODE_MAX_LINES : preset.maxLines,
    maxWidthPercent: preset.maxWidthPercent,
    safeAreaPercent: preset.safeAreaPercent,
    customScreenWidth: String(canvas.width / scale),
    customScreenHeight: String(canvas.height / scale),
    longestCueVisualUnits,
  });
  const { max } = PROJECTION_SETUP_LIMITS.fontSizePx;
  const rawFontSizePx = Math.min(max, Math.floor(usualFontSizePx * scale));
  const readablePx = readableFontSize(settings);
  return {
    fontSizePx: Math.max(rawFontSizePx, readablePx),
    rawFontSizePx,
    requiresCueEdit: rawFontSizePx < readablePx,
  };
}

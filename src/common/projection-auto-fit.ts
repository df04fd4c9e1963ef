import {
  calculateProjectionAutoFitFontSize,
  type ProjectionSettings,
} from "@lanternquill/projection-core/settings/output-setup";

/** px. No automatic size goes below this: a caption that nobody can read is worse than one cut off. */
export const NATIVE_READABLE_FONT_SIZE = { standard: 50, ledStrip: 40 } as const;

export function nativeReadableFontSize(outputProfile: string): number {
  return outputProfile === "led-strip"
    ? NATIVE_READABLE_FONT_SIZE.ledStrip
    : NATIVE_READABLE_FONT_SIZE.standard;
}

export type NativeProjectionAutoFitResult = {
  readonly fontSizePx: number;
  readonly rawFontSizePx: number;
  /** The longest cue does not fit at a readable size: its text must be split. */
  readonly requiresCueEdit: boolean;
};

/** The automatic font size as it is applied to an output. */
export function calculateNativeProjectionAutoFit(
  { preset, setup }: ProjectionSettings,
  longestCueVisualUnits: number,
): NativeProjectionAutoFitResult {
  const rawFontSizePx = calculateProjectionAutoFitFontSize({
    outputProfile: preset.outputProfile,
    lineHeight: preset.lineHeight,
    maxLines: preset.maxLines,
    maxWidthPercent: preset.maxWidthPercent,
    safeAreaPercent: preset.safeAreaPercent,
    customScreenWidth: setup.customScreenWidth,
    customScreenHeight: setup.customScreenHeight,
    longestCueVisualUnits,
  });
  const floor = nativeReadableFontSize(preset.outputProfile);
  return {
    fontSizePx: Math.max(rawFontSizePx, floor),
    rawFontSizePx,
    requiresCueEdit: rawFontSizePx < floor,
  };
}

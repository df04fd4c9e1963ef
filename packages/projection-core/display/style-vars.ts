import type { ProjectionRendererModel, ProjectionRendererVisual } from "./renderer-model";
import type { ProjectionSurfaceSize } from "./surface-geometry";

/**
 * Custom properties for the caption style sheet, and the font family. The family is free text from a preset file, so
 * only set it as a single property, never as part of a style text.
 */
export type ProjectionRendererStyleVars = {
  readonly "--projection-v1-bg": string;
  readonly "--projection-v1-fg": string;
  readonly "--projection-v1-font-size": string;
  readonly "--projection-v1-previous-font-size": string;
  readonly "--projection-v1-role-font-size": string;
  readonly "--projection-v1-standby-font-size": string;
  readonly "--projection-v1-font-weight": string;
  readonly "--projection-v1-line-height": string;
  readonly "--projection-v1-safe-area": string;
  readonly "--projection-v1-max-width": string;
  readonly "--projection-v1-max-lines": string;
  readonly fontFamily: string;
};

/** Style of captions that are laid out directly in the window, with lengths relative to its size. */
export function buildProjectionRendererStyleVars({
  visual,
}: Pick<ProjectionRendererModel, "visual">): ProjectionRendererStyleVars {
  const { fontSizePx } = visual;
  return {
    "--projection-v1-bg": visual.backgroundColor,
    "--projection-v1-fg": visual.textColor,
    "--projection-v1-font-size": `${fontSizePx}px`,
    // Multiplied by integers first, because 58 × 0.7 is 40.599999999999994.
    "--projection-v1-previous-font-size": `${Math.max(1, Math.round((fontSizePx * 86) / 100))}px`,
    "--projection-v1-role-font-size": `${Math.round(fontSizePx * 520) / 1000}px`,
    "--projection-v1-standby-font-size": `${Math.round(fontSizePx * 700) / 1000}px`,
    "--projection-v1-font-weight": String(visual.fontWeight),
    "--projection-v1-line-height": String(visual.lineHeight),
    "--projection-v1-safe-area": `${visual.safeAreaPercent}vmin`,
    "--projection-v1-max-width": `${visual.maxWidthPercent}vw`,
    "--projection-v1-max-lines": String(visual.maxLines),
    fontFamily: visual.fontFamily,
  };
}

/** Style of captions that are laid out on the reference canvas in px, and scaled with it. */
export function buildProjectionSourceCanvasStyleVars(
  model: Pick<ProjectionRendererModel, "visual">,
  source: ProjectionSurfaceSize,
): ProjectionRendererStyleVars {
  const { safeAreaPx, maxWidthPx } = captionArea(model.visual, source);
  return {
    ...buildProjectionRendererStyleVars(model),
    "--projection-v1-safe-area": `${safeAreaPx}px`,
    "--projection-v1-max-width": `${maxWidthPx}px`,
  };
}

/** Returns the area of the captions on the reference canvas. */
export function captionArea(
  { safeAreaPercent, maxWidthPercent }: Pick<ProjectionRendererVisual, "safeAreaPercent" | "maxWidthPercent">,
  { width, height }: ProjectionSurfaceSize,
) {
  const safeAreaPx = Math.min(width, height) * (safeAreaPercent / 100);
  const maxWidthPx = width * (maxWidthPercent / 100);
  return {
    /** Margin on each side of the canvas. */
    safeAreaPx,
    maxWidthPx,
    /** Maximum width of a line. */
    widthPx: Math.min(maxWidthPx, width - 2 * safeAreaPx),
    heightPx: height - 2 * safeAreaPx,
  };
}

/*
 * Calculates how the reference canvas fits into a window and whether drawn text stays within its
 * safe area. One scale calculation serves both the layout and the description of the canvas, and
 * its result 0 marks unusable sizes, which each of them translates in its own way. The fit check
 * is separate and works on measurements that the caller has already taken. Nothing here keeps
 * state or touches the page.
 */
import type { ProjectionRendererMode } from "./renderer-model";

export type ProjectionSurfaceSize = { readonly width: number; readonly height: number };

/** Position of the reference canvas in a window. `left` and `top` refer to its centre. */
export type ProjectionSourceCanvasLayout = ProjectionSurfaceSize & {
  readonly left: number;
  readonly top: number;
  /**
   * Still to be applied to `width` and `height`, which are those of the unscaled canvas.
   */
  readonly scale: number;
};

/** Returns the scale at which the source fits completely into the preview, or 0 if a size is invalid. */
export function calculateProjectionPreviewScale(sizes: {
  readonly previewWidth: number;
  readonly previewHeight: number;
  readonly sourceWidth: number;
  readonly sourceHeight: number;
}): number {
  const { previewWidth, previewHeight, sourceWidth, sourceHeight } = sizes;
  // Checked before dividing, since a source length of 0 would otherwise give Infinity or NaN.
  const isUsable = [previewWidth, previewHeight, sourceWidth, sourceHeight].every(
    (length) => Number.isFinite(length) && length > 0,
  );
  // The smaller ratio keeps both sides visible. A 1600 × 1000 source in an 800 × 800 preview gets
  // min(0.5, 0.8) = 0.5 and is drawn 800 × 500.
  return isUsable ? Math.min(previewWidth / sourceWidth, previewHeight / sourceHeight) : 0;
}

/**
 * Returns the layout that centres the canvas in the window, or null if one of the four lengths is
 * not a positive finite number.
 */
export function calculateProjectionSourceCanvasLayout({
  viewportWidth,
  viewportHeight,
  sourceWidth,
  sourceHeight,
}: {
  readonly viewportWidth: number;
  readonly viewportHeight: number;
  readonly sourceWidth: number;
  readonly sourceHeight: number;
}): ProjectionSourceCanvasLayout | null {
  const scale = calculateProjectionPreviewScale({
    previewWidth: viewportWidth,
    previewHeight: viewportHeight,
    sourceWidth,
    sourceHeight,
  });
  if (scale === 0) return null;
  return {
    width: sourceWidth,
    height: sourceHeight,
    left: viewportWidth / 2,
    top: viewportHeight / 2,
    scale,
  };
}

export type ProjectionCanvasDescription = {
  readonly dimensions: string;
  /**
   * Null if no window was given, 0 if a size is unusable.
   */
  readonly scale: number | null;
  readonly percent: string | null;
};

export function describeProjectionCanvas(
  source: ProjectionSurfaceSize,
  viewport?: ProjectionSurfaceSize | null,
): ProjectionCanvasDescription {
  const scale = viewport
    ? calculateProjectionPreviewScale({
        previewWidth: viewport.width,
        previewHeight: viewport.height,
        sourceWidth: source.width,
        sourceHeight: source.height,
      })
    : null;
  // The percentage is rounded to one decimal: 0.6667 becomes 667 / 10, or 66.7. A scale of 0 is
  // falsy like null, so no "0%" appears.
  return {
    dimensions: `${source.width} × ${source.height} px`,
    scale,
    percent: scale ? `${Math.round(scale * 1000) / 10}%` : null,
  };
}

type Edges = {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
};

/**
 * A scroll size above the client size means that the element's content is larger than its visible
 * box.
 */
type ScrollSizes = {
  readonly scrollWidth: number;
  readonly clientWidth: number;
  readonly scrollHeight: number;
  readonly clientHeight: number;
};

/** In px of the window. */
export type ProjectionViewportMeasurements = {
  readonly safe: Edges;
  readonly content: Edges & ScrollSizes;
  /** The visible caption and standby texts. */
  readonly textBlocks: readonly ScrollSizes[];
};

export type ProjectionViewportFit = "fit" | "overflow";

/** Checks whether the drawn text is inside the safe area. */
export function evaluateProjectionViewportFit({
  mode,
  fontSizePx,
  tolerancePx,
  measurements: { safe, content, textBlocks },
}: {
  readonly mode: ProjectionRendererMode;
  readonly fontSizePx?: number | undefined;
  /**
   * Replaces the tolerance derived from the font size, even if it is 0.
   */
  readonly tolerancePx?: number | undefined;
  readonly measurements: ProjectionViewportMeasurements;
}): ProjectionViewportFit {
  // No caption is shown in these modes, so the measurements don't matter. Standby and test card
  // are checked like a cue.
  if (mode === "blackout" || mode === "empty") return "fit";
  const tolerance = tolerancePx ?? defaultTolerancePx(fontSizePx);
  const isOutside =
    content.left < safe.left - tolerance ||
    content.top < safe.top - tolerance ||
    content.right > safe.right + tolerance ||
    content.bottom > safe.bottom + tolerance;
  // Needed besides the edges, because an element can lie inside the safe area and still cut off
  // its own text.
  const isCutOff = [content, ...textBlocks].some(
    (block) =>
      block.scrollWidth > block.clientWidth + tolerance ||
      block.scrollHeight > block.clientHeight + tolerance,
  );
  return isOutside || isCutOff ? "overflow" : "fit";
}

// Line boxes of some fonts exceed the area by a share of the font size, although every letter is inside.
function defaultTolerancePx(fontSizePx: number | undefined): number {
  // The share exceeds the minimum of 8 px from fonts above 50 px: 100 px gives 16. An unknown or
  // non-finite size gets the minimum.
  return fontSizePx !== undefined && Number.isFinite(fontSizePx) ? Math.max(8, fontSizePx * 0.16) : 8;
}

import {
  type ProjectionOutputShape,
  resolveProjectionOutputDimensions,
} from "@lanternquill/projection-core/settings/output-profile";

/** The longest side of a reference canvas, in pixels, that a projection window can be told to draw. */
const MAX_SIDE_PX = 16_384;

/**
 * The reference canvas on which an output is laid out. Stored settings may name a custom side that no window
 * can draw; the output then takes the size of its profile, so that its picture never stops.
 */
export function resolveOutputCanvas(shape: ProjectionOutputShape): {
  readonly width: number;
  readonly height: number;
} {
  const canvas = resolveProjectionOutputDimensions(shape);
  if (Math.max(canvas.width, canvas.height) <= MAX_SIDE_PX) return canvas;
  return resolveProjectionOutputDimensions({ ...shape, customScreenWidth: "", customScreenHeight: "" });
}

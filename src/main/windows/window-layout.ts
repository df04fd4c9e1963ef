/** In pixels of the desktop that all displays share. */
export type WindowBounds = {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
};

/** Last bounds of a window, and the work area of its display at that time. */
export type RememberedWindowLayout = { readonly bounds: WindowBounds; readonly workArea: WindowBounds };

export type WindowMoveDirection = "left" | "right" | "up" | "down";

export const DEFAULT_ASPECT_RATIO = 16 / 9;
export const DEFAULT_WORK_AREA_COVERAGE = 0.82;
/** In pixels. */
export const PROJECTION_WINDOW_MOVE_STEP = 48;

const MOVES: Readonly<Record<WindowMoveDirection, readonly [x: number, y: number]>> = {
  left: [-PROJECTION_WINDOW_MOVE_STEP, 0],
  right: [PROJECTION_WINDOW_MOVE_STEP, 0],
  up: [0, -PROJECTION_WINDOW_MOVE_STEP],
  down: [0, PROJECTION_WINDOW_MOVE_STEP],
};

function isPositive(value: number): boolean {
  return Number.isFinite(value) && value > 0;
}

/** Moves a range into an area. If it is longer than the area, it starts where the area does. */
function clampStart(start: number, length: number, areaStart: number, areaLength: number): number {
  return Math.max(areaStart, Math.min(start, areaStart + areaLength - length));
}

/** Whether the centre of the window is in the area. */
export function isWindowIn(area: WindowBounds, { x, y, width, height }: WindowBounds): boolean {
  const [middleX, middleY] = [x + width / 2 - area.x, y + height / 2 - area.y];
  return middleX >= 0 && middleX < area.width && middleY >= 0 && middleY < area.height;
}

export function resolveProjectionWindowAspectRatio({
  width,
  height,
}: {
  readonly width: number;
  readonly height: number;
}): number {
  return isPositive(width) && isPositive(height) ? width / height : DEFAULT_ASPECT_RATIO;
}

/** Largest centred window with this aspect ratio that covers at most `coverage` of the area's width and height. */
export function fitProjectionWindowBounds(
  workArea: WindowBounds,
  aspectRatio: number,
  coverage: number = DEFAULT_WORK_AREA_COVERAGE,
): WindowBounds {
  const ratio = isPositive(aspectRatio) ? aspectRatio : DEFAULT_ASPECT_RATIO;
  const share = isPositive(coverage) && coverage <= 1 ? coverage : DEFAULT_WORK_AREA_COVERAGE;
  const availableWidth = Math.max(1, Math.floor(workArea.width * share));
  const availableHeight = Math.max(1, Math.floor(workArea.height * share));
  const isWidthBound = availableWidth / ratio <= availableHeight;
  const width = isWidthBound ? availableWidth : Math.floor(availableHeight * ratio);
  const height = isWidthBound ? Math.floor(availableWidth / ratio) : availableHeight;
  return {
    x: workArea.x + Math.floor((workArea.width - width) / 2),
    y: workArea.y + Math.floor((workArea.height - height) / 2),
    width: Math.max(1, width),
    height: Math.max(1, height),
  };
}

/**
 * Returns a window's earlier place on a work area that may have changed. The window is made smaller if necessary, but
 * never larger. Its height follows from its width and the aspect ratio.
 */
export function restoreProjectionWindowBounds(
  remembered: RememberedWindowLayout,
  workArea: WindowBounds,
  aspectRatio: number,
): WindowBounds {
  const { bounds, workArea: oldArea } = remembered;
  const ratio = isPositive(aspectRatio) ? aspectRatio : DEFAULT_ASPECT_RATIO;
  const scale = Math.min(1, workArea.width / oldArea.width, workArea.height / oldArea.height);
  const fittingWidth = Math.min(bounds.width * scale, workArea.width, workArea.height * ratio);
  const width = Math.max(1, Math.floor(fittingWidth));
  const height = Math.max(1, Math.floor(width / ratio));
  const x = workArea.x + (bounds.x - oldArea.x) * scale;
  const y = workArea.y + (bounds.y - oldArea.y) * scale;
  return {
    x: Math.round(clampStart(x, width, workArea.x, workArea.width)),
    y: Math.round(clampStart(y, height, workArea.y, workArea.height)),
    width,
    height,
  };
}

export function nudgeProjectionWindowBounds(
  bounds: WindowBounds,
  workArea: WindowBounds,
  direction: WindowMoveDirection,
): WindowBounds {
  const [moveX, moveY] = MOVES[direction];
  const clampX = (x: number) => clampStart(x, bounds.width, workArea.x, workArea.width);
  const clampY = (y: number) => clampStart(y, bounds.height, workArea.y, workArea.height);
  // If the window is partly outside, it is moved to the edge first, so that every step is visible.
  return { ...bounds, x: clampX(clampX(bounds.x) + moveX), y: clampY(clampY(bounds.y) + moveY) };
}

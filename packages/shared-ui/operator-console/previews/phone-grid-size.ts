import type { OperatorPhoneOrientation } from "../console-records";

// px
type Size = { readonly width: number; readonly height: number };

export const PHONE_SIZE: Readonly<Record<OperatorPhoneOrientation, Size>> = {
  horizontal: { width: 476.35, height: 218.86 },
  vertical: { width: 218.86, height: 476.35 },
};

export const GRID_GAP = 24;

/** Limits the number of phones to 1 to 3. */
export function shownPhoneCount(count: number): number {
  return Math.min(3, Math.max(1, count));
}

/** Size of the grid with unscaled phones and their gaps. Three phones in landscape are arranged as one above two. */
export function naturalGridSize(orientation: OperatorPhoneOrientation, count: number): Size {
  const phones = shownPhoneCount(count);
  const { width, height } = PHONE_SIZE[orientation];
  const [columns, rows] = orientation === "vertical" ? [phones, 1] : phones === 3 ? [2, 2] : [1, phones];
  return {
    width: columns * width + (columns - 1) * GRID_GAP,
    height: rows * height + (rows - 1) * GRID_GAP,
  };
}

/** Scale at which the phones fit the area, at most 1. A side with length 0 is ignored. */
export function phoneGridScale(natural: Size, area: Size): number {
  const scale = Math.min(1, area.width / natural.width || 1, area.height / natural.height || 1);
  return Number.isFinite(scale) && scale > 0 ? scale : 1;
}

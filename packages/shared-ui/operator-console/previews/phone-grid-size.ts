import type { OperatorPhoneOrientation } from "../console-records";

// All in px.
type Size = { readonly width: number; readonly height: number };

export const PHONE_SIZE: Readonly<Record<OperatorPhoneOrientation, Size>> = {
  horizontal: { width: 476.35, height: 218.86 },
  vertical: { width: 218.86, height: 476.35 },
};

export const GRID_GAP = 24;

/** One to three phones are shown, whatever is asked for. */
export function shownPhoneCount(count: number): number {
  return Math.min(3, Math.max(1, count));
}

/** The phones in their full size, with the gaps between them. Three in landscape stand as one above two. */
export function naturalGridSize(orientation: OperatorPhoneOrientation, count: number): Size {
  const phones = shownPhoneCount(count);
  const { width, height } = PHONE_SIZE[orientation];
  const [columns, rows] = orientation === "vertical" ? [phones, 1] : phones === 3 ? [2, 2] : [1, phones];
  return {
    width: columns * width + (columns - 1) * GRID_GAP,
    height: rows * height + (rows - 1) * GRID_GAP,
  };
}

/** How much the phones shrink to fit. They never grow, and a side without a length sets no limit. */
export function phoneGridScale(natural: Size, area: Size): number {
  const scale = Math.min(1, area.width / natural.width || 1, area.height / natural.height || 1);
  return Number.isFinite(scale) && scale > 0 ? scale : 1;
}

import type { DisplaySummary } from "../../common/contract/controller-snapshot";
import type { Display, Displays, Rectangle } from "../../shell/contract";

// The bounds that the controller snapshot sets. More displays or longer names must not stop every push.
const MAX_DISPLAYS = 16;
const MAX_LABEL_LENGTH = 256;

interface DisplaySummaryOptions {
  /** Whether an output is open there. */
  readonly isInUse: (displayId: string) => boolean;
  /** The word for a display whose own label is blank. Its position from 1 follows it. */
  readonly unnamed: () => string;
}

export function listDisplaySummaries(
  displays: Displays,
  { isInUse, unnamed }: DisplaySummaryOptions,
): readonly DisplaySummary[] {
  const primary = displays.primary();
  return withoutMirrors(displays.list(), ({ id }) => isInUse(String(id)))
    .slice(0, MAX_DISPLAYS)
    .map(({ id, isInternal, label, bounds: { x, y }, resolution }, index) => ({
      id: String(id),
      internal: isInternal,
      label: (label.trim() || `${unnamed()} ${index + 1}`).slice(0, MAX_LABEL_LENGTH),
      primary: id === primary.id,
      // The operator copies this size into a canvas.
      bounds: { x, y, ...resolution },
    }));
}

/** Of the displays that show the same picture, those in use or else the first: a second output would hide another. */
function withoutMirrors(
  displays: readonly Display[],
  isInUse: (display: Display) => boolean,
): readonly Display[] {
  return displays.filter((display) => {
    const same = displays.filter(({ bounds }) => isSameArea(bounds, display.bounds));
    return same.some(isInUse) ? isInUse(display) : same[0] === display;
  });
}

function isSameArea(a: Rectangle, b: Rectangle): boolean {
  return a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
}

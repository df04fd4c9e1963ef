import type { DisplaySummary } from "../../common/contract/controller-snapshot";
import type { Displays } from "../../shell/contract";

// The bounds that the controller snapshot sets. More displays or longer names must not stop every push.
const MAX_DISPLAYS = 16;
const MAX_LABEL_LENGTH = 256;

/** `unnamed` gives the word for a display whose own label is blank; its position from 1 follows it. */
export function listDisplaySummaries(displays: Displays, unnamed: () => string): readonly DisplaySummary[] {
  const primary = displays.primary();
  return displays
    .list()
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

import type { QlabPlacementStatus } from "../../../../common/qlab/authoring-records";
import type { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";

export type PlacementState = QlabPlacementStatus["rows"][number]["state"];

/** The show's captions in a workspace. */
export type Placement = {
  /** State of each caption by its stable key. */
  readonly states: ReadonlyMap<string, PlacementState>;
  readonly counts: Readonly<Record<PlacementState, number>>;
  /** Whether the workspace can be changed. */
  readonly editable: boolean;
  /** Whether GOs of these captions can move the show. Their texts may be current even if not. */
  readonly canLead: boolean;
};

export function summarizePlacement(
  { rows, removedCount = 0, editable }: QlabPlacementStatus,
  canLead: boolean,
): Placement {
  // Cues whose captions were removed from the show need an update, too.
  const counts = { missing: 0, current: 0, outdated: removedCount, duplicate: 0 };
  for (const { state } of rows) counts[state] += 1;
  return { states: new Map(rows.map((row) => [row.stableCueKey, row.state])), counts, editable, canLead };
}

/** Duplicates have to be resolved in QLab first. */
export function needsUpdate({ counts, canLead }: Placement): boolean {
  return counts.outdated > 0 || (!canLead && counts.current > 0 && counts.duplicate === 0);
}

export function isUpToDate({ counts, canLead }: Placement): boolean {
  return canLead && counts.current > 0 && counts.outdated + counts.missing + counts.duplicate === 0;
}

/** Divides the captions into those in QLab and new ones. Duplicates and unchecked captions are in neither list. */
export function splitByPlacement(keys: Iterable<string>, placement: Placement | null) {
  const placedKeys: string[] = [];
  const newKeys: string[] = [];
  for (const key of keys) {
    const state = placement?.states.get(key);
    if (state === "missing") newKeys.push(key);
    else if (state === "current" || state === "outdated") placedKeys.push(key);
  }
  return { placedKeys, newKeys };
}

export type PillTone = "ok" | "warn" | "new";

/** Returns null for a caption that wasn't checked yet. */
export function statusLabel(
  copy: ReturnType<typeof qlabPageCopy>,
  state: PlacementState | undefined,
): { readonly label: string; readonly tone: PillTone } | null {
  switch (state) {
    case "current":
      return { label: copy.statusCurrent, tone: "ok" };
    case "outdated":
      return { label: copy.statusOutdated, tone: "warn" };
    case "duplicate":
      return { label: copy.statusDuplicate, tone: "warn" };
    case "missing":
      return { label: copy.statusMissing, tone: "new" };
    default:
      return null;
  }
}

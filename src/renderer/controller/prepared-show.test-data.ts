import { cachedPackage, controllerSnapshot } from "../../../tests/builders/snapshots";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CueSearchResult } from "../../common/contract/cue-search";

/** Changes to a snapshot. Its records keep the fields that the change lacks, but records inside them are replaced. */
export type SnapshotChange = {
  readonly [Key in keyof DodazezevSnapshot]?: DodazezevSnapshot[Key] extends readonly unknown[]
    ? DodazezevSnapshot[Key]
    : Partial<DodazezevSnapshot[Key]>;
};

export function changed(snapshot: DodazezevSnapshot, change: SnapshotChange): DodazezevSnapshot {
  const parts = Object.entries(change).map(([key, part]) => {
    const old = snapshot[key as keyof DodazezevSnapshot];
    const isRecord = typeof old === "object" && !Array.isArray(old) && part !== null;
    return [key, isRecord ? { ...old, ...(part as object) } : part];
  });
  return { ...snapshot, ...Object.fromEntries(parts) };
}

/** Snapshot of an open show with 250 cues that is unlocked without the cloud and not live yet. */
export function preparedShow(change: SnapshotChange = {}): DodazezevSnapshot {
  const snapshot = controllerSnapshot();
  const prepared = changed(snapshot, {
    locale: "en",
    phase: "package_ready",
    dozAccess: "offline_resume",
    package: { cueCount: 250 },
    cachedPackages: [{ ...cachedPackage(), cueCount: 250 }],
    projection: { cueContext: { count: 250, currentIndex: 0, previous: null, current: null, next: null } },
    cloudStatus: "signed_out",
    phoneControl: { status: "disconnected" },
  });
  return changed(prepared, change);
}

export function liveAt(currentIndex: number, snapshot = preparedShow()): DodazezevSnapshot {
  const { cueContext } = snapshot.projection;
  return changed(snapshot, {
    phase: "live",
    projection: { cueContext: { ...cueContext, currentIndex } },
  });
}

/** Returns a cue. Every fifth one is a stage direction. */
export function cue(sequence: number): CueSearchResult {
  return {
    lineId: `line-${sequence}`,
    sequence,
    cueNumber: null,
    roleLabel: "BERNARDO",
    text: `Cue ${sequence + 1}`,
    language: "en",
    isStageDirection: sequence % 5 === 4,
    isAccessibilityCaption: false,
  };
}

export function cuesFrom(offset: number, limit: number, count = 250): readonly CueSearchResult[] {
  const length = Math.max(0, Math.min(limit, count - offset));
  return Array.from({ length }, (_, position) => cue(offset + position));
}

import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { isSameJson } from "@lanternquill/projection-core/validation/json-values";
import { isSameShow } from "../same-show";
import type { VerifiedShowPackage } from "./verified-show-package";

/** The parts of a package that are compared for a content update. */
export type PackageContent = Pick<VerifiedShowPackage, "manifest" | "cues">;

/** Counts the cues that a newer package changes. Returns null if it belongs to another show. */
export function countContentPackageChanges(previous: PackageContent, next: PackageContent): number | null {
  if (!isSameDeployment(previous, next) || next.cues.cues.length === 0) return null;
  const remaining = new Map(previous.cues.cues.map((cue) => [cue.lineId, cue]));
  let changes = 0;
  for (const cue of next.cues.cues) {
    const before = remaining.get(cue.lineId);
    if (!before || !isSameCue(before, cue)) changes += 1;
    remaining.delete(cue.lineId);
  }
  return changes + remaining.size;
}

/**
 * Returns the index at which a show continues in the newer package: the same line or, if that was removed, the last
 * one before it.
 */
export function remapContentCue(previous: PackageContent, next: PackageContent, index: number): number {
  const nextIndexes = new Map(next.cues.cues.map((cue, nextIndex) => [cue.lineId, nextIndex]));
  for (let at = Math.min(index, previous.cues.cues.length - 1); at >= 0; at -= 1) {
    const lineId = previous.cues.cues[at]?.lineId;
    const nextIndex = lineId === undefined ? undefined : nextIndexes.get(lineId);
    if (nextIndex !== undefined) return nextIndex;
  }
  return 0;
}

export function isSameDeployment(previous: PackageContent, next: PackageContent): boolean {
  const before = previous.manifest.source;
  const after = next.manifest.source;
  return isSameShow(before, after) && before.jobId === after.jobId;
}

// Ignores the revision, because it differs in every cue.
function isSameCue(before: ShowPackageCueV1, after: ShowPackageCueV1): boolean {
  return isSameJson({ ...before, sourceRevisionId: after.sourceRevisionId }, after);
}

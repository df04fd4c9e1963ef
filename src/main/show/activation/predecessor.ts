import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { isSameShow } from "../../packages/same-show";
import type { PresetOwner } from "../../projection/preset-record";
import type { ShowState } from "../show-state";

/**
 * Finds the copy of the show whose settings a new package inherits: the one of the same deployment, otherwise the open
 * one, otherwise the newest. It may have expired.
 */
export function findPredecessor(
  { activePackage, cachedPackages }: Pick<ShowState, "activePackage" | "cachedPackages">,
  { source }: Pick<ShowPackageManifestV1, "source">,
): PresetOwner | null {
  const cached = cachedPackages
    .filter(({ projectId, showId }) => projectId === source.projectId && showId === source.showId)
    .map(({ packageId, jobId, revisionId }) => ({ packageId, source: { ...source, jobId, revisionId } }));
  const open = activePackage?.verified.manifest;
  const copies = open && isSameShow(open.source, source) ? [...cached, open] : cached;
  return copies.findLast((copy) => copy.source.jobId === source.jobId) ?? copies.at(-1) ?? null;
}

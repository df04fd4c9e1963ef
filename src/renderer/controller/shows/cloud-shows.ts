import type { CloudPackages } from "../../../common/contract/cloud-packages";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";

export type CloudPackageRow = CloudPackages["packages"][number];
export type UndeployedProject = CloudPackages["unavailableProjects"][number];

/** Returns the newest package of each project, in the order in which the projects first appear. */
export function resolveCurrentCloudPackages(
  packages: readonly CloudPackageRow[],
): readonly CloudPackageRow[] {
  const current = new Map<string, CloudPackageRow>();
  for (const item of packages) {
    const other = current.get(item.projectId);
    if (!other || isNewer(item, other)) current.set(item.projectId, item);
  }
  return [...current.values()];
}

function isNewer(item: CloudPackageRow, other: CloudPackageRow): boolean {
  const time = timeOf(item);
  const otherTime = timeOf(other) ?? Number.NEGATIVE_INFINITY;
  if (time === null) return false;
  return time > otherTime || (time === otherTime && item.jobId > other.jobId);
}

function timeOf({ readyAt, updatedAt }: CloudPackageRow): number | null {
  const time = Date.parse(readyAt ?? updatedAt ?? "");
  return Number.isNaN(time) ? null : time;
}

/** Finds the local copy of a show in the cloud: the same package, otherwise the newest one of its project. */
export function resolveCachedCloudPackage(
  copies: readonly CachedPackageSummary[],
  { jobId, projectId }: CloudPackageRow,
): CachedPackageSummary | null {
  const ofProject = copies.filter((copy) => copy.projectId === projectId);
  return ofProject.find((copy) => copy.jobId === jobId) ?? ofProject[0] ?? null;
}

/** Whether the copy is exactly the package that the cloud offers now. */
export function isSameRevision(copy: CachedPackageSummary, item: CloudPackageRow): boolean {
  return (
    copy.projectId === item.projectId &&
    copy.jobId === item.jobId &&
    // Compares the times, because the same time can be written in different ways.
    Date.parse(copy.notAfter) === Date.parse(item.notAfter) &&
    (!item.sourceRevisionId || item.sourceRevisionId === copy.revisionId)
  );
}

/** Returns the projects that have nothing to download and no copy on this computer. */
export function resolveUndeployedProjects(
  { cloudPackages }: DodazezevSnapshot,
  copies: readonly CachedPackageSummary[],
): readonly UndeployedProject[] {
  return cloudPackages.unavailableProjects.filter(
    ({ projectId, projectStatus }) =>
      projectStatus !== "archived" && !copies.some((copy) => copy.projectId === projectId),
  );
}

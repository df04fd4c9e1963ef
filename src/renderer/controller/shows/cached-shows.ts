import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import type { ExpiredCopyAction } from "../../../common/texts/failure-messages";

/**
 * The shows on this computer, without the expired copies of which there is a newer one that can be opened. Of several
 * copies of a project the newest comes first, for an operator in a hurry.
 */
export function resolveCachedPackages(
  snapshot: DodazezevSnapshot,
  now = Date.now(),
): readonly CachedPackageSummary[] {
  const copies = knownCopies(snapshot);
  const readyProjects = new Set(
    copies.filter((copy) => cachedPackageReady(copy, snapshot, now)).map(({ projectId }) => projectId),
  );
  const listed = copies.filter((copy) => {
    const isReplaced = copy.projectId !== null && readyProjects.has(copy.projectId);
    return !isReplaced || !isExpired(copy, now) || cachedPackageReady(copy, snapshot, now);
  });
  const projectOf = ({ projectId, packageId }: CachedPackageSummary) => projectId ?? packageId;
  const projects = [...new Set(listed.map(projectOf))];
  return projects.flatMap((project) =>
    listed.filter((copy) => projectOf(copy) === project).sort((a, b) => createdAtMs(b) - createdAtMs(a)),
  );
}

function createdAtMs({ createdAt }: CachedPackageSummary): number {
  return createdAt === null ? 0 : Date.parse(createdAt);
}

function knownCopies(snapshot: DodazezevSnapshot): readonly CachedPackageSummary[] {
  const { cachedPackages, package: activePackage, localStatus } = snapshot;
  if (cachedPackages.length > 0 || !activePackage || localStatus !== "ready") return cachedPackages;
  return [{ ...activePackage, createdAt: null, cacheStatus: "ready", offlinePasswordReady: false }];
}

/** The copy can be opened. That of a show to which the operator is admitted can, even after it has run out. */
export function cachedPackageReady(
  copy: CachedPackageSummary,
  snapshot: DodazezevSnapshot,
  now = Date.now(),
): boolean {
  if (copy.packageId !== snapshot.package?.packageId) {
    return copy.cacheStatus === "ready" && Date.parse(copy.notAfter) > now;
  }
  const isAdmitted = snapshot.dozAccess !== "locked" && snapshot.localStatus === "ready";
  return isAdmitted || (snapshot.showReadiness.checks.packageValidated && copy.cacheStatus === "ready");
}

export function isExpired({ cacheStatus, notAfter }: CachedPackageSummary, now = Date.now()): boolean {
  return cacheStatus === "expired" || (cacheStatus === "ready" && Date.parse(notAfter) <= now);
}

/** What leads to a newer copy of a show that has expired. */
export function expiredCacheRecovery(
  { projectId }: CachedPackageSummary,
  { cloudStatus, cloudPackages }: DodazezevSnapshot,
): ExpiredCopyAction {
  if (cloudStatus === "signed_out" || cloudStatus === "expired") return "signin";
  if (cloudStatus !== "connected" || cloudPackages.status !== "ready") return "refresh";
  const isUndeployed = cloudPackages.unavailableProjects.some(
    (project) => project.projectId === projectId && project.projectStatus !== "archived",
  );
  return isUndeployed ? "deployment" : "dashboard";
}

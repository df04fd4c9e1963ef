import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import type { ExpiredCopyAction } from "../../../common/texts/failure-messages";

/**
 * Returns the shows on this computer, newest copy of each project first. Leaves out expired copies if the project has
 * one that can be opened.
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

/** Whether the copy can be opened. An expired copy still can if its show is already open and unlocked. */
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

/** Returns the action that leads to a valid copy of an expired show. */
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

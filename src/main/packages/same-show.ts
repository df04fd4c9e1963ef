import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";

type ShowIdentity = Pick<ShowPackageManifestV1["source"], "tenantId" | "projectId" | "showId">;

/** Also true for two deployments of the same show, although each has its own job id. */
export function isSameShow(a: ShowIdentity, b: ShowIdentity): boolean {
  return a.tenantId === b.tenantId && a.projectId === b.projectId && a.showId === b.showId;
}

import { createHash } from "node:crypto";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import { compareExactSemver } from "@lanternquill/updates/exact-version";
import type { SignedUpdateFeed, UpdateRelease } from "@lanternquill/updates/update-feed";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { UpdateKind } from "../../common/contract/requests/update-requests";

/** The state of updates as the controller window shows it. */
export type UpdateState = DodazezevSnapshot["update"];

export const NO_OFFER = {
  availableVersion: null,
  candidateId: null,
  rollbackVersion: null,
  rollbackCandidateId: null,
} satisfies Partial<UpdateState>;

/** Determines which releases of a feed can be installed over the current version. */
export function offerOf({ payload }: SignedUpdateFeed, currentVersion: string): Partial<UpdateState> {
  const { current, previous } = payload;
  const isNewer = mayInstall("current", current, currentVersion);
  const canRollBack = previous !== null && mayInstall("previous", previous, currentVersion);
  return {
    status: isNewer ? "available" : "up_to_date",
    availableVersion: isNewer ? current.version : null,
    candidateId: isNewer ? releaseId(current) : null,
    rollbackVersion: previous?.version ?? null,
    rollbackCandidateId: canRollBack ? releaseId(previous) : null,
  };
}

/** An update must be newer than the current version, and a rollback older. */
export function mayInstall(kind: UpdateKind, { version }: UpdateRelease, currentVersion: string): boolean {
  return compareExactSemver(version, currentVersion) === (kind === "current" ? 1 : -1);
}

/** Identifies a signed release, including the address and digest of its archive. */
export function releaseId(release: UpdateRelease): string {
  return createHash("sha256").update(canonicalizeJson(release)).digest("hex");
}

import { shortLanguageTag } from "../../common/contract/field-rules";
import type { DodazezevPackageSummary } from "../../common/contract/package-summary";
import type { OfflineAdmissionVerifier } from "./offline-admission-verifier";
import type { VerifiedShowPackage } from "./verification/verified-show-package";

/**
 * The open show package. The record is never changed, only replaced, so comparing references shows whether the show
 * is still the same.
 */
export type ImportedPackage = {
  readonly verified: VerifiedShowPackage;
  readonly showName: string | null;
  /** Whether the package is stored in the encrypted cache, so that it survives a restart. */
  readonly cacheReady: boolean;
  readonly recoveryState: {
    readonly activeCue: number;
    readonly blackoutActive: boolean;
    /** Whether the operator had unlocked the show with its password. */
    readonly dozAdmitted?: boolean | undefined;
  };
  readonly offlineAdmission?: OfflineAdmissionVerifier | null | undefined;
};

export function presentImportedPackage({ verified, showName }: ImportedPackage): DodazezevPackageSummary {
  const { packageId, source, cueCount, languages, notAfter } = verified.manifest;
  const { projectId, showId, jobId, revisionId } = source;
  return {
    packageId,
    projectId,
    showId,
    jobId,
    revisionId,
    showName,
    cueCount,
    notAfter,
    languages: languages.map(shortLanguageTag),
  };
}

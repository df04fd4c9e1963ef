import { shortLanguageTag } from "../../common/contract/field-rules";
import type { DodazezevPackageSummary } from "../../common/contract/package-summary";
import type { OfflineAdmissionVerifier } from "./offline-admission-verifier";
import type { VerifiedShowPackage } from "./verification/verified-show-package";

/** A show package as the application holds it. The record is replaced whole, so its identity names the show. */
export type ImportedPackage = {
  readonly verified: VerifiedShowPackage;
  /** Null when none is known. */
  readonly showName: string | null;
  /** Kept in the encrypted cache, so that a restart brings it back. */
  readonly cacheReady: boolean;
  readonly recoveryState: {
    readonly activeCue: number;
    readonly blackoutActive: boolean;
    /** The operator had unlocked the show. */
    readonly dozAdmitted?: boolean | undefined;
  };
  readonly offlineAdmission?: OfflineAdmissionVerifier | null | undefined;
};

export function presentImportedPackage({ verified, showName }: ImportedPackage): DodazezevPackageSummary {
  const { packageId, source, cueCount, languages, notAfter } = verified.manifest;
  const { projectId, showId, jobId, revisionId } = source;
  return {
    ...{ packageId, projectId, showId, jobId, revisionId, showName, cueCount, notAfter },
    languages: languages.map(shortLanguageTag),
  };
}

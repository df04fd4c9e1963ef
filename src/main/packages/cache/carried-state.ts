import { countContentPackageChanges, remapContentCue } from "../verification/content-changes";
import type { VerifiedShowPackage } from "../verification/verified-show-package";
import type { ActivePackageMetadata, CachedRuntimeState } from "./cached-package-record";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import type { PreviousCopy } from "./previous-copy";

type OfflineAdmission = CachedRuntimeState["offlineAdmission"];

/** The entry of a package that is stored already, and would still run. */
export function storedEntryOf(
  previous: PreviousCopy | null,
  { archiveSha256, manifest }: VerifiedShowPackage,
): ActivePackageMetadata | null {
  if (!previous || previous.failure) return null;
  const { entry } = previous;
  const isSame =
    entry.archiveSha256 === archiveSha256 &&
    entry.package.packageId === manifest.packageId &&
    entry.package.revisionId === manifest.source.revisionId;
  return isSame ? entry : null;
}

/** A package stored again goes on where its show stood; any other starts anew. */
export function stateOfStoredShow(
  stored: ActivePackageMetadata | null,
  offlineAdmission: OfflineAdmission,
): CachedRuntimeState {
  return {
    activeCue: stored?.activeCue ?? 0,
    blackoutActive: stored?.blackoutActive ?? true,
    dozAdmitted: stored?.dozAdmitted ?? false,
    offlineAdmission: offlineAdmission ?? stored?.offlineAdmission ?? null,
    offlineLedgerEvents: stored?.offlineLedgerEvents ?? [],
  };
}

/** A correction of the show that is running goes on at the same line. */
export function stateOfRunningShow(
  previous: PreviousCopy | null,
  next: VerifiedShowPackage,
  activePackageId: string | null,
  offlineAdmission: OfflineAdmission,
): CachedRuntimeState {
  const content = previous?.entry.package.packageId === activePackageId ? previous?.content : null;
  if (!previous || !content || countContentPackageChanges(content, next) === null) {
    throw new EncryptedPackageStoreError(
      "cache_content_update_structure_changed",
      "Runtime state can only carry across a verified content update of the active show.",
    );
  }
  const { activeCue, blackoutActive, dozAdmitted, offlineLedgerEvents } = previous.entry;
  return {
    activeCue: remapContentCue(content, next, activeCue),
    blackoutActive,
    // The password was given for a show that might run then.
    dozAdmitted: dozAdmitted && !previous.failure,
    offlineAdmission: previous.entry.offlineAdmission ?? offlineAdmission,
    offlineLedgerEvents,
  };
}

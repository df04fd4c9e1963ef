import { countContentPackageChanges, remapContentCue } from "../verification/content-changes";
import type { VerifiedShowPackage } from "../verification/verified-show-package";
import type { ActivePackageMetadata, CachedRuntimeState } from "./cached-package-record";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import type { PreviousCopy } from "./previous-copy";

type OfflineAdmission = CachedRuntimeState["offlineAdmission"];

/** Returns the existing record if this very package is already stored and could still run. */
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

/** A package that is stored again keeps the state of its show. Any other starts from the beginning. */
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

/** A correction of the running show continues at the same line. */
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
    // The password only counts while the show may run.
    dozAdmitted: dozAdmitted && !previous.failure,
    offlineAdmission: previous.entry.offlineAdmission ?? offlineAdmission,
    offlineLedgerEvents,
  };
}

import { DozShowAccess } from "./access/show-access";
import { PackageAdmissionWindow } from "./activation/admission-window";
import { scheduleRecoveryStateWrite } from "./recovery/recovery-state-write";
import { PackageRecoveryWriter } from "./recovery/recovery-writer";
import type { ControlledShow } from "./show-services";
import { activationBlocked, type ShowState } from "./show-state";

/** How long an operator waits for the word that the receipt is on disk. */
const RECEIPT_FLUSH_MS = 5000;

/** Gives the show what watches over it: the time of its package, the record of its place, and its password. */
export function addShowSafeguards(show: ShowState): DozShowAccess {
  const broadcast = () => show.windows?.broadcastSnapshot();
  show.packageAdmission = new PackageAdmissionWindow(broadcast);

  const recoveryWriter = new PackageRecoveryWriter({
    persist: async (update) =>
      (await show.packageStore?.updateRecoveryState(update)) ?? {
        updated: false,
        reason: "active_package_missing",
      },
    onHealth: (isHealthy) => {
      // Every step of a live show is written down: the windows hear only of a change.
      if (show.recoveryPersistenceHealthy === isHealthy) return;
      show.recoveryPersistenceHealthy = isHealthy;
      broadcast();
    },
  });
  show.recoveryWriter = recoveryWriter;

  const dozAccess = new DozShowAccess({
    control: () => show.connectedControl,
    show: () => controlledShow(show),
    ready: () =>
      (show.activePackage?.cacheReady ?? false) &&
      !activationBlocked(show) &&
      !show.connectedControl?.endBlocksMutation() &&
      !show.quitDraining,
    packageValid: () => show.packageAdmission?.isValid() ?? false,
    offlineVerifier: () => show.activePackage?.offlineAdmission ?? null,
    cloudOnline: () => show.cloudAuth?.snapshot().status === "connected",
    accountIdentity: () => show.cloudAuth?.accountIdentity() ?? null,
    changed: broadcast,
    persist: () => {
      scheduleRecoveryStateWrite(show);
      return recoveryWriter.flush(RECEIPT_FLUSH_MS);
    },
  });
  show.dozAccess = dozAccess;
  return dozAccess;
}

function controlledShow({ activePackage }: ShowState): ControlledShow | null {
  if (!activePackage) return null;
  const { packageId, source, createdAt } = activePackage.verified.manifest;
  return {
    jobId: source.jobId,
    packageId,
    sourceRevisionId: source.revisionId,
    packageCreatedAt: createdAt,
  };
}

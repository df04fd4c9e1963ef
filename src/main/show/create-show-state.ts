import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { ProjectionSettingsStore } from "../projection/settings-store";
import { DozShowAccess } from "./access/show-access";
import { PackageAdmissionWindow } from "./activation/admission-window";
import { LocalePreference } from "./locale-preference";
import { NativeReadinessTracker } from "./readiness-tracker";
import { scheduleRecoveryStateWrite } from "./recovery/recovery-state-write";
import { PackageRecoveryWriter } from "./recovery/recovery-writer";
import type { ControlledShow } from "./show-services";
import { activationBlocked, type ShowState } from "./show-state";

/** How long an operator waits for the word that the receipt is on disk. */
const RECEIPT_FLUSH_MS = 5000;

/**
 * No show is open yet, but what watches over it is there from the first moment: the time of its package, the
 * record of its place, and its password.
 */
export function createShowState(
  program: Pick<ShowState, "appVersion" | "appBuildLabel" | "systemLocale">,
): ShowState {
  const broadcast = () => show.windows?.broadcastSnapshot();
  const show: ShowState = {
    ...program,
    activePackage: null,
    cachedPackages: [],
    projectionState: createInitialProjectionV1State(),
    projectionRenderRevision: 0,
    showLive: false,
    pendingOfflineEvidence: [],
    quitDraining: false,
    quitReady: false,
    packageActivationRunning: false,
    cacheRestoreStatus: "idle",
    recoveryPersistenceHealthy: true,
    cloudIntegrationAvailable: false,
    localePreference: new LocalePreference(),
    readinessTracker: new NativeReadinessTracker(),
    projectionSettings: new ProjectionSettingsStore(),
    packageAdmission: new PackageAdmissionWindow(broadcast),
    recoveryWriter: new PackageRecoveryWriter({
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
    }),
    dozAccess: new DozShowAccess({
      control: () => show.connectedControl,
      show: () => controlledShow(show),
      ready: () =>
        (show.activePackage?.cacheReady ?? false) &&
        !activationBlocked(show) &&
        !show.connectedControl?.endBlocksMutation() &&
        !show.quitDraining,
      packageValid: () => show.packageAdmission.isValid(),
      offlineVerifier: () => show.activePackage?.offlineAdmission ?? null,
      cloudOnline: () => show.cloudAuth?.snapshot().status === "connected",
      accountIdentity: () => show.cloudAuth?.accountIdentity() ?? null,
      changed: broadcast,
      persist: () => {
        scheduleRecoveryStateWrite(show);
        return show.recoveryWriter.flush(RECEIPT_FLUSH_MS);
      },
    }),
    diagnostics: null,
    diagnosticsUploader: null,
    windows: null,
    packageStore: null,
    packageImporter: null,
    projectionPresetStore: null,
    projectionAutoSave: null,
    liveLifecycle: null,
    cloudAuth: null,
    cloudPackages: null,
    connectedControl: null,
    subtitleUpdates: null,
    updates: null,
    qlabWorkspace: null,
  };
  return show;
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

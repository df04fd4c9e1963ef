/*
 * Wires the parts of a show together into one mutable state object, with no package open and idle
 * services. The parts know each other only through callbacks that look up the state when they are
 * called, so they follow a package or service that is replaced later. This also settles the
 * circular dependency: windows, auto-save, admission and access all need the state that is still
 * being built. None of them may therefore call back during its construction.
 */
import { setTimeout as sleep } from "node:timers/promises";
import type { Shell } from "../../shell/contract";
import { ProjectionSettingsAutoSave } from "../projection/settings-auto-save";
import { ProjectionSettingsStore } from "../projection/settings-in-force";
import { DozShowAccess } from "./access/show-access";
import { PackageAdmissionWindow } from "./activation/admission-window";
import { LiveLifecycle } from "./live-lifecycle";
import { accountLockedLive, unlockLocked } from "./locks";
import { NativeReadinessTracker } from "./readiness/readiness-tracker";
import { scheduleRecoveryStateWrite } from "./recovery/recovery-state-write";
import { PackageRecoveryWriter } from "./recovery/recovery-writer";
import type { ControlledShow } from "./services/control-session";
import { idleServices } from "./services/show-services";
import type { DiagnosticsLog } from "./show-parts";
import { createShowRecord } from "./show-record";
import type { ShowState } from "./show-state";
import { createShowWindows } from "./show-windows";
import type { ShowStores } from "./stores";

/** Longest wait for the receipt to be saved. */
const RECEIPT_FLUSH_MS = 5000;
/** Pause before the state is written again after a failure. */
const PAUSE_AFTER_FAILURE_MS = 5000;

interface ShowSurroundings {
  readonly shell: Pick<Shell, "facts" | "desktop" | "power" | "windows" | "displays">;
  readonly stores: ShowStores;
  readonly diagnostics: DiagnosticsLog;
  readonly appBuildLabel: string;
  /** Folder of the preload scripts. */
  readonly bridgeRoot: string;
}

/** Creates the state without an open show. Everything that only needs this computer works at once. */
export function createShowState({
  shell,
  stores,
  diagnostics,
  appBuildLabel,
  bridgeRoot,
}: ShowSurroundings): ShowState {
  // Reads "show" only when called. A call before the object below is complete would throw, because
  // the constant has no value yet.
  const broadcast = () => show.windows.broadcastSnapshot();
  const projectionSettings = new ProjectionSettingsStore();
  // Later entries win over the two spreads, so a field of the same name in the record or the
  // stores would be overridden here.
  const show: ShowState = {
    ...createShowRecord(),
    ...stores,
    // A getter, so that the flag can't drift from the projection state. Copying the show with a
    // spread would freeze it at its current value.
    get showLive() {
      return show.projectionState.showLive;
    },
    appVersion: shell.facts.applicationVersion,
    appBuildLabel,
    systemLocale: () => shell.desktop.systemLocale,
    windows: createShowWindows(() => show, {
      shell,
      bridgeRoot,
      preferences: stores.preferences,
    }),
    readinessTracker: new NativeReadinessTracker(),
    projectionSettings,
    projectionAutoSave: new ProjectionSettingsAutoSave({
      settings: projectionSettings,
      // Null while no package is open.
      manifest: () => show.activePackage?.verified.manifest ?? null,
      save: (...record) => stores.projectionPresetStore.save(...record),
      remove: (...record) => stores.projectionPresetStore.delete(...record),
      changed: broadcast,
    }),
    packageAdmission: new PackageAdmissionWindow(broadcast),
    recoveryWriter: new PackageRecoveryWriter({
      // The store is taken from the show on each call, unlike the preset store above, which stays
      // the one passed in.
      note: (update) => show.packageStore.noteRecoveryState(update),
      persist: (update) => show.packageStore.updateRecoveryState(update),
      onHealth: (isHealthy) => {
        // Called after every write, but the windows only need to know about changes.
        if (show.recoveryPersistenceHealthy === isHealthy) return;
        // Set before the broadcast, so that whatever the broadcast reads already has the new
        // value.
        show.recoveryPersistenceHealthy = isHealthy;
        broadcast();
      },
    }),
    dozAccess: new DozShowAccess({
      // Looked up each time, since the services are idle at first and get replaced as a whole.
      control: () => show.services.connectedControl,
      show: () => controlledShow(show),
      // Without a package this is false. With one, its cache must be ready and no lock may stand
      // against unlocking.
      ready: () => (show.activePackage?.cacheReady ?? false) && !unlockLocked(show),
      packageValid: () => show.packageAdmission.isValid(),
      offlineVerifier: () => show.activePackage?.offlineAdmission ?? null,
      cloudOnline: () => show.services.cloudAuth.snapshot().status === "connected",
      accountIdentity: () => show.services.cloudAuth.accountIdentity(),
      accountLocked: () => accountLockedLive(show),
      showLive: () => show.showLive,
      changed: broadcast,
      // The write has to be scheduled first, so that the flush has something to wait for. The
      // caller gets the result of the flush.
      persist: () => {
        scheduleRecoveryStateWrite(show);
        return show.recoveryWriter.flush(RECEIPT_FLUSH_MS);
      },
      whenPersisted: async () => {
        // Repeats until a flush reports success, without a limit on the attempts. A flush that
        // rejects ends the wait with its error.
        while (!(await show.recoveryWriter.flush())) {
          // The timer is not referenced, so this pause alone doesn't keep the program running.
          await sleep(PAUSE_AFTER_FAILURE_MS, undefined, { ref: false });
        }
      },
    }),
    liveLifecycle: new LiveLifecycle(shell.power),
    diagnostics,
    services: idleServices,
  };
  return show;
}

/**
 * Null without a package, which tells the control session that there is nothing to control.
 */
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

import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../common/contract/package-summary";
import { type DodazezevUiLocale, resolveDodazezevUiLocale } from "../../common/ui-locale";
import type { ImportedPackage } from "../packages/imported-package";
import type { NativeProjectionPresetStore } from "../projection/preset-store";
import type { ProjectionSettingsAutoSave } from "../projection/settings-auto-save";
import type { ProjectionSettingsStore } from "../projection/settings-store";
import type { DodazezevWindowManager } from "../windows/window-manager";
import type { LiveLifecycle } from "./live-lifecycle";
import type { LocalePreference } from "./locale-preference";
import type { NativeReadinessTracker } from "./readiness-tracker";
import type {
  AdmissionWindow,
  CachedPackages,
  CloudAccount,
  CloudPackageLibrary,
  ControlSession,
  DiagnosticsLog,
  QlabWorkspace,
  RecoveryStateStore,
  RecoveryWriter,
  ShowAccess,
  SoftwareUpdates,
  SubtitleUpdates,
} from "./show-services";

/**
 * The one record of the running show. Start-up makes it and hands it to everyone; whoever changes it pushes
 * new snapshots afterwards. A service slot is null until start-up has made the service, and counts as idle.
 */
export interface ShowState {
  activePackage: ImportedPackage | null;
  cachedPackages: readonly CachedPackageSummary[];
  projectionState: ProjectionV1State;
  /** Of what the projection windows show. Only grows: a window's word about an older picture counts no more. */
  projectionRenderRevision: number;
  showLive: boolean;
  /** Taken while the phones were out of reach and not yet handed to the recovery writer. */
  pendingOfflineEvidence: readonly LocalProjectionOfflineEvent[];

  /** Never cleared: from then on the show is only written down. */
  quitDraining: boolean;
  /** The next quit request goes through. */
  quitReady: boolean;
  packageActivationRunning: boolean;
  cacheRestoreStatus: DodazezevSnapshot["cacheRestoreStatus"];
  recoveryPersistenceHealthy: boolean;
  cloudIntegrationAvailable: boolean;
  /** Start-up replaces it by the one that is kept in a file. */
  localePreference: LocalePreference;

  readonly appVersion: string;
  readonly appBuildLabel: string;
  /** The language tag that the user's system prefers. */
  readonly systemLocale: () => string;

  readonly readinessTracker: NativeReadinessTracker;
  readonly projectionSettings: ProjectionSettingsStore;

  packageAdmission: AdmissionWindow;
  recoveryWriter: RecoveryWriter;
  dozAccess: ShowAccess;

  diagnostics: DiagnosticsLog | null;
  diagnosticsUploader: { stop(): void } | null;

  windows: DodazezevWindowManager | null;
  packageStore: RecoveryStateStore | null;
  packageImporter: CachedPackages | null;
  projectionPresetStore: NativeProjectionPresetStore | null;
  projectionAutoSave: ProjectionSettingsAutoSave | null;
  liveLifecycle: LiveLifecycle | null;
  cloudAuth: CloudAccount | null;
  cloudPackages: CloudPackageLibrary | null;
  connectedControl: ControlSession | null;
  subtitleUpdates: SubtitleUpdates | null;
  updates: SoftwareUpdates | null;
  qlabWorkspace: QlabWorkspace | null;
}

/** The show itself is being replaced: nobody may act on it or open an output. */
export function activationBlocked(show: ShowState): boolean {
  return (
    show.packageActivationRunning ||
    (show.subtitleUpdates?.busy ?? false) ||
    (show.updates?.installationBusy() ?? false)
  );
}

/** The program may not be replaced or moved now. */
export function maintenanceBlocked(show: ShowState): boolean {
  return (
    show.showLive ||
    isAnyOutputOpen(show) ||
    show.quitDraining ||
    show.packageActivationRunning ||
    (show.subtitleUpdates?.busy ?? false) ||
    show.dozAccess.unlockPending() ||
    show.dozAccess.endCleanupPending() ||
    (show.connectedControl?.endBlocksMutation() ?? false) ||
    (show.qlabWorkspace?.isAuthoringBusy() ?? false)
  );
}

export function isAnyOutputOpen(show: ShowState): boolean {
  return show.windows?.getProjectionState().open ?? false;
}

export function currentUiLocale({ localePreference, systemLocale }: ShowState): DodazezevUiLocale {
  return resolveDodazezevUiLocale(localePreference.current(systemLocale()));
}

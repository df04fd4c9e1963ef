import { type DodazezevUiLocale, resolveDodazezevUiLocale } from "../../common/ui-locale";
import type { ProjectionSettingsAutoSave } from "../projection/settings-auto-save";
import type { ProjectionSettingsStore } from "../projection/settings-in-force";
import type { DodazezevWindowManager } from "../windows/window-manager";
import type { LiveLifecycle } from "./live-lifecycle";
import type { NativeReadinessTracker } from "./readiness/readiness-tracker";
import type { ShowServices } from "./services/show-services";
import type { AdmissionWindow, DiagnosticsLog, RecoveryWriter, ShowAccess } from "./show-parts";
import type { ShowRecord } from "./show-record";
import type { ShowStores } from "./stores";

/** The running show: its record, and all services for it. Created at start-up. */
export interface ShowState extends ShowRecord, ShowStores {
  /** Whether the show is live, as stored in `projectionState`. */
  readonly showLive: boolean;
  readonly appVersion: string;
  readonly appBuildLabel: string;
  /** Language tag that the user's system prefers. */
  readonly systemLocale: () => string;

  readonly windows: DodazezevWindowManager;
  readonly readinessTracker: NativeReadinessTracker;
  readonly projectionSettings: ProjectionSettingsStore;
  readonly projectionAutoSave: ProjectionSettingsAutoSave;
  readonly packageAdmission: AdmissionWindow;
  readonly recoveryWriter: RecoveryWriter;
  readonly dozAccess: ShowAccess;
  readonly liveLifecycle: LiveLifecycle;
  readonly diagnostics: DiagnosticsLog;

  /** Placeholders that do nothing at first. Start-up replaces them while the last show is still being opened. */
  services: ShowServices;
}

export function isAnyOutputOpen({ windows }: ShowState): boolean {
  return windows.getProjectionState().open;
}

export function currentUiLocale({
  localePreference,
  systemLocale,
}: Pick<ShowState, "localePreference" | "systemLocale">): DodazezevUiLocale {
  return resolveDodazezevUiLocale(localePreference.current(systemLocale()));
}

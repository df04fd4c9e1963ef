/*
 * Collects what the controller window shows from the show state, its windows, its stores and its
 * services, and returns it as one object checked against the contract. Values with a rule of their
 * own, such as phase, outputs, viewport and cloud lists, are worked out by the helpers below,
 * which only read the state. The finished snapshot also goes to the diagnostics before it is
 * returned. Nothing is cached here except the output models, which are reused while their input is
 * unchanged.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type * as z from "zod";
import type { CloudPackages } from "../../common/contract/cloud-packages";
import type { ControllerProjection } from "../../common/contract/controller-projection";
import { type DodazezevSnapshot, DodazezevSnapshotSchema } from "../../common/contract/controller-snapshot";
import type { DeepReadonly } from "../../common/contract/deep-readonly";
import { presentImportedPackage } from "../packages/imported-package";
import {
  presentControllerProjectionOutputs,
  presentControllerProjectionState,
} from "../projection/output-snapshot";
import { presentPackageCueContext } from "../projection/package-cues";
import { blackened } from "../windows/window-manager";
import { configuredOutputModels } from "./configured-outputs";
import { currentLocalStatus, currentReadiness } from "./readiness/show-readiness";
import type { ShowServices } from "./services/show-services";
import { currentUiLocale, type ShowState } from "./show-state";

type Outputs = ControllerProjection["outputs"];

/** Maximum number of shows in the snapshot. */
const MAX_CLOUD_ROWS = 100;

/** Builds the state for the controller window. Its size doesn't depend on the length of the show. */
export function currentSnapshot(show: ShowState): DodazezevSnapshot {
  const { activePackage, projectionState, windows, dozAccess, services } = show;
  const { cloudAuth, connectedControl } = services;
  const locale = currentUiLocale(show);
  // Needed twice below: a failed local recovery is reported as such and also makes a retry
  // available, even if the cloud session offers none.
  const endRecoveryFailed = dozAccess.endRecoveryFailed();
  const cloudEnd = connectedControl.endStatus();
  const cloudAccount = cloudAuth.snapshot();

  // The parse throws if a single value breaks the contract, and the caller then gets no snapshot
  // at all. Lists that can outgrow the contract therefore have to be cut before this point. The
  // "satisfies" at the end lets the compiler compare the fields with the schema's input, which the
  // parse alone would only do at run time.
  const snapshot = DodazezevSnapshotSchema.parse({
    phase: phaseOf(show),
    dozAccess: dozAccess.snapshot(),
    dozRefusal: dozAccess.lateRefusal(),
    reconnectsPhones: dozAccess.waitsForCloud(),
    cloudEnd: {
      unconfirmed: cloudEnd.unconfirmed,
      retryAvailable: cloudEnd.retryAvailable || endRecoveryFailed,
      localRecoveryFailed: endRecoveryFailed,
    },
    appVersion: show.appVersion,
    appBuildLabel: show.appBuildLabel,
    cacheRestoreStatus: show.cacheRestoreStatus,
    locale,
    package: activePackage && presentImportedPackage(activePackage),
    cachedPackages: show.cachedPackages,
    displays: windows.displaySummaries(locale),
    projection: {
      open: windows.getProjectionState().open,
      ...presentControllerProjectionState(projectionState),
      settingsView: show.preferences.settingsView(),
      cueContext: presentPackageCueContext(
        activePackage,
        projectionState.localProjectionIndex,
        operatorLanguage(show),
      ),
      outputs: presentOutputs(show),
    },
    localStatus: currentLocalStatus(show),
    cloudIntegrationAvailable: show.cloudIntegrationAvailable,
    cloudAccountEmail: cloudAuth.accountEmail(),
    cloudStatus: cloudAccount.status,
    cloudPersistence: cloudAccount.persistence,
    cloudAuthRestoreFailure: cloudAccount.restoreFailure ?? null,
    cloudPackages: presentCloudPackages(services),
    phoneControl: {
      ...connectedControl.snapshot(),
      requiresUnlock: connectedControl.requiresUnlock(),
    },
    update: services.updates.snapshot(),
    liveSafety: show.liveLifecycle.snapshot(),
    showReadiness: currentReadiness(show),
  } satisfies DeepReadonly<z.input<typeof DodazezevSnapshotSchema>>);
  // Runs after the parse, so the diagnostics see the same checked object as the window and never a
  // rejected one.
  show.diagnostics.observeState(snapshot);
  return snapshot;
}

/**
 * Live takes precedence over the package: a show that is live is "live" whatever else is set.
 */
function phaseOf({ showLive, activePackage }: ShowState): DodazezevSnapshot["phase"] {
  if (showLive) return "live";
  return activePackage ? "package_ready" : "no_package";
}

/**
 * Joins the configured models with the runtime state of the windows, then adds per output what
 * only the show knows. The blackening changes the presented model alone; the cached models stay as
 * they are, for the next call may return the same list.
 */
function presentOutputs(show: ShowState): Outputs {
  const { windows, preferences, readinessTracker, projectionSettings } = show;
  // One state for the preferences of all windows. Unless it is "saved", it replaces the save state
  // of every output's settings, so a problem there isn't hidden by settings that were saved
  // themselves.
  const preferencesState = preferences.windowPreferencesSaveState();
  return presentControllerProjectionOutputs({
    outputs: configuredOutputModels(show),
    runtime: windows.getProjectionState().outputs,
    viewportFit: (outputId) => readinessTracker.viewportFit(outputId),
  }).map((output) => ({
    ...output,
    // A live output that was lost shows no captions until the operator opens or reactivates it.
    model: show.showLive && output.recovery !== "none" ? blackened(output.model) : output.model,
    expectedDisplayId: preferences.preferredDisplay(output.outputId) ?? output.expectedDisplayId,
    viewport: viewportOf(show, output.outputId),
    settings: {
      ...output.settings,
      saveState:
        preferencesState === "saved" ? projectionSettings.saveState(output.outputId) : preferencesState,
    },
  }));
}

/** A minimized window may have no size. */
function viewportOf({ windows }: ShowState, outputId: ProjectionOutputId): Outputs[number]["viewport"] {
  // Both sides must be positive: 1280 by 0 gives null, just like a missing size. The result is a
  // new object with only width and height.
  const size = windows.projectionViewport(outputId);
  return size && size.width > 0 && size.height > 0 ? { width: size.width, height: size.height } : null;
}

/** Language in which the operator reads the cues: that of the main output. */
function operatorLanguage({ activePackage }: ShowState): string {
  // If the outputs are "screen-b" in German and "main" in English, the answer is "en", although
  // "main" comes second. Without a "main" the first output decides, and without a package or
  // outputs it is "en".
  const outputs = activePackage?.verified.profiles.outputs ?? [];
  return (outputs.find(({ outputId }) => outputId === "main") ?? outputs[0])?.language ?? "en";
}

/**
 * Each list is cut separately and keeps its first entries, so 101 shows become 100. The key
 * operatorUpdate is left out entirely when there is no update, instead of being sent as null.
 */
function presentCloudPackages({ cloudPackages, subtitleUpdates }: ShowServices): CloudPackages {
  const library = cloudPackages.snapshot();
  const operatorUpdate = subtitleUpdates.snapshot();
  return {
    ...library,
    pendingJobIds: library.pendingJobIds.slice(0, MAX_CLOUD_ROWS),
    packages: library.packages.slice(0, MAX_CLOUD_ROWS),
    unavailableProjects: library.unavailableProjects.slice(0, MAX_CLOUD_ROWS),
    ...(operatorUpdate ? { operatorUpdate } : {}),
  };
}

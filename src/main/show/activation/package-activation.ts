/*
 * Replaces the active package of the show and decides which looks carry over to the new one.
 * Settings are loaded first, because that is asynchronous; the swap then runs without an await, so
 * no other code sees it half done. The swap checks the guard, gathers looks and predecessor from
 * the old state, and only then overwrites that state. A script correction reuses the gathering and
 * resetting of looks without the guard.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { ImportedPackage } from "../../packages/imported-package";
import { resolveLocalProjectionProfiles } from "../../projection/local-profiles";
import type { SettingsByOutput } from "../../projection/settings-in-force";
import { applyProjection, closeUnusedOutputs } from "../actions/show-change";
import { prepareCueSearch } from "../cue-search/cue-search-request";
import { endUnfinished, onView, qlabTransfer } from "../locks";
import type { ShowState } from "../show-state";
import { findPredecessor } from "./predecessor";
import { createPackageRecoveryState } from "./start-state";

/** Throws if the candidate may not replace the active show now. */
export function assertPackageMayActivate(show: ShowState, candidate: ImportedPackage): void {
  if (qlabTransfer(show)) {
    throw new Error("Finish the current QLab transfer before replacing the show package.");
  }
  if (onView(show)) {
    throw new Error("Show package replacement is blocked while output is Live.");
  }
  if (endUnfinished(show)) {
    throw new Error("End Show cleanup must complete before package replacement.");
  }
  if (!evaluatePackageActivation(show.activePackage, candidate).allowed) {
    throw new Error("A memory-only package cannot replace the restart-ready active show.");
  }
}

export function evaluatePackageActivation(
  current: ImportedPackage | null,
  candidate: ImportedPackage,
): { readonly allowed: boolean; readonly disconnectConnectedControl: boolean } {
  // A restart-ready show may only be replaced by a package that is also cached. With no open show,
  // or one that is memory-only itself, the first half is true and the candidate is allowed either
  // way.
  return {
    allowed: !current?.cacheReady || candidate.cacheReady,
    disconnectConnectedControl: current !== null && identityOf(current) !== identityOf(candidate),
  };
}

function identityOf({ verified: { manifest } }: ImportedPackage): string {
  const { tenantId, projectId, showId, jobId, revisionId } = manifest.source;
  // A new revision of the same show gives another identity, so it disconnects the connected
  // control too. Opening the same revision again doesn't.
  return [tenantId, projectId, showId, jobId, manifest.packageId, revisionId].join(":");
}

/** Opens the show. The caller updates the windows afterwards. */
export function activatePackage(
  show: ShowState,
  candidate: ImportedPackage,
  savedSettings: SettingsByOutput,
): void {
  assertPackageMayActivate(show, candidate);
  const { manifest } = candidate.verified;
  // This and the predecessor must be read before `activePackage` is assigned below. Afterwards,
  // both would take the candidate for the open show, and the old looks would be lost.
  const keptLooks = looksToKeep(show, candidate);
  const predecessor = findPredecessor(show, manifest);
  const { disconnectConnectedControl } = evaluatePackageActivation(show.activePackage, candidate);
  if (disconnectConnectedControl) void show.services.connectedControl.disconnect();
  show.services.qlabWorkspace.invalidate("source_changed");

  show.activePackage = candidate;
  show.dozAccess.activate(candidate);
  show.cacheRestoreStatus = "idle";
  show.packageAdmission.activate(candidate);
  show.recoveryWriter.reset();
  show.pendingOfflineEvidence = [];
  resetSettings(show, candidate, savedSettings, keptLooks);
  show.readinessTracker.reset();
  show.recoveryPersistenceHealthy = candidate.cacheReady;
  // Must come before `operatorPreferences()`, which reads what is selected here. Those preferences
  // are spread last, so they win over the defaults of the recovery state.
  show.preferences.selectShowPreferences(manifest.source, predecessor?.source);
  applyProjection(show, {
    ...createPackageRecoveryState(candidate),
    ...show.preferences.operatorPreferences(),
  });
  closeUnusedOutputs(show);
  prepareCueSearch(candidate.verified);
}

export interface LooksToKeep {
  /** The operator's own looks. They may have been edited while the saved ones were being loaded. */
  readonly customized: SettingsByOutput;
  /** The earlier package's looks, which the audience of a live show sees until its end. */
  readonly shown: SettingsByOutput;
}

/** The looks that the next revision of the open show takes over. */
export function looksToKeep(show: ShowState, next: ImportedPackage): LooksToKeep {
  const { activePackage, projectionSettings, showLive } = show;
  const customized = new Map<ProjectionOutputId, ProjectionSettings>();
  const shown = new Map<ProjectionOutputId, ProjectionSettings>();
  const open = activePackage?.verified;
  // Compares by reference, which works because cached copies are built as new objects. If
  // deployment A is open and the cache has a copy of deployment B, a new package for B inherits
  // from that copy, and nothing of A is kept.
  if (!open || findPredecessor(show, next.verified.manifest) !== open.manifest) return { customized, shown };
  for (const { outputId } of resolveLocalProjectionProfiles(open.profiles).outputs) {
    const look = projectionSettings.resolve(outputId);
    if (look && projectionSettings.isCustomized(outputId)) customized.set(outputId, look);
    else if (look && showLive) shown.set(outputId, look);
  }
  return { customized, shown };
}

/** Loads the looks of the new active package, and then applies the kept ones. */
export function resetSettings(
  { projectionSettings }: ShowState,
  { verified: { manifest, profiles } }: ImportedPackage,
  savedSettings: SettingsByOutput,
  { customized, shown }: LooksToKeep,
): void {
  projectionSettings.reset(resolveLocalProjectionProfiles(profiles), savedSettings, manifest.languages);
  // These looks don't go through `update`, which would save them as if the operator had chosen
  // them.
  for (const [outputId, settings] of shown) projectionSettings.keepLook(outputId, settings);
  // `update` also saves these looks for the new package.
  for (const [outputId, settings] of customized) projectionSettings.update(outputId, settings);
}

export async function activatePackageWithPresets(show: ShowState, candidate: ImportedPackage): Promise<void> {
  // Loading finishes before the guard runs and the looks are gathered, so changes made meanwhile
  // count. If loading fails, the open show stays untouched.
  activatePackage(show, candidate, await loadSavedSettings(show, candidate));
}

export function loadSavedSettings(
  { projectionPresetStore }: ShowState,
  { verified: { manifest, profiles } }: ImportedPackage,
): Promise<SettingsByOutput> {
  return projectionPresetStore.load(manifest, resolveLocalProjectionProfiles(profiles));
}

/*
 * Turns the state of the show into two separate answers: whether the package can be used on this
 * computer, and which checks stand between the open outputs and going live. The first comes from
 * four flags ranked in a fixed order. For the second, the outputs are narrowed to those both
 * enabled and open, and the readiness tracker combines these facts with the pictures it has
 * recorded.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { resolveLocalProjectionProfiles } from "../../projection/local-profiles";
import { selectedProjectionLanguagesMaterialized } from "../../projection/package-cues";
import { configuredOutputModels } from "../configured-outputs";
import { activationBlocked } from "../locks";
import type { ShowState } from "../show-state";

/** Whether the show can be run on this computer. */
export function resolveDodazezevLocalStatus({
  activationRunning,
  hasPackage,
  cacheReady,
  admitted,
}: {
  readonly activationRunning: boolean;
  readonly hasPackage: boolean;
  readonly cacheReady: boolean;
  /** The package is valid now, or the operator unlocked the show while it was. */
  readonly admitted: boolean;
}): DodazezevSnapshot["localStatus"] {
  // The order matters: a running activation gives "blocked" even without a package, and
  // "not_ready" is left for a missing package alone.
  if (activationRunning) return "blocked";
  if (!hasPackage) return "not_ready";
  return cacheReady && admitted ? "ready" : "blocked";
}

export function currentLocalStatus(show: ShowState): DodazezevSnapshot["localStatus"] {
  const { activePackage, packageAdmission, dozAccess } = show;
  return resolveDodazezevLocalStatus({
    activationRunning: activationBlocked(show),
    hasPackage: activePackage !== null,
    cacheReady: activePackage?.cacheReady ?? false,
    admitted: packageAdmission.isValid() || dozAccess.allowsLocal(),
  });
}

/** Whether the show may go live. Only checks what the audience can see. */
export function currentReadiness(show: ShowState): DodazezevSnapshot["showReadiness"] {
  const { activePackage, packageAdmission, liveLifecycle, windows } = show;
  const enabled = new Set(
    configuredOutputModels(show).flatMap((output) => (output.enabled ? [output.outputId] : [])),
  );
  const openOutputs = windows
    .getProjectionState()
    .outputs.filter(({ outputId, open }) => open && enabled.has(outputId));
  const openOutputIds = openOutputs.map(({ outputId }) => outputId);
  // Without an open output, the language and sleep checks are skipped and the checks over outputs
  // pass on an empty list. The package, its cache and the recovery writes still have to be in
  // order.
  const hasOutputs = openOutputs.length > 0;
  // Both id lists are the same, so a closed output can't fail the mapping check. The package has
  // to be valid now: access that is enough for the local status doesn't count here.
  return show.readinessTracker.evaluate({
    configuredOutputIds: openOutputIds,
    mappedOutputIds: openOutputIds,
    packageValidated: activePackage !== null && packageAdmission.isValid(),
    encryptedCacheReady: activePackage?.cacheReady ?? false,
    selectedLanguagesMaterialized: !hasOutputs || areLanguagesComplete(show, openOutputIds),
    outputsHealthy: openOutputs.every(({ recovery }) => recovery === "none"),
    recoveryLedgerWritable: show.recoveryPersistenceHealthy,
    sleepProtectionActive: !hasOutputs || liveLifecycle.snapshot().sleepProtection === "active",
  });
}

function areLanguagesComplete(
  { activePackage, projectionSettings }: ShowState,
  outputIds: readonly ProjectionOutputId[],
): boolean {
  if (!activePackage) return false;
  const { cues, profiles } = activePackage.verified;
  // The language in the operator's settings wins over the one in the package's profile, which is
  // used only if no preset gives one. The check has to look at the language that will be shown.
  const outputs = resolveLocalProjectionProfiles(profiles).outputs.map((output) => ({
    ...output,
    language: projectionSettings.resolve(output.outputId)?.preset.language ?? output.language,
  }));
  return selectedProjectionLanguagesMaterialized(cues.cues, outputIds, outputs);
}

import {
  applyProjectionV1Command,
  createInitialProjectionV1State,
  type ProjectionV1Command,
  type ProjectionV1State,
} from "@lanternquill/projection-core/session/state";
import type { ImportedPackage } from "../../packages/imported-package";

/**
 * Whether the program was killed while the audience was reading captions. A normal quit leaves the show black, so this is
 * also false after a crash during a blackout.
 */
export function wasInterrupted(activePackage: ImportedPackage | null): boolean {
  const { dozAdmitted = false, blackoutActive = true } = activePackage?.recoveryState ?? {};
  return dozAdmitted && !blackoutActive;
}

/** The show continues at its last cue, but black, because it is unknown what the audience should see. */
export function createPackageRecoveryState({
  verified: { manifest, profiles },
  recoveryState,
  cacheReady,
}: ImportedPackage): ProjectionV1State {
  const [output] = profiles.outputs;
  const profile = profiles.profiles.find(({ preset }) => preset.id === output?.profileId);
  if (!output || !profile) throw new Error("The show package has no output.");
  return createRecoveredLocalCueState({
    activeCue: Math.min(manifest.cueCount - 1, recoveryState.activeCue),
    cacheReady,
    language: output.language,
    presetId: profile.preset.id,
  });
}

/** State of a show that has just been opened. It is always black. */
export function createRecoveredLocalCueState({
  activeCue,
  cacheReady,
  language,
  presetId,
}: {
  readonly activeCue: number;
  readonly cacheReady: boolean;
  readonly language: string;
  readonly presetId: string;
}): ProjectionV1State {
  const commands: readonly ProjectionV1Command[] = [
    cacheReady
      ? { type: "projection/readiness_passed", initialSequence: activeCue }
      : { type: "projection/readiness_failed", reason: "Encrypted offline cache is unavailable." },
    { type: "operator/language_update", language },
    { type: "operator/preset_update", presetId },
    { type: "operator/blackout", active: true },
    { type: "operator/hide_character_names", active: true },
    { type: "operator/skip_stage_directions", active: true },
    { type: "operator/show_previous_line", active: false },
  ];
  return commands.reduce(applyProjectionV1Command, createInitialProjectionV1State(activeCue));
}

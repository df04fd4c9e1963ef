import { PROJECTION_OUTPUT_IDS, type ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";

/**
 * Adds the missing outputs to a package, so that it has all three that this computer offers. An added output gets a
 * copy of the main one's look, with a profile id of its own.
 */
export function resolveLocalProjectionProfiles(
  packageProfiles: ShowPackageProfilesV1,
): ShowPackageProfilesV1 {
  if (packageProfiles.outputs.length === PROJECTION_OUTPUT_IDS.length) return packageProfiles;
  const profiles = [...packageProfiles.profiles];
  const outputs = [...packageProfiles.outputs];
  const primary = outputs.find(({ outputId }) => outputId === "main") ?? outputs[0];
  const look = primary && findOutputSettings(packageProfiles, primary.outputId);
  if (!primary || !look) return packageProfiles;

  for (const outputId of PROJECTION_OUTPUT_IDS) {
    if (outputs.some((output) => output.outputId === outputId)) continue;
    let profileId = `dodazezev-local-${outputId}`;
    while (profiles.some(({ preset }) => preset.id === profileId)) profileId += "-local";
    profiles.push({ ...look, preset: { ...look.preset, id: profileId, language: primary.language } });
    outputs.push({ ...primary, outputId, profileId, expectedDisplayId: null });
  }
  outputs.sort((a, b) => positionOf(a.outputId) - positionOf(b.outputId));
  return { ...packageProfiles, profiles, outputs };
}

/** The package's own settings for an output. */
export function findOutputSettings(
  { profiles, outputs }: ShowPackageProfilesV1,
  outputId: ProjectionOutputId,
): ProjectionSettings | null {
  const output = outputs.find((candidate) => candidate.outputId === outputId);
  return profiles.find(({ preset }) => preset.id === output?.profileId) ?? null;
}

function positionOf(outputId: ProjectionOutputId): number {
  return PROJECTION_OUTPUT_IDS.indexOf(outputId);
}

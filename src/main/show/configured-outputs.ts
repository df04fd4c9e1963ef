/*
 * Turns the active package, the local profiles, the projection state and the settings in force
 * into one model per output, and hands back the previous list as long as none of these changed.
 * The last result is kept per show object in a weak map, so it goes away together with the show.
 * Package and projection state are compared by identity: they must be replaced to take effect,
 * because a change made inside the same object would still return the old models.
 */
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";
import type { ImportedPackage } from "../packages/imported-package";
import { resolveLocalProjectionProfiles } from "../projection/local-profiles";
import {
  buildConfiguredOutputModels,
  buildDefaultConfiguredOutputModel,
  type ConfiguredOutputModel,
} from "../projection/output-models";
import type { ConfiguredSettings } from "../projection/settings-in-force";
import type { ShowState } from "./show-state";

type BuiltModels = {
  readonly activePackage: ImportedPackage;
  readonly profiles: ShowPackageProfilesV1;
  readonly projectionState: ProjectionV1State;
  readonly settings: ConfiguredSettings;
  readonly models: readonly ConfiguredOutputModel[];
};

/** Models of the last call. Each window needs them for every update, and they only change with their input. */
const lastBuilt = new WeakMap<ShowState, BuiltModels>();

/** Models of all outputs of the active show, or of a single black output if no show is open. */
export function configuredOutputModels(show: ShowState): readonly ConfiguredOutputModel[] {
  const { activePackage, projectionState } = show;
  if (!activePackage) return [buildDefaultConfiguredOutputModel()];
  const { verified } = activePackage;
  const last = lastBuilt.get(show);
  const isSamePackage = last?.activePackage === activePackage;
  // The profiles are resolved again only for a different package object. The settings are then
  // worked out on every call, since they can change while package and state stay the same.
  const profiles = isSamePackage ? last.profiles : resolveLocalProjectionProfiles(verified.profiles);
  const settings = show.projectionSettings.configured(profiles.outputs);
  // Settings are compared by content, so a new object with equal entries still counts as
  // unchanged.
  if (isSamePackage && last.projectionState === projectionState && areSameSettings(last.settings, settings)) {
    return last.models;
  }
  const models = buildConfiguredOutputModels({
    profiles,
    payload: verified.payload,
    state: projectionState,
    contentLane: "projector",
    ...settings,
  });
  lastBuilt.set(show, { activePackage, profiles, projectionState, settings, models });
  return models;
}

/**
 * With equal sizes, checking the entries of one side is enough: nothing extra can hide in the
 * other. The settings of each output are compared by identity.
 */
function areSameSettings(a: ConfiguredSettings, b: ConfiguredSettings): boolean {
  return (
    a.settingsByOutput.size === b.settingsByOutput.size &&
    [...a.settingsByOutput].every(([outputId, settings]) => b.settingsByOutput.get(outputId) === settings) &&
    areSameSets(a.dirtyOutputIds, b.dirtyOutputIds) &&
    areSameSets(a.savedOutputIds, b.savedOutputIds)
  );
}

function areSameSets(a: ReadonlySet<unknown>, b: ReadonlySet<unknown>): boolean {
  return a.size === b.size && [...a].every((member) => b.has(member));
}

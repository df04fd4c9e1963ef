import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";
import type { ProjectionOutputRuntime } from "../../common/contract/controller-projection";
import { findOutputSettings } from "./local-profiles";

export type SettingsByOutput = ReadonlyMap<ProjectionOutputId, ProjectionSettings>;

export type SettingsSaveState = ProjectionOutputRuntime["settings"]["saveState"];

/** Settings that differ from the package's. Other outputs are omitted. */
export type ConfiguredSettings = {
  readonly settingsByOutput: SettingsByOutput;
  readonly dirtyOutputIds: ReadonlySet<ProjectionOutputId>;
  readonly savedOutputIds: ReadonlySet<ProjectionOutputId>;
};

/** Settings at the moment of a save. The generation shows whether the same show is still open. */
export type SaveCapture = { readonly generation: number; readonly settings: ProjectionSettings };

export type SettingsUpdate = { readonly ok: false } | { readonly ok: true; readonly changed: boolean };

/**
 * The look of each output of the active show. It has three layers: the package's settings, those saved on this
 * computer, and the operator's unsaved edits. Settings objects are never changed, so they needn't be copied.
 */
export class ProjectionSettingsStore {
  /** Called for each output that was edited, even if the edit was undone. */
  onUpdate: (outputId: ProjectionOutputId) => void = () => undefined;
  /** Called for each output that was reset to the package's look. */
  onRestore: (outputId: ProjectionOutputId) => void = () => undefined;

  #profiles: ShowPackageProfilesV1 | null = null;
  #languages: ReadonlySet<string> = new Set();
  #generation = 0;
  /** Looks that outputs keep until the live show ends, instead of the package's. They are never saved by themselves. */
  readonly #kept = new Map<ProjectionOutputId, ProjectionSettings>();
  readonly #saved = new Map<ProjectionOutputId, ProjectionSettings>();
  readonly #edited = new Map<ProjectionOutputId, ProjectionSettings>();
  readonly #saveStates = new Map<ProjectionOutputId, SettingsSaveState>();

  /** Loads the settings of another show. Saved ones that its package doesn't allow any more are dropped. */
  reset(
    profiles: ShowPackageProfilesV1,
    saved: SettingsByOutput = new Map(),
    languages: readonly string[] = profiles.profiles.map(({ preset }) => preset.language),
  ): void {
    this.clear();
    this.#profiles = profiles;
    this.#languages = new Set(languages);
    for (const [outputId, settings] of saved) {
      if (this.#isAllowed(outputId, settings)) this.#saved.set(outputId, settings);
    }
  }

  clear(): void {
    this.#generation += 1;
    this.#profiles = null;
    this.#languages = new Set();
    for (const layer of [this.#kept, this.#saved, this.#edited, this.#saveStates]) layer.clear();
  }

  /** Lets an output keep this look although its package has another one, until `followPackage` is called. */
  keepLook(outputId: ProjectionOutputId, settings: ProjectionSettings): void {
    if (this.#isAllowed(outputId, settings)) this.#kept.set(outputId, settings);
  }

  followPackage(): void {
    this.#kept.clear();
  }

  baseline(outputId: ProjectionOutputId): ProjectionSettings | null {
    return this.#profiles && findOutputSettings(this.#profiles, outputId);
  }

  /** The settings that are used now. */
  resolve(outputId: ProjectionOutputId): ProjectionSettings | null {
    return this.#edited.get(outputId) ?? this.#withoutEdits(outputId);
  }

  isDirty(outputId: ProjectionOutputId): boolean {
    return this.#edited.has(outputId);
  }

  isSaved(outputId: ProjectionOutputId): boolean {
    return this.#saved.has(outputId);
  }

  isCustomized(outputId: ProjectionOutputId): boolean {
    return this.isDirty(outputId) || this.isSaved(outputId);
  }

  configured(outputs: readonly { readonly outputId: ProjectionOutputId }[]): ConfiguredSettings {
    const outputIds = outputs.map(({ outputId }) => outputId);
    const settingsByOutput = new Map<ProjectionOutputId, ProjectionSettings>();
    for (const outputId of outputIds) {
      const settings = this.#edited.get(outputId) ?? this.#saved.get(outputId) ?? this.#kept.get(outputId);
      if (settings) settingsByOutput.set(outputId, settings);
    }
    return {
      settingsByOutput,
      dirtyOutputIds: new Set(outputIds.filter((outputId) => this.isDirty(outputId))),
      savedOutputIds: new Set(outputIds.filter((outputId) => this.isSaved(outputId))),
    };
  }

  /** Replaces the settings of an output. Refuses to change values that only the package may set. */
  update(outputId: ProjectionOutputId, candidate: ProjectionSettings): SettingsUpdate {
    const inForce = this.resolve(outputId);
    if (!inForce || !this.#isAllowed(outputId, candidate)) return { ok: false };
    if (areSame(candidate, inForce)) return { ok: true, changed: false };
    this.#setEdited(outputId, candidate);
    this.onUpdate(outputId);
    return { ok: true, changed: true };
  }

  captureSave(outputId: ProjectionOutputId): SaveCapture | null {
    const settings = this.resolve(outputId);
    return settings && { generation: this.#generation, settings };
  }

  /** Records that the captured settings were saved. Returns false if another show was opened meanwhile. */
  markSaved(outputId: ProjectionOutputId, capture: SaveCapture | null = this.captureSave(outputId)): boolean {
    const inForce = this.resolve(outputId);
    if (!inForce || capture?.generation !== this.#generation) return false;
    this.#saved.set(outputId, capture.settings);
    // Edits that were made during the save are still in use, and still have to be saved.
    this.#setEdited(outputId, inForce);
    return true;
  }

  /**
   * Resets an output to the package's look. Returns false if it had no other. The first output keeps its screen count,
   * because that affects the other outputs, which the audience may be looking at.
   */
  restore(outputId: ProjectionOutputId): boolean {
    const hadOtherLook = this.isCustomized(outputId) || this.#kept.has(outputId);
    const screenCount = this.resolve(outputId)?.setup.screenCount;
    for (const layer of [this.#kept, this.#saved, this.#edited, this.#saveStates]) layer.delete(outputId);
    this.onRestore(outputId);
    const baseline = this.baseline(outputId);
    if (baseline && screenCount && outputId === this.#profiles?.outputs[0]?.outputId) {
      this.update(outputId, { ...baseline, setup: { ...baseline.setup, screenCount } });
    }
    return hadOtherLook;
  }

  saveState(outputId: ProjectionOutputId): SettingsSaveState {
    return this.#saveStates.get(outputId) ?? (this.isSaved(outputId) ? "saved" : "idle");
  }

  setSaveState(outputId: ProjectionOutputId, state: SettingsSaveState): void {
    this.#saveStates.set(outputId, state);
  }

  #withoutEdits(outputId: ProjectionOutputId): ProjectionSettings | null {
    return this.#saved.get(outputId) ?? this.#kept.get(outputId) ?? this.baseline(outputId);
  }

  #setEdited(outputId: ProjectionOutputId, settings: ProjectionSettings): void {
    const unedited = this.#withoutEdits(outputId);
    if (unedited && areSame(settings, unedited)) this.#edited.delete(outputId);
    else this.#edited.set(outputId, settings);
  }

  #isAllowed(outputId: ProjectionOutputId, { preset, setup }: ProjectionSettings): boolean {
    const baseline = this.baseline(outputId);
    return (
      baseline !== null &&
      this.#languages.has(preset.language) &&
      preset.id === baseline.preset.id &&
      setup.secondaryLanguage === baseline.setup.secondaryLanguage &&
      setup.tertiaryLanguage === baseline.setup.tertiaryLanguage
    );
  }
}

function areSame(a: ProjectionSettings, b: ProjectionSettings): boolean {
  return haveSameFields(a.preset, b.preset) && haveSameFields(a.setup, b.setup);
}

function haveSameFields<Fields extends object>(a: Fields, b: Fields): boolean {
  return (Object.keys(a) as (keyof Fields)[]).every((field) => a[field] === b[field]);
}

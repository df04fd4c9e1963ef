import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";
import type { ProjectionOutputRuntime } from "../../common/contract/controller-projection";
import { findOutputSettings } from "./local-profiles";

export type SettingsByOutput = ReadonlyMap<ProjectionOutputId, ProjectionSettings>;

export type SettingsSaveState = ProjectionOutputRuntime["settings"]["saveState"];

/** What the operator made of the outputs. Outputs without a change are left out. */
export type ConfiguredSettings = {
  readonly settingsByOutput: SettingsByOutput;
  readonly dirtyOutputIds: ReadonlySet<ProjectionOutputId>;
  readonly savedOutputIds: ReadonlySet<ProjectionOutputId>;
};

/** Settings as they were at one moment. The generation tells whether the store still holds the same show. */
export type SaveCapture = { readonly generation: number; readonly settings: ProjectionSettings };

export type SettingsUpdate = { readonly ok: false } | { readonly ok: true; readonly changed: boolean };

/**
 * The look of each output of the active show, in three layers: what the package gives, over it what was saved
 * on this computer, over that what the operator has edited since. Settings are replaced, never changed, so
 * they are handed on without being copied.
 */
export class ProjectionSettingsStore {
  /** Told of each output that was edited, also when the edit led back to what is saved. */
  onUpdate: (outputId: ProjectionOutputId) => void = () => undefined;
  /** Told of each output that went back to the package's look. */
  onRestore: (outputId: ProjectionOutputId) => void = () => undefined;

  #profiles: ShowPackageProfilesV1 | null = null;
  #languages: ReadonlySet<string> = new Set();
  #generation = 0;
  readonly #saved = new Map<ProjectionOutputId, ProjectionSettings>();
  readonly #edited = new Map<ProjectionOutputId, ProjectionSettings>();
  readonly #saveStates = new Map<ProjectionOutputId, SettingsSaveState>();

  /** Takes over another show. Saved settings that its package no longer allows are dropped. */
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
    for (const layer of [this.#saved, this.#edited, this.#saveStates]) layer.clear();
  }

  baseline(outputId: ProjectionOutputId): ProjectionSettings | null {
    return this.#profiles && findOutputSettings(this.#profiles, outputId);
  }

  /** The settings in force. */
  resolve(outputId: ProjectionOutputId): ProjectionSettings | null {
    return this.#edited.get(outputId) ?? this.#beneathEdits(outputId);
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
      const settings = this.isCustomized(outputId) && this.resolve(outputId);
      if (settings) settingsByOutput.set(outputId, settings);
    }
    return {
      settingsByOutput,
      dirtyOutputIds: new Set(outputIds.filter((outputId) => this.isDirty(outputId))),
      savedOutputIds: new Set(outputIds.filter((outputId) => this.isSaved(outputId))),
    };
  }

  /** Offers whole new settings. Refused are those that would change what only the package may set. */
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

  /** Records that the captured settings are on disk. False when another show has come in the meantime. */
  markSaved(outputId: ProjectionOutputId, capture: SaveCapture | null = this.captureSave(outputId)): boolean {
    const inForce = this.resolve(outputId);
    if (!inForce || capture?.generation !== this.#generation) return false;
    this.#saved.set(outputId, capture.settings);
    // What was edited while the write ran stays in force, and stays to be saved.
    this.#setEdited(outputId, inForce);
    return true;
  }

  /**
   * Goes back to the package's look. False when the output had no other. The first output keeps its screen
   * count, which is the show's: its other outputs may be before an audience.
   */
  restore(outputId: ProjectionOutputId): boolean {
    const wasCustomized = this.isCustomized(outputId);
    const screenCount = this.resolve(outputId)?.setup.screenCount;
    for (const layer of [this.#saved, this.#edited, this.#saveStates]) layer.delete(outputId);
    this.onRestore(outputId);
    const baseline = this.baseline(outputId);
    if (baseline && screenCount && outputId === this.#profiles?.outputs[0]?.outputId) {
      this.update(outputId, { ...baseline, setup: { ...baseline.setup, screenCount } });
    }
    return wasCustomized;
  }

  saveState(outputId: ProjectionOutputId): SettingsSaveState {
    return this.#saveStates.get(outputId) ?? (this.isSaved(outputId) ? "saved" : "idle");
  }

  setSaveState(outputId: ProjectionOutputId, state: SettingsSaveState): void {
    this.#saveStates.set(outputId, state);
  }

  #beneathEdits(outputId: ProjectionOutputId): ProjectionSettings | null {
    return this.#saved.get(outputId) ?? this.baseline(outputId);
  }

  #setEdited(outputId: ProjectionOutputId, settings: ProjectionSettings): void {
    const beneath = this.#beneathEdits(outputId);
    if (beneath && areSame(settings, beneath)) this.#edited.delete(outputId);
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

import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ProjectionSettingsView } from "../../common/contract/settings-view";
import { SerialQueue } from "../disk/serial-queue";
import {
  type OperatorOptions,
  type ProjectionWindowPreferences,
  projectionOperatorPreferences,
  readProjectionWindowPreferences,
  type ShowPreferences,
  type ShowSource,
  selectProjectionShowPreferences,
  type WindowLayout,
  writeProjectionWindowPreferences,
} from "./preferences-file";

export type PreferencesSaveState = "saved" | "pending" | "failed";

/** Delays saving, so that a drag causes a single write. */
const WRITE_DELAY_MS = 150;

/**
 * The operator's choices for the selected show or, if there is none, for all shows: options, displays and window
 * positions. The file is only read at the start. After that, each write saves the complete state from memory.
 */
export class OperatorPreferences {
  /** Outputs with transparent windows, whether they are open or not. */
  readonly transparentOutputs: Set<ProjectionOutputId>;

  /** Called after each write, because the save state has changed. */
  onWritten: () => void = () => undefined;

  readonly #path: string;
  readonly #record: ProjectionWindowPreferences;
  #show: ShowPreferences | null = null;
  #timer: NodeJS.Timeout | null = null;
  /** Serialises the writes, because an older one must never replace a newer one. */
  readonly #writes = new SerialQueue();
  /** The next write, if it hasn't started yet. It will include every change until then. */
  #nextWrite: Promise<boolean> | null = null;
  #isWriting = false;
  #isSaved = true;

  /** With an empty path, nothing is saved to disk. */
  constructor(path = "") {
    this.#path = path;
    this.#record = readProjectionWindowPreferences(path);
    this.transparentOutputs = new Set(this.#record.transparentOutputs);
  }

  get #scope(): ShowPreferences {
    return this.#show ?? this.#record;
  }

  /** Selects a show's preferences. A new deployment of a show inherits those of `predecessor`. */
  selectShowPreferences(source: ShowSource, predecessor?: ShowSource): void {
    void this.flushWindowPreferences();
    // Older files have no entries for shows. The first show takes over their transparent outputs.
    const isFirstShow = Object.keys(this.#record.shows ?? {}).length === 0;
    const inherited = isFirstShow ? [...this.transparentOutputs] : [];
    this.#show = selectProjectionShowPreferences(this.#record, source, predecessor);
    const transparent = this.#show.transparentOutputs ?? inherited;
    this.transparentOutputs.clear();
    for (const outputId of transparent) this.transparentOutputs.add(outputId);
    // Save the inherited preferences now, because the predecessor may be gone at the next start.
    void this.flushWindowPreferences();
  }

  layout(outputId: ProjectionOutputId): WindowLayout | null {
    return this.#scope.windowLayouts?.[outputId] ?? null;
  }

  preferredDisplay(outputId: ProjectionOutputId): string | null {
    return this.layout(outputId)?.displayId ?? null;
  }

  setLayout(outputId: ProjectionOutputId, layout: WindowLayout): void {
    this.#scope.windowLayouts = { ...this.#scope.windowLayouts, [outputId]: layout };
  }

  settingsView(): ProjectionSettingsView | null {
    return this.#scope.settingsView ?? null;
  }

  rememberSettingsView(view: ProjectionSettingsView): Promise<boolean> {
    const consolePreview = view.consolePreview ?? this.#scope.settingsView?.consolePreview;
    this.#scope.settingsView = { ...view, ...(consolePreview ? { consolePreview } : {}) };
    return this.flushWindowPreferences();
  }

  operatorPreferences(): Partial<OperatorOptions> {
    return this.#scope.operatorOptions ?? {};
  }

  saveOperatorPreferences(state: ProjectionV1State): void {
    this.#scope.operatorOptions = projectionOperatorPreferences(state);
    void this.flushWindowPreferences();
  }

  writeSoon(): void {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.flushWindowPreferences(), WRITE_DELAY_MS);
    this.#timer.unref();
  }

  /**
   * Saves all choices. Resolves to false if that fails. Asynchronous, because a busy disk may take seconds and the
   * operator's next cue must not wait for it.
   */
  flushWindowPreferences(): Promise<boolean> {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
    if (this.#path === "") return Promise.resolve(true);
    const transparentOutputs = [...this.transparentOutputs];
    this.#record.transparentOutputs = transparentOutputs;
    if (this.#show) this.#show.transparentOutputs = transparentOutputs;
    this.#nextWrite ??= this.#writes.run(() => this.#write());
    return this.#nextWrite;
  }

  windowPreferencesSaveState(): PreferencesSaveState {
    if (!this.#isSaved) return "failed";
    return this.#timer || this.#nextWrite || this.#isWriting ? "pending" : "saved";
  }

  async #write(): Promise<boolean> {
    this.#nextWrite = null;
    this.#isWriting = true;
    const isSaved = await writeProjectionWindowPreferences(this.#path, this.#record);
    this.#isWriting = false;
    this.#isSaved = isSaved;
    this.onWritten();
    return isSaved;
  }
}

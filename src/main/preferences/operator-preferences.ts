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

/** Turns the many notices of one drag into one write. */
const WRITE_DELAY_MS = 150;

/**
 * What the operator chose for the selected show or, while there is none, for all: options, displays, and how
 * the windows stand on them. The file is read once; from then on memory holds the truth and every write stores
 * all of it.
 */
export class OperatorPreferences {
  /** Outputs whose windows are transparent, whether open or not. */
  readonly transparentOutputs: Set<ProjectionOutputId>;

  /** Called after each write, because the save state has changed. */
  onWritten: () => void = () => undefined;

  readonly #path: string;
  readonly #record: ProjectionWindowPreferences;
  #show: ShowPreferences | null = null;
  #timer: NodeJS.Timeout | null = null;
  /** One write at a time: an older one must never replace a newer one. */
  readonly #writes = new SerialQueue();
  /** A write that has not started yet, and will store every change made until then. */
  #nextWrite: Promise<boolean> | null = null;
  #isWriting = false;
  #isSaved = true;

  /** An empty path keeps everything in memory only. */
  constructor(path = "") {
    this.#path = path;
    this.#record = readProjectionWindowPreferences(path);
    this.transparentOutputs = new Set(this.#record.transparentOutputs);
  }

  get #scope(): ShowPreferences {
    return this.#show ?? this.#record;
  }

  /** A show without an entry inherits that of its predecessor, an earlier deployment. */
  selectShowPreferences(source: ShowSource, predecessor?: ShowSource): void {
    void this.flushWindowPreferences();
    // Files written before there were entries for shows hand their transparency to the first show.
    const isFirstShow = Object.keys(this.#record.shows ?? {}).length === 0;
    const inherited = isFirstShow ? [...this.transparentOutputs] : [];
    this.#show = selectProjectionShowPreferences(this.#record, source, predecessor);
    const transparent = this.#show.transparentOutputs ?? inherited;
    this.transparentOutputs.clear();
    for (const outputId of transparent) this.transparentOutputs.add(outputId);
    // The next start may no longer find what the entry has inherited.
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
   * Stores all that was chosen until now; false when that failed. Never blocks the main thread: a busy disk may
   * take seconds, and the operator's next cue must not wait for it.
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

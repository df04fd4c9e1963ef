import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ProjectionSettingsView } from "../../common/contract/settings-view";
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
} from "./window-preferences-file";

export type PreferencesSaveState = "saved" | "pending" | "failed";

/** Turns the many notices of one drag into one write. */
const WRITE_DELAY_MS = 150;

/**
 * What the operator chose about the windows, for the selected show or, while there is none, for all. The file
 * is read once; from then on memory holds the truth and every write stores all of it.
 */
export class WindowPreferences {
  /** Outputs whose windows are transparent, whether open or not. */
  readonly transparentOutputs: Set<ProjectionOutputId>;

  readonly #path: string;
  readonly #record: ProjectionWindowPreferences;
  readonly #onDelayedWrite: () => void;
  #show: ShowPreferences | null = null;
  #timer: NodeJS.Timeout | null = null;
  #isSaved = true;

  /** An empty path keeps everything in memory only. */
  constructor(path: string, onDelayedWrite: () => void) {
    this.#path = path;
    this.#onDelayedWrite = onDelayedWrite;
    this.#record = readProjectionWindowPreferences(path);
    this.transparentOutputs = new Set(this.#record.transparentOutputs);
  }

  get #scope(): ShowPreferences {
    return this.#show ?? this.#record;
  }

  selectShow(source: ShowSource): void {
    this.flush();
    // Files written before there were entries for shows hand their transparency to the first show.
    const isFirstShow = Object.keys(this.#record.shows ?? {}).length === 0;
    const inherited = isFirstShow ? [...this.transparentOutputs] : [];
    this.#show = selectProjectionShowPreferences(this.#record, source);
    const transparent = this.#show.transparentOutputs ?? inherited;
    this.transparentOutputs.clear();
    for (const outputId of transparent) this.transparentOutputs.add(outputId);
  }

  layout(outputId: ProjectionOutputId): WindowLayout | null {
    return this.#scope.windowLayouts?.[outputId] ?? null;
  }

  setLayout(outputId: ProjectionOutputId, layout: WindowLayout): void {
    this.#scope.windowLayouts = { ...this.#scope.windowLayouts, [outputId]: layout };
  }

  settingsView(): ProjectionSettingsView | null {
    return this.#scope.settingsView ?? null;
  }

  rememberSettingsView(view: ProjectionSettingsView): boolean {
    const consolePreview = view.consolePreview ?? this.#scope.settingsView?.consolePreview;
    this.#scope.settingsView = { ...view, ...(consolePreview ? { consolePreview } : {}) };
    return this.flush();
  }

  operatorOptions(): Partial<OperatorOptions> {
    return this.#scope.operatorOptions ?? {};
  }

  saveOperatorOptions(state: ProjectionV1State): void {
    this.#scope.operatorOptions = projectionOperatorPreferences(state);
    this.flush();
  }

  writeSoon(): void {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.flush();
      this.#onDelayedWrite();
    }, WRITE_DELAY_MS);
    this.#timer.unref();
  }

  flush(): boolean {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
    if (this.#path === "") return true;
    const transparentOutputs = [...this.transparentOutputs];
    this.#record.transparentOutputs = transparentOutputs;
    if (this.#show) this.#show.transparentOutputs = transparentOutputs;
    this.#isSaved = writeProjectionWindowPreferences(this.#path, this.#record);
    return this.#isSaved;
  }

  saveState(): PreferencesSaveState {
    if (!this.#isSaved) return "failed";
    return this.#timer ? "pending" : "saved";
  }
}

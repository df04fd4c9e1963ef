import { PROJECTION_OUTPUT_IDS, type ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { errorKind } from "../../common/error-kind";
import type { ProjectionSettingsStore, SaveCapture, SettingsSaveState } from "./settings-in-force";

/** Dragging a slider causes many edits, which are saved together after the last one. */
const WRITE_DELAY_MS = 150;

interface AutoSaveOptions {
  readonly settings: ProjectionSettingsStore;
  /** Manifest of the active package. */
  readonly manifest: () => ShowPackageManifestV1 | null;
  readonly save: (
    manifest: ShowPackageManifestV1,
    outputId: ProjectionOutputId,
    settings: ProjectionSettings,
  ) => Promise<void>;
  readonly remove: (manifest: ShowPackageManifestV1, outputId: ProjectionOutputId) => Promise<void>;
  /** Called when the save state of an output has changed. */
  readonly changed: () => void;
  readonly now?: () => number;
}

interface Save {
  /** The package that the edits belong to, even if another one is active by now. */
  readonly manifest: ShowPackageManifestV1;
  readonly outputId: ProjectionOutputId;
  capture: SaveCapture;
  /** The output was reset to the package's look since. */
  isRevoked: boolean;
}

/** Saves every edit of the settings shortly afterwards, one write at a time. */
export class ProjectionSettingsAutoSave {
  readonly #options: AutoSaveOptions;
  #waiting: Save[] = [];
  #running: Save | null = null;
  #timer: NodeJS.Timeout | null = null;
  #drain: Promise<void> | null = null;

  constructor(options: AutoSaveOptions) {
    this.#options = options;
    options.settings.onUpdate = (outputId) => this.schedule(outputId);
    options.settings.onRestore = (outputId) => this.#revoke(outputId);
  }

  schedule(outputId: ProjectionOutputId): void {
    const { settings } = this.#options;
    const manifest = this.#options.manifest();
    const capture = settings.captureSave(outputId);
    if (!manifest || !capture) return;
    const waiting = this.#findWaiting(manifest, outputId);
    if (waiting) waiting.capture = capture;
    else this.#waiting.push({ manifest, outputId, capture, isRevoked: false });
    settings.setSaveState(outputId, "pending");
    this.#stopTimer();
    this.#timer = setTimeout(() => void this.flush(), WRITE_DELAY_MS);
    this.#timer.unref();
  }

  /**
   * Saves all pending edits, the given output in any case, and outputs whose last save has failed. Resolves to false if
   * one of them fails again.
   */
  async flush(outputId?: ProjectionOutputId): Promise<boolean> {
    const hasFailed = (id: ProjectionOutputId) => this.#options.settings.saveState(id) === "failed";
    for (const id of PROJECTION_OUTPUT_IDS) if (id === outputId || hasFailed(id)) this.schedule(id);
    do {
      this.#stopTimer();
      this.#drain ??= this.#writeAll().finally(() => {
        this.#drain = null;
      });
      await this.#drain;
    } while (this.#waiting.length > 0);
    return !PROJECTION_OUTPUT_IDS.some(hasFailed);
  }

  /**
   * Like `flush`, before another package is opened. The settings of an expired package can't be saved any more, which
   * must not prevent the operator from opening its new version.
   */
  async flushBeforeReplacement(): Promise<boolean> {
    if (await this.flush()) return true;
    const { manifest, now = Date.now } = this.#options;
    const active = manifest();
    return active !== null && Date.parse(active.notAfter) <= now();
  }

  async #writeAll(): Promise<void> {
    for (let next = this.#waiting.shift(); next; next = this.#waiting.shift()) {
      this.#running = next;
      await this.#write(next);
      this.#running = null;
    }
  }

  async #write(save: Save): Promise<void> {
    const { manifest, outputId, capture } = save;
    const { settings } = this.#options;
    this.#report(save, "saving");
    try {
      await this.#options.save(manifest, outputId, capture.settings);
      if (save.isRevoked) await this.#options.remove(manifest, outputId);
      else if (this.#isCurrent(save) && settings.markSaved(outputId, capture)) {
        this.#report(save, this.#findWaiting(manifest, outputId) ? "pending" : "saved");
      }
    } catch (error) {
      console.warn(`[dodazezev-show] settings-save-failed output=${outputId} error=${errorKind(error)}`);
      this.#report(save, "failed");
    }
  }

  #report(save: Save, state: SettingsSaveState): void {
    if (!this.#isCurrent(save)) return;
    this.#options.settings.setSaveState(save.outputId, state);
    try {
      this.#options.changed();
    } catch {
      // The windows will get the new state with the next update. The save itself must continue.
    }
  }

  #isCurrent({ manifest, outputId, capture }: Save): boolean {
    return (
      this.#options.manifest() === manifest &&
      this.#options.settings.captureSave(outputId)?.generation === capture.generation
    );
  }

  #revoke(outputId: ProjectionOutputId): void {
    const manifest = this.#options.manifest();
    const isOfOutput = (save: Save) => save.outputId === outputId && save.manifest === manifest;
    this.#waiting = this.#waiting.filter((save) => !isOfOutput(save));
    if (this.#running && isOfOutput(this.#running)) this.#running.isRevoked = true;
  }

  #findWaiting(manifest: ShowPackageManifestV1, outputId: ProjectionOutputId): Save | undefined {
    return this.#waiting.find((save) => save.manifest === manifest && save.outputId === outputId);
  }

  #stopTimer(): void {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
  }
}

import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { SettingsEdit } from "@lanternquill/shared-ui/projection-settings/settings-edits";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";
import type { UpdateProjectionSettingsRequest } from "../../../common/contract/requests/settings-requests";
import {
  reconcileProjectionSettingsDrafts,
  type SettingsDrafts,
  workingSettings,
} from "./native-projection-settings-model";

type OutputEdit = (
  ...[settings, outputId]: [...Parameters<SettingsEdit>, ProjectionOutputId]
) => ProjectionSettings;

const OK: DodazezevActionResult = { ok: true, code: "ok" };

/**
 * Carries the operator's edits to one show: each counts at once as a draft, and they are written one after the
 * other. A draft stays until the show has it, also when a write fails.
 */
export class SettingsWriter {
  readonly #bridge: Pick<ControllerBridge, "updateProjectionSettings">;
  readonly #listeners = new Set<() => void>();
  /** How many writes of an output have not ended. */
  readonly #waiting = new Map<ProjectionOutputId, number>();
  #outputs: readonly ProjectionOutputRuntime[] = [];
  #drafts: SettingsDrafts = new Map();
  #lastWrite: Promise<unknown> = Promise.resolve();
  #isClosed = false;
  #editCount = 0;
  /** The last edit that `hurry` has written, and how that ended. */
  #hurried: { readonly edit: number; readonly results: Promise<readonly DodazezevActionResult[]> } | null =
    null;

  constructor(bridge: Pick<ControllerBridge, "updateProjectionSettings">) {
    this.#bridge = bridge;
  }

  get drafts(): SettingsDrafts {
    return this.#drafts;
  }

  /**
   * For settings that take time to work out. What it gives tells whether they still count: any edit since, another
   * claim and another show end them.
   */
  claim(): () => boolean {
    this.#editCount += 1;
    const editCount = this.#editCount;
    return () => editCount === this.#editCount && !this.#isClosed;
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  /** To be called with every snapshot. */
  see(outputs: readonly ProjectionOutputRuntime[]): void {
    this.#outputs = outputs;
    this.#reconcile();
  }

  /** Gives the first failure. */
  async edit(outputIds: readonly ProjectionOutputId[], edit: OutputEdit): Promise<DodazezevActionResult> {
    this.#editCount += 1;
    const number = this.#editCount;
    const requests = this.#draft(outputIds, edit);
    const write = this.#lastWrite.then(() =>
      this.#hurried && number <= this.#hurried.edit ? this.#hurried.results : this.#sendAll(requests),
    );
    this.#lastWrite = write;
    const results = await write;
    for (const { outputId } of requests) this.#count(outputId, -1);
    // A write that changes nothing brings no new snapshot.
    this.#reconcile();
    return results.find(({ ok }) => !ok) ?? OK;
  }

  /** Writes what still waits for its turn now: with the page, it would be lost. */
  hurry(): void {
    this.#hurried = { edit: this.#editCount, results: this.#sendAll([...this.#drafts.values()]) };
  }

  /** Takes back what the show refused, without writing anything. */
  amend(outputIds: readonly ProjectionOutputId[], edit: OutputEdit): void {
    const drafted = outputIds.filter((outputId) => this.#drafts.has(outputId));
    for (const { outputId } of this.#draft(drafted, edit)) this.#count(outputId, -1);
    this.#reconcile();
  }

  /** Lets go of an output's draft: the show has got settings from elsewhere. */
  drop(outputId: ProjectionOutputId): void {
    this.#setDrafts(new Map([...this.#drafts].filter(([id]) => id !== outputId)));
  }

  /** Ends when every edit made so far has been written, or has failed. */
  async written(): Promise<void> {
    await this.#lastWrite;
  }

  close(): void {
    this.#isClosed = true;
  }

  #draft(outputIds: readonly ProjectionOutputId[], edit: OutputEdit) {
    const requests = this.#outputs
      .filter(({ outputId }) => outputIds.includes(outputId))
      .map((output) => {
        const { outputId, ...settings } = workingSettings(this.#drafts, output);
        return { outputId, ...edit(settings, outputId) };
      });
    for (const { outputId } of requests) this.#count(outputId, 1);
    this.#setDrafts(new Map([...this.#drafts, ...requests.map((one) => [one.outputId, one] as const)]));
    return requests;
  }

  #sendAll(requests: readonly UpdateProjectionSettingsRequest[]): Promise<readonly DodazezevActionResult[]> {
    return Promise.all(requests.map((request) => this.#send(request)));
  }

  async #send(request: UpdateProjectionSettingsRequest): Promise<DodazezevActionResult> {
    if (this.#isClosed) return { ok: false, code: "cloud_package_changed" };
    return this.#bridge
      .updateProjectionSettings(request)
      .catch((): DodazezevActionResult => ({ ok: false, code: "internal_error" }));
  }

  #count(outputId: ProjectionOutputId, change: 1 | -1): void {
    this.#waiting.set(outputId, (this.#waiting.get(outputId) ?? 0) + change);
  }

  /** While writes wait, the show may have a value only because it had it before them. */
  #reconcile(): void {
    const settled = this.#outputs.filter(({ outputId }) => !this.#waiting.get(outputId));
    this.#setDrafts(reconcileProjectionSettingsDrafts(this.#drafts, settled));
  }

  #setDrafts(drafts: SettingsDrafts): void {
    if (drafts === this.#drafts) return;
    this.#drafts = drafts;
    for (const listener of this.#listeners) listener();
  }
}

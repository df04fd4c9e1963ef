import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { supportCode } from "../../../common/texts/action-failures";
import type { SettingsWriter } from "./settings-writer";

const OK: DodazezevActionResult = { ok: true, code: "ok" };

type FilesBridge = Pick<
  ControllerBridge,
  | "exportProjectionSettings"
  | "getSnapshot"
  | "importProjectionSettings"
  | "restoreProjectionSettings"
  | "saveProjectionSettings"
>;

type Operation = "SAVE" | "EXPORT" | "IMPORT" | "RESTORE";

/** Ends an operation with a result to show to the operator. */
class Refusal extends Error {
  override readonly name = "Refusal";
  constructor(readonly result: DodazezevActionResult) {
    super(result.code);
  }
}

export function showIdentity({ package: show }: Pick<DodazezevSnapshot, "package">): string {
  return `${show?.packageId ?? "none"}:${show?.revisionId ?? "none"}`;
}

/**
 * Saves, exports, imports and restores the settings of one show. Each operation first waits for earlier edits to be
 * written, and fails if another show has been opened meanwhile.
 */
export class SettingsFiles {
  readonly #bridge: FilesBridge;
  readonly #writer: SettingsWriter;
  readonly #show: string;

  constructor(bridge: FilesBridge, writer: SettingsWriter, show: string) {
    this.#bridge = bridge;
    this.#writer = writer;
    this.#show = show;
  }

  /** Saves every output with changes, and always the selected one. */
  save(selected?: ProjectionOutputId): Promise<DodazezevActionResult> {
    return this.#run("SAVE_INTERNAL_ERROR", async () => {
      const drafted = [...this.#writer.drafts.keys()];
      await this.#writePending("SAVE", drafted);
      const outputs = await this.#outputs("SAVE");
      const targets = outputs.filter(
        ({ outputId, settings }) => settings.dirty || outputId === selected || drafted.includes(outputId),
      );
      const results = await Promise.all(
        targets.map(({ outputId }) => this.#bridge.saveProjectionSettings(outputId)),
      );
      accept(results.find(({ ok }) => !ok));
    });
  }

  /** Like `save`, but also checks that no unsaved change is left. */
  saveAll(): Promise<DodazezevActionResult> {
    return this.#run("SAVE_SNAPSHOT_IPC_FAILED", async () => {
      accept(await this.save());
      const outputs = await this.#outputs("SAVE");
      this.#writer.sync(outputs);
      const isLeft =
        this.#writer.drafts.size > 0 || outputs.some(({ enabled, settings }) => enabled && settings.dirty);
      if (isLeft) accept(refused("DODAZEZEV_SETTINGS_SAVE_CONFIRMATION_MISSING"));
    });
  }

  exportPreset(outputId: ProjectionOutputId): Promise<DodazezevActionResult> {
    return this.#run("EXPORT_IPC_FAILED", async () => {
      await this.#writePending("EXPORT", this.#writer.drafts.has(outputId) ? [outputId] : []);
      await this.#outputs("EXPORT");
      accept(await this.#bridge.exportProjectionSettings(outputId));
    });
  }

  importPreset(outputId: ProjectionOutputId): Promise<DodazezevActionResult> {
    return this.#replace("IMPORT", outputId, () => this.#bridge.importProjectionSettings(outputId));
  }

  /** Restores the settings that came with the show. */
  restorePreset(outputId: ProjectionOutputId): Promise<DodazezevActionResult> {
    return this.#replace("RESTORE", outputId, () => this.#bridge.restoreProjectionSettings(outputId));
  }

  #replace(
    operation: "IMPORT" | "RESTORE",
    outputId: ProjectionOutputId,
    replace: () => Promise<DodazezevActionResult>,
  ): Promise<DodazezevActionResult> {
    return this.#run(operation === "IMPORT" ? "IMPORT_IPC_FAILED" : "RESTORE_INTERNAL_ERROR", async () => {
      await this.#writer.written();
      await this.#outputs(operation);
      accept(await replace());
      const outputs = await this.#outputs(operation);
      this.#writer.drop(outputId);
      this.#writer.sync(outputs);
    });
  }

  /** Writes the drafts of these outputs again, including those that were refused before. */
  async #writePending(operation: Operation, outputIds: readonly ProjectionOutputId[]): Promise<void> {
    await this.#writer.written();
    await this.#outputs(operation);
    const pending = outputIds.filter((outputId) => this.#writer.drafts.has(outputId));
    if (pending.length === 0) return;
    const result = await this.#writer.edit(pending, (settings) => settings);
    // The main process refused the settings themselves, so report that and not a failed file operation.
    if (!result.ok) accept(refused(supportCode(result, "settings_apply")));
  }

  async #outputs(operation: Operation): Promise<readonly ProjectionOutputRuntime[]> {
    const snapshot = await this.#bridge.getSnapshot();
    if (showIdentity(snapshot) !== this.#show) {
      accept(refused(`DODAZEZEV_SETTINGS_${operation}_SHOW_CHANGED`));
    }
    return snapshot.projection.outputs;
  }

  /** Runs an operation. `lostCode` is the support code if the main process doesn't answer. */
  async #run(lostCode: string, work: () => Promise<void>): Promise<DodazezevActionResult> {
    try {
      await work();
      return OK;
    } catch (error) {
      return error instanceof Refusal ? error.result : refused(`DODAZEZEV_SETTINGS_${lostCode}`);
    }
  }
}

function accept(result: DodazezevActionResult | undefined): void {
  if (result && !result.ok) throw new Refusal(result);
}

function refused(diagnosticCode: string): DodazezevActionResult {
  return { ok: false, code: "internal_error", diagnosticCode };
}

import type { ShowState } from "../show-state";
import { scheduleRecoveryStateWrite } from "./recovery-state-write";

const RECOVERY_FLUSH_MS = 5000;

/** Saves the whole state of the show before the program is replaced or moved. Throws if something couldn't be saved. */
export async function flushDurableState(show: ShowState): Promise<void> {
  const areSettingsSaved =
    (await show.projectionAutoSave.flush()) && (await show.preferences.flushWindowPreferences());
  if (!areSettingsSaved) throw new Error("update_settings_not_durable");
  if (!show.activePackage) return;
  scheduleRecoveryStateWrite(show);
  if (!(await show.recoveryWriter.flush(RECOVERY_FLUSH_MS))) throw new Error("update_recovery_not_durable");
}

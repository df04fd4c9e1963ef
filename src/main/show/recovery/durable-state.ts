import type { ShowState } from "../show-state";
import { scheduleRecoveryStateWrite } from "./recovery-state-write";

const RECOVERY_FLUSH_MS = 5000;

/** For who is about to replace or move the program. Fails when something of the show did not reach the disk. */
export async function flushDurableState(show: ShowState): Promise<void> {
  const areSettingsSaved =
    (await show.projectionAutoSave.flush()) && (await show.preferences.flushWindowPreferences());
  if (!areSettingsSaved) throw new Error("update_settings_not_durable");
  if (!show.activePackage) return;
  scheduleRecoveryStateWrite(show);
  if (!(await show.recoveryWriter.flush(RECOVERY_FLUSH_MS))) throw new Error("update_recovery_not_durable");
}

/*
 * Moves an output's settings between memory, the app's own store and files chosen by the operator.
 * A wrapper reads the active package once and hands it to the operation, which compares it with
 * the show's package after waiting. If they differ, the operation stops with "not_ready" before it
 * touches the newly opened show. Import and restore change the picture, so they are also refused
 * while the settings are locked; saving and exporting are not. Disk failures become results with a
 * diagnostic code of their own.
 */
import { readFile, stat } from "node:fs/promises";
import path from "node:path";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import {
  buildProjectionPresetExportFile,
  PROJECTION_PRESET_EXPORT_MAX_BYTES,
  type ProjectionPresetExportFile,
  parseProjectionPresetExportFile,
  serializeProjectionPresetExportFile,
} from "@lanternquill/projection-core/settings/preset-export";
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { SETTINGS_FILE_REQUESTS } from "../../common/contract/requests/settings-requests";
import { nativeUiCopy } from "../../common/texts/native-copy";
import type { FileDialogOptions, Shell } from "../../shell/contract";
import { replaceFile } from "../disk/replace-file";
import type { ImportedPackage } from "../packages/imported-package";
import { outputLookChanged } from "../show/actions/show-change";
import { settingsLocked } from "../show/locks";
import { currentUiLocale, type ShowState } from "../show/show-state";
import type { AnswerController } from "./answer";
import { failedResult } from "./failed-result";

interface SettingsFileRequestOptions {
  readonly answer: AnswerController;
  readonly shell: Pick<Shell, "dialogs">;
  readonly show: ShowState;
}

/**
 * The package is the one that was active when the request arrived. It serves as the reference for
 * noticing a change of show, so an operation must not read it again from the show.
 */
type SettingsOperation = (
  options: SettingsFileRequestOptions,
  activePackage: ImportedPackage,
  outputId: ProjectionOutputId,
) => Promise<DodazezevActionResult>;

/**
 * Saves the settings of an output, exports and imports them, and restores the package's look. Each operation waits for
 * the disk or the operator, so another show may be open afterwards.
 */
export function registerSettingsFileRequests(options: SettingsFileRequestOptions): void {
  const { answer, show } = options;
  const ofActiveShow =
    (operate: SettingsOperation) =>
    ({ outputId }: { readonly outputId: ProjectionOutputId }) =>
      show.activePackage ? operate(options, show.activePackage, outputId) : actionResult(false, "not_ready");
  // Covers only the moment of the request. The lock can also come while a dialog is open, so
  // import and restore test it again later.
  const hold = () => (settingsLocked(show) ? actionResult(false, "not_ready") : null);
  answer(SETTINGS_FILE_REQUESTS, {
    saveProjectionSettings: ofActiveShow(saveSettings),
    exportProjectionSettings: ofActiveShow(exportSettings),
    importProjectionSettings: { hold, handle: ofActiveShow(importSettings) },
    restoreProjectionSettings: { hold, handle: ofActiveShow(restoreSettings) },
  });
}

async function saveSettings(
  { show }: SettingsFileRequestOptions,
  activePackage: ImportedPackage,
  outputId: ProjectionOutputId,
): Promise<DodazezevActionResult> {
  if (!show.projectionSettings.resolve(outputId)) return actionResult(false, "invalid_request");
  // The window preferences are written only if the output's settings were. One failure is enough
  // to report the save as failed.
  const isSaved =
    (await show.projectionAutoSave.flush(outputId)) && (await show.preferences.flushWindowPreferences());
  if (!isSaved) return actionResult(false, "preset_io_failed", "DODAZEZEV_SETTINGS_SAVE_IO_FAILED");
  // The settings are on disk by now, but they belong to a show that is no longer open, so there is
  // nothing to broadcast for it.
  if (show.activePackage !== activePackage) return actionResult(false, "not_ready");
  show.windows.broadcastSnapshot();
  return actionResult(true, "ok");
}

async function exportSettings(
  { shell, show }: SettingsFileRequestOptions,
  activePackage: ImportedPackage,
  outputId: ProjectionOutputId,
): Promise<DodazezevActionResult> {
  // Taken before the dialog opens, so the file holds the settings as they were when the export was
  // requested.
  const settings = show.projectionSettings.resolve(outputId);
  if (!settings) return actionResult(false, "invalid_request");
  const { tenantId, showId, jobId } = activePackage.verified.manifest.source;
  const exported = buildProjectionPresetExportFile({
    ...settings,
    appBuildId: show.appVersion,
    scope: { tenantId, showId, jobId, outputId },
  });
  if (!exported.ok) return actionResult(false, "preset_invalid");
  try {
    const target = await shell.dialogs.saveFile({
      ...presetFileDialog(show),
      startPath: presetFileName(settings.preset.name),
    });
    if (target === null) return actionResult(false, "cancelled");
    // Tested after the dialog and before the write, so the chosen file stays as it was if the show
    // has changed.
    if (show.activePackage !== activePackage) return actionResult(false, "not_ready");
    await replaceFile(target, serializeProjectionPresetExportFile(exported.file));
    return actionResult(true, "ok");
  } catch (error) {
    return failedResult("preset_io_failed", "DODAZEZEV_SETTINGS_EXPORT_IO_FAILED", error);
  }
}

async function importSettings(
  { shell, show }: SettingsFileRequestOptions,
  activePackage: ImportedPackage,
  outputId: ProjectionOutputId,
): Promise<DodazezevActionResult> {
  // Both waits, for the dialog and for the file, give time for a change of show or a lock. That is
  // why this is asked after each of them.
  const mayContinue = () => show.activePackage === activePackage && !settingsLocked(show);
  let file: ProjectionPresetExportFile | null;
  try {
    const source = await shell.dialogs.openFile(presetFileDialog(show));
    if (source === null) return actionResult(false, "cancelled");
    if (!mayContinue()) return actionResult(false, "not_ready");
    file = await readPresetFile(source);
  } catch (error) {
    return failedResult("preset_io_failed", "DODAZEZEV_SETTINGS_IMPORT_IO_FAILED", error);
  }
  // Read after the last wait, so that the output's own values kept below are the current ones and
  // not those from before the dialog.
  const settings = show.projectionSettings.resolve(outputId);
  if (!file || !settings) return actionResult(false, "preset_invalid");
  if (!mayContinue()) return actionResult(false, "not_ready");

  // These values belong to the output's own package. Without them, settings of any other show can be imported.
  const { id, language } = settings.preset;
  const { screenCount, secondaryLanguage, tertiaryLanguage } = settings.setup;
  const update = show.projectionSettings.update(outputId, {
    preset: { ...file.preset, id, language },
    setup: { ...file.setup, screenCount, secondaryLanguage, tertiaryLanguage },
  });
  if (!update.ok) return actionResult(false, "preset_invalid");
  // An import that equals the present settings succeeds without a new picture.
  if (update.changed) outputLookChanged(show, outputId);
  return actionResult(true, "ok");
}

async function restoreSettings(
  { show }: SettingsFileRequestOptions,
  activePackage: ImportedPackage,
  outputId: ProjectionOutputId,
): Promise<DodazezevActionResult> {
  // A pending write would restore the deleted record. Whether it succeeds doesn't matter.
  await show.projectionAutoSave.flush();
  // The flush has taken time, so the show and the lock are tested again before anything is
  // deleted.
  if (settingsLocked(show) || show.activePackage !== activePackage) {
    return actionResult(false, "not_ready");
  }
  try {
    await show.projectionPresetStore.delete(activePackage.verified.manifest, outputId);
  } catch (error) {
    return failedResult("preset_io_failed", "DODAZEZEV_SETTINGS_RESTORE_IO_FAILED", error);
  }
  // The record of the old show is gone at this point. The settings in memory already belong to the
  // new show and must not be reset.
  if (show.activePackage !== activePackage) return actionResult(false, "not_ready");
  if (show.projectionSettings.restore(outputId)) outputLookChanged(show, outputId);
  return actionResult(true, "ok");
}

function presetFileDialog(show: ShowState): FileDialogOptions {
  return { filters: [{ name: nativeUiCopy(currentUiLocale(show)).presetFileType, extensions: ["json"] }] };
}

/**
 * Runs of other characters become one hyphen, so removing a single one at each end is enough. "My
 * Look (2)!" turns into "my-look-2-" and then "my-look-2". A name without Latin letters or digits
 * leaves nothing, and "projection-preset" is used instead.
 */
function presetFileName(presetName: string): string {
  const slug = presetName
    .toLowerCase()
    .replaceAll(/[^a-z0-9]+/g, "-")
    .replaceAll(/^-|-$/g, "")
    .slice(0, 48);
  return `lanternquill-${slug || "projection-preset"}.projection-preset.json`;
}

/** Resolves to null if the file contains no valid settings. */
async function readPresetFile(source: string): Promise<ProjectionPresetExportFile | null> {
  // The ending is compared in lower case, so "look.JSON" is accepted too.
  if (path.extname(source).toLowerCase() !== ".json") return null;
  const file = await stat(source);
  // The size is taken from the file's metadata, so an oversized file is refused without being
  // loaded into memory. A missing file makes `stat` throw, which the caller reports as a disk
  // failure and not as invalid settings.
  if (!file.isFile() || file.size > PROJECTION_PRESET_EXPORT_MAX_BYTES) return null;
  const parsed = parseProjectionPresetExportFile(await readFile(source, "utf8"));
  return parsed.ok ? parsed.file : null;
}

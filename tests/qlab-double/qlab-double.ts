import { mkdirSync, renameSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { IMPORTER_FILENAME } from "../../src/main/qlab/authoring/importer/run-importer";
import { SELECTION_IMPORTER_SCRIPT } from "../../src/main/qlab/authoring/importer/selection-importer-script";
import type { QlabAccess } from "../../src/main/qlab/authoring/reading/qlab-access";
import { QlabScriptRunner } from "../../src/main/qlab/authoring/scripts/script-runner";
import { osascriptDouble } from "./osascript-double";
import { QlabModel } from "./workspace-model";

/** A simulated Mac with QLab, on which the program's own scripts run. */
export function qlabDouble(): { readonly model: QlabModel; readonly access: QlabAccess } {
  const model = new QlabModel();
  const { runQlabAppleScript } = new QlabScriptRunner("darwin", osascriptDouble(model));
  const resources = resourcesFolder();
  const folders = { resources, mainScript: path.join(resources, "main"), temporary: tmpdir() };
  return { model, access: { platform: "darwin", folders, runQlabAppleScript, now: Date.now } };
}

/** Returns a resources folder that contains the importer, as in the built program. */
function resourcesFolder(): string {
  const folder = path.resolve("build/qlab-double");
  const importer = path.join(folder, IMPORTER_FILENAME);
  mkdirSync(folder, { recursive: true });
  // Replaced by renaming, because other tests may be reading the file.
  writeFileSync(`${importer}.${process.pid}`, SELECTION_IMPORTER_SCRIPT);
  renameSync(`${importer}.${process.pid}`, importer);
  return folder;
}

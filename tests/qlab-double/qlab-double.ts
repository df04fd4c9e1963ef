import { tmpdir } from "node:os";
import type { QlabAccess } from "../../src/main/qlab/authoring/reading/qlab-access";
import { QlabScriptRunner } from "../../src/main/qlab/authoring/scripts/script-runner";
import { osascriptDouble } from "./osascript-double";
import { QlabModel } from "./workspace-model";

/** A Mac with QLab on it, on which the program's own scripts run. */
export function qlabDouble(): { readonly model: QlabModel; readonly access: QlabAccess } {
  const model = new QlabModel();
  const { runQlabAppleScript } = new QlabScriptRunner("darwin", osascriptDouble(model));
  return {
    model,
    access: { platform: "darwin", runQlabAppleScript, temporaryFolder: tmpdir(), now: Date.now },
  };
}

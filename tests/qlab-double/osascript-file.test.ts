/*
 * Checks that a program started as a separate process reaches the model in this test. The access
 * object comes from `qlabDouble`, but its script runner is replaced by one that starts the created
 * file.
 */
import { expect, test } from "vitest";
import { discoverQlabTargets } from "../../src/main/qlab/authoring/reading/discover-targets";
import { osascriptProgram } from "../../src/main/qlab/authoring/scripts/osascript";
import { QlabScriptRunner } from "../../src/main/qlab/authoring/scripts/script-runner";
import { osascriptFile } from "./osascript-file";
import { qlabDouble } from "./qlab-double";
import { QlabModel } from "./workspace-model";

test("a program in another process finds the simulated QLab", async () => {
  const model = new QlabModel();
  model.openWorkspace("Hamlet");
  const file = await osascriptFile(model);
  const { runQlabAppleScript } = new QlabScriptRunner("darwin", osascriptProgram(file.path));
  const access = { ...qlabDouble().access, runQlabAppleScript };
  expect(await discoverQlabTargets(access)).toMatchObject({ targets: [{ workspaceName: "Hamlet" }] });
  // The running server uses the same model object, so the change counts for the next call without
  // a new file.
  model.consent = "refused";
  expect(await discoverQlabTargets(access)).toMatchObject({ status: "automation_denied" });
  await file.close();
});

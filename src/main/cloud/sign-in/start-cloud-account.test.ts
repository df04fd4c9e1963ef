import { expect, test } from "vitest";
import { runningShow } from "../../../../tests/builders/running-show";
import type { Stores } from "../../show/stores";
import { createCloudAuthClient } from "../runtime-cloud-client";
import { startCloudAccount } from "./start-cloud-account";

test("news of the account reach the console, and leave the audience's windows alone", async () => {
  const { shell, show, windows } = runningShow();
  const { page: controller } = shell.windows.last;
  windows.openNamedProjection("main", "2");
  const { page: output } = shell.windows.last;
  // Where the window stands is written a moment later, and the console hears of it.
  await show.preferences.flushWindowPreferences();
  const account = startCloudAccount(
    { shell, show, stores: {} as Stores },
    createCloudAuthClient(shell.facts),
  );

  const pushes = { controller: controller.pushes.length, output: output.pushes.length };
  await account.signOut();
  expect(controller.pushes.length).toBeGreaterThan(pushes.controller);
  expect(output.pushes).toHaveLength(pushes.output);
});

/*
 * Checks that signing out sends something to the controller's page and nothing to an output's
 * page, by comparing the number of pushes before and after.
 */
import { expect, test } from "vitest";
import { runningShow } from "../../../../tests/builders/running-show";
import type { Stores } from "../../show/stores";
import { createCloudAuthClient } from "../runtime-cloud-client";
import { startCloudAccount } from "./start-cloud-account";

test("a change of the account updates the console, but not the projection windows", async () => {
  const { shell, show, windows } = runningShow();
  // `last` moves on with the next window, so this page is taken before the projection opens.
  const { page: controller } = shell.windows.last;
  windows.openNamedProjection("main", "2");
  const { page: output } = shell.windows.last;
  // The window's position is saved a moment after it opens, which updates the console, too.
  await show.preferences.flushWindowPreferences();
  // The stores can be empty because `startCloudAccount` reads only `shell` and `show`.
  const account = startCloudAccount(
    { shell, show, stores: {} as Stores },
    createCloudAuthClient(shell.facts),
  );

  const pushes = { controller: controller.pushes.length, output: output.pushes.length };
  await account.signOut();
  expect(controller.pushes.length).toBeGreaterThan(pushes.controller);
  expect(output.pushes).toHaveLength(pushes.output);
});

/*
 * Runs the kill simulation of the crash-test tool and checks both counts it returns, so that an
 * empty run can't pass.
 */
import { expect, test } from "vitest";
import { killWhileImporting } from "../../tools/crash-test/kill-while-importing";

test("after a kill at any disk operation of an import, the old or the new profile is complete", {
  timeout: 120_000,
}, async () => {
  // Throws if a start finds anything else.
  const { before, imported } = await killWhileImporting();
  expect(before).toBeGreaterThan(imported);
  expect(imported).toBeGreaterThan(0);
});

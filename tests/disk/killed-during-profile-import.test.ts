import { expect, test } from "vitest";
import { killWhileImporting } from "../../tools/crash-test/kill-while-importing";

test("a profile import killed at any disk operation leaves the old or the new profile whole", {
  timeout: 120_000,
}, async () => {
  // Throws if a start finds anything else.
  const { before, imported } = await killWhileImporting();
  expect(before).toBeGreaterThan(imported);
  expect(imported).toBeGreaterThan(0);
});

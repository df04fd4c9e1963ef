import { expect, test } from "vitest";
import { killWhileWriting } from "../../tools/crash-test/kill-while-writing";

test("after a kill at any moment, the old or the new show is complete", { timeout: 60_000 }, async () => {
  // Throws if a restart finds anything else.
  const { interruptedWrites } = await killWhileWriting(12);
  expect(interruptedWrites).toBeGreaterThan(0);
});

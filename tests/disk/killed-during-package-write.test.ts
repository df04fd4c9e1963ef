import { expect, test } from "vitest";
import { killWhileWriting } from "../../tools/crash-test/kill-while-writing";

test("a process killed at any moment leaves the old or the new show whole", { timeout: 60_000 }, async () => {
  // Throws if a restart finds anything else.
  const { interruptedWrites } = await killWhileWriting(12);
  expect(interruptedWrites).toBeGreaterThan(0);
});

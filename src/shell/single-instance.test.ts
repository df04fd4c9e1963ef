import { chmodSync, mkdirSync, statSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../tests/builders/temporary-folder";
import { lockFolder } from "./single-instance";

let parent: string;
beforeEach(() => {
  parent = temporaryFolder();
});

test("the first process to lock a folder is notified of every further one, and no other user can read the folder", async () => {
  // Longer than the maximum path length of a socket.
  const folder = path.join(parent, "a".repeat(120));
  mkdirSync(folder);
  chmodSync(folder, 0o755);
  const onSecondLaunch = vi.fn();
  expect(await lockFolder(folder, onSecondLaunch)).toBe(true);
  expect(statSync(folder).mode & 0o777).toBe(0o700);
  const others = await Promise.all([1, 2].map(() => lockFolder(folder, () => undefined)));
  expect(others).toEqual([false, false]);
  await vi.waitFor(() => expect(onSecondLaunch).toHaveBeenCalledTimes(2));
  expect(await lockFolder(path.join(parent, "another"), () => undefined)).toBe(true);
});

test("a link instead of the folder is refused", async () => {
  const link = path.join(parent, "link");
  symlinkSync(tmpdir(), link);
  await expect(lockFolder(link, () => undefined)).rejects.toThrow("link");
});

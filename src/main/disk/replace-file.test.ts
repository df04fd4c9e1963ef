/*
 * Checks file replacement and the cleanup of leftovers on a real temporary folder. Content,
 * permissions and remaining names are read back from the disk. The order of flushes and renames
 * leaves no trace there, so the last test wraps the file system functions, which note each step
 * and then do the real work.
 */
import { randomUUID } from "node:crypto";
import fs from "node:fs";
import { readdir, readFile, stat, writeFile } from "node:fs/promises";
import { syncBuiltinESMExports } from "node:module";
import path from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { replaceFile, replaceFileSync } from "./replace-file";
import { removeUnfinishedFiles, unfinishedDownloadName } from "./unfinished-files";

const folder = temporaryFolder();

test("the next start deletes the unfinished files of a killed process, and nothing else", async () => {
  const killed = temporaryFolder();
  // The 7 is the id of another process. A temporary file with the current process's id would be
  // kept, because it may still be in use.
  const files = [
    "settings.json",
    `.7.${randomUUID()}.tmp`,
    // Earlier versions of the program used the file's name.
    `settings.json.7.${randomUUID()}.tmp`,
    unfinishedDownloadName(randomUUID()),
  ];
  for (const name of files) await writeFile(path.join(killed, name), "");
  // The missing folder comes first, to show that it doesn't keep the next one from being cleaned.
  await removeUnfinishedFiles([path.join(killed, "missing"), killed]);
  expect(await readdir(killed)).toEqual(["settings.json"]);
});

test.each([
  { name: "in the background", replace: replaceFile },
  { name: "in one turn", replace: async (target: string, text: string) => replaceFileSync(target, text) },
])(
  "$name: replaces a file completely, only readable for the owner, and leaves no other file",
  async ({ name, replace }) => {
    // 255 bytes, the longest name that Linux allows.
    const target = path.join(folder, name, "deeper", "字".repeat(85));
    // The character takes 3 bytes in UTF-8, so 85 of them make 255. A temporary name that extended
    // the target's name would be too long. This first call also creates both missing folders.
    await replace(target, "old");
    await replace(target, "new");
    expect(await readFile(target, "utf8")).toBe("new");
    expect((await stat(target)).mode & 0o777).toBe(0o600);
    expect((await stat(path.dirname(target))).mode & 0o777).toBe(0o700);

    // A folder can't be replaced by a file. It stays, and no temporary file is left.
    await expect(replace(path.dirname(target), "lost")).rejects.toThrow();
    // The target was the folder itself, so its temporary file was written beside it, in the parent
    // that is listed here.
    expect(await readdir(path.join(folder, name))).toEqual(["deeper"]);
  },
);

test("after a power cut the old or the new content is complete: the file is flushed before the rename, and the folder after it", async () => {
  const steps: string[] = [];
  // Taken before the spies are installed, or the mocks would call themselves.
  const { open, rename } = fs.promises;
  const { fsyncSync, renameSync } = fs;
  vi.spyOn(fs.promises, "open").mockImplementation(async (...opened) => {
    const file = await open(...opened);
    const sync = file.sync.bind(file);
    file.sync = async () => {
      steps.push((await file.stat()).isDirectory() ? "flush folder" : "flush file");
      await sync();
    };
    return file;
  });
  vi.spyOn(fs.promises, "rename").mockImplementation((...paths) => {
    steps.push("rename");
    return rename(...paths);
  });
  vi.spyOn(fs, "fsyncSync").mockImplementation((descriptor) => {
    steps.push("flush file");
    fsyncSync(descriptor);
  });
  vi.spyOn(fs, "renameSync").mockImplementation((...paths) => {
    steps.push("rename");
    renameSync(...paths);
  });
  // Named imports of built-in modules, as in the tested code, only see the spies after this call.
  // For the same reason it is repeated once the spies are removed.
  syncBuiltinESMExports();
  onTestFinished(() => {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  });

  await replaceFile(path.join(folder, "flushed.json"), "new");
  // `splice(0)` also empties the list, so the synchronous variant starts without earlier steps.
  expect(steps.splice(0)).toEqual(["flush file", "rename", "flush folder"]);
  replaceFileSync(path.join(folder, "flushed.json"), "newer");
  expect(steps).toEqual(["flush file", "rename"]);
});

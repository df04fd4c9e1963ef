import { randomUUID } from "node:crypto";
import { readdir, readFile, stat, writeFile } from "node:fs/promises";
import path from "node:path";
import { expect, test } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { replaceFile, replaceFileSync } from "./replace-file";
import { removeUnfinishedFiles, unfinishedDownloadName } from "./unfinished-files";

const folder = temporaryFolder();

test("the next run removes what a killed one left half written, and nothing else", async () => {
  const killed = temporaryFolder();
  const files = [
    "settings.json",
    `settings.json.7.${randomUUID()}.tmp`,
    unfinishedDownloadName(randomUUID()),
  ];
  for (const name of files) await writeFile(path.join(killed, name), "");
  await removeUnfinishedFiles([path.join(killed, "missing"), killed]);
  expect(await readdir(killed)).toEqual(["settings.json"]);
});

test.each([
  { name: "in the background", replace: replaceFile },
  { name: "in one turn", replace: async (target: string, text: string) => replaceFileSync(target, text) },
])(
  "$name: replaces a file whole, for the owner alone, and leaves nothing else behind",
  async ({ name, replace }) => {
    const target = path.join(folder, name, "deeper", "record.json");
    await replace(target, "old");
    await replace(target, "new");
    expect(await readFile(target, "utf8")).toBe("new");
    expect((await stat(target)).mode & 0o777).toBe(0o600);
    expect((await stat(path.dirname(target))).mode & 0o777).toBe(0o700);

    // A folder in the target's place cannot be replaced; it stays, and so does order.
    await expect(replace(path.dirname(target), "lost")).rejects.toThrow();
    expect(await readdir(path.join(folder, name))).toEqual(["deeper"]);
  },
);

import { readFile } from "node:fs/promises";
import path from "node:path";
import { expect, test } from "vitest";
import { type FolderTree, writeTree } from "../../../tests/builders/folder-tree";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { keepPageStorageInProfile } from "./page-storage";

const OURS = { "Local Storage": { leveldb: "shortcuts" } };

test.each<{ name: string; profile: FolderTree }>([
  { name: "an earlier version left it in the engine's folder", profile: { engine: { Default: OURS } } },
  { name: "it was imported with another profile", profile: { ...OURS, engine: {} } },
])("the engine finds the pages' data if $name", async ({ profile }) => {
  const root = temporaryFolder();
  writeTree(root, profile);
  // The engine can crash and restart at any time.
  for (let start = 0; start < 2; start += 1) await keepPageStorageInProfile(path.join(root, "engine"));
  for (const folder of [root, path.join(root, "engine/Default")]) {
    expect(await readFile(path.join(folder, "Local Storage/leveldb"), "utf8")).toBe("shortcuts");
  }
});

import { readFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, expect, test, vi } from "vitest";
import { writeTree } from "../../../tests/builders/folder-tree";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { EngineFolders } from "./engine-folders";
import { keepPageStorageInProfile } from "./page-storage";

afterEach(() => void vi.unstubAllEnvs());

test("if the engine can't write its profile to the disk, it gets one in memory with the operator's shortcuts", async () => {
  const [userDataFolder, memory] = [temporaryFolder(), temporaryFolder()];
  vi.stubEnv("XDG_RUNTIME_DIR", memory);
  // The file makes it impossible to create a folder with this name.
  writeTree(userDataFolder, { engine: "", "Local Storage": { leveldb: "shortcuts" } });
  const folders = new EngineFolders(path.join(userDataFolder, "engine"));
  const { profileFolder } = await folders.find(false);
  expect(path.relative(memory, profileFolder)).not.toContain("..");
  await keepPageStorageInProfile(profileFolder);
  expect(await readFile(path.join(profileFolder, "Default/Local Storage/leveldb"), "utf8")).toBe("shortcuts");

  await folders.close();
  await expect(readFile(profileFolder)).rejects.toThrow("ENOENT");
});

test("temporary folders whose paths are too long for the engine's socket are replaced", async () => {
  const long = path.join(temporaryFolder(), "a".repeat(80));
  writeTree(long, {});
  vi.stubEnv("TMPDIR", long);
  vi.stubEnv("XDG_RUNTIME_DIR", long);
  const { temporaryFolder: found } = await new EngineFolders(path.join(temporaryFolder(), "engine")).find(
    false,
  );
  expect(found).not.toContain(long);
});

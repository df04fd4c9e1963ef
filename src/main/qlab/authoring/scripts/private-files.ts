import { mkdtemp, rm } from "node:fs/promises";
import path from "node:path";
import { writePrivateFile } from "../../../disk/replace-file";
import { withWholeCharacters } from "./whole-characters";

/**
 * Hands a script what is too long for its arguments: files that only the user may read, in a folder that is gone
 * after the work, however it ends.
 */
export async function withPrivateFiles<Result>(
  temporaryFolder: string,
  prefix: string,
  files: Readonly<Record<string, unknown>>,
  work: (paths: readonly string[]) => Promise<Result>,
): Promise<Result> {
  const folder = await mkdtemp(path.join(temporaryFolder, prefix));
  try {
    const paths: string[] = [];
    for (const [name, content] of Object.entries(files)) {
      const file = path.join(folder, name);
      await writePrivateFile(file, scriptJson(content));
      paths.push(file);
    }
    return await work(paths);
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

/** What a script can read: to it a null is an object of its own, and half a character spoils the whole text. */
function scriptJson(content: unknown): string {
  return JSON.stringify(content, (_name, value: unknown) => {
    if (value === null) return undefined;
    return typeof value === "string" ? withWholeCharacters(value) : value;
  });
}

import { mkdtemp, rm, writeFile } from "node:fs/promises";
import path from "node:path";
import { withWholeCharacters } from "./whole-characters";

/**
 * Writes data that is too long for a script's arguments into files that only the user can read. Deletes them after
 * the work, whether it succeeds or fails.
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
      // Not flushed to the disk, because the script reads it right away and nobody needs it after a crash.
      await writeFile(file, scriptJson(content), { flag: "wx", mode: 0o600 });
      paths.push(file);
    }
    return await work(paths);
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

/**
 * JSON that AppleScript can read. It treats null as an object, and half a surrogate pair makes the whole text
 * unreadable.
 */
function scriptJson(content: unknown): string {
  return JSON.stringify(content, (_name, value: unknown) => {
    if (value === null) return undefined;
    return typeof value === "string" ? withWholeCharacters(value) : value;
  });
}

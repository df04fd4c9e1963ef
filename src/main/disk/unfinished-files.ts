import { readdir, rm } from "node:fs/promises";
import path from "node:path";

const UUID = "[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}";
const UNFINISHED_NAME = new RegExp(`^(?:.*\\.(?<processId>\\d+)\\.${UUID}\\.tmp|\\.${UUID}\\.download)$`);

/**
 * Path of a file while it is being written. It remains if the process is killed. Doesn't contain the file's own name,
 * which may already have the maximum length.
 */
export function unfinishedPath(target: string, id: string): string {
  return path.join(path.dirname(target), `.${process.pid}.${id}.tmp`);
}

export function unfinishedDownloadName(id: string): string {
  return `.${id}.download`;
}

export function isUnfinished(name: string): boolean {
  return UNFINISHED_NAME.test(name);
}

/** Deletes unfinished files of earlier processes. Must run before this process starts a download. */
export async function removeUnfinishedFiles(folders: readonly string[]): Promise<void> {
  for (const folder of folders) {
    // A folder that isn't there yet, or can't be read, has nothing to remove.
    const names = await readdir(folder).catch(() => []);
    const ofEarlierRuns = names.filter((name) => {
      const match = UNFINISHED_NAME.exec(name);
      return match && match.groups?.processId !== String(process.pid);
    });
    // A file that can't be deleted now is deleted at a later start.
    await Promise.all(
      ofEarlierRuns.map((name) => rm(path.join(folder, name), { force: true }).catch(() => {})),
    );
  }
}

import { readdir, rm, stat } from "node:fs/promises";
import path from "node:path";
import { hasCurrentMagic, PACKAGE_FILE_EXTENSION, readFormatMark } from "./encrypted-package-file";
import type { PackageCache } from "./package-cache";
import { findSetAsideLibraries } from "./sealed-library";

/** Followed by random letters and digits. */
export const STAGING_PREFIX = ".staging-";
const STAGING_FOLDER = /^\.staging-[A-Za-z0-9_-]+$/;
const UNFINISHED_LIBRARY = /^active\.meta\..+\.(?:new|rollback)$/;
/** One write must not spend its time on the left-overs of many. */
const MAX_REMOVED_AT_ONCE = 32;

/** Removes what writes left behind that were cut off. */
export async function removeUnfinishedWrites({ rootDir, syncDirectory }: PackageCache): Promise<void> {
  const entries = await readdir(rootDir, { withFileTypes: true });
  const unfinished = entries.filter((entry) =>
    entry.isDirectory() ? STAGING_FOLDER.test(entry.name) : UNFINISHED_LIBRARY.test(entry.name),
  );
  const removed = unfinished.slice(0, MAX_REMOVED_AT_ONCE);
  // What cannot be removed now must not keep a new show out.
  await Promise.allSettled(
    removed.map(({ name }) => rm(path.join(rootDir, name), { recursive: true, force: true })),
  );
  if (removed.length > 0) await syncDirectory(rootDir);
}

/**
 * Removes the packages that no show needs any more. A file of another format is none of ours to judge. A library
 * that was set aside may be taken back, and names packages that were there when it was written.
 */
export async function pruneInactivePackages(
  { rootDir, packagesDir, syncDirectory }: PackageCache,
  keptFiles: ReadonlySet<string>,
): Promise<void> {
  const [latestSetAside] = await findSetAsideLibraries(rootDir);
  const keptUntilMs = latestSetAside?.writtenAtMs ?? 0;
  const names = await readdir(packagesDir);
  const candidates = names.filter((name) => name.endsWith(PACKAGE_FILE_EXTENSION) && !keptFiles.has(name));
  await Promise.all(
    candidates.map(async (name) => {
      const file = path.join(packagesDir, name);
      if ((await stat(file)).mtimeMs <= keptUntilMs) return;
      if (hasCurrentMagic(await readFormatMark(file))) await rm(file, { force: true });
    }),
  );
  await syncDirectory(packagesDir);
}

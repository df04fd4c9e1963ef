import { readdir, rm, stat } from "node:fs/promises";
import path from "node:path";
import { hasCurrentMagic, PACKAGE_FILE_EXTENSION, readFormatMark } from "./encrypted-package-file";
import type { PackageCache } from "./package-cache";
import { findSetAsideLibraries } from "./sealed-library";

/** Followed by random letters and digits. */
export const STAGING_PREFIX = ".staging-";
const STAGING_FOLDER = /^\.staging-[A-Za-z0-9_-]+$/;
const UNFINISHED_LIBRARY = /^active\.meta\..+\.(?:new|rollback)$/;
/** Limits the clean-up, so that it doesn't delay storing a show. */
const MAX_REMOVED_AT_ONCE = 32;

/** Deletes the files of interrupted writes. */
export async function removeUnfinishedWrites({ rootDir, syncDirectory }: PackageCache): Promise<void> {
  const entries = await readdir(rootDir, { withFileTypes: true });
  const unfinished = entries.filter((entry) =>
    entry.isDirectory() ? STAGING_FOLDER.test(entry.name) : UNFINISHED_LIBRARY.test(entry.name),
  );
  const removed = unfinished.slice(0, MAX_REMOVED_AT_ONCE);
  // Files that can't be deleted now must not prevent storing a new show.
  await Promise.allSettled(
    removed.map(({ name }) => rm(path.join(rootDir, name), { recursive: true, force: true })),
  );
  if (removed.length > 0) await syncDirectory(rootDir);
}

/**
 * Deletes package files that no show needs any more. Files of another format are kept. So are all files that are
 * older than a library that was set aside, because that library may be restored and need them.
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

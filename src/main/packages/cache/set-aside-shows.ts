import { rm } from "node:fs/promises";
import type { ActivePackageMetadata } from "./cached-package-record";
import { type PackageCache, readOrdering } from "./package-cache";
import { createLibrary, type PackageLibrary, replaceEntry } from "./package-library";
import { addEvents, withLatestPlace } from "./recovery-state";

/**
 * Adds the shows of libraries that were set aside, if their key has been found again. Such a library is deleted once
 * all its shows are stored in the current one.
 */
export async function withSetAsideShows(
  cache: PackageCache,
  library: PackageLibrary,
): Promise<PackageLibrary> {
  let merged = library;
  const finished: string[] = [];
  for (const { file, library: setAside } of await cache.library.openSetAside()) {
    let isComplete = true;
    for (const entry of setAside.packages) {
      const next = await addShow(cache, merged, entry);
      merged = next ?? merged;
      isComplete &&= next !== null;
    }
    if (isComplete) finished.push(file);
  }
  try {
    if (merged !== library) {
      // Writing the library makes the latest place outdated, so it is included.
      merged = await withLatestPlace(cache, merged);
      await cache.library.write(merged);
    }
    for (const file of finished) await rm(file, { force: true });
    return merged;
  } catch {
    // The disk may be full. The next start tries again.
    return library;
  }
}

/**
 * Of two copies of a show, the newer one is kept. Resolves to null if that would replace the active show, which may be
 * in the middle of a performance.
 */
async function addShow(
  cache: PackageCache,
  library: PackageLibrary,
  entry: ActivePackageMetadata,
): Promise<PackageLibrary | null> {
  const known = library.packages.find((other) => other.package.jobId === entry.package.jobId);
  if (!known) return createLibrary(library.activePackageId, [entry, ...library.packages]);
  const isNewer = (await createdAt(cache, entry)) > (await createdAt(cache, known));
  if (!isNewer) return replaceEntry(library, known, withEventsOf(known, entry));
  if (known.package.packageId === library.activePackageId) return null;
  return replaceEntry(library, known, withEventsOf(entry, known));
}

/** In ms since 1970. A copy that can't be read counts as the oldest. */
async function createdAt(cache: PackageCache, entry: ActivePackageMetadata): Promise<number> {
  try {
    const { comparison } = await readOrdering(cache, entry);
    return Date.parse(comparison.manifest.createdAt);
  } catch {
    return Number.NEGATIVE_INFINITY;
  }
}

function withEventsOf(kept: ActivePackageMetadata, other: ActivePackageMetadata): ActivePackageMetadata {
  if (other.offlineLedgerEvents.length === 0) return kept;
  return { ...kept, offlineLedgerEvents: addEvents(other.offlineLedgerEvents, kept.offlineLedgerEvents) };
}

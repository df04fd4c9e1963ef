import * as z from "zod";
import {
  type ActivePackageMetadata,
  ActivePackageMetadataSchema,
  type RecoveryState,
} from "./cached-package-record";
import { assertReadableEnvelope, readFormatMark } from "./encrypted-package-file";
import { LocalProjectionOfflineEventSchema, MAX_LOCAL_EVIDENCE_EVENTS } from "./offline-event-record";
import { type PackageCache, packagePath } from "./package-cache";
import { findEntry, type PackageLibrary, replaceEntry } from "./package-library";

export type RecoveryStateResult =
  | { readonly updated: true; readonly metadata: ActivePackageMetadata }
  | {
      readonly updated: false;
      readonly reason: "secure_storage_unavailable" | "active_package_missing" | "package_replaced";
    };

type StoredEvent = ActivePackageMetadata["offlineLedgerEvents"][number];

/**
 * Saves the state of a live show in the library. It is called many times during a show, so it must be fast. `savedAt` is
 * the time of the state, in ms since 1970.
 */
export async function updateRecoveryState(
  cache: PackageCache,
  state: RecoveryState,
  savedAt: number,
): Promise<RecoveryStateResult> {
  if (!(await cache.secrets.isAvailable())) return { updated: false, reason: "secure_storage_unavailable" };
  const library = await cache.library.readAgain();
  if (!library) return { updated: false, reason: "active_package_missing" };
  const entry = findEntryOf(library, state);
  if (!entry) return { updated: false, reason: "package_replaced" };
  assertReadableEnvelope(await readFormatMark(packagePath(cache, entry)));
  const metadata = withState(entry, state, savedAt);
  if (!metadata) return { updated: false, reason: "package_replaced" };
  await cache.library.write(replaceEntry(library, entry, metadata));
  return { updated: true, metadata };
}

/** Reads the library with the latest cue. Whatever opens a show must use this, because the next cue replaces that one. */
export async function readLibraryWithLatestPlace(cache: PackageCache): Promise<PackageLibrary | null> {
  // Uses the library in memory if possible, because reading a large one takes half a second.
  const library = await cache.library.readAgain();
  return library && withLatestPlace(cache, library);
}

/** Adds the latest state that a killed program had saved quickly, but not yet written to the library. */
export async function withLatestPlace(cache: PackageCache, library: PackageLibrary): Promise<PackageLibrary> {
  const state = await cache.latestPlace.read();
  const entry = state && findEntryOf(library, state);
  if (!entry) return library;
  const notedAt = Date.parse(state.notedAt);
  const isOlder = notedAt < Date.parse(entry.trustedWallClock);
  if (isOlder || isContained(entry, state)) return library;
  try {
    // If `notedAt` is in the future, the clock was wrong then. The library's time may have been corrected since.
    const metadata = withState(entry, state, Math.min(notedAt, cache.now()));
    return metadata ? replaceEntry(library, entry, metadata) : library;
  } catch {
    // An invalid state is ignored. The library contains an earlier one.
    return library;
  }
}

/** Returns the active entry if the state belongs to its package. */
function findEntryOf(
  library: PackageLibrary,
  { packageId, revisionId }: RecoveryState,
): ActivePackageMetadata | null {
  const entry = findEntry(library, library.activePackageId);
  return entry?.package.packageId === packageId && entry.package.revisionId === revisionId ? entry : null;
}

function isContained(entry: ActivePackageMetadata, state: RecoveryState): boolean {
  const { activeCue, blackoutActive, dozAdmitted = entry.dozAdmitted, offlineEvents = [] } = state;
  const known = new Set(entry.offlineLedgerEvents.map(({ id }) => id));
  return (
    entry.activeCue === activeCue &&
    entry.blackoutActive === blackoutActive &&
    entry.dozAdmitted === dozAdmitted &&
    offlineEvents.every(({ id }) => known.has(id))
  );
}

/** Returns null when one of the events belongs to another show. */
function withState(
  entry: ActivePackageMetadata,
  state: RecoveryState,
  savedAt: number,
): ActivePackageMetadata | null {
  const events = z.array(LocalProjectionOfflineEventSchema).parse(state.offlineEvents ?? []);
  if (!events.every((event) => isEventOf(entry, event))) return null;
  const { activeCue, blackoutActive, dozAdmitted = entry.dozAdmitted } = state;
  const clock = Math.max(Date.parse(entry.trustedWallClock), savedAt);
  return {
    ...ActivePackageMetadataSchema.parse({
      ...entry,
      trustedWallClock: new Date(clock).toISOString(),
      activeCue,
      blackoutActive,
      dozAdmitted,
      // Leaves out the events, which are already validated. There may be thousands.
      offlineLedgerEvents: [],
    }),
    offlineLedgerEvents: addEvents(entry.offlineLedgerEvents, events),
  };
}

function isEventOf({ package: stored }: ActivePackageMetadata, event: StoredEvent): boolean {
  return (
    event.showId === stored.showId &&
    event.jobId === stored.jobId &&
    (stored.tenantId === undefined || event.tenantId === stored.tenantId)
  );
}

/** Appends the events that aren't stored yet. */
export function addEvents(
  stored: readonly StoredEvent[],
  given: readonly StoredEvent[],
): readonly StoredEvent[] {
  if (given.length === 0) return stored;
  const known = new Set(stored.map(({ id }) => id));
  const added = given.filter(({ id }) => !known.has(id) && known.add(id));
  return [...stored, ...added].slice(-MAX_LOCAL_EVIDENCE_EVENTS);
}

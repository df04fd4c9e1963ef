import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import * as z from "zod";
import { type ActivePackageMetadata, ActivePackageMetadataSchema } from "./cached-package-record";
import { assertReadableEnvelope, readFormatMark } from "./encrypted-package-file";
import { LocalProjectionOfflineEventSchema, MAX_LOCAL_EVIDENCE_EVENTS } from "./offline-event-record";
import { type PackageCache, packagePath } from "./package-cache";
import { findEntry, replaceEntry } from "./package-library";

/** Where the active show stands, for a restart in the middle of it. */
export type RecoveryState = {
  readonly packageId: string;
  readonly revisionId: string;
  readonly activeCue: number;
  readonly blackoutActive: boolean;
  /** Stays as it is when absent. */
  readonly dozAdmitted?: boolean | undefined;
  /** Further events, oldest first. One that is stored already is left out. */
  readonly offlineEvents?: readonly LocalProjectionOfflineEvent[] | undefined;
};

export type RecoveryStateResult =
  | { readonly updated: true; readonly metadata: ActivePackageMetadata }
  | {
      readonly updated: false;
      readonly reason: "secure_storage_unavailable" | "active_package_missing" | "package_replaced";
    };

type StoredEvent = ActivePackageMetadata["offlineLedgerEvents"][number];

/** Runs after every step of a live show, so it touches no more than it must. */
export async function updateRecoveryState(
  cache: PackageCache,
  state: RecoveryState,
): Promise<RecoveryStateResult> {
  if (!(await cache.secrets.isAvailable())) return { updated: false, reason: "secure_storage_unavailable" };
  const library = await cache.library.readAgain();
  if (!library) return { updated: false, reason: "active_package_missing" };
  const entry = findEntry(library, library.activePackageId);
  if (entry?.package.packageId !== state.packageId || entry.package.revisionId !== state.revisionId) {
    return { updated: false, reason: "package_replaced" };
  }
  assertReadableEnvelope(await readFormatMark(packagePath(cache, entry)));
  const events = z.array(LocalProjectionOfflineEventSchema).parse(state.offlineEvents ?? []);
  if (!events.every((event) => isEventOf(entry, event)))
    return { updated: false, reason: "package_replaced" };

  const { activeCue, blackoutActive, dozAdmitted = entry.dozAdmitted } = state;
  const clock = Math.max(Date.parse(entry.trustedWallClock), cache.now());
  const metadata = {
    ...ActivePackageMetadataSchema.parse({
      ...entry,
      trustedWallClock: new Date(clock).toISOString(),
      activeCue,
      blackoutActive,
      dozAdmitted,
      // All of them have passed their schema, the stored ones perhaps thousands of times.
      offlineLedgerEvents: [],
    }),
    offlineLedgerEvents: addEvents(entry.offlineLedgerEvents, events),
  };
  await cache.library.write(replaceEntry(library, entry, metadata));
  return { updated: true, metadata };
}

function isEventOf({ package: stored }: ActivePackageMetadata, event: StoredEvent): boolean {
  return (
    event.showId === stored.showId &&
    event.jobId === stored.jobId &&
    (stored.tenantId === undefined || event.tenantId === stored.tenantId)
  );
}

function addEvents(stored: readonly StoredEvent[], given: readonly StoredEvent[]): readonly StoredEvent[] {
  if (given.length === 0) return stored;
  const known = new Set(stored.map(({ id }) => id));
  const added = given.filter(({ id }) => !known.has(id) && known.add(id));
  return [...stored, ...added].slice(-MAX_LOCAL_EVIDENCE_EVENTS);
}

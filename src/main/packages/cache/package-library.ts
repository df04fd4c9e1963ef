/*
 * Defines the record that lists the cached packages and marks one as active, and converts it from
 * and to JSON text. `parseLibrary` looks at the version numbers before it validates the data, and
 * turns a record of a single package into a library with one entry. A change creates a new
 * library: `replaceEntry` passes the new list through `createLibrary`, which checks the ids again.
 * `serializeLibrary` yields the text in pieces, so the whole text never has to be in memory here.
 */
import { UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import type { DeepReadonly } from "../../../common/contract/deep-readonly";
import type { TextPiece } from "../../secrets/secret-namespace";
import {
  type ActivePackageMetadata,
  ActivePackageMetadataSchema,
  STORE_METADATA_KIND,
  STORE_SCHEMA_VERSION,
} from "./cached-package-record";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import { serializeEvents, withPackedEvents } from "./serialized-events";

const LIBRARY_KIND = "lanternquill.projector_dodazezev.package_library";
const LIBRARY_SCHEMA_VERSION = 2;

const NOT_DISTINCT = "Invalid selected package or duplicate cache identity.";

const PackageLibrarySchema = z
  .strictObject({
    kind: z.literal(LIBRARY_KIND),
    schemaVersion: z.literal(LIBRARY_SCHEMA_VERSION),
    activePackageId: UuidSchema,
    /** In the order of storing. */
    packages: z.array(ActivePackageMetadataSchema).min(1),
  })
  .refine(({ activePackageId, packages }) => hasDistinctPackages(activePackageId, packages), {
    error: NOT_DISTINCT,
  });

/** All cached packages and the id of the active show. */
export type PackageLibrary = DeepReadonly<z.infer<typeof PackageLibrarySchema>>;

/** The entries must already be validated. */
export function createLibrary(
  activePackageId: string,
  packages: readonly ActivePackageMetadata[],
): PackageLibrary {
  if (!hasDistinctPackages(activePackageId, packages)) throw invalidLibrary(NOT_DISTINCT);
  return { kind: LIBRARY_KIND, schemaVersion: LIBRARY_SCHEMA_VERSION, activePackageId, packages };
}

/**
 * Finds the entry by identity, so `previous` must be an object from this library; for an equal
 * copy, nothing is replaced. If the active entry gets another package id, pass `activePackageId`
 * too, or `createLibrary` throws.
 */
export function replaceEntry(
  library: PackageLibrary,
  previous: ActivePackageMetadata,
  next: ActivePackageMetadata,
  activePackageId = library.activePackageId,
): PackageLibrary {
  const packages = library.packages.map((entry) => (entry === previous ? next : entry));
  return createLibrary(activePackageId, packages);
}

export function findEntry(library: PackageLibrary, packageId: string): ActivePackageMetadata | null {
  return library.packages.find((entry) => entry.package.packageId === packageId) ?? null;
}

/** The latest time this computer has reliably seen, in ms since 1970. */
export function latestTrustedWallClock(library: PackageLibrary | null, now: number): number {
  const stored = library?.packages.map(({ trustedWallClock }) => Date.parse(trustedWallClock)) ?? [];
  // With stored times of 12:00 and 12:05 and a clock at 11:50, the result is 12:05. Without a
  // library it is `now`.
  return Math.max(now, ...stored);
}

export function parseLibrary(text: string): PackageLibrary {
  const record = parseJson(text);
  // Must come before the validation, which would refuse a newer version as
  // `cache_metadata_invalid`. `readLibraryToReplace` may count a library with that error as lost.
  assertReadableCacheVersion(record);
  // The cache of an older version contained a single package.
  const isSingle = fieldsOf(record).kind === STORE_METADATA_KIND;
  const { success, data, error } = isSingle
    ? ActivePackageMetadataSchema.safeParse(record)
    : PackageLibrarySchema.safeParse(record);
  if (!success) throw invalidLibrary(undefined, { cause: error });
  if (!("packages" in data)) return createLibrary(data.package.packageId, [data]);
  const { activePackageId, packages } = data;
  const isActive = (entry: ActivePackageMetadata) => entry.package.packageId === activePackageId;
  return { ...data, packages: packages.map((entry) => (isActive(entry) ? entry : withPackedEvents(entry))) };
}

/** Creates the library's JSON text in pieces, because it may be many MB long. */
export function* serializeLibrary({ packages, ...library }: PackageLibrary): Generator<TextPiece> {
  // Cuts off the closing brace, so that the packages can follow as the last field. From here on,
  // `text` holds what must precede the next piece: first this head, then the `]}` that closes the
  // previous entry.
  let text = `${JSON.stringify(library).slice(0, -1)},"packages":[`;
  for (const [index, entry] of packages.entries()) {
    const fields = Object.keys(entry).filter((name) => name !== "offlineLedgerEvents");
    const others = fields.map((name) => `"${name}":${JSON.stringify(entry[name as keyof typeof entry])}`);
    yield `${text}${index > 0 ? "," : ""}{${others.join(",")},"offlineLedgerEvents":[`;
    yield* serializeEvents(entry);
    text = "]}";
  }
  yield `${text}]}`;
}

function hasDistinctPackages(activePackageId: string, packages: readonly ActivePackageMetadata[]): boolean {
  // A duplicate id makes the set smaller than the list. An empty list fails as well, because it
  // can't contain the active id.
  const ids = new Set(packages.map((entry) => entry.package.packageId));
  return ids.size === packages.length && ids.has(activePackageId);
}

function invalidLibrary(
  message = "Encrypted package library is invalid.",
  options?: ErrorOptions,
): EncryptedPackageStoreError {
  return new EncryptedPackageStoreError("cache_metadata_invalid", message, options);
}

/** Throws a separate error for files of a newer version, because they aren't damaged. */
function assertReadableCacheVersion(record: unknown): void {
  const { packages } = fieldsOf(record);
  // An entry can be newer than the library around it, so its version is checked separately.
  for (const part of [record, ...(Array.isArray(packages) ? packages : [])]) {
    const { kind, schemaVersion } = fieldsOf(part);
    const newest =
      kind === STORE_METADATA_KIND
        ? STORE_SCHEMA_VERSION
        : kind === LIBRARY_KIND
          ? LIBRARY_SCHEMA_VERSION
          : Number.POSITIVE_INFINITY;
    // An unknown kind has the limit infinity, so it passes here and is left to the validation.
    if (Number.isInteger(schemaVersion) && Number(schemaVersion) > newest) {
      throw new EncryptedPackageStoreError(
        "app_update_required",
        "This cache was saved by a newer version of Orrivane Cue Vezevod. Update the app to open it.",
      );
    }
  }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // Keep no cause: the message of a JSON error quotes the text, which contains keys.
    throw invalidLibrary();
  }
}

function fieldsOf(record: unknown): Readonly<Record<string, unknown>> {
  return typeof record === "object" && record !== null ? (record as Record<string, unknown>) : {};
}

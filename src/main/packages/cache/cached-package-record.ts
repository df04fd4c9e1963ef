import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { Sha256Schema, UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import type { DeepReadonly } from "../../../common/contract/deep-readonly";
import { OfflineAdmissionVerifierSchema } from "../offline-admission-verifier";
import type { ShowPackageOrdering } from "../verification/verified-show-package";
import { PACKAGE_FILE_NAME, type PackageFileReference } from "./encrypted-package-file";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import { LocalProjectionOfflineEventSchema, MAX_LOCAL_EVIDENCE_EVENTS } from "./offline-event-record";

export const STORE_METADATA_KIND = "lanternquill.projector_dodazezev.active_package";
export const STORE_SCHEMA_VERSION = 1;

const UtcTimeSchema = z.iso.datetime();
const ShowReferenceSchema = z.string().min(1).max(256);

const PackageIdentitySchema = z.strictObject({
  packageId: UuidSchema,
  // Missing in records of older versions, as are the next two.
  tenantId: UuidSchema.optional(),
  projectId: UuidSchema.optional(),
  languages: z.array(z.string()).optional(),
  showId: ShowReferenceSchema,
  jobId: UuidSchema,
  revisionId: ShowReferenceSchema,
  showName: z.string().trim().min(1).max(512).nullable().default(null),
  cueCount: z.int().positive(),
  notAfter: UtcTimeSchema,
});

/** The cache's record of one package, with the state of its show. */
export const ActivePackageMetadataSchema = z
  .strictObject({
    kind: z.literal(STORE_METADATA_KIND),
    schemaVersion: z.literal(STORE_SCHEMA_VERSION),
    /** The program version that wrote the package file. */
    appVersion: z.string().min(1).max(64),
    packageFile: z.string().regex(PACKAGE_FILE_NAME),
    archiveSha256: Sha256Schema,
    dataKey: z.string().regex(/^[A-Za-z0-9_-]{43}$/),
    package: PackageIdentitySchema,
    /** The latest time this computer had reliably seen when the record was written. */
    trustedWallClock: UtcTimeSchema,
    activeCue: z.int().min(0),
    blackoutActive: z.boolean(),
    /** Whether the operator had unlocked the show with its password. */
    dozAdmitted: z.boolean().default(false),
    offlineAdmission: OfflineAdmissionVerifierSchema.nullable().default(null),
    /** The operator's commands while the phones were unreachable, oldest first. */
    offlineLedgerEvents: z
      .array(LocalProjectionOfflineEventSchema)
      .max(MAX_LOCAL_EVIDENCE_EVENTS)
      .default([]),
  })
  .refine((entry) => entry.activeCue < entry.package.cueCount, {
    path: ["activeCue"],
    error: "Active cue must be within the package cue range.",
  });

export type ActivePackageMetadata = DeepReadonly<z.infer<typeof ActivePackageMetadataSchema>>;

/** The state of the active show, for a restart during a performance. */
export type RecoveryState = {
  readonly packageId: string;
  readonly revisionId: string;
  readonly activeCue: number;
  readonly blackoutActive: boolean;
  /** Absent keeps the stored value. */
  readonly dozAdmitted?: boolean | undefined;
  /** New events, oldest first. Those that are already stored are ignored. */
  readonly offlineEvents?: readonly LocalProjectionOfflineEvent[] | undefined;
};

/** The state of a show, which a newer package of it may take over. */
export type CachedRuntimeState = Pick<
  ActivePackageMetadata,
  "activeCue" | "blackoutActive" | "dozAdmitted" | "offlineAdmission" | "offlineLedgerEvents"
>;

type NewPackage = PackageFileReference &
  CachedRuntimeState & {
    readonly appVersion: string;
    readonly manifest: ShowPackageManifestV1;
    readonly showName: string | null;
    /** In ms since 1970. */
    readonly trustedWallClock: number;
  };

export function createPackageMetadata({
  manifest,
  showName,
  trustedWallClock,
  ...state
}: NewPackage): ActivePackageMetadata {
  const { packageId, source, languages, cueCount, notAfter } = manifest;
  return ActivePackageMetadataSchema.parse({
    ...state,
    kind: STORE_METADATA_KIND,
    schemaVersion: STORE_SCHEMA_VERSION,
    package: { packageId, ...source, languages, showName, cueCount, notAfter },
    trustedWallClock: new Date(trustedWallClock).toISOString(),
  });
}

/** Throws if a package file contains another show than its record says. */
export function assertSignedIdentity(
  { packageId, source }: Pick<ShowPackageOrdering, "packageId" | "source">,
  { package: stored }: ActivePackageMetadata,
): void {
  const isSame =
    packageId === stored.packageId &&
    source.revisionId === stored.revisionId &&
    source.jobId === stored.jobId &&
    source.showId === stored.showId &&
    isSameOwner(source, stored);
  if (!isSame) {
    throw new EncryptedPackageStoreError(
      "cache_identity_invalid",
      "Encrypted package metadata and package identity disagree.",
    );
  }
}

/** A record without a tenant or project matches any. */
export function isSameOwner(
  source: ShowPackageManifestV1["source"],
  { tenantId, projectId }: ActivePackageMetadata["package"],
): boolean {
  return (
    (tenantId === undefined || tenantId === source.tenantId) &&
    (projectId === undefined || projectId === source.projectId)
  );
}

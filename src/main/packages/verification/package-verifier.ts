/*
 * Verifies a show package from the bytes of its archive and returns its data, or throws at the
 * first fault. The signature vouches for the manifest, and the lengths and digests in the manifest
 * vouch for the other entries, which are parsed after that. Both public entry points for callers
 * run the same steps and differ in whether the package must be admitted now and in the form of the
 * result. Nothing is kept between calls: the trust set and the clock come from the caller.
 */
import { createHash } from "node:crypto";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import {
  SHOW_PACKAGE_QLAB_CUES_PATH,
  SHOW_PACKAGE_QLAB_SOURCE_PATH,
  validateShowPackageContract,
} from "@lanternquill/projection-core/show-package/documents";
import {
  findSignatureFault,
  type SignatureFault,
} from "@lanternquill/projection-core/show-package/ed25519-signature";
import {
  type ShowPackageManifestV1,
  type ShowPackageMetadata,
  type ShowPackageSignatureV1,
  validateShowPackageMetadata,
} from "@lanternquill/projection-core/show-package/manifest";
import { admitPackage } from "./package-admission";
import { parseJson, parseUnsignedJson } from "./package-document";
import { buildProjectionPayload } from "./package-payload";
import { readPreparedQlab, readQlabSource } from "./package-qlab-documents";
import {
  ShowPackageVerificationError,
  type ShowPackageVerificationErrorCode,
} from "./show-package-verification-error";
import {
  orderingOf,
  type ProvenShowPackage,
  type ShowPackageOrdering,
  type VerifiedShowPackage,
  withQlabDocuments,
} from "./verified-show-package";
import { type InspectedShowPackageArchive, inspectShowPackageArchive } from "./zip-reader";

/** The PEM text of an Ed25519 public key for each key id. */
export type ShowPackageTrustSet = Readonly<Record<string, string>>;

export type ShowPackageVerificationOptions = {
  /** The version of this program. */
  readonly dodazezevVersion: string;
  /**
   * A package whose key id is not listed here is refused with `package_signing_key_untrusted`.
   */
  readonly trustSet: ShowPackageTrustSet;
  /** In ms since 1970. The default is the system's clock. */
  readonly now?: () => number;
  /** The latest time this computer has reliably seen, in ms since 1970. */
  readonly trustedWallClock?: number | null;
};

/**
 * Must be in the archive whether or not the manifest lists them.
 */
const REQUIRED_ARCHIVE_PATHS = ["manifest.json", "cues.json", "profiles.json", "signature.json"];

/**
 * In bytes. These two files are read before a signature vouches for their size, so they need fixed
 * limits.
 */
const SHOW_PACKAGE_METADATA_LIMITS = { manifest: 8 * 1024 * 1024, signature: 4 * 1024 };

/** The entries that are read. For others, only the digest is checked, because they may be a gigabyte large. */
const DOCUMENT_PATHS = [
  "cues.json",
  "profiles.json",
  SHOW_PACKAGE_QLAB_SOURCE_PATH,
  SHOW_PACKAGE_QLAB_CUES_PATH,
];

/** Verifies that a package is complete, signed by a trusted key, and may run on this computer now. */
export function verifyShowPackage(
  archive: Uint8Array,
  { dodazezevVersion, trustSet, now = Date.now, trustedWallClock = null }: ShowPackageVerificationOptions,
): VerifiedShowPackage {
  // `now()` is called during admission, after the signature check, and not when the verification
  // starts.
  return withQlabDocuments(
    verifyShowPackageArchive(archive, trustSet, (manifest) =>
      admitPackage(manifest, { dodazezevVersion, now: now(), trustedWallClock }),
    ),
  );
}

/** Verifies a package that may have expired, to compare it with others. */
export function verifyShowPackageOrdering(
  archive: Uint8Array,
  { trustSet }: Pick<ShowPackageVerificationOptions, "trustSet">,
): ShowPackageOrdering {
  // Without `admit`, the checks of expiry, clock and program version are left out. All others
  // still run.
  return orderingOf(verifyShowPackageArchive(archive, trustSet));
}

/**
 * All steps of a verification. Their order decides which error is reported for a package with several faults. `admit`
 * is called as soon as the manifest is known to be genuine.
 */
export function verifyShowPackageArchive(
  bytes: Uint8Array,
  trustSet: ShowPackageTrustSet,
  admit?: (manifest: ShowPackageManifestV1) => void,
): ProvenShowPackage {
  const archive = inspectShowPackageArchive(bytes);
  const metadata = readSignedMetadata(archive, trustSet);
  // Comes before the entries are read, so a package that may not run is refused without hashing
  // what may be a gigabyte.
  admit?.(metadata.manifest);
  // Has to precede the reading of the entries, which relies on every listed path being in the
  // archive.
  assertExactArchivePaths(archive, metadata.manifest);
  const documents = readVerifiedContentEntries(archive, metadata.manifest);

  const contract = validateShowPackageContract({
    ...metadata,
    cues: parseJson(requireDocument(documents, "cues.json"), "cues.json"),
    profiles: parseJson(requireDocument(documents, "profiles.json"), "profiles.json"),
  });
  if (!contract.ok) throw contractError(contract.issues);
  // From here on, the validated documents are used and not the parsed input.
  const { manifest, cues, profiles } = contract;

  const qlabSourceBytes = documents.get(SHOW_PACKAGE_QLAB_SOURCE_PATH);
  // Stays undefined if the package has no QLab source. The prepared cues below need this result,
  // so the source is read first.
  const qlabSource = qlabSourceBytes && readQlabSource(qlabSourceBytes, cues.cues);
  const archiveSha256 = sha256(bytes);
  const payload = buildProjectionPayload(cues.cues);
  const qlabCuesBytes = documents.get(SHOW_PACKAGE_QLAB_CUES_PATH);
  // Prepared cues without a QLab source are refused, because there is nothing to compare them
  // with. A source without prepared cues passes.
  const qlabPrepared = qlabCuesBytes && readPreparedQlab(qlabCuesBytes, manifest, qlabSource);
  return {
    archiveSha256,
    manifest,
    cues,
    profiles,
    payload,
    presets: profiles.profiles.map(({ preset }) => preset),
    qlabDocuments: {
      ...(qlabSource && { qlabSource: Buffer.from(JSON.stringify(qlabSource)) }),
      ...(qlabPrepared && { qlabPrepared }),
    },
  };
}

function readSignedMetadata(
  archive: InspectedShowPackageArchive,
  trustSet: ShowPackageTrustSet,
): ShowPackageMetadata {
  const manifestBytes = requireArchiveDocument(
    archive,
    "manifest.json",
    SHOW_PACKAGE_METADATA_LIMITS.manifest,
  );
  const signatureBytes = requireArchiveDocument(
    archive,
    "signature.json",
    SHOW_PACKAGE_METADATA_LIMITS.signature,
  );
  // The signature file needs no limit on its lists and objects, because its 4,096 bytes cannot
  // hold 100,000 of them. Validation may change values, for example trim the id `"earnest "`, and
  // the comparison with the original bytes then fails.
  const metadata = validateShowPackageMetadata({
    manifest: parseUnsignedJson(manifestBytes, "manifest.json"),
    signature: parseJson(signatureBytes, "signature.json"),
  });
  if (!metadata.ok) throw contractError(metadata.issues);
  // Requires canonical JSON, so that every parser reads a signed manifest in the same way.
  if (!Buffer.from(canonicalizeJson(metadata.manifest)).equals(manifestBytes)) {
    throw new ShowPackageVerificationError(
      "package_manifest_noncanonical",
      "manifest.json is not canonical JSON.",
    );
  }
  // Gives a manifest that was exchanged or edited its own error code, before the key is looked up.
  if (sha256(manifestBytes) !== metadata.signature.manifestSha256) {
    throw new ShowPackageVerificationError(
      "package_manifest_digest",
      "Manifest digest does not match signature metadata.",
    );
  }
  requireSignature(manifestBytes, metadata.signature, trustSet);
  return metadata;
}

function requireSignature(
  manifestBytes: Uint8Array,
  signature: ShowPackageSignatureV1,
  trustSet: ShowPackageTrustSet,
): void {
  // The result names the fault, and is empty if the signature fits.
  const fault = findSignatureFault(manifestBytes, signature, trustSet);
  if (fault) throw new ShowPackageVerificationError(...SIGNATURE_ERRORS[fault]);
}

/**
 * The type demands an entry for every `SignatureFault`, so a new fault without an error doesn't
 * compile.
 */
const SIGNATURE_ERRORS: Readonly<
  Record<SignatureFault, readonly [code: ShowPackageVerificationErrorCode, message: string]>
> = {
  key_untrusted: ["package_signing_key_untrusted", "Package signing key is not in the app trust set."],
  key_invalid: ["package_signing_key_invalid", "Trusted package signing key cannot be loaded."],
  signature_invalid: ["package_signature_invalid", "Package signature is invalid."],
};

/**
 * Looks for the entry first, so that a missing file is reported as such and not as a failed read.
 */
function requireArchiveDocument(
  archive: InspectedShowPackageArchive,
  path: string,
  maxBytes: number,
): Uint8Array {
  if (!archive.entries.has(path)) throw missingEntry(path);
  return archive.read(path, maxBytes);
}

function assertExactArchivePaths(
  archive: InspectedShowPackageArchive,
  { entries }: ShowPackageManifestV1,
): void {
  // The set merges paths that are both required and listed, such as `cues.json`.
  const expected = new Set([...REQUIRED_ARCHIVE_PATHS, ...entries.map(({ path }) => path)]);
  // Missing entries are reported before unlisted ones.
  for (const path of expected) if (!archive.entries.has(path)) throw missingEntry(path);
  for (const path of archive.entries.keys()) {
    if (!expected.has(path)) {
      throw new ShowPackageVerificationError(
        "package_entry_unlisted",
        `Package contains unlisted entry ${path}.`,
      );
    }
  }
}

/** Checks all entries against the signed manifest, and returns the documents. */
function readVerifiedContentEntries(
  archive: InspectedShowPackageArchive,
  { entries }: ShowPackageManifestV1,
): ReadonlyMap<string, Uint8Array> {
  // Compares all lengths first, which needs no reading, so a wrong size is found before the first
  // digest is calculated.
  for (const { path, byteLength } of entries) {
    if (archive.entries.get(path)?.byteLength !== byteLength) {
      throw new ShowPackageVerificationError(
        "package_entry_digest",
        `${path} does not match its signed manifest length.`,
      );
    }
  }
  const documents = new Map<string, Uint8Array>();
  for (const { path, byteLength, sha256: signedDigest } of entries) {
    // Documents are kept in memory and hashed there, so the bytes that are parsed later are the
    // same ones that were checked. For other entries, the archive calculates the digest.
    const document = DOCUMENT_PATHS.includes(path) ? archive.read(path, byteLength) : undefined;
    if ((document ? sha256(document) : archive.digest(path, byteLength)) !== signedDigest) {
      throw new ShowPackageVerificationError(
        "package_entry_digest",
        `${path} does not match its signed manifest digest.`,
      );
    }
    // Reached after the digest has matched. An empty document is kept too, since an empty array is
    // truthy.
    if (document) documents.set(path, document);
  }
  return documents;
}

/**
 * The map holds listed entries, so a document that is in the archive but not in the manifest
 * counts as missing here.
 */
function requireDocument(documents: ReadonlyMap<string, Uint8Array>, path: string): Uint8Array {
  const bytes = documents.get(path);
  if (!bytes) throw missingEntry(path);
  return bytes;
}

function missingEntry(path: string): ShowPackageVerificationError {
  return new ShowPackageVerificationError("package_entry_missing", `Package is missing ${path}.`);
}

/**
 * Joins all issues into one message, separated by spaces.
 */
function contractError(issues: readonly string[]): ShowPackageVerificationError {
  return new ShowPackageVerificationError("package_contract_invalid", issues.join(" "));
}

/**
 * Gives lower-case hex, so the digests in the manifest and the signature file must be written that
 * way to match.
 */
function sha256(bytes: Uint8Array): string {
  return createHash("sha256").update(bytes).digest("hex");
}

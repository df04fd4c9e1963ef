/*
 * Defines the form of a show package's manifest and signature documents and validates the two
 * together. The lists are bounded first, then all fields are parsed, and only values without
 * issues reach the checks between fields and between entries. Those checks share one PackageIssues
 * collector, whose content decides between success and failure. Success concerns form and
 * consistency only: no file is hashed and no signature is verified here.
 */
import * as z from "zod";
import {
  Base64UrlSchema,
  IdentifierSchema,
  LanguageCodeSchema,
  MAX_CUES,
  SemanticVersionSchema,
  Sha256Schema,
  TimestampSchema,
  UuidSchema,
} from "../validation/field-rules";
import { jsonMember } from "../validation/json-values";
import { ARCHIVE_LIMITS_V1, validateArchivePath } from "./archive-limits";
import {
  boundedArray,
  type ContractFailure,
  contractFailure,
  PackageIssues,
  parseItems,
  parseSchema,
} from "./contract-issues";

export const PACKAGE_KIND = "lanternquill.show-package";
export const PACKAGE_SCHEMA_VERSION = 1;
export const SIGNATURE_ALGORITHM = "Ed25519";

/**
 * Leaves room for exactly the entries in REQUIRED_ENTRIES, so a package without assets is valid.
 */
const MIN_ENTRIES = 2;
// The manifest and the signature are not listed.
const MAX_ENTRIES = ARCHIVE_LIMITS_V1.maxEntries - 2;
const MIN_LANGUAGES = 1;
const MAX_LANGUAGES = 32;
const REQUIRED_ENTRIES = ["cues.json", "profiles.json"];

/**
 * Limits only the length of the path. The rules for its content, order and uniqueness are in
 * validateManifestEntries. An empty file with byteLength 0 is allowed.
 */
const ManifestEntrySchema = z.strictObject({
  path: z.string().min(1).max(512),
  mediaType: z.string().min(1).max(128),
  byteLength: z.int().min(0).max(ARCHIVE_LIMITS_V1.maxEntryBytes),
  sha256: Sha256Schema,
});

/** Validates each field. `validateShowPackageMetadata` also checks how the fields relate. */
export const ShowPackageManifestV1Schema = z.strictObject({
  kind: z.literal(PACKAGE_KIND),
  schemaVersion: z.literal(PACKAGE_SCHEMA_VERSION),
  packageId: UuidSchema,
  source: z.strictObject({
    tenantId: UuidSchema,
    projectId: UuidSchema,
    showId: IdentifierSchema,
    jobId: UuidSchema,
    revisionId: IdentifierSchema,
  }),
  createdAt: TimestampSchema,
  notAfter: TimestampSchema,
  minimumDodazezevVersion: SemanticVersionSchema,
  contracts: z.strictObject({
    renderer: z.literal("projection-renderer/v1"),
    command: z.literal("projection-command/v1"),
    profile: z.literal("projection-profile/v1"),
  }),
  languages: z.array(LanguageCodeSchema).min(MIN_LANGUAGES).max(MAX_LANGUAGES),
  cueCount: z.int().min(1).max(MAX_CUES),
  capabilities: z.strictObject({
    multipleOutputs: z.boolean(),
    roleLabels: z.boolean(),
    stageDirections: z.boolean(),
  }),
  signingKeyId: IdentifierSchema,
  entries: z.array(ManifestEntrySchema).min(MIN_ENTRIES).max(MAX_ENTRIES),
});

/**
 * Shares its schema version with the manifest, so raising that constant changes both documents.
 */
export const ShowPackageSignatureV1Schema = z.strictObject({
  schemaVersion: z.literal(PACKAGE_SCHEMA_VERSION),
  algorithm: z.literal(SIGNATURE_ALGORITHM),
  keyId: IdentifierSchema,
  manifestSha256: Sha256Schema,
  signature: Base64UrlSchema.min(64).max(256),
});

export type ShowPackageManifestV1 = Readonly<z.infer<typeof ShowPackageManifestV1Schema>>;
export type ShowPackageSignatureV1 = Readonly<z.infer<typeof ShowPackageSignatureV1Schema>>;

/**
 * The literal true in ok lets callers tell this from a ContractFailure and narrow the type.
 */
export type ShowPackageMetadata = {
  readonly ok: true;
  readonly manifest: ShowPackageManifestV1;
  readonly signature: ShowPackageSignatureV1;
};

// The two lists are parsed item by item, so that parsing a malicious document can stop after the first errors.
const ManifestWithoutListsSchema = ShowPackageManifestV1Schema.extend({
  languages: z.unknown(),
  entries: z.unknown(),
});

/** Validates the manifest and the signature, and how their fields relate. */
export function validateShowPackageMetadata(documents: {
  readonly manifest: unknown;
  readonly signature: unknown;
}): ShowPackageMetadata | ContractFailure {
  const issues = new PackageIssues();
  const entryItems = boundedArray(
    jsonMember(documents.manifest, "entries"),
    "manifest.entries",
    MIN_ENTRIES,
    MAX_ENTRIES,
    issues,
  );
  const languageItems = boundedArray(
    jsonMember(documents.manifest, "languages"),
    "manifest.languages",
    MIN_LANGUAGES,
    MAX_LANGUAGES,
    issues,
  );
  // Waits for both bounds, so that a manifest of null reports its entries and its languages in one
  // go.
  if (!entryItems || !languageItems) return contractFailure(issues);

  const members = parseSchema(ManifestWithoutListsSchema, documents.manifest, "manifest", issues);
  const signature = parseSchema(ShowPackageSignatureV1Schema, documents.signature, "signature", issues);
  const entries = parseItems(ManifestEntrySchema, entryItems, "manifest.entries", issues);
  const languages = parseItems(LanguageCodeSchema, languageItems, "manifest.languages", issues);
  // The parsed lists carry no sign of failed items, so only the collector shows that they are
  // complete. The other two tests also narrow the types for the code below.
  if (!members || !signature || !issues.isEmpty) return contractFailure(issues);

  const manifest = { ...members, entries, languages };
  // Equal instants are refused too. Both texts have passed TimestampSchema, so neither parses to
  // NaN, which would make this comparison false.
  if (Date.parse(manifest.createdAt) >= Date.parse(manifest.notAfter)) {
    issues.add("manifest.notAfter must be later than createdAt.");
  }
  // Compares exact spellings, so "en" and "EN" count as two languages.
  if (new Set(languages).size !== languages.length) issues.add("manifest.languages must be unique.");
  if (signature.keyId !== manifest.signingKeyId) {
    issues.add("signature.keyId must equal manifest.signingKeyId.");
  }
  validateManifestEntries(entries, issues);
  return issues.isEmpty ? { ok: true, manifest, signature } : contractFailure(issues);
}

// The publisher sorts the paths alphabetically, with "a" before "B", and not by character code.
const PATH_ORDER = new Intl.Collator("en-US", { sensitivity: "variant", ignorePunctuation: false });

/** Checks that the paths are safe, complete, sorted, and unique even if case is ignored. */
export function validateManifestEntries(
  entries: readonly { readonly path: string }[],
  issues: PackageIssues,
): void {
  // The exact paths serve the duplicate test and the search for required entries; the lower-cased
  // ones find paths that would collide where file names ignore case.
  const paths = new Set<string>();
  const lowerCasedPaths = new Set<string>();
  let previousPath: string | undefined;
  for (const { path } of entries) {
    const pathIssue = validateArchivePath(path);
    if (pathIssue !== null) issues.add(`manifest.entries.${path}: ${pathIssue}`);
    if (paths.has(path)) issues.add(`manifest.entries contains duplicate path ${path}.`);
    const lowerCasedPath = path.toLocaleLowerCase("en-US");
    // Finds "assets/Logo.png" after "assets/logo.png". An exact duplicate gets this message as
    // well as the one above.
    if (lowerCasedPaths.has(lowerCasedPath)) {
      issues.add(`manifest.entries contains case-folded duplicate path ${path}.`);
    }
    // A result of 0 is refused as well, which makes the order strict. Comparing neighbours is
    // enough to prove the whole list sorted.
    if (previousPath !== undefined && PATH_ORDER.compare(previousPath, path) >= 0) {
      issues.add("manifest.entries must be strictly lexicographically sorted by path.");
    }
    paths.add(path);
    lowerCasedPaths.add(lowerCasedPath);
    // Moves on even after a wrong order, so that c, a, b is reported once, for a after c, and not
    // again for b.
    previousPath = path;
    // Also skips the search for required entries, since a full collector already means failure and
    // the set of paths may be incomplete.
    if (issues.isFull) return;
  }
  // Needs the paths of the whole list, so it must follow the loop. The names must match in case:
  // "Cues.json" does not count.
  for (const required of REQUIRED_ENTRIES) {
    if (!paths.has(required)) issues.add(`manifest.entries is missing ${required}.`);
  }
}

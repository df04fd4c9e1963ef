import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import { findSignatureFault } from "@lanternquill/projection-core/show-package/ed25519-signature";
import { Sha256Schema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { compareExactSemver, EXACT_SEMVER } from "./exact-version";
import { UpdateContractError } from "./update-contract-error";
import { DEFAULT_UPDATE_TARGET, type UpdateTarget } from "./update-target";

export const MAX_UPDATE_FEED_BYTES = 64 * 1024;
export const MAX_UPDATE_ARCHIVE_BYTES = 300 * 1024 * 1024;
export const UPDATE_ARCHIVE_MEDIA_TYPES: readonly string[] = Object.freeze([
  "application/zip",
  "application/octet-stream",
]);
/** Tolerance for a feed whose publication time is ahead of this computer's clock. */
export const CLOCK_SKEW_MS = 5 * 60 * 1000;
export const MAX_FEED_LIFETIME_MS = 120 * 24 * 60 * 60 * 1000;

const KeyIdSchema = z.string().regex(/^[A-Za-z0-9._-]{1,64}$/);

/** Properties of the local profile that a release requires. */
export const ProfileCompatibilitySchema = z.strictObject({
  contract: z.string().regex(/^dodazezev-local-profile\/v[1-9][0-9]{0,3}$/),
  /** Major version of the desktop shell. */
  electronMajor: z.int().min(1).max(999),
  /** SHA-256 of the DER-encoded public key, for each key id that the release trusts for show packages. */
  showPackagePublicKeySha256: z.record(KeyIdSchema, Sha256Schema),
});

export const UpdateReleaseSchema = z.strictObject({
  version: z.string().regex(EXACT_SEMVER),
  sourceCommit: z.string().regex(/^[a-f0-9]{40}$/),
  profileCompatibility: ProfileCompatibilitySchema.optional(),
  archive: z.strictObject({
    url: z
      .string()
      .max(2048)
      .refine((url) => URL.canParse(url)),
    bytes: z.int().min(1).max(MAX_UPDATE_ARCHIVE_BYTES),
    sha256: Sha256Schema,
  }),
});

export const UpdateFeedPayloadSchema = z.strictObject({
  schemaVersion: z.literal(1),
  product: z.literal("Lanternquill Dodazezev"),
  channel: z.literal("stable"),
  platform: z.enum(["darwin", "win32"]),
  arch: z.enum(["arm64", "x64"]),
  publishedAt: z.iso.datetime(),
  notAfter: z.iso.datetime(),
  current: UpdateReleaseSchema,
  /** The release that users can return to. */
  previous: UpdateReleaseSchema.nullable(),
});

export const SignedUpdateFeedSchema = z.strictObject({
  payload: UpdateFeedPayloadSchema,
  signature: z.strictObject({
    algorithm: z.literal("Ed25519"),
    keyId: KeyIdSchema,
    // 64 bytes as base64url without padding.
    value: z.string().regex(/^[A-Za-z0-9_-]{86}$/),
  }),
});

export type ProfileCompatibility = Readonly<z.infer<typeof ProfileCompatibilitySchema>>;
export type UpdateRelease = Readonly<z.infer<typeof UpdateReleaseSchema>>;
export type UpdateFeedPayload = Readonly<z.infer<typeof UpdateFeedPayloadSchema>>;
export type SignedUpdateFeed = Readonly<z.infer<typeof SignedUpdateFeedSchema>>;

export type UpdateFeedOptions = {
  /** PEM-encoded public keys by key id. */
  readonly trustSet: Readonly<Record<string, string>>;
  /** Version of the running program. */
  readonly currentVersion: string;
  /** ms since 1970 */
  readonly now?: number;
  readonly target?: UpdateTarget;
};

export function parseSignedUpdateFeedBytes(bytes: Uint8Array, options: UpdateFeedOptions): SignedUpdateFeed {
  if (bytes.length === 0 || bytes.length > MAX_UPDATE_FEED_BYTES) {
    throw new UpdateContractError("update_feed_size_invalid");
  }
  return verifySignedUpdateFeed(parseJson(bytes), options);
}

function parseJson(bytes: Uint8Array): unknown {
  try {
    return JSON.parse(new TextDecoder("utf-8", { fatal: true }).decode(bytes));
  } catch {
    throw new UpdateContractError("update_feed_json_invalid");
  }
}

/** Verifies that a feed is for this computer, signed, currently valid and not older than the running version. */
export function verifySignedUpdateFeed(input: unknown, options: UpdateFeedOptions): SignedUpdateFeed {
  const parsed = SignedUpdateFeedSchema.safeParse(input);
  if (!parsed.success) throw new UpdateContractError("update_feed_schema_invalid");
  const feed = parsed.data;
  const { payload } = feed;
  const { trustSet, currentVersion, now = Date.now(), target = requireDefaultTarget() } = options;
  if (payload.platform !== target.platform || payload.arch !== target.arch) {
    throw new UpdateContractError("update_target_mismatch");
  }
  verifySignature(feed, trustSet);
  verifyValidity(payload, now);
  updateArchiveFilename(payload.current, target);
  if (compareExactSemver(payload.current.version, currentVersion) < 0) {
    throw new UpdateContractError("update_feed_replayed");
  }
  if (payload.previous) {
    updateArchiveFilename(payload.previous, target);
    if (compareExactSemver(payload.previous.version, payload.current.version) >= 0) {
      throw new UpdateContractError("update_rollback_invalid");
    }
  }
  return feed;
}

function verifySignature({ payload, signature }: SignedUpdateFeed, trustSet: UpdateFeedOptions["trustSet"]) {
  const signedBytes = Buffer.from(canonicalizeJson(payload));
  const { keyId, value } = signature;
  const fault = findSignatureFault(signedBytes, { keyId, signature: value }, trustSet);
  if (fault) throw new UpdateContractError(`update_${fault}`);
}

function verifyValidity(payload: UpdateFeedPayload, now: number): void {
  const publishedAt = Date.parse(payload.publishedAt);
  const notAfter = Date.parse(payload.notAfter);
  // Invalid dates are NaN, for which all these comparisons are false.
  const isValid =
    publishedAt <= now + CLOCK_SKEW_MS &&
    notAfter > now &&
    notAfter > publishedAt &&
    notAfter - publishedAt <= MAX_FEED_LIFETIME_MS;
  if (!isValid) throw new UpdateContractError("update_feed_window_invalid");
}

/** Returns the file name of the release's archive. Throws if its URL isn't exactly the expected one. */
export function updateArchiveFilename(release: UpdateRelease, target = requireDefaultTarget()): string {
  const filename = expectedArchiveFilename(release.version, target);
  const expected = new URL(`${target.archiveRoot}/${release.version}/${filename}`, target.feedUrl);
  // Comparing whole URLs also rejects a user name, a port, a query or a fragment.
  if (!URL.canParse(release.archive.url) || new URL(release.archive.url).href !== expected.href) {
    throw new UpdateContractError("update_archive_url_invalid");
  }
  return filename;
}

function expectedArchiveFilename(version: string, target: UpdateTarget): string {
  return `Lanternquill-Riduvedir-Edovariru-${version}-${target.key}.zip`;
}

function requireDefaultTarget(): UpdateTarget {
  if (!DEFAULT_UPDATE_TARGET) throw new UpdateContractError("update_target_unsupported");
  return DEFAULT_UPDATE_TARGET;
}

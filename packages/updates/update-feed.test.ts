/*
 * Checks which update feeds are accepted and with which code the others are refused. A valid
 * payload for darwin-arm64 is built once, signed with a key pair generated for the run, and then
 * varied in one respect per case. Changes made after signing test the signature and the form of
 * the feed; changes made before signing leave the signature valid, so that a later rule has to
 * refuse the feed. Some cases break two rules at once and thereby fix the order of the checks.
 */
import { generateKeyPairSync, type KeyObject, sign } from "node:crypto";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import { expect, test } from "vitest";
import { replaceAt } from "../../tests/builders/replace-at";
import { compareExactSemver } from "./exact-version";
import {
  MAX_UPDATE_FEED_BYTES,
  parseSignedUpdateFeedBytes,
  type UpdateFeedOptions,
  type UpdateFeedPayload,
  type UpdateRelease,
  updateArchiveFilename,
  verifySignedUpdateFeed,
} from "./update-feed";
import { resolveUpdateTarget } from "./update-target";

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;
/**
 * A fixed clock lets the cases hit the time limits to the millisecond.
 */
const now = Date.parse("2030-03-01T12:00:00.000Z");
const at = (ms: number) => new Date(ms).toISOString();

const { publicKey, privateKey } = generateKeyPairSync("ed25519");
const publicKeyPem = publicKey.export({ type: "spki", format: "pem" }).toString();
/**
 * This key is readable but can't verify Ed25519 signatures, unlike the text "no key" used further
 * down.
 */
const rsaKeyPem = generateKeyPairSync("rsa", { modulusLength: 2048 })
  .publicKey.export({ type: "spki", format: "pem" })
  .toString();

/**
 * The running version equals the payload's previous release, so the feed offers 1.3.0 as an update
 * from 1.2.0.
 */
const options: UpdateFeedOptions = {
  trustSet: { "theatre-2030": publicKeyPem },
  currentVersion: "1.2.0",
  now,
  target: resolveUpdateTarget("darwin", "arm64", "https://releases.example"),
};

/**
 * The version appears in the folder and in the file name, and both have to agree with the
 * `version` field. The key id "constructor" makes sure that a name which objects inherit is still
 * treated as ordinary data.
 */
function release(version: string): UpdateRelease {
  const folder = `https://releases.example/riduvedir-edovariru/stable/darwin-arm64/${version}`;
  return {
    version,
    sourceCommit: "a".repeat(40),
    profileCompatibility: {
      contract: "dodazezev-local-profile/v1",
      electronMajor: 30,
      showPackagePublicKeySha256: { constructor: "b".repeat(64) },
    },
    archive: {
      url: `${folder}/Lanternquill-Riduvedir-Edovariru-${version}-darwin-arm64.zip`,
      bytes: 1000,
      sha256: "c".repeat(64),
    },
  };
}

const payload: UpdateFeedPayload = {
  schemaVersion: 1,
  product: "Lanternquill Dodazezev",
  channel: "stable",
  platform: "darwin",
  arch: "arm64",
  publishedAt: at(now - DAY_MS),
  notAfter: at(now + DAY_MS),
  current: release("1.3.0"),
  previous: release("1.2.0"),
};

function signed(value: unknown, { keyId = "theatre-2030", key = privateKey as KeyObject } = {}) {
  // Ed25519 has its hash built in, so `sign` takes null as the algorithm. The signature covers the
  // canonical JSON of the payload alone, not the key id beside it.
  const signature = sign(null, Buffer.from(canonicalizeJson(value)), key).toString("base64url");
  return { payload: value, signature: { algorithm: "Ed25519", keyId, value: signature } };
}

function failure(code: string) {
  // Matches by code, because the message can't distinguish one failure from another.
  return expect.objectContaining({ name: "UpdateContractError", code });
}

test("accepts a signed feed with any spacing and order of keys", () => {
  const feed = signed(payload);
  const reordered = {
    signature: feed.signature,
    payload: Object.fromEntries(Object.entries(payload).reverse()),
  };
  // Reversed keys and an indentation of three spaces change the bytes but not the canonical JSON,
  // so the signature still holds.
  const bytes = new TextEncoder().encode(JSON.stringify(reordered, null, 3));
  expect(parseSignedUpdateFeedBytes(bytes, options)).toEqual(feed);
});

// Each value is well formed, so the feed passes the check of its form and fails on the signature.
// The foreign archive address must be reported as a broken signature too, which means that the
// signature is verified before the address.
test.each([
  ["payload.publishedAt", at(now - DAY_MS + 1)],
  ["payload.notAfter", at(now + DAY_MS + 1)],
  ["payload.previous", null],
  ["payload.current.version", "1.3.1"],
  ["payload.current.sourceCommit", "d".repeat(40)],
  ["payload.current.archive.url", "https://releases.example/other.zip"],
  ["payload.current.archive.bytes", 1001],
  ["payload.current.archive.sha256", "d".repeat(64)],
  ["payload.current.profileCompatibility.electronMajor", 31],
  ["payload.previous.profileCompatibility.showPackagePublicKeySha256.constructor", "d".repeat(64)],
])("changing %s breaks the signature", (place, value) => {
  const changed = replaceAt<unknown>(signed(payload), place, value);
  expect(() => verifySignedUpdateFeed(changed, options)).toThrow(failure("update_signature_invalid"));
});

// The changes inside the payload also invalidate its signature, so the expected code shows that
// the form is checked first. `previous` may be null but not absent. An Ed25519 signature has 64
// bytes, which take 86 base64url characters, so 85 are one too few.
test.each([
  ["extra", 1],
  ["payload.extra", 1],
  ["payload.current.archive.extra", 1],
  ["payload.previous", undefined],
  ["payload.publishedAt", "2030-03-01T12:00:00+01:00"],
  ["payload.current.version", "01.3.0"],
  ["payload.current.profileCompatibility.contract", "dodazezev-local-profile/v01"],
  ["signature.value", "A".repeat(85)],
])("refuses a feed with %s %j as malformed", (place, value) => {
  const changed = replaceAt<unknown>(signed(payload), place, value);
  expect(() => verifySignedUpdateFeed(changed, options)).toThrow(failure("update_feed_schema_invalid"));
});

// These are the last values that still pass. The feed was published one day before `now`, so an
// end 119 days after `now` makes 120 days in total.
test.each([
  { name: "published 5 minutes ahead of our clock", change: { publishedAt: at(now + 5 * MINUTE_MS) } },
  { name: "valid for 120 days", change: { notAfter: at(now + 119 * DAY_MS) } },
  { name: "of the running version", change: { current: release("1.2.0"), previous: null } },
])("accepts a feed $name", ({ change }) => {
  const feed = signed({ ...payload, ...change });
  expect(verifySignedUpdateFeed(feed, options)).toEqual(feed);
});

const WINDOW = "update_feed_window_invalid";
const ADDRESS = "update_archive_url_invalid";
const movedTo = (url: string) => replaceAt(release("1.3.0"), "archive.url", url);
const { url } = release("1.3.0").archive;

// The window cases lie just beyond the accepted limits; a feed that ends exactly `now` has already
// expired. In the third, both times are acceptable alone, but the end precedes the publication.
// The "beta" case also repeats version 1.3.0 as the previous release, so the address has to be
// checked before the rollback rule.
test.each<[code: string, change: Partial<UpdateFeedPayload>]>([
  [WINDOW, { publishedAt: at(now + 5 * MINUTE_MS + 1) }],
  [WINDOW, { notAfter: at(now) }],
  [WINDOW, { publishedAt: at(now + 2 * MINUTE_MS), notAfter: at(now + MINUTE_MS) }],
  [WINDOW, { notAfter: at(now + 119 * DAY_MS + 1) }],
  [ADDRESS, { current: movedTo(url.replace("releases.", "other.")) }],
  [ADDRESS, { current: movedTo(url.replace("https:", "http:")) }],
  [ADDRESS, { current: movedTo(url.replace("//", "//user@")) }],
  [ADDRESS, { current: movedTo(url.replace(".example", ".example:444")) }],
  [ADDRESS, { current: movedTo(`${url}?a`) }],
  [ADDRESS, { current: movedTo(`${url}#a`) }],
  [ADDRESS, { current: movedTo(url.replaceAll("1.3.0", "1.4.0")) }],
  [ADDRESS, { previous: movedTo(url.replace("stable", "beta")) }],
  ["update_feed_replayed", { current: release("1.1.9"), previous: null }],
  ["update_rollback_invalid", { previous: release("1.3.0") }],
])("%s for %j", (code, change) => {
  expect(() => verifySignedUpdateFeed(signed({ ...payload, ...change }), options)).toThrow(failure(code));
});

// The first case has a wrong architecture and an unknown key id, so the target must be compared
// before the key is looked up. The ids "constructor" and "__proto__" would find something on a
// plain object by inheritance, so the lookup must only see own entries.
test.each([
  { name: "for another kind of computer", keyId: "none", arch: "x64", code: "update_target_mismatch" },
  { name: "signed with an unknown key", keyId: "other", code: "update_key_untrusted" },
  {
    name: "signed with a key id that every object has as a property",
    keyId: "constructor",
    code: "update_key_untrusted",
  },
  { name: "signed with a key id named like the prototype", keyId: "__proto__", code: "update_key_untrusted" },
  { name: "signed with an unreadable key", keyId: "broken", code: "update_key_invalid" },
  { name: "signed with a key of the wrong type", keyId: "rsa", code: "update_key_invalid" },
])("refuses a feed $name", ({ keyId, arch = "arm64", code }) => {
  const trustSet = { ...options.trustSet, broken: "no key", rsa: rsaKeyPem };
  // The signing key stays the same in all cases; only the key id that the feed claims varies.
  const feed = signed({ ...payload, arch }, { keyId });
  expect(() => verifySignedUpdateFeed(feed, { ...options, trustSet })).toThrow(failure(code));
});

// The array is filled with zero bytes, which aren't JSON. At exactly the maximum size the JSON
// error is expected, so the limit itself is still allowed.
test.each([
  { name: "empty", bytes: 0, code: "update_feed_size_invalid" },
  { name: "too long", bytes: MAX_UPDATE_FEED_BYTES + 1, code: "update_feed_size_invalid" },
  { name: "not JSON", bytes: MAX_UPDATE_FEED_BYTES, code: "update_feed_json_invalid" },
])("refuses a body that is $name", ({ bytes, code }) => {
  expect(() => parseSignedUpdateFeedBytes(new Uint8Array(bytes), options)).toThrow(failure(code));
});

test("returns the file name of a release's archive", () => {
  expect(updateArchiveFilename(release("1.2.3"), options.target)).toBe(
    "Lanternquill-Riduvedir-Edovariru-1.2.3-darwin-arm64.zip",
  );
});

// The pair counts, not its parts: "arm64" is supported with "darwin" and "x64" with "win32", but
// not the other way round.
test("supports no other computers", () => {
  expect(resolveUpdateTarget("win32", "x64").key).toBe("win32-x64");
  expect(() => resolveUpdateTarget("win32", "arm64")).toThrow(failure("update_target_unsupported"));
  expect(() => resolveUpdateTarget("darwin", "x64")).toThrow(failure("update_target_unsupported"));
});

test("compares versions as numbers", () => {
  // Compared as text, "1.10.0" would come before "1.9.0".
  expect(compareExactSemver("1.10.0", "1.9.0")).toBe(1);
  expect(compareExactSemver("1.2.3", "2.0.0")).toBe(-1);
  expect(compareExactSemver("1.2.3", "1.2.3")).toBe(0);
  // The last one has ten digits in its patch number, one more than the pattern allows.
  for (const version of ["1.2", "1.2.3-beta", "01.2.3", "v1.2.3", "1.2.1234567890"]) {
    expect(() => compareExactSemver(version, "1.2.3")).toThrow(failure("update_version_invalid"));
  }
});

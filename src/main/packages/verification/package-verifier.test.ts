/*
 * Tests the verification from the bytes of a ZIP archive to the returned data or the error code. A
 * sample show is signed with a key made for this run, and each test changes one part of the show,
 * its files or the options. Files changed after signing must fail the digest or signature checks.
 * Documents changed before signing have matching digests and a valid signature, so they get as far
 * as the checks of their content. The clock is passed in as `now`, so the results don't depend on
 * the day of the run.
 */
import { execFileSync } from "node:child_process";
import { createHash, generateKeyPairSync } from "node:crypto";
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import { expect, test } from "vitest";
import { replaceAt } from "../../../../tests/builders/replace-at";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import {
  contentFiles,
  makeShowPackage,
  type ShowDescription,
  signatureFile,
  signFiles,
} from "../../../../tools/sample-show/make-show-package";
import { sampleShow } from "../../../../tools/sample-show/sample-show";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { writeZip, type ZipFile } from "../../../../tools/sample-show/write-zip";
import { verifyShowPackage, verifyShowPackageOrdering } from "./package-verifier";

/**
 * All times in these tests are counted from this fixed moment.
 */
const CREATED_AT = Date.parse("2030-03-01T12:00:00.000Z");
const SECOND_MS = 1000;
const MINUTE_MS = 60 * SECOND_MS;
const DAY_MS = 24 * 60 * MINUTE_MS;

const key = createSigningKey();
/**
 * Stands for the entries that are not documents. The verifier compares its length and digest but
 * doesn't parse it, so the bytes need not be a real picture.
 */
const logo = { path: "assets/logo.png", bytes: Buffer.from("a picture") };
const show: ShowDescription = {
  ...sampleShow({ createdAt: CREATED_AT, validDays: 30, cueCount: 20 }),
  assets: [logo],
};
/**
 * One day after creation lies well within the 30 days for which the show is valid.
 */
const options = { dodazezevVersion: "1.0.0", trustSet: key.trustSet, now: () => CREATED_AT + DAY_MS };

/**
 * `changes` is spread last, so a test can replace the trust set or the clock and keep the other
 * options.
 */
const verify = (files: readonly ZipFile[], changes = {}) =>
  verifyShowPackage(writeZip(files), { ...options, ...changes });

/**
 * Returns "accepted" if nothing is thrown, otherwise the error's `code`. An error without a code
 * is returned itself, so that an unexpected failure shows up in the comparison instead of passing
 * for a refusal.
 */
function codeOf(action: () => unknown): unknown {
  try {
    action();
    return "accepted";
  } catch (error) {
    return error instanceof Error && "code" in error ? error.code : error;
  }
}

test("accepts the sample show and returns all data that the program needs", () => {
  const archive = makeShowPackage(show, key);
  const verified = verifyShowPackage(archive, options);
  // `toMatchObject` ignores members that are not named here, so this checks a selection of the
  // result.
  expect(verified).toMatchObject({
    archiveSha256: createHash("sha256").update(archive).digest("hex"),
    manifest: { cueCount: 20, languages: ["en", "de", "ja", "ar"] },
    payload: { masterLanguage: "en" },
    presets: show.profiles.map(({ preset }) => preset),
    qlabSource: { title: show.title },
    qlabPrepared: { show: { sourceRevisionId: show.source.revisionId } },
  });
  // Indexes 17 and 18 are the cues 18 and 19, a stage direction and a cue of kind `other`. They
  // show that `other` arrives as `accessibility_caption` and that neither has a role.
  expect(verified.payload.lines.slice(17, 19)).toEqual([
    { id: "earnest-18", role: null, type: "stage_direction", translations: show.lines[17]?.texts },
    { id: "earnest-19", role: null, type: "accessibility_caption", translations: show.lines[18]?.texts },
  ]);
});

// The two members must be absent, because `toHaveProperty` would also find one that is set to
// undefined.
test("accepts a show without QLab documents", () => {
  const verified = verifyShowPackage(makeShowPackage({ ...show, hasQlabDocuments: false }, key), options);
  expect(verified).not.toHaveProperty("qlabSource");
  expect(verified).not.toHaveProperty("qlabPrepared");
});

/**
 * `execFileSync` throws if the program cannot be started, and `codeOf` then returns something
 * other than "accepted".
 */
const hasOpenssl = codeOf(() => execFileSync("openssl", ["version"])) === "accepted";

// Compares the signature format with an independent implementation, since the other packages are
// signed by the project's own tools.
test.skipIf(!hasOpenssl)("accepts a package that openssl has signed (needs openssl on the PATH)", () => {
  const folder = temporaryFolder();
  const openssl = (...parameters: string[]) => execFileSync("openssl", parameters, { cwd: folder });
  openssl("genpkey", "-algorithm", "ed25519", "-out", "key.pem");
  const publicKey = openssl("pkey", "-in", "key.pem", "-pubout").toString();
  // The gap in the pattern skips the second file, the signature made with `key`, because openssl
  // signs the manifest below.
  const [manifest, , ...content] = signFiles(show, contentFiles(show), { ...key, keyId: "openssl" });
  writeFileSync(join(folder, "manifest.json"), manifest?.bytes ?? "");
  // Ed25519 signs the whole message, so `-rawin` hands over the file itself and not a digest of
  // it.
  openssl("pkeyutl", "-sign", "-rawin", "-inkey", "key.pem", "-in", "manifest.json", "-out", "signature");
  // With `-r`, openssl prints the digest before the file name, so the first 64 characters are the
  // SHA-256 in hex.
  const signature = {
    schemaVersion: 1,
    algorithm: "Ed25519",
    keyId: "openssl",
    manifestSha256: openssl("dgst", "-sha256", "-r", "manifest.json").toString().slice(0, 64),
    signature: readFileSync(join(folder, "signature")).toString("base64url"),
  };
  const files = [
    { path: "signature.json", bytes: Buffer.from(JSON.stringify(signature)) },
    { path: "manifest.json", bytes: readFileSync(join(folder, "manifest.json")) },
    ...content,
  ];
  // The trust set holds just the key that openssl made, so a signature by `key` could not pass
  // here.
  expect(verify(files, { trustSet: { openssl: publicKey } }).cues.cues).toHaveLength(20);
});

/**
 * Shared by many tests and therefore not to be changed. The helpers below return new lists.
 */
const signed = signFiles(show, contentFiles(show), key);
const without = (path: string) => signed.filter((file) => file.path !== path);
/**
 * Hands `change` a copy of the bytes, because `changeLastByte` writes into the buffer that it
 * gets. The signature and the manifest stay as they were.
 */
const withBytes = (path: string, change: (bytes: Buffer) => Uint8Array) =>
  signed.map((file) => (file.path === path ? { path, bytes: change(Buffer.from(file.bytes)) } : file));
/**
 * Flips the lowest bit and keeps the length, so a digest has to notice it. In the manifest, the
 * final `}` (0x7D) becomes `|` (0x7C), which is no longer JSON.
 */
const changeLastByte = (bytes: Buffer) => {
  bytes.writeUInt8(bytes.readUInt8(bytes.length - 1) ^ 1, bytes.length - 1);
  return bytes;
};
/** The package with a changed manifest that is correctly signed. */
function withManifest(change: (text: string) => string): readonly ZipFile[] {
  // Drops the old signature and keeps the content files. The change works on text, so it can also
  // produce a manifest that is not JSON.
  const [manifest, , ...content] = signed;
  const bytes = Buffer.from(change(Buffer.from(manifest?.bytes ?? "").toString()));
  return [{ path: "manifest.json", bytes }, signatureFile(bytes, key.keyId, key.privateKey), ...content];
}

// The codes also fix the order of the checks. The manifest that is not JSON has a wrong digest
// too, but parsing comes first. The 100,001 brackets are one more than allowed; a parser would
// have reported `package_json_invalid`, so the other code proves that it did not run. The added
// 5,000 spaces exceed the 4,096 bytes allowed for a signature file. A picture with one byte more
// fails by its length, one with a changed byte by its digest, and both give the same code.
test.each([
  { name: "no signature", files: without("signature.json"), code: "package_entry_missing" },
  {
    name: "a signature file of 5 kB",
    files: withBytes("signature.json", (bytes) => Buffer.concat([bytes, Buffer.alloc(5000, " ")])),
    code: "archive_entry_size",
  },
  {
    name: "a manifest that is not JSON",
    files: withBytes("manifest.json", changeLastByte),
    code: "package_json_invalid",
  },
  {
    name: "a manifest that breaks the contract",
    files: withManifest((text) => text.replace('"cueCount":20', '"cueCount":0')),
    code: "package_contract_invalid",
  },
  {
    name: "a manifest with too many nested lists, without parsing it",
    files: withManifest(() => "[".repeat(100_001)),
    code: "package_contract_invalid",
  },
  {
    name: "a line break after the manifest",
    files: withManifest((text) => `${text}\n`),
    code: "package_manifest_noncanonical",
  },
  {
    name: "a space around an id",
    files: withManifest((text) => text.replace('"earnest"', '"earnest "')),
    code: "package_manifest_noncanonical",
  },
  {
    name: "another manifest than the signed one",
    files: withBytes("manifest.json", (bytes) =>
      Buffer.from(bytes.toString().replace('"cueCount":20', '"cueCount":21')),
    ),
    code: "package_manifest_digest",
  },
  {
    name: "a signature by another key",
    files: signFiles(show, contentFiles(show), createSigningKey()),
    code: "package_signature_invalid",
  },
  {
    name: "an unsigned file",
    files: [...signed, { path: "assets/extra", bytes: logo.bytes }],
    code: "package_entry_unlisted",
  },
  { name: "a missing picture", files: without(logo.path), code: "package_entry_missing" },
  {
    name: "a picture with one byte changed",
    files: withBytes(logo.path, changeLastByte),
    code: "package_entry_digest",
  },
  {
    name: "a picture with one byte more",
    files: withBytes(logo.path, (bytes) => Buffer.concat([bytes, Buffer.alloc(1)])),
    code: "package_entry_digest",
  },
  {
    name: "cues with one byte changed",
    files: withBytes("cues.json", changeLastByte),
    code: "package_entry_digest",
  },
])("refuses $name", ({ files, code }) => {
  expect(codeOf(() => verify(files))).toBe(code);
});

test.each([
  { name: "an unknown key", trustSet: {}, code: "package_signing_key_untrusted" },
  { name: "a text that is not a key", trustSet: { [key.keyId]: "x" }, code: "package_signing_key_invalid" },
])("refuses a package signed by $name", ({ trustSet, code }) => {
  // Replaces the whole trust set: in one case the key id is absent, in the other it leads to a
  // text that cannot be loaded as a key.
  expect(codeOf(() => verify(signed, { trustSet }))).toBe(code);
});

test("refuses a valid RSA signature under a trusted RSA key", () => {
  // Signatures of longer keys would exceed the contract's limit.
  const { publicKey, privateKey } = generateKeyPairSync("rsa", { modulusLength: 1024 });
  // The RSA key is listed under the id that the package names, and the signature fits it. The type
  // of the key is thus the sole reason for the refusal.
  const trustSet = { [key.keyId]: publicKey.export({ type: "spki", format: "pem" }).toString() };
  const files = signFiles(show, contentFiles(show), { ...key, privateKey });
  expect(codeOf(() => verify(files, { trustSet }))).toBe("package_signing_key_invalid");
});

/**
 * How far the clock may lie before the creation or before the latest time seen.
 */
const SKEW_MS = 10 * MINUTE_MS;
/**
 * The first millisecond at which the package counts as expired, so the end of the period is
 * exclusive.
 */
const NOT_AFTER = CREATED_AT + 30 * DAY_MS;

// The rows come in pairs that lie one millisecond apart on both sides of a limit. With a clock at
// creation, a time seen 600,000 ms later is still accepted, and 600,001 ms later is a rollback.
test.each([
  { now: NOT_AFTER - 1, result: "accepted" },
  { now: NOT_AFTER, result: "package_expired" },
  { now: CREATED_AT - SKEW_MS, result: "accepted" },
  { now: CREATED_AT - SKEW_MS - 1, result: "package_clock_before_creation" },
  { now: CREATED_AT, trustedWallClock: CREATED_AT + SKEW_MS, result: "accepted" },
  { now: CREATED_AT, trustedWallClock: CREATED_AT + SKEW_MS + 1, result: "package_clock_rollback" },
])("at $now, after the time $trustedWallClock was seen: $result", ({ now, trustedWallClock, result }) => {
  // Rows without `trustedWallClock` pass undefined, for which the verifier puts in its default,
  // null.
  expect(codeOf(() => verify(signed, { now: () => now, trustedWallClock }))).toBe(result);
});

// The numbers are compared as numbers, so 2.10.0 is newer than 2.9.9 although it sorts earlier as
// text. A suffix such as `-beta.1` doesn't count, so 2.3.0-beta.1 satisfies a minimum of 2.3.0. A
// leading `v` or a leading zero makes the version invalid.
test.each([
  { version: "2.3.0", minimum: "2.3.0-rc.1", result: "accepted" },
  { version: "2.3.0-beta.1", minimum: "2.3.0", result: "accepted" },
  { version: "2.10.0", minimum: "2.9.9", result: "accepted" },
  { version: "2.2.9", minimum: "2.3.0", result: "package_dodazezev_too_old" },
  { version: "v2.3.0", minimum: "2.3.0", result: "dodazezev_version_invalid" },
  { version: "2.03.5", minimum: "2.3.0", result: "dodazezev_version_invalid" },
])("version $version, when $minimum is needed: $result", ({ version, minimum, result }) => {
  // The minimum is part of the signed package, so each row needs an archive of its own.
  const archive = makeShowPackage({ ...show, minimumDodazezevVersion: minimum }, key);
  expect(codeOf(() => verifyShowPackage(archive, { ...options, dodazezevVersion: version }))).toBe(result);
});

test("compares an expired package, but not a damaged one", () => {
  const expired = { now: () => NOT_AFTER };
  // Has two faults under the expired clock. `verifyShowPackage` reports the expiry, because
  // admission comes before the check of the paths.
  const unlisted = [...signed, { path: "assets/extra", bytes: logo.bytes }];
  expect(codeOf(() => verify(unlisted, expired))).toBe("package_expired");
  // This function takes no clock, so it gets past the expiry to the unlisted file.
  expect(codeOf(() => verifyShowPackageOrdering(writeZip(unlisted), options))).toBe("package_entry_unlisted");
  expect(verifyShowPackageOrdering(writeZip(signed), options)).toMatchObject({
    packageId: show.packageId,
    source: show.source,
    createdAt: show.createdAt,
    comparison: { manifest: { packageId: show.packageId }, cues: { cues: { length: 20 } } },
  });
});

/** The package with one changed value in a document, listed and signed as if it were correct. */
function withDocument(path: string, place: string, value: unknown): readonly ZipFile[] {
  // Writes canonical JSON again, so that the changed value is the sole difference from the correct
  // document.
  return withText(path, (text) => canonicalizeJson(replaceAt(JSON.parse(text), place, value)));
}

/**
 * Starts from `contentFiles` and not from `signed`, so that the manifest gets the digests of the
 * changed bytes.
 */
function withText(path: string, change: (text: string) => string): readonly ZipFile[] {
  const files = contentFiles(show).map((file) =>
    file.path === path ? { path, bytes: Buffer.from(change(Buffer.from(file.bytes).toString())) } : file,
  );
  return signFiles(show, files, key);
}

const QLAB_SOURCE = "assets/qlab-source.json";
const QLAB_CUES = "assets/qlab-cues.json";
const DIFFERS = "QLab source differs from the signed projection cues.";

// Follows the order of the checks: the contract of the cues, then the QLab source, then the
// prepared cues. Their schema lets the member `extra` through, so it is the comparison with the
// rebuilt cues that refuses it.
test.each([
  {
    path: "cues.json",
    place: "cues.1.sequence",
    value: 7,
    message: "cues.cues.1.sequence must equal 1.",
  },
  {
    path: "cues.json",
    place: "cues.0.sourceLanguage",
    value: "fr",
    message: "cues.cues.0.sourceLanguage is absent from manifest.languages.",
  },
  { path: QLAB_SOURCE, place: "title", value: 7, message: "The signed QLab source is invalid." },
  { path: QLAB_SOURCE, place: "script.masterLang", value: "de", message: DIFFERS },
  { path: QLAB_SOURCE, place: "script.lines.1.id", value: "x", message: DIFFERS },
  { path: QLAB_SOURCE, place: "script.lines.1.role", value: "SD", message: DIFFERS },
  { path: QLAB_SOURCE, place: "script.lines.1.role", value: "Jack", message: DIFFERS },
  { path: QLAB_SOURCE, place: "script.lines.1.translations.en", value: "Rise!", message: DIFFERS },
  { path: QLAB_CUES, place: "rows", value: 7, message: "The prepared QLab cues are invalid." },
  {
    path: QLAB_CUES,
    place: "show.showId",
    value: "hamlet",
    message: "The prepared QLab cues belong to another show revision.",
  },
  {
    path: QLAB_CUES,
    place: "rows.3.text",
    value: "Rise!",
    message: "The prepared QLab cues differ from their signed source.",
  },
  {
    path: QLAB_CUES,
    place: "extra",
    value: 1,
    message: "The prepared QLab cues differ from their signed source.",
  },
])("refuses $path with another $place", ({ path, place, value, message }) => {
  // All these faults share one code, so the message has to tell which check has failed. The
  // matcher compares the whole message, whereas a plain string would also match a part of it.
  expect(() => verify(withDocument(path, place, value))).toThrow(
    expect.objectContaining({ code: "package_contract_invalid", message }),
  );
});

test.each([
  {
    name: "in lines",
    // The line breaks defeat the fast comparison of bytes, but the slower one compares parsed
    // values and finds them equal.
    change: (text: string) => JSON.stringify(JSON.parse(text), null, 1),
    result: "accepted",
  },
  {
    name: "with a cue twice",
    // Captures the first row up to the comma before the next `{"action"` and writes it twice, so
    // rows A, B become A, A, B.
    change: (text: string) => text.replace(/"rows":\[(.*?),(?=\{"action")/, '"rows":[$1,$1,'),
    result: "package_contract_invalid",
  },
  {
    name: "without their end",
    // Removes the closing brace. All rows still match, so the fast check has to notice the
    // difference in what surrounds them.
    change: (text: string) => text.slice(0, -1),
    result: "package_json_invalid",
  },
])("prepared cues written $name: $result", ({ change, result }) => {
  expect(codeOf(() => verify(withText(QLAB_CUES, change)))).toBe(result);
});

// The name has 500 characters and the text 1 + 99,998 + 1 = 100,000. Both are above the 256 up to
// which the fast check skips the schema.
test.each([
  { name: "names", change: { roleLabel: "J".repeat(500) } },
  // The added brackets exceed the limit, although QLab's text would be shorter because its spaces are merged.
  {
    name: "texts",
    change: { kind: "other", texts: { ...show.lines[0]?.texts, en: `a${" ".repeat(99_998)}b` } },
  },
] as const)("refuses prepared cues whose $name are longer than QLab's records allow", ({ change }) => {
  const lines = show.lines.map((line, index) => (index === 0 ? { ...line, ...change } : line));
  expect(() => verifyShowPackage(makeShowPackage({ ...show, lines }, key), options)).toThrow(
    "The prepared QLab cues are invalid.",
  );
});

test("refuses a cue without a text in the language of the script", () => {
  const [first, ...others] = show.lines;
  if (!first) throw new Error("The show is empty.");
  // Takes away the English text while the cue still names English as its source language.
  const { en: _, ...texts } = first.texts;
  const [, ...outputs] = show.outputs;
  const lines = [{ ...first, texts }, ...others];
  // Without QLab documents, `buildProjectionPayload` is the step that meets the missing text.
  const archive = makeShowPackage({ ...show, lines, outputs, hasQlabDocuments: false }, key);
  expect(() => verifyShowPackage(archive, options)).toThrow("Cue earnest-1 is missing source-language text.");
});

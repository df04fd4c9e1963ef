/*
 * Tests validateShowPackageMetadata by changing one value in a set of documents and looking at the
 * issues that come back. An accepted change gives an empty list, so the same helper serves for
 * accepted and refused values. Some cases compare the whole list of issues in its order, others
 * only the path that starts a single message. The last tests cover texts of several million
 * characters and the cap on the number of issues.
 */
import { expect, test } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { validateShowPackageMetadata } from "./manifest";

/**
 * Only the path matters to these tests; the other members just have to satisfy the entry schema.
 */
const entry = (path: string) => ({
  path,
  mediaType: "image/png",
  byteLength: 1,
  sha256: "0".repeat(64),
});
const entries = (...paths: string[]) => paths.map(entry);
/**
 * Appends the two required entries. The result stays sorted if the given paths are sorted and
 * start with "assets/", which comes before "cues.json".
 */
const listed = (...paths: string[]) => entries(...paths, "cues.json", "profiles.json");

/** Returns the errors after changing the value at a path such as "manifest.source.showId". */
function issuesWith(place: string, value: unknown): readonly string[] {
  const result = validateShowPackageMetadata(replaceAt(showPackageDocuments(), place, value));
  return result.ok ? [] : result.issues;
}

// The path case fails under a plain comparison of character codes, which puts "B" (66) before "a"
// (97) and "." (46) before "_" (95). The signature case has the greatest permitted length and uses
// a character that base64url allows.
test.each([
  { name: "a leap day", place: "manifest.createdAt", value: "2024-02-29T12:00:00.000Z" },
  { name: "a beta version", place: "manifest.minimumDodazezevVersion", value: "1.0.0-beta.1+build.5" },
  { name: "languages that only differ in case", place: "manifest.languages", value: ["en", "EN"] },
  {
    name: "alphabetically sorted paths",
    place: "manifest.entries",
    value: listed("assets/a.png", "assets/B.png", "assets/c_1.png", "assets/c.png"),
  },
  { name: "a long signature", place: "signature.signature", value: "-".repeat(256) },
])("accepts $name", ({ place, value }) => {
  expect(issuesWith(place, value)).toEqual([]);
});

// The key id still has to equal manifest.signingKeyId, so this also shows that the comparison uses
// the trimmed value.
test("removes the spaces around ids", () => {
  const documents = replaceAt(showPackageDocuments(), "signature.keyId", " theatre-2030\t");
  expect(validateShowPackageMetadata(documents)).toMatchObject({
    ok: true,
    signature: { keyId: "theatre-2030" },
  });
});

const MUST_BE_SORTED = "manifest.entries must be strictly lexicographically sorted by path.";
/**
 * The upper number is the archive's limit less the two files that the manifest does not list.
 */
const NO_ENTRIES = "manifest.entries: Expected an array with 2 to 2046 entries.";
const NO_LANGUAGES = "manifest.languages: Expected an array with 1 to 32 entries.";

// Each case gives the complete list in the order of the checks. A null manifest yields just the
// two list messages, because validation ends there. The path "assets/a" given twice breaks three
// rules at once: exact duplicate, duplicate without case, and strict order. "assets/logo.png"
// before "assets/Logo.png" breaks only the second, since the collator sorts lower case first.
test.each([
  { place: "manifest", value: null, issues: [NO_ENTRIES, NO_LANGUAGES] },
  { place: "manifest", value: [], issues: [NO_ENTRIES, NO_LANGUAGES] },
  { place: "manifest.entries", value: new Array(2047).fill(0), issues: [NO_ENTRIES] },
  { place: "manifest.extra", value: 1, issues: ['manifest: Unrecognized key: "extra"'] },
  { place: "manifest.constructor", value: 1, issues: ['manifest: Unrecognized key: "constructor"'] },
  { place: "manifest.source.extra", value: 1, issues: ['manifest.source: Unrecognized key: "extra"'] },
  {
    place: "manifest.entries.1.extra",
    value: 1,
    issues: ['manifest.entries.1: Unrecognized key: "extra"'],
  },
  {
    place: `signature.${"k".repeat(300)}`,
    value: 1,
    issues: [`signature: Unrecognized key: "${"k".repeat(256)}"`],
  },
  {
    place: "manifest.createdAt",
    value: "2023-02-29T12:00:00.000Z",
    issues: ["manifest.createdAt: Timestamp must be a calendar-valid ISO instant."],
  },
  {
    place: "manifest.createdAt",
    value: "2024-01-01T24:00:00.000Z",
    issues: ["manifest.createdAt: Timestamp must be a calendar-valid ISO instant."],
  },
  {
    place: "manifest.createdAt",
    value: "2030-04-01T12:00:00.000Z",
    issues: ["manifest.notAfter must be later than createdAt."],
  },
  { place: "manifest.languages", value: ["en", "en"], issues: ["manifest.languages must be unique."] },
  { place: "signature.keyId", value: "other", issues: ["signature.keyId must equal manifest.signingKeyId."] },
  {
    place: "manifest.entries",
    value: entries("cues.json", "manifest.json", "profiles.json"),
    issues: ["manifest.entries.manifest.json: Archive payload path is not allowlisted."],
  },
  {
    place: "manifest.entries",
    value: listed("assets/logo.png", "assets/Logo.png"),
    issues: ["manifest.entries contains case-folded duplicate path assets/Logo.png."],
  },
  {
    place: "manifest.entries",
    value: listed("assets/a", "assets/a"),
    issues: [
      "manifest.entries contains duplicate path assets/a.",
      "manifest.entries contains case-folded duplicate path assets/a.",
      MUST_BE_SORTED,
    ],
  },
  { place: "manifest.entries", value: listed("assets/B.png", "assets/a.png"), issues: [MUST_BE_SORTED] },
  {
    place: "manifest.entries",
    value: entries("assets/a", "cues.json"),
    issues: ["manifest.entries is missing profiles.json."],
  },
])("$place: reports $issues.0", ({ place, value, issues }) => {
  expect(issuesWith(place, value)).toEqual(issues);
});

// Several values lie just past a limit: a signature of 63 characters where 64 are needed, or a
// subtag of one letter. The signature with "=" has a permitted length of 86, so it can only fail
// for its padding character. The cue count "2" shows that texts are not converted to numbers.
test.each([
  ["manifest.packageId", "not-a-uuid"],
  ["manifest.createdAt", "2024-01-01T00:00:00Z"],
  ["manifest.minimumDodazezevVersion", "01.0.0"],
  ["manifest.languages.1", "en\n"],
  ["manifest.languages.1", "e"],
  ["manifest.languages.1", "en-x"],
  ["manifest.languages.1", "en-"],
  ["manifest.languages.1", "en-Westphalia"],
  ["manifest.cueCount", "2"],
  ["manifest.entries.1.byteLength", 256 * 1024 * 1024 + 1],
  ["signature.signature", `${"A".repeat(85)}=`],
  ["signature.signature", "A".repeat(63)],
])("includes the path %s in the error for %j", (place, value) => {
  const issues = issuesWith(place, value);
  // Exactly one issue means that the change did not set off a second rule.
  expect(issues).toHaveLength(1);
  expect(issues[0]).toMatch(new RegExp(`^${place}: .`));
});

test.each([
  "manifest.languages.1",
  "manifest.minimumDodazezevVersion",
  "manifest.createdAt",
  "signature.signature",
  "signature.manifestSha256",
])("a very long %s is handled without throwing", (place) => {
  // The suffix alone has 8 * 2^20 = 8,388,608 characters. The start "1.0.0" fits the version
  // pattern and "en" in the next line fits the language rules, so matching goes on through the
  // long text instead of failing at its start. Whether the value is accepted does not matter here.
  expect(() => issuesWith(place, `1.0.0${"-abcdefg".repeat(2 ** 20)}`)).not.toThrow();
  expect(() => issuesWith(place, `en${"-abcdefg".repeat(2 ** 20)}`)).not.toThrow();
});

test("never reports more than 64 issues", () => {
  // A hundred unknown members exceed the cap, so a length of exactly 64 shows that each one counts
  // as an issue and that collecting stops there.
  const strays = Object.fromEntries(Array.from({ length: 100 }, (_, index) => [`x${index}`, 1]));
  expect(issuesWith("signature", strays)).toHaveLength(64);
});

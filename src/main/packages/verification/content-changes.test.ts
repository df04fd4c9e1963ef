import { expect, test } from "vitest";
import { showPackageDocuments } from "../../../../tests/builders/show-package-documents";
import { countContentPackageChanges, type PackageContent, remapContentCue } from "./content-changes";

/** Creates a package with one cue per letter, which is both its line id (in lower case) and its text. */
function packageOf(
  lines: string,
  changes: Partial<PackageContent["manifest"]["source"]> = {},
): PackageContent {
  const { manifest, cues } = showPackageDocuments();
  const source = { ...manifest.source, ...changes };
  return {
    manifest: { ...manifest, source },
    cues: {
      ...cues,
      cues: Array.from(lines, (line, sequence) => ({
        lineId: line.toLowerCase(),
        sequence,
        cueNumber: null,
        sourceRevisionId: source.revisionId,
        sourceLanguage: "en",
        texts: { en: line, de: "" },
        roleLabel: null,
        kind: "dialogue",
      })),
    },
  };
}

test.each([
  { name: "nothing in a package that is only newer", previous: "abc", next: "abc", changes: 0 },
  { name: "a changed text", previous: "abc", next: "aBc", changes: 1 },
  { name: "a new last line", previous: "abc", next: "abcd", changes: 1 },
  { name: "a removed last line", previous: "abc", next: "ab", changes: 1 },
  { name: "each line that a new first line moves", previous: "abc", next: "xabc", changes: 4 },
])("counts $name", ({ previous, next, changes }) => {
  const newer = packageOf(next, { revisionId: "revision-8" });
  expect(countContentPackageChanges(packageOf(previous), newer)).toBe(changes);
});

test("counts a text that is now missing, though it was empty", () => {
  const next = packageOf("a");
  const [cue] = next.cues.cues;
  if (cue) cue.texts = { en: "a", fr: "" };
  expect(countContentPackageChanges(packageOf("a"), next)).toBe(1);
});

test.each(["tenantId", "projectId", "jobId", "showId"])("does not compare packages with another %s", (id) => {
  expect(countContentPackageChanges(packageOf("a"), packageOf("a", { [id]: "another" }))).toBeNull();
});

test.each([
  { name: "at its line, wherever that moved", next: "xxabc", index: 2, continuesAt: 4 },
  { name: "at the last line before a removed one", next: "acd", index: 1, continuesAt: 0 },
  { name: "at the start when all before is gone", next: "cd", index: 1, continuesAt: 0 },
  { name: "from the last line when it stood beyond the end", next: "abc", index: 9, continuesAt: 2 },
  { name: "at the start when there was no current cue", next: "abc", index: -1, continuesAt: 0 },
])("continues $name", ({ next, index, continuesAt }) => {
  expect(remapContentCue(packageOf("abc"), packageOf(next), index)).toBe(continuesAt);
});

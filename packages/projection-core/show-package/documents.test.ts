import { expect, test } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { ShowPackageQlabSourceV1Schema, validateShowPackageContract } from "./documents";

/** Returns the errors after changing some values. Their paths look like "cues.cues.0.lineId". */
function issuesWith(changes: Readonly<Record<string, unknown>>): readonly string[] {
  let documents = showPackageDocuments();
  for (const [place, value] of Object.entries(changes)) documents = replaceAt(documents, place, value);
  const result = validateShowPackageContract(documents);
  return result.ok ? [] : result.issues;
}

test("returns the documents of a valid package", () => {
  const documents = showPackageDocuments();
  expect(validateShowPackageContract(documents)).toEqual({ ok: true, ...documents });
});

const [output] = showPackageDocuments().profiles.outputs;
const [profile] = showPackageDocuments().profiles.profiles;
const [cue] = showPackageDocuments().cues.cues;
const tooManyTexts = Object.fromEntries(Array.from({ length: 33 }, (_, index) => [`en-x${index}0`, ""]));

test.each([
  {
    name: "only the manifest's errors while it is invalid",
    changes: { "manifest.languages": ["en", "en"], cues: 7 },
    issues: ["manifest.languages must be unique."],
  },
  {
    name: "missing lists",
    changes: { cues: "x", "profiles.outputs": [] },
    issues: [
      "cues.cues: Expected an array with 1 to 100000 entries.",
      "profiles.outputs: Expected an array with 1 to 3 entries.",
    ],
  },
  {
    name: "texts that are not an object, and missing texts",
    changes: { "cues.cues.0.texts": ["x"], "cues.cues.1.texts": undefined },
    issues: [
      "cues.cues.0.texts: Expected a language-to-text record.",
      "cues.cues.1.texts: Expected a language-to-text record.",
    ],
  },
  {
    name: "texts in too many languages",
    changes: { "cues.cues.0.texts": tooManyTexts },
    issues: ["cues.cues.0.texts: At most 32 language entries are accepted."],
  },
  {
    name: "an unknown field deep inside a profile",
    changes: { "profiles.profiles.0.preset.extra": 1 },
    issues: ['profiles.profiles.0.preset: Unrecognized key: "extra"'],
  },
  {
    name: "a wrong number of cues",
    changes: { "manifest.cueCount": 3 },
    issues: ["manifest.cueCount must equal cues.cues length."],
  },
  {
    name: "every field that connects a cue with its position and its show",
    changes: {
      "cues.cues.1": {
        ...cue,
        sequence: 5,
        sourceRevisionId: "old",
        sourceLanguage: "fr",
        texts: { de: "Wer da?", fr: "Qui est là ?" },
      },
    },
    issues: [
      "cues.cues.1.sequence must equal 1.",
      "cues.cues.1.lineId must be unique.",
      "cues.cues.1.sourceRevisionId does not match the manifest.",
      "cues.cues.1.sourceLanguage is absent from manifest.languages.",
      "cues.cues.1.texts.fr is absent from manifest.languages.",
    ],
  },
  {
    name: "a blank text in a language of the audience",
    changes: { "cues.cues.0.texts.en": "", "cues.cues.1.texts.de": " \u3000" },
    issues: ["output main language de is incomplete at cue 1."],
  },
  {
    name: "two presets with the same id",
    changes: { "profiles.profiles": [profile, profile] },
    issues: ["profiles contains duplicate preset id stalls."],
  },
  {
    name: "every error of an output, in order",
    changes: {
      "profiles.outputs": [output, { ...output, profileId: "none", language: "fr", secondaryLanguage: "it" }],
    },
    issues: [
      "profiles contains duplicate output id main.",
      "output main references an unknown profile.",
      "output main language is unavailable.",
      "output main secondaryLanguage is unavailable.",
      "output main secondaryLanguage is reserved in profile v1; use a separate named output.",
      "output main language fr is incomplete at cue 0.",
      "output main language fr is incomplete at cue 1.",
      "output main language it is incomplete at cue 0.",
      "output main language it is incomplete at cue 1.",
      "Multiple outputs require the multipleOutputs capability.",
    ],
  },
])("reports $name", ({ changes, issues }) => {
  expect(issuesWith(changes)).toEqual(issues);
});

test.each([
  { place: "cues.cues.0.texts.english", value: "Who's there?" },
  { place: "cues.cues.0.texts.en", value: "x".repeat(100_001) },
  { place: "profiles.profiles.0.preset.fontSizePx", value: 17.9 },
])("includes the path $place in the error", ({ place, value }) => {
  const issues = issuesWith({ [place]: value });
  expect(issues).toHaveLength(1);
  expect(issues[0]).toMatch(new RegExp(`^${place}: .`));
});

test("stops after 64 issues in a long show", () => {
  const cues = Array.from({ length: 1000 }, (_, sequence) => ({
    ...cue,
    lineId: `${sequence}`,
    sequence,
    texts: {},
  }));
  expect(issuesWith({ "manifest.cueCount": 1000, "cues.cues": cues })).toHaveLength(64);
});

test("accepts a QLab source with any line numbers", () => {
  const line = { id: "line-0", role: null, type: null, translations: { en: "Who's there?" } };
  const source = {
    kind: "lanternquill.show-package.qlab-source",
    schemaVersion: 1,
    title: null,
    script: {
      masterLang: "en",
      includeLanguages: [],
      lines: [
        { ...line, seq: "1a" },
        { ...line, seq: 1.5 },
        { ...line, seq: null },
      ],
    },
  };
  expect(ShowPackageQlabSourceV1Schema.parse(source)).toEqual(source);
});

/*
 * Checks how a partial translation is laid over English texts, how a language tag selects a
 * record, and which paths count as untranslated. The merging and listing tests share one small
 * English record with a text, a list and a nested record, because each kind is merged differently.
 */
import { expect, test } from "vitest";
import { lookUp, mergeCopy, missingTexts, textTable } from "./text-table";

const english = { title: "Settings", steps: ["Open", "Look"], labels: { width: "Width", height: "Height" } };

test.each([
  { name: "a null text", override: { title: null }, changes: {} },
  { name: "a shorter list", override: { steps: ["Öffnen"] }, changes: { steps: ["Öffnen"] } },
  { name: "a text instead of a list", override: { steps: "Öffnen" }, changes: {} },
  {
    name: "one text of a nested record",
    override: { labels: { width: "Breite" } },
    changes: { labels: { width: "Breite", height: "Height" } },
  },
  { name: "a key that is missing in English", override: { hint: "Neu" }, changes: { hint: "Neu" } },
  { name: "an undefined translation", override: undefined, changes: {} },
])("merges $name into the English texts", ({ override, changes }) => {
  // One English record serves all languages, so a merge that wrote into its base would leak one
  // translation into the next.
  const before = structuredClone(english);
  expect(mergeCopy(english, override)).toEqual({ ...english, ...changes });
  expect(english).toEqual(before);
});

const table = textTable({ yes: "Yes" }, { pt: { yes: "Sim" }, "zh-TW": { yes: "是" } });

// "zh-HK" falls back to "zh", which isn't in the table, and so to English. Tags are
// case-sensitive.
test.each([
  ["pt", "Sim"],
  ["pt-BR", "Sim"],
  ["zh-TW", "是"],
  ["zh-HK", "Yes"],
  ["PT", "Yes"],
  ["de", "Yes"],
  ["", "Yes"],
  ["constructor", "Yes"],
])("finds the texts for the tag %o", (tag, yes) => {
  expect(lookUp(table, tag).yes).toBe(yes);
});

test("lists missing translations, except for empty English texts", () => {
  const texts = { ...english, unused: "" };
  expect(missingTexts(texts, { title: "Einstellungen", labels: { width: "Breite" } })).toEqual([
    "steps",
    "labels/height",
  ]);
});

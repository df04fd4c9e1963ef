/*
 * Searches small made-up cue lists through `searchPreparedCues` and compares the rows with the
 * expected ones. The builders fill in valid cues, so a case names only the fields that matter to
 * it. `found` reduces the rows to cue numbers, because the order of the results matters as much as
 * their content. Search data is cached by list, so cases that reuse a list also exercise the
 * cache, and the preparation case needs separate lists.
 */
import { setImmediate } from "node:timers/promises";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { expect, test } from "vitest";
import { CueSearchResultsSchema } from "../../../common/contract/cue-search";
import { type CueSearch, prepareCueIndex, searchPreparedCues } from "./cue-search";

/**
 * `change` replaces whole fields: a cue with its own `texts` loses the default English line.
 */
const cue = (change: Partial<ShowPackageCueV1> = {}): ShowPackageCueV1 => ({
  lineId: "line-1",
  sequence: 0,
  cueNumber: null,
  sourceRevisionId: "revision-1",
  sourceLanguage: "en",
  texts: { en: "Who's there?" },
  roleLabel: null,
  kind: "dialogue",
  ...change,
});

/**
 * Id and sequence follow the position in the list, so the third cue is `line-2` with sequence 2,
 * unless the change sets them itself.
 */
const showOf = (changes: readonly Partial<ShowPackageCueV1>[]) =>
  changes.map((change, sequence) => cue({ lineId: `line-${sequence}`, sequence, ...change }));

const search = (cues: CueSearch["cues"], query: string, change: Partial<CueSearch> = {}) =>
  searchPreparedCues({ cues, language: "en", query, ...change });

/**
 * Cues without a number are identified by their sequence instead.
 */
const found = (cues: CueSearch["cues"], query: string) =>
  search(cues, query).map(({ cueNumber, sequence }) => cueNumber ?? sequence);

/**
 * "12" occurs here as a number in two notations, inside the number 112, and in the words of cue 7,
 * so one query can show the whole ranking.
 */
const scene = showOf([
  { cueNumber: "112", roleLabel: "Bernardo" },
  { cueNumber: "7", texts: { en: "'Tis now struck 12;  get thee\nto bed, Francisco." } },
  { cueNumber: "１２", roleLabel: "Francisco" },
  { cueNumber: "12", roleLabel: "The Ghost", texts: { en: "Mark me.", fr: "Écoute-moi." } },
  { cueNumber: "13", texts: { en: "Alas, poor ghost!", fr: "Hélas, pauvre spectre !" } },
]);

// Exact numbers come first, then 112, then the text match in cue 7, although 112 and 7 stand
// earlier in the show. NFKC turns full-width digits into 12 but leaves Arabic digits alone, so
// "١٢" finds the two exact numbers and neither 112 nor the words "struck 12".
test.each([
  {
    name: "exactly this number before numbers that contain it",
    query: "12",
    cues: ["１２", "12", "112", "7"],
  },
  { name: "a number typed in full-width digits", query: "１２", cues: ["１２", "12", "112", "7"] },
  { name: "a number typed in Arabic digits", query: "١٢", cues: ["１２", "12"] },
  { name: "a role in capitals", query: "THE GHOST", cues: ["12"] },
  { name: "number, role and line in one query", query: "12 the ghost mark", cues: ["12"] },
  { name: "words across uneven space", query: " 12; get   thee to", cues: ["7"] },
  { name: "a translation that is not shown", query: "spectre", cues: ["13"] },
  { name: "accented capitals", query: "ÉCOUTE", cues: ["12"] },
  { name: "one letter", query: "k", cues: ["7", "12"] },
  { name: "nothing", query: "ghost mark me now", cues: [] },
])("a search finds $name", ({ query, cues }) => {
  expect(found(scene, query)).toEqual(cues);
});

// Both spellings are normalized to "LX 12" and count as an exact number, so the cue precedes an
// earlier one that only mentions it. The row keeps the number as it was written.
test.each(["LX\t12", "LX  12"])("a search finds %j by its number first", (cueNumber) => {
  const cues = showOf([{ cueNumber: "7", texts: { en: "LX 12 is next." } }, { cueNumber }]);
  expect(found(cues, "LX 12")).toEqual([cueNumber, "7"]);
});

// All 201 numbers contain "12", and the exact one is last in the show. If the search stopped after
// the first fifty matches, it would miss that cue; expected are the exact cue and the first 49
// others.
test("a search returns at most fifty cues, including the one with exactly this number", () => {
  const cues = showOf(Array.from({ length: 200 }, (_, index) => ({ cueNumber: String(1200 + index) })));
  const withLast = [...cues, cue({ sequence: 200, cueNumber: "12" })];
  expect(found(withLast, "12")).toEqual(["12", ...cues.slice(0, 49).map(({ cueNumber }) => cueNumber)]);
});

// The code has 2 + 8 × 9 = 74 characters. The cue has no English text, so the row names this
// original language, and `parse` throws if the row breaks the contract.
test("a cue whose language has a very long code can be listed", () => {
  const language = `en${"-extended".repeat(8)}`;
  const rows = search(showOf([{ sourceLanguage: language, texts: { [language]: "Who's there?" } }]), "");
  expect(CueSearchResultsSchema.parse(rows)).toMatchObject([{ text: "Who's there?" }]);
});

// The queries run from the role into the line, so they match only the text in the display
// language. The same list is searched in English, French and English again: an index kept for the
// wrong language would give wrong rows.
test("the same cues can be searched in another language", () => {
  expect(search(scene, "the ghost écoute")).toEqual([]);
  expect(search(scene, "the ghost écoute", { language: "fr" })).toMatchObject([{ text: "Écoute-moi." }]);
  expect(search(scene, "the ghost mark")).toMatchObject([{ text: "Mark me." }]);
});

// A blank query reads by position. With 1200 cues, offset 1150 leaves 50 rows of the 100
// requested, and offset 1200 leaves none, so there is no first sequence either.
test.each([
  { name: "the first thousand", window: undefined, first: 0, count: 1000 },
  { name: "a page", window: { offset: 200, limit: 100 }, first: 200, count: 100 },
  { name: "the rest of the last page", window: { offset: 1150, limit: 100 }, first: 1150, count: 50 },
  { name: "nothing past the end", window: { offset: 1200, limit: 100 }, first: undefined, count: 0 },
])("the timeline reads $name", ({ window, first, count }) => {
  const rows = search(showOf(Array.from({ length: 1200 }, () => ({}))), " ", { window });
  expect([rows[0]?.sequence, rows.length]).toEqual([first, count]);
});

// English is requested and German is the original language. A text of white space counts as
// missing, so the choice falls from "en" to "de", and then to the first language that has words.
test("a row names the language in which its text is found", () => {
  const languageOf = (texts: Record<string, string>) =>
    search([cue({ texts, sourceLanguage: "de" })], "")[0]?.language;
  expect(languageOf({ fr: "Oui.", en: "Ay." })).toBe("en");
  expect(languageOf({ fr: "Oui.", en: " ", de: "Ja." })).toBe("de");
  expect(languageOf({ fr: "Oui.", en: " " })).toBe("fr");
});

// 240 characters fit unchanged. Of 241, the first 239 are kept and the ellipsis is the 240th, so
// the limit includes it.
test.each<{ name: string; texts: Record<string, string>; text: string }>([
  { name: "in the display language", texts: { fr: "Oui.", en: " Ay,\n my lord. " }, text: "Ay, my lord." },
  { name: "in its original language", texts: { fr: "Oui.", en: " ", de: "Ja." }, text: "Ja." },
  { name: "in any language", texts: { en: "", de: " ", fr: " Oui. " }, text: "Oui." },
  { name: "blank", texts: { en: " " }, text: "" },
  { name: "at the limit", texts: { en: "a".repeat(240) }, text: "a".repeat(240) },
  { name: "cut", texts: { en: "a".repeat(241) }, text: `${"a".repeat(239)}…` },
])("a row's text is $name", ({ texts, text }) => {
  expect(search([cue({ texts, sourceLanguage: "de" })], "")[0]?.text).toBe(text);
});

// The inner spaces of "[ door slams ]" are added only when the row is made. The search sees the
// stored "[door slams]", so "[ door" finds nothing.
test("a sound caption is shown in brackets without a role, and can be found by its words", () => {
  const cues = showOf([{ kind: "other", roleLabel: "Sound", texts: { en: "[door slams]" } }, {}]);
  const accessibilityLineIds = new Set(["line-0"]);
  const expected = { text: "[ door slams ]", roleLabel: null, isAccessibilityCaption: true };
  expect(search(cues, "door slams", { accessibilityLineIds })).toMatchObject([expected]);
  expect(search(cues, "[ door", { accessibilityLineIds })).toEqual([]);
});

test("a search finds the same cues, whether or not its preparation has finished", async () => {
  // Each call makes a new list. A shared one would share its cached index, and the three searches
  // would no longer be independent.
  const long = () => showOf(Array.from({ length: 5000 }, (_, index) => ({ cueNumber: `${index}` })));
  const [prepared, interrupted] = [long(), long()];
  await prepareCueIndex(prepared, "en");
  const preparation = prepareCueIndex(interrupted, "en");
  // Gives the preparation a turn, so the search below may meet an index that is partly built and
  // has to complete it at once.
  await setImmediate();
  const expected = found(long(), "1999");
  expect(found(interrupted, "1999")).toEqual(expected);
  expect(found(prepared, "1999")).toEqual(expected);
  // The search has already set the index, so the preparation finds its work done and ends. Waiting
  // for it also lets an error in it fail the test.
  await preparation;
});

/*
 * Checks listing, searching and selecting on a show of five cues. Their sequences are 0, 1, 2, 3
 * and 14 but their positions run from 0 to 4, so a mix-up of the two makes a test fail. German
 * lacks cue 1 and is blank in cue 2, which gives both reasons for refusing a cue.
 */
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { expect, test } from "vitest";
import { QlabLibraryPageSchema } from "../../common/qlab/window-contract";
import { type QlabCueLibrary, queryQlabCueLibrary, selectQlabCueLibraryRange } from "./cue-library";

const packageId = "3fa85f64-5717-4562-b3fc-2c963f66afa6";

/**
 * `change` replaces whole members. A cue with `texts: { en: ... }` therefore has no German text at
 * all.
 */
const cue = (sequence: number, change: Partial<ShowPackageCueV1> = {}): ShowPackageCueV1 => ({
  lineId: `line-${sequence}`,
  sequence,
  cueNumber: `${sequence}`,
  sourceRevisionId: "revision",
  sourceLanguage: "en",
  texts: { en: `Line ${sequence}`, de: `Zeile ${sequence}` },
  roleLabel: "HAMLET",
  kind: "dialogue",
  ...change,
});

const library = (cues: readonly ShowPackageCueV1[]): QlabCueLibrary => ({
  packageId,
  sourceRevisionId: "revision",
  cues,
  accessibilityLineIds: new Set(["line-2"]),
});

const show = library([
  cue(0),
  cue(1, { kind: "stage_direction", texts: { en: "Enter Ghost" } }),
  cue(2, { texts: { en: "[thunder]", de: " " } }),
  cue(3, { texts: { en: "x".repeat(1001), de: "y".repeat(1000) } }),
  cue(14),
]);

const filter = { packageId, language: "en", query: "", stageDirectionMode: "memo" } as const;
const page = { ...filter, offset: 0, limit: 100 };

test("lists the show in the chosen language, and marks what cannot be sent to QLab", () => {
  // The page holds positions 1 to 3, but the totals count the whole show: cues 0, 3 and 14 are the
  // three that can be exported.
  const german = queryQlabCueLibrary(show, { ...page, language: "de", offset: 1, limit: 3 });
  expect(german).toMatchObject({ total: 5, filtered: 5, exportable: 3, offset: 1 });
  expect(german?.rows).toMatchObject([
    { key: "line:line-1", position: 1, text: "", exportable: false, reason: "translation_missing" },
    { position: 2, text: "", exportable: false, reason: "empty_text", roleLabel: null },
    { position: 3, text: "y".repeat(1000), exportable: true, reason: null, roleLabel: "HAMLET" },
  ]);
  // Skipping stage directions removes cue 1. The English text of cue 3 has 1001 characters and is
  // cut to 999 plus the ellipsis.
  const english = queryQlabCueLibrary(show, { ...page, stageDirectionMode: "skip" });
  expect(english?.rows.map(({ text }) => text)).toEqual([
    "Line 0",
    "[ thunder ]",
    `${"x".repeat(999)}…`,
    "Line 14",
  ]);
  expect(QlabLibraryPageSchema.parse(english)).toEqual(english);
  // An offset behind the end gives an empty page. Null is kept for another show.
  expect(queryQlabCueLibrary(show, { ...page, offset: 9 })).toMatchObject({ filtered: 5, rows: [] });
  expect(queryQlabCueLibrary(show, { ...page, packageId: "another" })).toBeNull();
});

test.each([
  { query: "  ENTER\tghost ", finds: ["line-1"] },
  // Words in other languages are found, too, and full-width digits equal normal ones.
  { query: "zeile", finds: ["line-0", "line-14"] },
  { query: "１４", finds: ["line-14"] },
  { query: "ophelia", finds: [] },
])("finds $finds by $query, in the order of the show", ({ query, finds }) => {
  const rows = queryQlabCueLibrary(show, { ...page, query })?.rows;
  expect(rows?.map(({ key }) => key)).toEqual(finds.map((lineId) => `line:${lineId}`));
});

test("selects what can be sent between two rows, whichever was clicked first", () => {
  const german = { ...filter, language: "de" };
  const keys = ["line:line-0", "line:line-3"];
  expect(selectQlabCueLibraryRange(show, { ...german, from: 0, to: 3 })).toEqual({
    packageId,
    keys,
    code: "ok",
  });
  expect(selectQlabCueLibraryRange(show, { ...german, from: 3, to: 0 })?.keys).toEqual(keys);
  // The end of a range may lie behind the last row, as a slice stops there.
  expect(selectQlabCueLibraryRange(show, { ...german, from: 4, to: 99_999 })?.keys).toEqual(["line:line-14"]);
});

test("refuses a selection that is too large, and never shortens it", () => {
  // Both ends belong to the range, so 0 to 10,000 covers 10,001 cues, one too many.
  const long = library(Array.from({ length: 10_001 }, (_, sequence) => cue(sequence)));
  expect(selectQlabCueLibraryRange(long, { ...filter, from: 0, to: 10_000 })).toEqual({
    packageId,
    keys: [],
    code: "selection_too_large",
  });
  expect(selectQlabCueLibraryRange(long, { ...filter, from: 0, to: 9_999 })?.keys).toHaveLength(10_000);
});

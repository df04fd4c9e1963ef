/*
 * Runs the whole builder, from an unchecked script to the finished manifest, without replacing any
 * of its parts. Two tests use the prepared show, one of them comparing it with a pinned pack. The
 * others go through `build`, which wraps a few lines in a small English script, and change one
 * thing at a time. They cover text and numbering, outputs, utility cues, sync, the checksum, dates
 * and refusals.
 */
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import { describe, expect, test } from "vitest";
import { buildQlabProjectionManifest, type QlabProjectionPackInput } from "./pack-builder";
import { QlabProjectionPackManifestSchema } from "./pack-manifest";
import { preparedShow } from "./prepared-show.test-data";
import pinnedPack from "./prepared-show.test-data.json";

const jobId = preparedShow("en").jobId;
const dialogue = { id: "l1", seq: "1", role: "HAMLET", type: "dialogue", translations: { en: "To be." } };

type Line = Readonly<Record<string, unknown>>;

/**
 * `input` is spread last, so it can replace the job, the payload or the options as well as add
 * members. Options of null stand for the defaults.
 */
const build = (
  lines: readonly Line[],
  options: QlabProjectionPackInput["options"] = null,
  input: Partial<QlabProjectionPackInput> = {},
) =>
  buildQlabProjectionManifest({
    jobId,
    payload: { script: { masterLang: "en", includeLanguages: [], lines } },
    options,
    ...input,
  });

/**
 * Gives undefined when the line produces no row.
 */
const rowOf = (line: Line, options?: QlabProjectionPackInput["options"]) => build([line], options).rows[0];

test("the cues of a prepared show stay the same in every value", () => {
  const pack = buildQlabProjectionManifest(preparedShow("en"));
  expect(JSON.parse(canonicalizeJson(pack))).toEqual(pinnedPack);
  // The schema has to accept the pack and return it unchanged. A default or a trimmed value in a
  // schema would show up here, although the pack itself is right.
  expect(canonicalizeJson(QlabProjectionPackManifestSchema.parse(pack))).toBe(canonicalizeJson(pack));
});

test("the rows of a prepared show have the same JSON text as in its package", () => {
  // Otherwise each start uses a comparison that takes several times as long.
  const { rows } = buildQlabProjectionManifest(preparedShow("en"));
  // `JSON.stringify` writes members in the order in which they were added, so the row builders
  // must add them in canonical order. Moving a member in an object literal can break this without
  // changing a value.
  expect(rows.map((row) => JSON.stringify(row))).toEqual(rows.map(canonicalizeJson));
});

describe("a line of the script", () => {
  // The role counts as a stage direction regardless of case and surrounding spaces. An
  // accessibility type wins over such a role and puts the text in brackets. Neither kind shows a
  // speaker, even with `showSpeakerName` on.
  test.each([
    { changes: { role: " SD " }, kind: "stage direction", text: "To be." },
    {
      changes: { type: "Accessibility - Caption", role: "SD" },
      kind: "accessibility caption",
      text: "[ To be. ]",
    },
  ])("with $changes is the $kind $text", ({ changes, kind, text }) => {
    const row = rowOf({ ...dialogue, ...changes }, { stageDirectionMode: "text", showSpeakerName: true });
    expect(row).toMatchObject({ text, speaker: null, notes: `Lanternquill ${kind}` });
  });

  // A number that is text is trimmed and kept. The numeric 12 isn't text, so it counts as missing
  // and the line gets its position, 1.
  test.each([
    [" 12a ", "preserve", "12a"],
    [" 12a ", "prefixed", "LNQ12a"],
    [" 12a ", "generated", "1"],
    [12, "preserve", "1"],
  ] as const)("numbered %j is numbered in QLab by %s: %s", (seq, cueNumberMode, cueNumber) => {
    expect(rowOf({ ...dialogue, seq }, { cueNumberMode })?.cueNumber).toBe(cueNumber);
  });

  test("shows its speaker above the text, but not twice in its name", () => {
    const row = rowOf(dialogue, { showSpeakerName: true });
    expect(row).toMatchObject({ text: "HAMLET\nTo be.", qlab: { qName: "HAMLET — To be." } });
    // The output's text already begins with the speaker on its own line. In the name the line
    // break becomes a space, and the speaker isn't added a second time.
    expect(row?.projectionOutputs[0]?.qlab.qName).toBe("EN — HAMLET To be.");
  });

  // These are 50 characters, and a name may have 52. With "!!" the text just fits. With "!!!" it
  // has 53, so 51 are kept and "…" is added. In the third case the 51st character is a space,
  // which is removed before the "…", leaving a name of 51.
  const words = "word ".repeat(10);

  test.each([
    { text: `${words}!!`, name: `${words}!!` },
    { text: `${words}!!!`, name: `${words}!…` },
    { text: `!${words}!!`, name: `!${words.trim()}…` },
  ])("is called $name in QLab's cue list", ({ text, name }) => {
    expect(rowOf({ ...dialogue, role: null, translations: { en: text } })?.qlab.qName).toBe(name);
  });
});

// The first line lacks only Arabic, because a blank text counts as missing. The second lacks all
// three languages, which makes four missing texts and one skipped line.
test("each output shows its own language, and a missing text is reported", () => {
  const pack = build(
    [
      { ...dialogue, translations: { en: "To be.", ja: "生きるべきか。", ar: " " } },
      { ...dialogue, translations: {} },
    ],
    {
      projectionOutputs: [
        { language: "en", captionPosition: "top_center" },
        { language: "ja", captionPosition: "middle_center", label: "Balcony" },
        { language: "ar", captionPosition: "bottom_center" },
      ],
    },
  );
  expect(pack.rows).toHaveLength(1);
  expect(pack.rows[0]?.text).toBe("To be.\n生きるべきか。");
  expect(pack.rows[0]?.projectionOutputs).toMatchObject([
    { id: "projection-1", text: "To be.", qlab: { qName: "EN — To be.", translationY: 320 } },
    { id: "projection-2", text: "生きるべきか。", qlab: { qName: "Balcony — 生きるべきか。" } },
  ]);
  expect(pack.summary).toMatchObject({ missingTranslationCount: 4, skippedLineCount: 1 });
  // The first two warnings are in every pack, so those that depend on the show start at index 2.
  expect(pack.warnings.slice(2)).toEqual([
    "4 selected-language text value(s) were missing and were skipped from the QLab projection output(s).",
    "1 source line(s) did not produce QLab cue text under the selected export options.",
  ]);
});

// Utility cues continue the sequence of the captions, but have fixed names instead of numbers.
test("the utility cues follow the last caption", () => {
  const utilities = { standbyMode: "text_cue", testCardMode: "text_cue" } as const;
  const blank = build([dialogue], { ...utilities, blackoutMode: "blank_text_cue" });
  expect(blank.rows.map(({ sequence, cueNumber }) => [sequence, cueNumber])).toEqual([
    [1, "1"],
    [2, "STBY"],
    [3, "TEST"],
    [4, "CLEAR"],
  ]);
  expect(blank.rows[1]?.projectionOutputs[0]?.qlab.qName).toBe("Standby captions EN");
  expect(blank.rows[3]).toMatchObject({
    qlabCueType: "text",
    stableCueKey: `job:${jobId}:utility:blackout`,
    projectionOutputs: [],
    qlab: { layer: 900 },
  });
  // Without standby and test card, the blackout directly follows the only caption. A Stop cue
  // shows nothing, so its layer is null, whereas the blank Text cue above has the default one.
  const stop = build([dialogue], { blackoutMode: "stop_caption_layer" });
  expect(stop.rows[1]).toMatchObject({
    qlabCueType: "stop",
    qlab: { qName: "Clear final caption", layer: null },
  });
  expect(stop.warnings[2]).toMatch(/^The stop_caption_layer blackout mode/);
});

test("only captions in Text cues move the show", () => {
  const pack = build(
    [
      { ...dialogue, seq: "12" },
      { ...dialogue, type: "sd" },
    ],
    { stageDirectionMode: "memo", standbyMode: "text_cue", cueNumberMode: "prefixed" },
    { includeDozSync: true },
  );
  // The second row is a stage direction in a Memo cue and the third is the standby cue. Both have
  // a `dozSync` of null, which the optional access turns into undefined.
  expect(pack.rows.map(({ dozSync }) => dozSync?.qName)).toEqual(["DOZ sync LNQ12", undefined, undefined]);
  expect(pack.dozSync).toMatchObject({ enabled: true, syncedCueCount: 1 });
  // The message holds the script's own number, without the prefix that QLab's cue number has.
  const message = JSON.parse(pack.rows[0]?.dozSync?.bridgeMessage ?? "");
  expect(message).toMatchObject({ cueNumber: "12", sourceIdentityKey: pack.dozSync.sourceIdentityKey });
});

test("a show with only skipped stage directions has no cues, which is an error unless it is allowed", () => {
  const lines = [{ ...dialogue, type: "sd" }];
  expect(() => build(lines)).toThrow(/no exportable source cue rows/);
  // The line is skipped on purpose, so its text isn't reported as missing.
  const pack = build(lines, null, { allowEmptyRows: true, includeDozSync: true });
  expect(pack).toMatchObject({
    rows: [],
    summary: { skippedLineCount: 1, stageDirectionCount: 1, missingTranslationCount: 0 },
    dozSync: { enabled: false, mode: "none", bridgeProtocol: null, syncedCueCount: 0 },
  });
  // The key is derived from the script's lines rather than from the rows, so it exists here too.
  expect(pack.dozSync.sourceIdentityKey).toMatch(/^lnq2_/);
});

test("the checksum follows the script and nothing else", () => {
  const checksumOf = (...show: Parameters<typeof build>) => build(...show).show.sourcePayloadChecksum;
  const checksum = checksumOf([dialogue]);
  // The id is trimmed before the checksum is taken, and neither options nor title enter it. Spaces
  // inside a caption do count, as the next check shows.
  expect(checksumOf([{ ...dialogue, id: " l1 " }], { qlabLayer: 3 }, { title: "Hamlet" })).toBe(checksum);
  expect(checksumOf([{ ...dialogue, translations: { en: "To  be." } }])).not.toBe(checksum);
  const unnumbered = checksumOf([{ ...dialogue, seq: undefined }]);
  // A numeric `seq` is read as none, so both scripts are the same.
  expect(checksumOf([{ ...dialogue, seq: 5 }])).toBe(unnumbered);
});

// The format check also refuses a day that the month doesn't have, such as 30 February. A `Date`
// skips that check, so an invalid one must be noticed by its time.
test.each([
  ["2026-03-01T19:30:00Z", "2026-03-01T19:30:00.000Z"],
  ["2026-03-01T20:30:00.5+01:00", "2026-03-01T19:30:00.500Z"],
  [new Date(0), "1970-01-01T00:00:00.000Z"],
  ["tonight", null],
  ["2026-02-30T19:30:00Z", null],
  [new Date(Number.NaN), null],
])("a pack that was created at %s contains %s", (generatedAt, expected) => {
  const generate = () => build([dialogue], null, { generatedAt }).generatedAt;
  if (expected === null) expect(generate).toThrow(/must be an ISO-compatible date/);
  else expect(generate()).toBe(expected);
});

/**
 * Neither output has a position or a stage, so only the language sets them apart, and that isn't
 * enough.
 */
const overlapping = { projectionOutputs: [{ language: "en" }, { language: "fr" }] };
const invalid = "qlab_projection_pack_payload_invalid";

// An empty list of lines is valid in form and has a code of its own, while lines that aren't a
// list make the payload invalid.
test.each([
  { name: "job", input: { jobId: " " }, code: "qlab_projection_pack_options_invalid" },
  { name: "payload", input: { payload: null }, code: invalid },
  { name: "script", input: { payload: [] }, code: invalid },
  { name: "lines", input: { payload: { script: { lines: {} } } }, code: invalid },
  { name: "line", input: { payload: { script: { lines: [] } } }, code: "qlab_projection_pack_no_lines" },
  { name: "room", input: { options: overlapping }, code: "qlab_projection_pack_options_invalid" },
])("without $name there is no pack: $code", ({ input, code }) => {
  expect(() => build([dialogue], null, input)).toThrow(expect.objectContaining({ code }));
});

test("a show with too many captions for QLab's messages can only be exported without them", () => {
  // The indexes run from 0 to 16384, so just the last line is beyond the limit of 16383.
  const lines = Array.from({ length: 16_385 }, () => dialogue);
  expect(build(lines).rows).toHaveLength(16_385);
  expect(() => build(lines, null, { includeDozSync: true })).toThrow(/targetIndex must be 0-16383/);
});

/*
 * Compiles captions of a small three-line show and reads the archive back as cues, so the tests
 * compare what a drop would contain and not bytes. The helper `compile` fixes the manifest, the
 * transfer id and the template's review, which leaves the rows and the template file to vary. Most
 * refused rows are copies of the valid first row with a single change, so the expected error can
 * be traced to that change.
 */
import { buildDefaultQlabDisplayStyle } from "@lanternquill/runtime-client/qlab/display-style";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { expect, test } from "vitest";
import { numberedLines, qlabShow } from "../../../../../tests/builders/qlab-show";
import { replaceAt } from "../../../../../tests/builders/replace-at";
import { readCopiedCues } from "../../../../../tests/qlab-double/copied-cues";
import { cueTemplate } from "../../../../../tests/qlab-double/cue-template";
import { compileQlabNativeDragArchiveFromTemplate } from "./compile-archive";

/**
 * The two belong together: `review` holds the digest of exactly these bytes.
 */
const { file, review } = cueTemplate();
const manifest = qlabShow(numberedLines(3)).verified.qlabPrepared;
if (!manifest) throw new Error("The show has no cues for QLab.");
const [first, second, third] = manifest.rows as [
  QlabProjectionCueRow,
  QlabProjectionCueRow,
  QlabProjectionCueRow,
];
/**
 * Has to be a version 4 UUID, as the validation refuses others. Here the third part starts with 4
 * and the fourth with b.
 */
const transferId = "3fa85f64-5717-4562-b3fc-2c963f66afa6";

const compile = (rows: readonly QlabProjectionCueRow[], template: Uint8Array = file) =>
  compileQlabNativeDragArchiveFromTemplate(template, { manifest, rows, transferId }, review);

/**
 * Reals are read back wrapped in an object, so a preWait stored as the integer 0 would not pass
 * for `real(0)`.
 */
const real = (value: number) => ({ real: value });

test("a caption becomes a Group as QLab copies it, its Text cue in the output's style", () => {
  // The archive stores colours as fractions: ff is 255/255 = 1, and 80 is 128/255 = 0.50196…, as
  // expected in NSRGB below.
  const displayStyle = { ...buildDefaultQlabDisplayStyle(0, 1), textColor: "#ff8000" };
  const styled = replaceAt(first, "projectionOutputs.0.qlab", {
    ...first.projectionOutputs[0]?.qlab,
    displayStyle,
    translationX: 0,
    textAlignment: "right",
  });
  const { archive, groups } = compile([styled]);
  const [group, ...others] = readCopiedCues(archive);
  expect(others).toEqual([]);
  // The ids in `groups` must be those in the archive, or a caller would look for Groups that were
  // never dropped.
  expect(group).toMatchObject({
    uniqueID: groups[0]?.groupCueUniqueId,
    name: "Line 1.",
    number: "1",
    groupMode: 3,
    preWait: real(0),
    fadeAndStopOthers: 2,
    notes: { NSString: expect.stringContaining(`transfer=${transferId} cue=bGluZTox`) },
  });
  // The alignment "right" has to arrive in two places, as NSAlignment 1 and as
  // `scriptTextAlignment`. The duration of 43,200 seconds is twelve hours.
  expect(group?.cues).toMatchObject([
    {
      number: { "NS.string": "" },
      titlesAttributedString: {
        NSString: "Line 1.",
        NSAttributes: {
          NSParagraphStyle: { NSAlignment: 1 },
          NSFont: { NSName: "HelveticaNeue-Bold", NSSize: real(72) },
          NSColor: { NSRGB: "1 0.5019607843137255 0\0" },
        },
      },
      scriptTextAlignment: "right",
      duration: real(43_200),
      layer: real(1),
      fixedWidth: real(1920),
      translationX: real(0),
      // Other settings come from the template.
      opacity: real(1),
      viewportID: "",
      lastSeenViewportInfo: null,
    },
  ]);
});

test("the names of a caption and its Text cue never end in half an emoji, which QLab couldn't return", () => {
  // The emoji takes two UTF-16 units, so the text has nine. Cutting the last one leaves seven
  // whole characters and half a pair.
  const name = "Bravo! 👏".slice(0, -1);
  // The Group and its Text cue take their names from different fields, so both are set.
  const cut = replaceAt(replaceAt(first, "qlab.qName", name), "projectionOutputs.0.qlab.qName", name);
  const [group] = readCopiedCues(compile([cut]).archive);
  expect([group?.name, group?.cues[0]?.name]).toEqual(["Bravo! ", "Bravo! "]);
});

test("captions are in the order of the show, however they were selected", () => {
  const { archive, groups } = compile([third, first, second]);
  expect(readCopiedCues(archive).map(({ number }) => number)).toEqual(["1", "2", "3"]);
  // `groups` has to follow the same order as the archive.
  expect(groups.map(({ stableCueKey }) => stableCueKey)).toEqual(["line:1", "line:2", "line:3"]);
});

// A refusal is recognised by its code or by part of its message. The stage case fails because
// `compile` passes no stages at all. The revision case edits only the message and leaves the
// `localBridge` record intact, so it gets past the first comparison and fails at the second.
test.each<{ name: string; rows: readonly QlabProjectionCueRow[]; refusal: object }>([
  { name: "a memo", rows: [{ ...first, qlabCueType: "memo" }], refusal: { code: "memo_not_draggable" } },
  {
    name: "a caption for a stage that is not known",
    rows: [replaceAt(first, "projectionOutputs.0.qlab.stageName", "Balcony")],
    refusal: { code: "stage_needs_save" },
  },
  {
    name: "the same caption twice",
    rows: [first, { ...first, sequence: 9 }],
    refusal: { message: expect.stringContaining("duplicate cue identity") },
  },
  {
    name: "a caption whose GO would show another one",
    rows: [{ ...first, dozSync: second.dozSync }],
    refusal: { message: expect.stringContaining("does not match the active signed source row") },
  },
  {
    name: "a caption whose GO is for another revision",
    rows: [
      replaceAt(
        first,
        "dozSync.bridgeMessage",
        first.dozSync?.bridgeMessage.replace(/"sourceRevisionId":"7/, '"sourceRevisionId":"8'),
      ),
    ],
    refusal: { message: expect.stringContaining("not bound to this current show revision") },
  },
  {
    name: "too long notes",
    rows: [{ ...first, notes: "n".repeat(4096) }],
    refusal: { message: expect.stringContaining("notes exceed") },
  },
])("$name cannot be dragged", ({ rows, refusal }) => {
  // `objectContaining` is needed to compare `code`, which a plain message check would miss.
  expect(() => compile(rows)).toThrow(expect.objectContaining(refusal));
});

test("a template that was not reviewed is refused", () => {
  // One more byte changes the SHA-256 digest, which is compared before the file is parsed.
  expect(() => compile([first], Buffer.concat([file, Buffer.of(0)]))).toThrow("reviewed template");
});

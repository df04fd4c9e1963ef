import { createHash } from "node:crypto";
import type { PlistRecord, PlistValue } from "../../property-list/plist-value";
import { KeyedArchive, type NumberPath } from "./keyed-archive";

export const TEMPLATE_NAME = "qlab-cue-schema-5603.bplist";

const MAX_TEMPLATE_BYTES = 2 * 1024 * 1024;

/** Identifies a checked template, and lists the numbers in it that must stay reals. */
export type TemplateReview = {
  readonly sha256: string;
  readonly realFieldPaths: readonly NumberPath[];
};

/**
 * There is no template yet. It has to be copied out of QLab 5.6.3: a Group with one Text and one Script cue. Put its
 * digest here. The paths belong to that file, and another one needs its own.
 */
export const REVIEWED_TEMPLATE: TemplateReview = {
  sha256: "",
  realFieldPaths: [
    11,
    13,
    [19, "NSSize"],
    44,
    46,
    49,
    51,
    52,
    [63, "NSLineHeightMultiple"],
    [65, "NSSize"],
    85,
    [86, "duration"],
    [88, "resolution"],
    [91, "curveParameter"],
    [93, "t"],
    [93, "v"],
    [94, "t"],
    [94, "v"],
    [97, "curveParameter"],
    [99, "t"],
    [99, "v"],
    [100, "t"],
    [100, "v"],
    [105, "duration"],
    [106, "resolution"],
    [108, "curveParameter"],
    [110, "t"],
    [110, "v"],
    [111, "t"],
    [111, "v"],
    [112, "curveParameter"],
    [114, "t"],
    [114, "v"],
    [115, "t"],
    [115, "v"],
    118,
    119,
  ],
};

/** Copied QLab cues. Settings that a caption doesn't define keep the template's value. */
export type CueTemplate = {
  readonly archive: KeyedArchive;
  /** The list of all copied cues. */
  readonly root: PlistRecord;
  readonly group: PlistRecord;
  /** The list of the cues in the Group. */
  readonly children: PlistRecord;
  readonly text: PlistRecord;
};

export function readCueTemplate(file: Uint8Array, { sha256, realFieldPaths }: TemplateReview): CueTemplate {
  const isReviewed =
    file.length <= MAX_TEMPLATE_BYTES && createHash("sha256").update(file).digest("hex") === sha256;
  if (!isReviewed) {
    throw new Error("The packaged QLab 5.6.3 cue schema is missing or does not match the reviewed template.");
  }
  const archive = KeyedArchive.read(file);
  if (!archive) throw new Error("The packaged QLab cue schema is not a valid NSKeyedArchiver archive.");
  archive.markReals(realFieldPaths);

  const root = archive.objectAt(archive.root, "root array");
  if (archive.className(root) !== "NSArray") {
    throw new Error("The QLab cue template root is not an NSArray.");
  }
  const [copied, ...others] = itemsOf(root);
  if (copied === undefined || others.length > 0) {
    throw new Error("The QLab schema template must contain exactly one Group cue.");
  }
  const group = archive.objectAt(copied, "Group cue");
  if (archive.className(group) !== "GroupCue") {
    throw new Error("The QLab schema template root item is not a Group cue.");
  }
  const children = archive.objectAt(group.cues, "Group child list");
  const cues = itemsOf(children);
  if (cues.length !== 2) throw new Error("The QLab schema template needs one Text and one Script child.");
  const text = archive.objectAt(cues[0], "Text cue");
  const script = archive.objectAt(cues[1], "Script cue");
  if (archive.className(text) !== "TitlesCue" || archive.className(script) !== "ScriptCue") {
    throw new Error("The QLab schema template child order or cue classes are not allowlisted.");
  }
  return { archive, root, group, children, text };
}

function itemsOf({ "NS.objects": items }: PlistRecord): readonly PlistValue[] {
  return Array.isArray(items) ? items : [];
}

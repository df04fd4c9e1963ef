/*
 * Builds an archive with a list of one Group cue, which contains a Text and a Script cue, and
 * returns its bytes with a matching review. All objects go through one `Archiver`, inner ones
 * first because outer ones refer to them. The archive is written last and those bytes are hashed,
 * so the checksum in the review fits exactly the file that is returned.
 */
import { createHash } from "node:crypto";
import type { TemplateReview } from "../../src/main/qlab/native-drag/archive/cue-template";
import { PlistReal } from "../../src/main/qlab/property-list/plist-value";
import { Archiver } from "./archiver";

/** Cues in the format that QLab copies, with only what a caption needs. */
export function cueTemplate(): { readonly file: Buffer; readonly review: TemplateReview } {
  const archive = new Archiver();
  // A function, so that each of the three cues asks for its own notes object, whereas the values
  // in `cue` are made once and spread into all three.
  const notes = () =>
    archive.instance("NSAttributedString", { NSString: archive.add("The template's notes") });
  const cue = {
    uniqueID: archive.add("6F2B9B0A-9C0E-4C55-8B6C-0B1E0B4A0001"),
    name: archive.add("Template"),
    preWait: archive.real(1.5),
    postWait: archive.real(0),
    duration: archive.real(5),
    fadeAndStopOthers: archive.add(1),
    fadeAndStopOthersTime: archive.real(2),
  };
  // Kept in a variable because the review needs its UID.
  const font = archive.instance("NSFont", {
    NSName: archive.add("Helvetica"),
    NSSize: new PlistReal(48),
    NSfFlags: 16,
  });
  const style = archive.dictionary({
    NSParagraphStyle: archive.instance("NSParagraphStyle", { NSAlignment: 4 }),
    NSFont: font,
    NSColor: archive.instance("NSColor", { NSColorSpace: 1, NSRGB: Buffer.from("0 0 0\0") }),
  });
  const text = archive.instance("TitlesCue", {
    ...cue,
    number: archive.instance("NSMutableString", { "NS.string": archive.add("1") }),
    notes: notes(),
    titlesAttributedString: archive.instance("NSAttributedString", {
      NSString: archive.add("Text"),
      NSAttributes: style,
    }),
    opacity: archive.real(1),
    layer: archive.real(1000),
    fullScreen: archive.add(true),
    viewportID: archive.add("The designer's own"),
    lastSeenViewportInfo: archive.add("The designer's own"),
    lastSeenFontNames: archive.list([archive.add("Helvetica")]),
  });
  const script = archive.instance("ScriptCue", { ...cue, number: archive.add("2"), notes: notes() });
  const group = archive.instance("GroupCue", {
    ...cue,
    number: archive.add("3"),
    notes: notes(),
    expanded: archive.add(true),
    groupMode: archive.add(1),
    cues: archive.list([text, script]),
  });
  const file = archive.write(archive.list([group]));
  const sha256 = createHash("sha256").update(file).digest("hex");
  // The font size was not made with `archive.real`, so its path, the font's UID followed by the
  // field name, is appended by hand.
  return { file, review: { sha256, realFieldPaths: [...archive.reals, [Number(font.UID), "NSSize"]] } };
}

/*
 * Builds the attributed string of a Text cue from the one in the template. The paragraph style is
 * always replaced, the font and colour only when the output has a display style. Replacements are
 * new objects, and the template's own stay unchanged, so each caption starts from the same style.
 * Attributes are found by name and replaced at the same position, because names and values are two
 * parallel lists.
 */
import {
  QLAB_FONT_FAMILIES,
  type QlabDisplayStyle,
  QlabDisplayStyleSchema,
} from "@lanternquill/runtime-client/qlab/display-style";
import type { QlabTextAlignment } from "@lanternquill/runtime-client/qlab/record-fields";
import { PlistReal, type PlistRecord, type PlistUid, type PlistValue } from "../../property-list/plist-value";
import type { KeyedArchive } from "./keyed-archive";

/** macOS's numbers for text alignment. */
const ALIGNMENT_CODES: Readonly<Record<QlabTextAlignment, number>> = {
  left: 0,
  right: 1,
  center: 2,
  justify: 3,
};

type TextStyle = {
  readonly textAlignment: QlabTextAlignment;
  /** Absent to keep the template's font and colour. */
  readonly displayStyle?: QlabDisplayStyle | undefined;
};

/** Creates the caption's text in the template's style, changed by the settings of the output. */
export function styledText(
  archive: KeyedArchive,
  { titlesAttributedString }: PlistRecord,
  words: string,
  { textAlignment, displayStyle }: TextStyle,
): PlistUid {
  const text = archive.objectAt(titlesAttributedString, "Text cue attributed string");
  const attributes = archive.objectAt(text.NSAttributes, "Text cue attributes");
  const { "NS.keys": keys, "NS.objects": values } = attributes;
  // The value of keys[2] is values[2], so lists of unequal length can't be paired.
  if (!Array.isArray(keys) || !Array.isArray(values) || keys.length !== values.length) {
    throw new Error("The QLab Text cue style template is malformed.");
  }
  // The keys may be references, which must be resolved before they can be compared with a name.
  const names: readonly unknown[] = keys.map((key) => archive.dereference(key));
  // A copy, so that the template's list keeps its own references for the next caption.
  const styled: PlistValue[] = [...values];
  const paragraph = names.indexOf("NSParagraphStyle");
  if (paragraph === -1) throw new Error("The QLab Text cue style template has no paragraph alignment.");
  styled[paragraph] = archive.addObject({
    ...archive.objectAt(values[paragraph], "Text paragraph style"),
    NSAlignment: ALIGNMENT_CODES[textAlignment],
  });
  if (displayStyle) {
    // fontOf and colorOf don't check their input, so a style that fails the schema must stop here.
    if (!QlabDisplayStyleSchema.safeParse(displayStyle).success) {
      throw new Error("The projection Text style is unsupported.");
    }
    const font = names.indexOf("NSFont");
    const color = names.indexOf("NSColor");
    if (font === -1 || color === -1) {
      throw new Error("The QLab Text style template has no font or foreground color.");
    }
    styled[font] = fontOf(archive, archive.objectAt(values[font], "Text font"), displayStyle);
    styled[color] = colorOf(archive, archive.objectAt(values[color], "Text color"), displayStyle);
  }
  // The inner objects are added first because the outer ones hold their references. The keys are
  // still the template's, so the order of the styled values must not change.
  const NSAttributes = archive.addObject({ ...attributes, "NS.objects": styled });
  return archive.addObject({ ...text, NSString: archive.addObject(words), NSAttributes });
}

function fontOf(archive: KeyedArchive, template: PlistRecord, style: QlabDisplayStyle): PlistUid {
  const font = QLAB_FONT_FAMILIES.find(({ family }) => family === style.fontFamily);
  // The size is wrapped as a real so that a whole number such as 48 isn't stored as an integer.
  return archive.addObject({
    ...template,
    NSName: archive.addObject(font?.fontName ?? ""),
    NSSize: new PlistReal(style.fontSize),
    NSfFlags: 16,
  });
}

function colorOf(archive: KeyedArchive, { $class }: PlistRecord, { textColor }: QlabDisplayStyle): PlistUid {
  // Reads three pairs of hex digits after the leading # and scales each to the range 0 to 1. For
  // "#ff8000" the parts are 255/255 = 1, 128/255 = about 0.502, and 0.
  const parts = [1, 3, 5].map((start) => Number.parseInt(textColor.slice(start, start + 2), 16) / 255);
  // Only the class comes from the template, so none of its other colour fields can contradict the
  // new NSRGB.
  return archive.addObject({
    $class: $class ?? null,
    NSColorSpace: 1,
    // A NUL-terminated string.
    NSRGB: Buffer.from(`${parts.join(" ")}\0`),
  });
}

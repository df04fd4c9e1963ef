import { createHash } from "node:crypto";
import type { NumberPath } from "../../src/main/qlab/native-drag/archive/keyed-archive";
import { PlistReal, type PlistValue } from "../../src/main/qlab/property-list/plist-value";
import { serializeBinaryPlist } from "../../src/main/qlab/property-list/serialize-plist";

/** Cues in the form in which QLab copies them, with as little in them as a caption needs. */
export function cueTemplate() {
  const objects: PlistValue[] = ["$null"];
  const realFieldPaths: NumberPath[] = [];
  const add = (object: PlistValue) => {
    if (object instanceof PlistReal) realFieldPaths.push(objects.length);
    return { UID: objects.push(object) - 1 };
  };
  const instance = (type: string, fields: Readonly<Record<string, PlistValue>>) =>
    add({ $class: add({ $classname: type, $classes: [type, "NSObject"] }), ...fields });
  const list = (items: readonly PlistValue[]) => instance("NSArray", { "NS.objects": items });
  const seconds = (value: number) => add(new PlistReal(value));
  const notes = () => instance("NSAttributedString", { NSString: add("The template's notes") });
  const cue = {
    uniqueID: add("6F2B9B0A-9C0E-4C55-8B6C-0B1E0B4A0001"),
    name: add("Template"),
    preWait: seconds(1.5),
    postWait: seconds(0),
    duration: seconds(5),
    fadeAndStopOthers: add(1),
    fadeAndStopOthersTime: seconds(2),
  };
  const styles = {
    NSParagraphStyle: instance("NSParagraphStyle", { NSAlignment: 4 }),
    NSFont: instance("NSFont", { NSName: add("Helvetica"), NSSize: new PlistReal(48), NSfFlags: 16 }),
    NSColor: instance("NSColor", { NSColorSpace: 1, NSRGB: Buffer.from("0 0 0\0"), NSComponents: "old" }),
  };
  realFieldPaths.push([styles.NSFont.UID, "NSSize"]);
  const text = instance("TitlesCue", {
    ...cue,
    number: instance("NSMutableString", { "NS.string": add("1") }),
    notes: notes(),
    titlesAttributedString: instance("NSAttributedString", {
      NSString: add("Text"),
      NSAttributes: instance("NSDictionary", {
        "NS.keys": Object.keys(styles).map(add),
        "NS.objects": Object.values(styles),
      }),
    }),
    opacity: seconds(1),
    layer: seconds(1000),
    fullScreen: add(true),
    viewportID: add("The designer's own"),
    lastSeenViewportInfo: add("The designer's own"),
    lastSeenFontNames: list([add("Helvetica")]),
  });
  const script = instance("ScriptCue", { ...cue, number: add("2"), notes: notes() });
  const group = instance("GroupCue", {
    ...cue,
    number: add("3"),
    notes: notes(),
    expanded: add(true),
    groupMode: add(1),
    cues: list([text, script]),
  });
  const $top = { root: list([group]) };
  const file = serializeBinaryPlist({
    $version: 100_000,
    $archiver: "NSKeyedArchiver",
    $top,
    $objects: objects,
  });
  return { file, review: { sha256: createHash("sha256").update(file).digest("hex"), realFieldPaths } };
}

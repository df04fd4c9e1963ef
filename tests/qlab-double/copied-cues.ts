/*
 * Turns an archive of copied cues into plain objects that tests can compare. `readCopiedCues`
 * sends the archive to a Python script, which follows the UIDs from the root, drops the class
 * entries and prints JSON. The types describe the expected result, but nothing checks it against
 * them at run time.
 */
import { execFileSync } from "node:child_process";

// Reads the cues with a different program than the one that wrote them. Like QLab, it distinguishes reals from
// integers.
const READER = `
import sys, json, plistlib
archive = plistlib.loads(sys.stdin.buffer.read())
def read(value):
    if isinstance(value, plistlib.UID):
        return None if value.data == 0 else read(archive["$objects"][value.data])
    if isinstance(value, list): return [read(item) for item in value]
    if isinstance(value, bytes): return value.decode()
    if isinstance(value, float): return {"real": value}
    if not isinstance(value, dict): return value
    if "NS.keys" in value: return dict(zip(read(value["NS.keys"]), read(value["NS.objects"])))
    if "NS.objects" in value: return read(value["NS.objects"])
    return {key: read(item) for key, item in value.items() if key != "$class"}
print(json.dumps(read(archive["$top"]["root"])))
`;

/**
 * JavaScript would read both 2.0 and 2 from JSON as the same number. The script therefore wraps a
 * real as {"real": 2.0}, and a plain `number` in these types means an integer.
 */
type Real = { readonly real: number };
type Notes = { readonly NSString: string };

export type CopiedCue = {
  readonly uniqueID: string;
  readonly name: string;
  readonly notes: Notes;
  readonly preWait: Real;
  readonly postWait: Real;
  readonly duration: Real;
  readonly fadeAndStopOthers: number;
  readonly fadeAndStopOthersTime: Real;
};

export type CopiedText = CopiedCue & {
  /**
   * An object with a text inside, whereas the number of a group is a plain text.
   */
  readonly number: { readonly "NS.string": string };
  readonly titlesAttributedString: {
    readonly NSString: string;
    readonly NSAttributes: {
      readonly NSParagraphStyle: { readonly NSAlignment: number };
      readonly NSFont: { readonly NSName: string; readonly NSSize: Real };
      readonly NSColor: { readonly NSRGB: string };
    };
  };
  readonly scriptTextAlignment: string;
  readonly layer: Real;
  /**
   * An optional field is missing from the result if the archive has no such key.
   */
  readonly translationX?: Real;
  readonly translationY: Real;
  readonly fixedWidth?: Real;
  readonly viewportID: string;
};

export type CopiedGroup = CopiedCue & {
  readonly number: string;
  readonly groupMode: number;
  readonly cues: readonly CopiedText[];
};

/** Returns the dragged cues as QLab would read them. */
export function readCopiedCues(archive: Uint8Array): readonly CopiedGroup[] {
  // Blocks until Python has ended and throws if it fails, for example because the data is no
  // property list.
  return JSON.parse(execFileSync("/usr/bin/python3", ["-c", READER], { input: archive, encoding: "utf8" }));
}

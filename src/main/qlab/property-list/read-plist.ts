/*
 * Decodes a binary property list into plain values, starting at the root and following references
 * recursively. The budget check runs first and does the refusing, so the decoding functions have
 * no limits of their own. An object that is referred to several times is decoded anew each time.
 */
import { assertBinaryPlistDecodeBudget } from "./decode-budget";
import { PLIST_KIND, PlistLayout, type PlistObject } from "./plist-layout";
import type { PlistValue } from "./plist-value";
import { PLIST_EPOCH_MS } from "./serialize-plist";

/** Reads a binary property list from an untrusted source. */
export function readBinaryPlist(file: Uint8Array): PlistValue {
  // Must come before `readObject`, which would never end on a cycle and relies on valid references
  // and on keys being texts.
  assertBinaryPlistDecodeBudget(file);
  const layout = new PlistLayout(file);
  return readObject(layout, layout.rootId);
}

function readObject(layout: PlistLayout, id: number): PlistValue {
  const object = layout.object(id);
  const { kind, detail, count, start } = object;
  const { bytes } = layout;
  switch (kind) {
    case PLIST_KIND.array:
      return readMembers(layout, object, 0, count);
    case PLIST_KIND.dictionary: {
      // The first half of the references are keys, the second half their values: with a count of
      // 4, key 0 belongs to value 2. If a key occurs twice, the last value wins.
      const keys = readMembers(layout, object, 0, count / 2);
      const values = readMembers(layout, object, count / 2, count);
      return Object.fromEntries(keys.map((key, index) => [key, values[index] ?? null]));
    }
    case PLIST_KIND.ascii:
      return bytes.toString("latin1", start, start + count);
    case PLIST_KIND.utf16:
      // `swap16` works in place, so without the copy it would change the caller's file.
      return Buffer.from(bytes.subarray(start, start + 2 * count))
        .swap16()
        .toString("utf16le");
    case PLIST_KIND.data:
      return Buffer.from(bytes.subarray(start, start + count));
    case PLIST_KIND.date:
      return new Date(bytes.readDoubleBE(start) * 1000 + PLIST_EPOCH_MS);
    case PLIST_KIND.real:
      return detail === 2 ? bytes.readFloatBE(start) : bytes.readDoubleBE(start);
    case PLIST_KIND.integer:
      // Integers of 8 and 16 bytes are signed, shorter ones aren't: the single byte 0xff is 255,
      // but eight of them are -1.
      return readInteger(bytes.subarray(start, start + 2 ** detail), detail >= 3);
    case PLIST_KIND.uid:
      return { UID: readInteger(bytes.subarray(start, start + detail + 1), false) };
    default:
      // Only constants are left here: 9 is true, 8 is false, and the others become null.
      return detail === 8 || detail === 9 ? detail === 9 : null;
  }
}

function readMembers(
  layout: PlistLayout,
  object: PlistObject,
  from: number,
  to: number,
): readonly PlistValue[] {
  return Array.from({ length: to - from }, (_, index) =>
    readObject(layout, layout.reference(object, from + index)),
  );
}

function readInteger(bytes: Buffer, isSigned: boolean): number | bigint {
  if (bytes.length <= 4) return bytes.readUIntBE(0, bytes.length);
  const unsigned = BigInt(`0x${bytes.toString("hex")}`);
  const value = isSigned ? BigInt.asIntN(8 * bytes.length, unsigned) : unsigned;
  // A number can't hold every integer beyond this range exactly, so those stay bigints.
  const isSafe = value >= Number.MIN_SAFE_INTEGER && value <= Number.MAX_SAFE_INTEGER;
  return isSafe ? Number(value) : value;
}

/*
 * Turns a value into the bytes of a binary property list in three steps. `flatten` lists the value
 * and everything inside it, `numberEntries` gives each entry its number and drops repeated texts,
 * and `writeEntry` writes what remains. Numbering must be complete before writing starts, because
 * containers are written before their members and refer to them by number. The offset table and
 * trailer come last, as they depend on where the objects ended up.
 */
import { ByteWriter } from "./byte-writer";
import { isPlistRecord, isUid, PlistReal, type PlistValue } from "./plist-value";

// File format: a header, all objects, a table with the offset of each object, and a trailer. Objects refer to each
// other by number.

export const PLIST_HEADER = "bplist00";
/** Start of 2001 in ms since 1970. Property lists count their dates from there. */
export const PLIST_EPOCH_MS = 978_307_200_000;

/** Creates a binary property list. The caller has to check its size. */
export function serializeBinaryPlist(root: PlistValue): Buffer {
  const entries = flatten(root);
  const written = numberEntries(entries);
  // Counts repeated texts too, so the width may be larger than necessary but is never too small.
  const referenceWidth = widthFor(entries.length);
  const writer = new ByteWriter();
  writer.bytes(Buffer.from(PLIST_HEADER));
  // Writes the objects as a side effect. The offsets end up in the order of the numbers, as the
  // table requires.
  const offsets = written.map((entry) => {
    const offset = writer.length;
    writeEntry(writer, entry, referenceWidth);
    return offset;
  });
  const tableStart = writer.length;
  // The table starts after all objects, so a width that fits its offset fits theirs too.
  const offsetWidth = offsetWidthFor(tableStart);
  for (const offset of offsets) writer.unsigned(offset, offsetWidth);
  writer.bytes(new Uint8Array(6));
  writer.byte(offsetWidth);
  writer.byte(referenceWidth);
  writer.unsigned(written.length, 8);
  // The number of the root, which is 0 because `flatten` lists it first.
  writer.unsigned(0, 8);
  writer.unsigned(tableStart, 8);
  return writer.contents();
}

type Entry = {
  readonly value: PlistValue;
  /** The items of a list, or all keys and then all values of a dictionary. */
  members: readonly Entry[];
  /**
   * Stays -1 until `numberEntries` sets it. Repeated texts share one number.
   */
  id: number;
};

/** Lists all values, the root first and each container before its members. */
function flatten(root: PlistValue): readonly Entry[] {
  const entries: Entry[] = [];
  const add = (value: PlistValue): Entry => {
    const entry: Entry = { value, members: [], id: -1 };
    // Added before its members are visited, which puts the root first.
    entries.push(entry);
    if (Array.isArray(value)) entry.members = value.map((item) => add(item));
    else if (isPlistRecord(value)) {
      // All keys come before all values, and both are in the same order, so that they can be
      // paired by position.
      const keys = Object.keys(value).map((key) => add(key));
      entry.members = [...keys, ...Object.values(value).map((item) => add(item))];
    }
    return entry;
  };
  add(root);
  return entries;
}

/** Numbers the entries and returns those to write. Equal texts are written only once. */
function numberEntries(entries: readonly Entry[]): readonly Entry[] {
  const idsOfTexts = new Map<string, number>();
  const written: Entry[] = [];
  for (const entry of entries) {
    const known = typeof entry.value === "string" ? idsOfTexts.get(entry.value) : undefined;
    // For ["x", "x"] the three entries get the numbers 0, 1 and 1, and two are written. The
    // skipped entry still needs its number, because the list's members point to it.
    entry.id = known ?? written.length;
    if (known !== undefined) continue;
    if (typeof entry.value === "string") idsOfTexts.set(entry.value, entry.id);
    written.push(entry);
  }
  return written;
}

function writeEntry(writer: ByteWriter, { value, members }: Entry, referenceWidth: number): void {
  if (Array.isArray(value) || isPlistRecord(value)) {
    const isList = Array.isArray(value);
    // Members include keys and values, but a dictionary's count is its number of pairs.
    writeCounted(writer, isList ? 0xa0 : 0xd0, isList ? members.length : members.length / 2);
    for (const { id } of members) writer.unsigned(id, referenceWidth);
  } else if (value instanceof Uint8Array) {
    writeCounted(writer, 0x40, value.length);
    writer.bytes(value);
  } else if (value instanceof PlistReal) writeReal(writer, value.value);
  else if (value instanceof Date) writeDate(writer, value);
  else if (isUid(value)) writeUid(writer, value.UID);
  else if (typeof value === "string") writeText(writer, value);
  else if (typeof value === "boolean") writer.byte(value ? 0x09 : 0x08);
  else if (isIntegerValue(value)) writeInteger(writer, value);
  else if (typeof value === "number") writeReal(writer, value);
  else throw new TypeError(`unhandled entry: ${String(value)}`);
}

function isIntegerValue(value: PlistValue): value is number | bigint {
  // False for fractions, NaN and infinities, which are written as reals.
  return typeof value === "bigint" || Number.isInteger(value);
}

function writeInteger(writer: ByteWriter, value: number | bigint): void {
  // Negative numbers take 8 bytes whatever their size, because shorter integers are read as
  // unsigned.
  if (value < 0) {
    writer.byte(0x13);
    writer.signed(value, 8);
    return;
  }
  // 300 is below 2 ** 16, the second limit, so it gets the marker 0x11 and 2 bytes. The last limit
  // is 2 ** 63 because 8-byte integers are signed; from there on, 16 bytes are used.
  const fitting = [2 ** 8, 2 ** 16, 2 ** 32, 2 ** 63].findIndex((end) => value < end);
  const power = fitting === -1 ? 4 : fitting;
  writer.byte(0x10 + power);
  writer.unsigned(value, 2 ** power);
}

function writeReal(writer: ByteWriter, value: number): void {
  writer.byte(0x23);
  writer.double(value);
}

function writeDate(writer: ByteWriter, date: Date): void {
  const time = date.getTime();
  if (!Number.isFinite(time)) throw new RangeError(`invalid date: ${date}`);
  writer.byte(0x33);
  // Dates are stored as seconds, with fractions for the milliseconds. Dates before 2001 are
  // negative.
  writer.double((time - PLIST_EPOCH_MS) / 1000);
}

function writeUid(writer: ByteWriter, uid: number | bigint): void {
  if (uid < 0 || uid >= 2 ** 64) throw new RangeError(`UID out of range: ${uid}`);
  const width = offsetWidthFor(uid);
  // The marker holds the width minus one: 70,000 needs 4 bytes, so its marker is 0x83.
  writer.byte(0x80 + width - 1);
  writer.unsigned(uid, width);
}

function writeText(writer: ByteWriter, text: string): void {
  // Only ASCII characters take one byte in UTF-8, so any other makes the byte length larger: "ü"
  // has length 1 but 2 bytes.
  const isAscii = Buffer.byteLength(text) === text.length;
  writeCounted(writer, isAscii ? 0x50 : 0x60, text.length);
  // Node encodes UTF-16 as little-endian, but the format wants big-endian.
  writer.bytes(isAscii ? Buffer.from(text, "latin1") : Buffer.from(text, "utf16le").swap16());
}

function writeCounted(writer: ByteWriter, kind: number, count: number): void {
  // The count shares the marker byte with the kind. 15 is reserved to announce a separate integer,
  // so 300 ASCII characters start with 0x5f 0x11 0x01 0x2c.
  if (count < 15) {
    writer.byte(kind + count);
    return;
  }
  const width = widthFor(count);
  writer.byte(kind + 15);
  // The integer's marker holds the exponent of its width: widths 1, 2 and 4 give 0, 1 and 2.
  writer.byte(0x10 + Math.log2(width));
  writer.unsigned(count, width);
}

function widthFor(count: number): number {
  return count < 0x100 ? 1 : count < 0x1_0000 ? 2 : 4;
}

function offsetWidthFor(offset: number | bigint): number {
  // Unlike `widthFor`, this goes up to 8 bytes, which large UIDs need.
  return offset < 0x100 ? 1 : offset < 0x1_0000 ? 2 : offset < 0x1_0000_0000 ? 4 : 8;
}

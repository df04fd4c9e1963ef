/*
 * Parses the frame of a binary property list and locates its objects, leaving their values to the
 * callers. The constructor reads the trailer at the end of the file, then checks the offset table
 * and loads it. After that, `object` turns a number into kind, count and content offset, and
 * `reference` reads the numbers of a container's members. Anything that doesn't fit is reported as
 * a `PlistRefusal`.
 */
import { PLIST_HEADER } from "./serialize-plist";

const MAX_PLIST_BYTES = 128 * 1024 * 1024;
const MAX_PLIST_OBJECTS = 1_500_000;
const TRAILER_BYTES = 32;

export const PLIST_REFUSALS = {
  malformed: "The saved QLab workspace binary plist is malformed.",
  over_budget: "The saved QLab workspace binary plist exceeds the decode budget.",
  too_deep: "The saved QLab workspace binary plist exceeds the supported nesting depth.",
  cycle: "The saved QLab workspace binary plist contains a reference cycle.",
} as const;

/**
 * Carries the code besides the message, so callers can tell the reasons apart without comparing
 * texts.
 */
export class PlistRefusal extends Error {
  override readonly name = "PlistRefusal";
  constructor(readonly code: keyof typeof PLIST_REFUSALS) {
    super(PLIST_REFUSALS[code]);
  }
}

export const PLIST_KIND = {
  constant: 0,
  integer: 1,
  real: 2,
  date: 3,
  data: 4,
  ascii: 5,
  utf16: 6,
  uid: 8,
  array: 10,
  dictionary: 13,
} as const;

export type PlistObject = {
  readonly kind: number;
  /** The lower four bits of the object's marker byte. */
  readonly detail: number;
  /** Length of the content in bytes, characters or references. */
  readonly count: number;
  /** Offset of the content in the file. */
  readonly start: number;
};

/** Finds the objects of a binary property list by their number. Throws for content outside the file. */
export class PlistLayout {
  readonly bytes: Buffer;
  readonly objectCount: number;
  readonly rootId: number;
  readonly #referenceWidth: number;
  readonly #offsets: Uint32Array;
  /** Start of the offset table, where the objects end. */
  readonly #tableStart: number;

  constructor(file: Uint8Array) {
    // Shares memory with the input instead of copying it. The offset matters because the input may
    // be a slice of a larger buffer.
    this.bytes = Buffer.from(file.buffer, file.byteOffset, file.byteLength);
    const trailer = this.bytes.length - TRAILER_BYTES;
    const isPlist =
      trailer >= PLIST_HEADER.length &&
      this.bytes.length <= MAX_PLIST_BYTES &&
      this.bytes.toString("latin1", 0, PLIST_HEADER.length) === PLIST_HEADER;
    if (!isPlist) throw new PlistRefusal("malformed");
    // The trailer has 6 bytes that are skipped here, two width bytes, and three 8-byte numbers:
    // object count, root and table start.
    const [offsetWidth = 0, referenceWidth = 0] = this.bytes.subarray(trailer + 6);
    if (!isWidth(offsetWidth) || !isWidth(referenceWidth)) throw new PlistRefusal("malformed");
    this.#referenceWidth = referenceWidth;
    this.objectCount = this.#unsigned(trailer + 8, 8);
    this.rootId = this.#unsigned(trailer + 16, 8);
    this.#tableStart = this.#unsigned(trailer + 24, 8);
    // Has to come before the offsets are loaded, because the count decides how much memory they
    // take.
    if (this.objectCount < 1 || this.objectCount > MAX_PLIST_OBJECTS) throw new PlistRefusal("over_budget");
    const hasRoom =
      this.rootId < this.objectCount &&
      this.#tableStart >= PLIST_HEADER.length &&
      this.#tableStart + this.objectCount * offsetWidth <= trailer;
    if (!hasRoom) throw new PlistRefusal("malformed");
    // `#offset` compares with `#tableStart`, which must be set by now. Accepted offsets lie inside
    // a file of at most 128 MiB, so they fit into 32 bits.
    this.#offsets = Uint32Array.from({ length: this.objectCount }, (_, id) =>
      this.#offset(this.#tableStart + id * offsetWidth, offsetWidth),
    );
  }

  object(id: number): PlistObject {
    // A number outside the table would fall back to offset 0, which is the header and no object.
    // Callers have to compare it with `objectCount` first.
    const offset = this.#offsets[id] ?? 0;
    const marker = this.bytes[offset] ?? 0;
    // The marker 0xd2, for example, gives kind 13 and detail 2: a dictionary with two pairs,
    // returned with a count of 4.
    const kind = marker >> 4;
    const detail = marker & 15;
    const { size, isCounted } = this.#contentOf(kind, detail);
    const { count, start } = isCounted ? this.#countOf(detail, offset + 1) : { count: 1, start: offset + 1 };
    // Content must end before the offset table. This also makes every reference below `count`
    // readable.
    if (start + count * size > this.#tableStart) throw new PlistRefusal("malformed");
    return { kind, detail, count: kind === PLIST_KIND.dictionary ? 2 * count : count, start };
  }

  /** Returns the number of an object that a list or dictionary contains. */
  reference({ start }: PlistObject, index: number): number {
    // With references of 2 bytes, index 3 is read 6 bytes after the start.
    return this.#unsigned(start + index * this.#referenceWidth, this.#referenceWidth);
  }

  /** Size of the content, or of one element if it has several. */
  #contentOf(kind: number, detail: number): { readonly size: number; readonly isCounted?: boolean } {
    switch (kind) {
      case PLIST_KIND.constant:
        // The reader turns 8 into false, 9 into true, and the other two into null.
        if ([0, 8, 9, 15].includes(detail)) return { size: 0 };
        break;
      case PLIST_KIND.integer:
        // The detail is an exponent: 0 to 4 stand for 1, 2, 4, 8 and 16 bytes.
        if (detail <= 4) return { size: 2 ** detail };
        break;
      case PLIST_KIND.real:
        if (detail === 2 || detail === 3) return { size: 2 ** detail };
        break;
      case PLIST_KIND.date:
        if (detail === 3) return { size: 8 };
        break;
      case PLIST_KIND.uid:
        // Unlike integers, the detail is the width minus one, so 0 means one byte.
        return { size: detail + 1 };
      case PLIST_KIND.data:
      case PLIST_KIND.ascii:
        return { size: 1, isCounted: true };
      case PLIST_KIND.utf16:
        return { size: 2, isCounted: true };
      case PLIST_KIND.array:
        return { size: this.#referenceWidth, isCounted: true };
      case PLIST_KIND.dictionary:
        // One element is a pair: a key reference and a value reference.
        return { size: 2 * this.#referenceWidth, isCounted: true };
    }
    // Reached by unknown kinds and by known kinds with a detail they don't allow.
    throw new PlistRefusal("malformed");
  }

  /** A count of 15 or more is stored as a separate integer after the marker. */
  #countOf(detail: number, next: number): Pick<PlistObject, "count" | "start"> {
    // The bytes 0x5f 0x10 0x14 mean a text of 20 characters that starts 3 bytes after its marker.
    if (detail < 15) return { count: detail, start: next };
    const marker = this.bytes[next] ?? 0;
    const width = 2 ** (marker & 15);
    // The marker could claim a width of up to 2 ** 15 bytes, so the width is checked before the
    // number is read.
    const isInteger = marker >> 4 === PLIST_KIND.integer && width <= 8;
    const start = next + 1 + width;
    if (!isInteger || start > this.#tableStart) throw new PlistRefusal("malformed");
    return { count: this.#unsigned(next + 1, width), start };
  }

  #offset(at: number, width: number): number {
    const offset = this.#unsigned(at, width);
    if (offset < PLIST_HEADER.length || offset >= this.#tableStart) throw new PlistRefusal("malformed");
    return offset;
  }

  #unsigned(at: number, width: number): number {
    // `readUIntBE` takes at most 6 bytes. Wider numbers are split into the leading bytes and the
    // last four.
    const value =
      width <= 6
        ? this.bytes.readUIntBE(at, width)
        : this.bytes.readUIntBE(at, width - 4) * 2 ** 32 + this.bytes.readUInt32BE(at + width - 4);
    // Larger values may have been rounded, and comparisons with them would be unreliable.
    if (!Number.isSafeInteger(value)) throw new PlistRefusal("malformed");
    return value;
  }
}

function isWidth(width: number): boolean {
  return width >= 1 && width <= 8;
}

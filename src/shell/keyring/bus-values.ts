// The binary format of the message bus (D-Bus), with the types that keyrings use. Always little-endian.

/** A value together with its type, for fields that accept any type. */
export interface Variant {
  /**
   * A single complete type such as "s" or "a{sv}", because the value is written and read as one
   * value.
   */
  readonly type: string;
  readonly value: BusValue;
}

/**
 * Strings, object paths and signatures are strings. Structures and dictionary entries are lists, and byte arrays are
 * buffers.
 */
export type BusValue = string | number | boolean | Uint8Array | Variant | readonly BusValue[];

/**
 * Looked up by the first letter of a type. Types that aren't listed start with a 32-bit number,
 * which may be a length, and align to 4.
 */
const ALIGNMENT: Readonly<Record<string, number>> = { y: 1, g: 1, v: 1, "(": 8, "{": 8 };
const alignmentOf = (type: string) => ALIGNMENT[type[0] ?? ""] ?? 4;

/** Splits a signature into its complete types. */
function splitTypes(signature: string): readonly string[] {
  const types: string[] = [];
  let [start, depth] = [0, 0];
  for (const [index, letter] of [...signature].entries()) {
    if ("({".includes(letter)) depth += 1;
    if (")}".includes(letter)) depth -= 1;
    // An "a" is incomplete without its element type, and a bracket runs until its partner. So
    // "a{sv}s" gives "a{sv}" at the closing brace, then "s".
    if (depth > 0 || letter === "a") continue;
    types.push(signature.slice(start, index + 1));
    start = index + 1;
  }
  return types;
}

/**
 * Collects bytes in order. Padding depends on the number of bytes written so far, so offsets count
 * from the start of this writer.
 */
export class BusWriter {
  readonly #bytes: number[] = [];

  toBuffer(): Buffer {
    return Buffer.from(this.#bytes);
  }

  align(size: number): void {
    while (this.#bytes.length % size > 0) this.#bytes.push(0);
  }

  writeAll(signature: string, values: readonly BusValue[]): void {
    for (const [index, type] of splitTypes(signature).entries()) this.#write(type, values[index] ?? "");
  }

  #write(type: string, value: BusValue): void {
    this.align(alignmentOf(type));
    if (type === "y") this.#bytes.push(Number(value));
    else if (type === "u" || type === "b") this.#bytes.push(...uint32(Number(value)));
    else if (type === "g") this.#writeText([String(value).length], String(value));
    else if (type === "s" || type === "o") {
      // Counts bytes, not characters: "é" has length 2.
      this.#writeText(uint32(Buffer.byteLength(String(value))), String(value));
    } else if (type === "v") {
      const variant = value as Variant;
      // The type precedes the value, so that a reader knows how to continue. At offset 0, the
      // number 5 as "u" becomes 1, "u", 0, one byte of padding, then 5, 0, 0, 0.
      this.writeAll("g", [variant.type]);
      this.#write(variant.type, variant.value);
    } else if (type.startsWith("a")) this.#writeArray(type.slice(1), value as readonly BusValue[]);
    else this.writeAll(type.slice(1, -1), value as readonly BusValue[]);
  }

  #writeText(length: readonly number[], text: string): void {
    // The closing zero byte isn't included in the length.
    this.#bytes.push(...length, ...Buffer.from(text), 0);
  }

  #writeArray(type: string, values: Iterable<BusValue>): void {
    // The length is known only after the elements are written, so four bytes are reserved and
    // later replaced by four others, which shifts nothing. Padding before the first element
    // doesn't count: at offset 0, an "a(u)" with one element has padding in bytes 4 to 7 and
    // length 4.
    const lengthAt = this.#bytes.length;
    this.#bytes.push(...uint32(0));
    this.align(alignmentOf(type));
    const start = this.#bytes.length;
    for (const value of values) this.#write(type, value);
    this.#bytes.splice(lengthAt, 4, ...uint32(this.#bytes.length - start));
  }
}

/**
 * Throws if the value is negative or doesn't fit into 32 bits.
 */
function uint32(value: number): readonly number[] {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(value);
  return [...bytes];
}

/**
 * Reads values in sequence from one shared position. Alignment counts from the start of the
 * buffer, so that must match where the writer began.
 */
export class BusReader {
  readonly #bytes: Buffer;
  #position = 0;

  constructor(bytes: Buffer) {
    this.#bytes = bytes;
  }

  readAll(signature: string): readonly BusValue[] {
    return splitTypes(signature).map((type) => this.#read(type));
  }

  #align(size: number): void {
    this.#position = Math.ceil(this.#position / size) * size;
  }

  #read(type: string): BusValue {
    this.#align(alignmentOf(type));
    if (type === "y") return this.#take(1).readUInt8();
    if (type === "u") return this.#take(4).readUInt32LE();
    if (type === "b") return this.#take(4).readUInt32LE() === 1;
    if (type === "g") return this.#readText(this.#take(1).readUInt8());
    if (type === "s" || type === "o") return this.#readText(this.#take(4).readUInt32LE());
    if (type === "v") {
      const variantType = String(this.#read("g"));
      return { type: variantType, value: this.#read(variantType) };
    }
    if (type.startsWith("a")) return this.#readArray(type.slice(1));
    if (type.startsWith("(") || type.startsWith("{")) return this.readAll(type.slice(1, -1));
    throw new Error(`The message bus has sent a value of the unknown type "${type}".`);
  }

  #readText(length: number): string {
    // Takes the closing zero byte as well, so that the next value starts after it, but leaves it
    // out of the text.
    return this.#take(length + 1).toString("utf8", 0, length);
  }

  #readArray(type: string): BusValue {
    const length = this.#take(4).readUInt32LE();
    this.#align(alignmentOf(type));
    if (type === "y") return this.#take(length);
    // Computed after aligning, because the length excludes the padding before the first element.
    const end = this.#position + length;
    const values: BusValue[] = [];
    while (this.#position < end) values.push(this.#read(type));
    return values;
  }

  #take(length: number): Buffer {
    // `subarray` stops at the end of the buffer instead of throwing, so a message that was cut off
    // shows up as too few bytes.
    const taken = this.#bytes.subarray(this.#position, this.#position + length);
    if (taken.length < length) throw new Error("The message bus has sent an incomplete message.");
    this.#position += length;
    return taken;
  }
}

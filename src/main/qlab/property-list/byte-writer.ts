/**
 * Collects binary output in one growing buffer and hands out a copy at the end. Each write first
 * calls `#reserve`, which moves the end forward, enlarges the buffer if needed and returns where
 * the new bytes go. `length` is therefore the offset of the next write, which callers can note
 * down before they write.
 */
const FIRST_SIZE = 65_536;

/** A buffer that grows as it is written. Numbers are big-endian. */
export class ByteWriter {
  #bytes = Buffer.allocUnsafe(FIRST_SIZE);
  #length = 0;

  get length(): number {
    return this.#length;
  }

  byte(value: number): void {
    // Reserve first and read `#bytes` afterwards, because growing replaces the buffer and a write
    // to the old one would be lost.
    const start = this.#reserve(1);
    this.#bytes[start] = value;
  }

  bytes(run: Uint8Array): void {
    const start = this.#reserve(run.length);
    this.#bytes.set(run, start);
  }

  unsigned(value: number | bigint, width: number): void {
    // One byte takes 0 to 255, since 2 ** 8 is excluded.
    if (value < 0 || value >= 2 ** (8 * width)) throw outOfRange(value, width, "unsigned");
    this.#integer(value, width);
  }

  signed(value: number | bigint, width: number): void {
    const limit = 2 ** (8 * width - 1);
    if (value < -limit || value >= limit) throw outOfRange(value, width, "signed");
    // Turns a negative number into its two's complement, so -1 in 8 bytes becomes 2 ** 64 - 1.
    this.#integer(BigInt.asUintN(8 * width, BigInt(value)), width);
  }

  double(value: number): void {
    const start = this.#reserve(8);
    this.#bytes.writeDoubleBE(value, start);
  }

  contents(): Buffer {
    return Buffer.from(this.#bytes.subarray(0, this.#length));
  }

  #integer(value: number | bigint, width: number): void {
    const start = this.#reserve(width);
    // `writeUIntBE` takes at most 6 bytes. Wider numbers go through hex, padded because a shorter
    // text would fill fewer bytes than were reserved.
    if (width <= 6) this.#bytes.writeUIntBE(Number(value), start, width);
    else
      this.#bytes.write(
        BigInt(value)
          .toString(16)
          .padStart(2 * width, "0"),
        start,
        "hex",
      );
  }

  /** Reserves space and returns its start. May replace `#bytes`. */
  #reserve(count: number): number {
    const start = this.#length;
    this.#length += count;
    if (this.#length > this.#bytes.length) {
      let size = this.#bytes.length;
      while (size < this.#length) size *= 2;
      const grown = Buffer.allocUnsafe(size);
      // Only the bytes before `start` have been written so far.
      this.#bytes.copy(grown, 0, 0, start);
      this.#bytes = grown;
    }
    return start;
  }
}

function outOfRange(value: number | bigint, width: number, kind: string): RangeError {
  return new RangeError(`integer out of range for ${width} ${kind} bytes: ${value}`);
}

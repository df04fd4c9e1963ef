/*
 * Tests writing and reading of binary property lists against each other and against Python's
 * `plistlib`, which shares no code with them. Values go through both directions, including sizes
 * at which the writer's buffer grows. Broken or oversized files can't come from the serializer, so
 * `listOf` assembles them byte by byte, and each must be refused with its own message.
 */
import { execFileSync } from "node:child_process";
import { expect, test } from "vitest";
import { PLIST_REFUSALS } from "./plist-layout";
import { PlistReal, type PlistValue } from "./plist-value";
import { readBinaryPlist } from "./read-plist";
import { serializeBinaryPlist } from "./serialize-plist";

/** An independent reader and writer of property lists. */
function python(program: string, input: Uint8Array = new Uint8Array()): Buffer {
  const imports = "import sys, datetime, plistlib; from plistlib import UID\n";
  return execFileSync("/usr/bin/python3", ["-c", imports + program], { input });
}

/**
 * Long enough that its length needs a separate integer of two bytes after the marker.
 */
const long = "a".repeat(300);
/**
 * `inPython` serves as source code and as the expected `repr`, so it must be spelled exactly as
 * Python prints it. `readBack` is set where reading returns something other than what was written.
 */
const samples: readonly { value: PlistValue; inPython: string; readBack?: PlistValue }[] = [
  { value: 3, inPython: "3" },
  { value: new PlistReal(3), inPython: "3.0", readBack: 3 },
  { value: 0.1, inPython: "0.1" },
  { value: [255, 256, 65_536, 2 ** 32, -1], inPython: "[255, 256, 65536, 4294967296, -1]" },
  {
    value: [2n ** 63n - 1n, 2n ** 63n, -(2n ** 63n)],
    inPython: "[9223372036854775807, 9223372036854775808, -9223372036854775808]",
  },
  { value: ["text", "Grüße", "台詞 🎭", "text"], inPython: "['text', 'Grüße', '台詞 🎭', 'text']" },
  { value: { UID: 70_000 }, inPython: "UID(70000)" },
  { value: { UID: "no reference" }, inPython: "{'UID': 'no reference'}" },
  { value: new Date("2024-02-29T12:30:00Z"), inPython: "datetime.datetime(2024, 2, 29, 12, 30)" },
  { value: Buffer.from([0, 1, 255]), inPython: String.raw`b'\x00\x01\xff'` },
  { value: [true, false, [], {}, ""], inPython: "[True, False, [], {}, '']" },
  { value: { key: { key: long }, [long]: "key" }, inPython: `{'key': {'key': '${long}'}, '${long}': 'key'}` },
];

test("Python reads what is written here, and the other way round", () => {
  const written = serializeBinaryPlist(samples.map(({ value }) => value));
  const inPython = `[${samples.map((sample) => sample.inPython).join(", ")}]`;
  const read = python(
    "sys.stdout.buffer.write(repr(plistlib.loads(sys.stdin.buffer.read())).encode())",
    written,
  );
  expect(read.toString()).toBe(inPython);
  const other = python(`sys.stdout.buffer.write(plistlib.dumps(${inPython}, fmt=plistlib.FMT_BINARY))`);
  // A default applies only to undefined, so `readBack` falls back to `value` where a sample leaves
  // it out.
  expect(readBinaryPlist(other)).toEqual(samples.map(({ value, readBack = value }) => readBack));
});

test("a text is written once, however often it occurs", () => {
  // The text is both key and value. Written twice, it alone would take 600 bytes.
  const once = serializeBinaryPlist({ [long]: long });
  expect(once.length).toBeLessThan(2 * long.length);
});

test("a list is written correctly, whatever value comes when the buffer grows", () => {
  // The buffer starts with 65,536 bytes and the long text begins at offset 19, so a length of
  // 65,517 fills it exactly. The lengths around it move the point of growth through the text, the
  // values after it, the offset table and the trailer. They also cover the change from 2-byte to
  // 4-byte offsets.
  for (let length = 65_480; length < 65_540; length += 1) {
    const value = ["a".repeat(length), true, "text", 0.5, 300, { UID: 5 }];
    expect(readBinaryPlist(serializeBinaryPlist(value)), `after ${length} bytes`).toEqual(value);
  }
});

// The values are typed as unknown because some, such as undefined, aren't valid property list
// values.
test.each<{ name: string; value: unknown }>([
  { name: "nothing", value: [undefined] },
  { name: "a date that is none", value: new Date(Number.NaN) },
  { name: "a negative reference", value: { UID: -1 } },
  { name: "a number beyond 16 bytes", value: 2n ** 128n },
  { name: "a number below 8 bytes", value: -(2n ** 63n) - 1n },
])("$name cannot be written", ({ value }) => {
  expect(() => serializeBinaryPlist(value as PlistValue)).toThrow();
});

/** A property list of these objects. The first is the root, and references take one byte. */
function listOf(objects: readonly (readonly number[])[], count = objects.length): Buffer {
  // An object starts after the 8 header bytes and all objects before it.
  const offsets = objects.map((_, id) => 8 + objects.slice(0, id).flat().length);
  const trailer = Buffer.alloc(32);
  // Offsets take 2 bytes and references 1. The numbers after them have 8 bytes each, of which only
  // the lower four are set; the root stays 0.
  trailer.set([2, 1], 6);
  trailer.writeUInt32BE(count, 12);
  trailer.writeUInt32BE(8 + objects.flat().length, 28);
  const table = offsets.flatMap((offset) => [offset >> 8, offset & 255]);
  return Buffer.concat([Buffer.from("bplist00"), Buffer.from([...objects.flat(), ...table]), trailer]);
}

/**
 * A text of one character, "a".
 */
const text = [0x51, 0x61];
/** Lists that each contain the next one. The last is empty. */
const nested = (depth: number) =>
  Array.from({ length: depth }, (_, id) => (id + 1 < depth ? [0xa1, id + 1] : [0xa0]));

// The 40 doubling lists expand to 2 ** 40 texts. The endless text claims 4,294,967,295 characters.
// The cut file keeps 40 of 44 bytes, just enough for a header and a trailer, but the widths are
// then read from the wrong place and are 0.
test.each<{ name: string; file: Buffer; refusal: keyof typeof PLIST_REFUSALS }>([
  {
    name: "holds itself",
    file: listOf([
      [0xa1, 1],
      [0xa1, 0],
    ]),
    refusal: "cycle",
  },
  {
    name: "expands to a million million texts",
    file: listOf([...Array.from({ length: 40 }, (_, id) => [0xa2, id + 1, id + 1]), text]),
    refusal: "over_budget",
  },
  { name: "is nested 129 deep", file: listOf(nested(129)), refusal: "too_deep" },
  { name: "claims more objects than allowed", file: listOf([text], 1_500_001), refusal: "over_budget" },
  { name: "claims more objects than it has", file: listOf([text], 100), refusal: "malformed" },
  { name: "refers to nothing", file: listOf([[0xa1, 9]]), refusal: "malformed" },
  { name: "has a number for a key", file: listOf([[0xd1, 1, 2], [0x10, 1], text]), refusal: "malformed" },
  {
    name: "has a text that never ends",
    file: listOf([[0x5f, 0x12, 255, 255, 255, 255]]),
    refusal: "malformed",
  },
  { name: "is cut off", file: listOf([text]).subarray(0, 40), refusal: "malformed" },
])("a list that $name is refused", ({ file, refusal }) => {
  expect(() => readBinaryPlist(file)).toThrow(PLIST_REFUSALS[refusal]);
});

// The deepest nesting allowed, one less than the refused case above.
test("a list that is nested 128 deep is read", () => {
  expect(readBinaryPlist(listOf(nested(128)))).toHaveLength(1);
});

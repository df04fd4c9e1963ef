/*
 * Checks that EventFrames yields the same data however the bytes are divided, and that it enforces
 * its limits in bytes.
 */
import { expect, test } from "vitest";
import { EventFrames } from "./event-frames";

const LONG = "x".repeat(300);

// Cases from the tests of the web standard for event streams.
const streams: readonly { readonly stream: string; readonly data: readonly string[] }[] = [
  { stream: "\uFEFFdata:1\n\n\uFEFFdata:2\n\ndata:3\n\n", data: ["1", "3"] },
  { stream: "\uFEFF\uFEFFdata:1\n\ndata:2\n\ndata:3\n\n", data: ["2", "3"] },
  {
    stream: `data:1\r:\0\n:\r\ndata:2\n:${LONG}\rdata:3\n:data:fail\r:${LONG}\ndata:4\n\n`,
    data: ["1\n2\n3\n4"],
  },
  { stream: "retry:1000\ndata:test1\n\nid:test\ndata:test2", data: ["test1"] },
  { stream: "data:\n\ndata\ndata\n\ndata:test\n\n", data: ["", "\n", "test"] },
  { stream: "event:test\ndata:x\n\ndata:x\n\n", data: ["x", "x"] },
  {
    stream:
      "data:\0\ndata:  2\rData:1\ndata\0:2\ndata:1\r\0data:4\nda-ta:3\rdata_5\ndata:3\rdata:\r\n data:32\ndata:4\n\n",
    data: ["\0\n 2\n1\n3\n\n4"],
  },
  { stream: "data:\ttest\rdata: \ndata:test\n\n", data: ["\ttest\n\ntest"] },
  { stream: "data:test\r\ndata\ndata:test\r\n\r\n", data: ["test\n\ntest"] },
  { stream: "data:\0\n\n\n\n", data: ["\0"] },
  { stream: "data:ok…\r\r", data: ["ok…"] },
];

/**
 * The generator does nothing until it is read, so each piece is drained before the next is pushed.
 */
function read(...pieces: readonly Uint8Array[]): readonly string[] {
  const frames = new EventFrames();
  return pieces.flatMap((piece) => [...frames.push(piece)]);
}

test.each(streams)("reads $stream, wherever it is cut", ({ stream, data }) => {
  const bytes = Buffer.from(stream);
  // The cuts also fall inside the three bytes of a byte-order mark and between CR and LF; the
  // first and last cut make one piece empty.
  for (let cut = 0; cut <= bytes.length; cut += 1) {
    expect(read(bytes.subarray(0, cut), bytes.subarray(cut))).toEqual(data);
  }
  expect(read(...Array.from(bytes, (byte) => Uint8Array.of(byte)))).toEqual(data);
});

/**
 * Each é takes two bytes: for 32,768 there are 16,381 of them, plus five bytes for the field name
 * with its colon and one for x. The closing blank line does not count.
 */
const frameOf = (length: number) => Buffer.from(`data:${"é".repeat((length - 5) >> 1)}x\n\n`);

test("accepts a frame of 32,768 bytes, but no longer one", () => {
  expect(read(frameOf(32_768))).toHaveLength(1);
  expect(() => read(frameOf(32_770))).toThrow(expect.objectContaining({ kind: "transient" }));
  // No frame ends here, so this meets the limit on held text, which is twice 32,768.
  expect(() => read(Buffer.alloc(65_537, ":"))).toThrow(expect.objectContaining({ stage: "subscribe" }));
});

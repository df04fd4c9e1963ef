import { expect, test } from "vitest";
import { assertOpens, open, seal } from "./sealed-value";

const key = Buffer.alloc(32, "key");

test("values encrypted by earlier versions can be decrypted", () => {
  const sealed = Buffer.from("ASSKL+rzM54Ba0CbH1ysEWlJ2sM5Pmdk41ruSlJr/d+TEdfZ", "base64");
  expect(open(key, sealed)).toBe("grüße");
});

async function* inParts(value: Uint8Array, partBytes: number) {
  for (let start = 0; start < value.length; start += partBytes)
    yield value.subarray(start, start + partBytes);
}

test.each([
  { name: "an empty value", spoil: (value: Buffer) => value.subarray(0, 0) },
  { name: "an incomplete value", spoil: (value: Buffer) => value.subarray(0, -1) },
  { name: "a value with a changed byte", spoil: (value: Buffer) => value.fill(~value.readUInt8(40), 40, 41) },
])("$name can't be decrypted", async ({ spoil }) => {
  const sealed = seal(key, "To be, or not to be, that is the question.");
  await assertOpens(key, inParts(sealed, 32));
  const spoiled = spoil(Buffer.from(sealed));
  await expect(assertOpens(key, inParts(spoiled, 32))).rejects.toThrow();
  expect(() => open(key, spoiled)).toThrow();
});

import { expect, test } from "vitest";
import { assertOpens, open, seal } from "./sealed-value";

const key = Buffer.alloc(32, "key");

test("what earlier versions have sealed still opens", () => {
  const sealed = Buffer.from("ASSKL+rzM54Ba0CbH1ysEWlJ2sM5Pmdk41ruSlJr/d+TEdfZ", "base64");
  expect(open(key, sealed)).toBe("grüße");
});

async function* inParts(value: Uint8Array, partBytes: number) {
  for (let start = 0; start < value.length; start += partBytes)
    yield value.subarray(start, start + partBytes);
}

test.each([
  { name: "nothing", spoil: (value: Buffer) => value.subarray(0, 0) },
  { name: "a value cut short", spoil: (value: Buffer) => value.subarray(0, -1) },
  { name: "a value with a wrong byte", spoil: (value: Buffer) => value.fill("x", 40, 41) },
])("$name does not open", async ({ spoil }) => {
  const sealed = seal(key, "To be, or not to be, that is the question.");
  await assertOpens(key, inParts(sealed, 32));
  const spoiled = spoil(Buffer.from(sealed));
  await expect(assertOpens(key, inParts(spoiled, 32))).rejects.toThrow();
  expect(() => open(key, spoiled)).toThrow();
});

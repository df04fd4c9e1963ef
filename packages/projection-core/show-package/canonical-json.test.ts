import { expect, test } from "vitest";
import { canonicalizeJson } from "./canonical-json";

test.each([
  { value: { b: 1, a: [true, null, "x"] }, text: '{"a":[true,null,"x"],"b":1}' },
  { value: { é: 0, ab: 0, a: 0, B: 0 }, text: '{"B":0,"a":0,"ab":0,"é":0}' },
  // Sorted by UTF-16 code units: the surrogate pair comes first, although its code point is higher.
  { value: { "\uffee": 0, "😀": 0 }, text: '{"😀":0,"\uffee":0}' },
  { value: JSON.parse('{"__proto__":{"10":1,"9":2}}'), text: '{"__proto__":{"10":1,"9":2}}' },
  { value: [-0, 1e21, 0.000001, 1e-7, 1.23e-18, 5e-324], text: "[0,1e+21,0.000001,1e-7,1.23e-18,5e-324]" },
  { value: '"\\\b\u001f/\u007f\u2028\ud800', text: '"\\"\\\\\\b\\u001f/\u007f\u2028\\ud800"' },
])("writes $text", ({ value, text }) => {
  expect(canonicalizeJson(value)).toBe(text);
});

test.each([
  { name: "NaN", value: [Number.NaN], message: "rejects non-finite numbers." },
  { name: "a date", value: { at: new Date(0) }, message: "accepts plain objects only." },
  { name: "a field with the value undefined", value: { a: undefined }, message: "rejects undefined values." },
  { name: "a hole in a list", value: new Array(1), message: "rejects undefined values." },
  { name: "a big integer", value: 1n, message: "rejects bigint values." },
  {
    name: "the first invalid field in key order",
    value: { b: 1n, a: Infinity },
    message: "rejects non-finite numbers.",
  },
])("refuses $name", ({ value, message }) => {
  expect(() => canonicalizeJson(value)).toThrow(new Error(`Canonical JSON ${message}`));
});

test("refuses a value that would overflow the stack", () => {
  const nested: unknown = JSON.parse("[".repeat(100_000) + "]".repeat(100_000));
  expect(() => canonicalizeJson(nested)).toThrow("Canonical JSON rejects values nested deeper than");
});

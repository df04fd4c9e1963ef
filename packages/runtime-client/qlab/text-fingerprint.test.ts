import { expect, test } from "vitest";
import { hashString32, hashString128 } from "./text-fingerprint";

test("cue lists keep the fingerprints that existing QLab workspaces contain", () => {
  expect(hashString32("abc")).toBe("1a47e90b");
  expect(hashString128("abc")).toBe("1a47e90b58756287629f59959d0977db");
  // One UTF-16 code unit, but two bytes in UTF-8.
  expect(hashString32("é")).toBe("6c0b6c44");
  expect(hashString32("[]")).toBe("741638a5");
});

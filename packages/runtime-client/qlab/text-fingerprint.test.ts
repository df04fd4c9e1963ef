import { expect, test } from "vitest";
import { hashString32, hashString128 } from "./text-fingerprint";

test("cue lists keep the fingerprints that existing QLab workspaces contain", () => {
  expect(hashString32("abc")).toBe("1a47e90b");
  expect(hashString128("abc")).toBe("1a47e90b58756287629f59959d0977db");
  // The hash uses code units. A hash over bytes would give the same result for both texts.
  expect(hashString32("é")).not.toBe(hashString32("Ã©"));
  expect(hashString32("[]")).toBe("741638a5");
});

import { expect, test } from "vitest";
import { validateArchivePath } from "./archive-limits";

const LENGTH = "Archive path length is invalid.";
const FORBIDDEN = "Archive path contains a forbidden absolute path, separator, or control character.";
const SEGMENT = "Archive path contains an empty or relative segment.";
const NOT_LISTED = "Archive payload path is not allowlisted.";

test.each([
  ["assets/a/b/c.json", null],
  ["cues.json", null],
  ["profiles.json", null],
  ["", LENGTH],
  [`assets/${"x".repeat(505)}`, null],
  [`assets/${"x".repeat(505)}\\`, LENGTH],
  ["assets/e\u0301.png", "Archive paths must use NFC normalization."],
  ["/assets/x", FORBIDDEN],
  ["assets\\x", FORBIDDEN],
  ["assets/a\tb", FORBIDDEN],
  ["assets/a\u007f", FORBIDDEN],
  ["assets/", SEGMENT],
  ["assets/../x", SEGMENT],
  ["./cues.json", SEGMENT],
  ["assets", NOT_LISTED],
  ["Assets/x", NOT_LISTED],
  ["manifest.json", NOT_LISTED],
])("%j has the error %j", (path, issue) => {
  expect(validateArchivePath(path)).toBe(issue);
});

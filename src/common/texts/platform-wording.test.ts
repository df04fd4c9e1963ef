/*
 * Checks how texts written for macOS are reworded for other platforms: which occurrences of "Mac"
 * change, which platform names count as a Mac, and how deep a record is adapted.
 */
import { expect, test } from "vitest";
import { goLiveAdmissionCopy } from "./phone-control-copy";
import { platformDisplayCopy, platformDisplayText } from "./platform-wording";

// The pattern needs a word boundary on both sides. Hangul and apostrophes form one, so "Mac에"
// changes, but the letters in "Macu" and "iMac" don't. It is also case-sensitive, which spares
// "MAC".
test.each([
  { text: "They stay on this Mac. Mac!", worded: "They stay on this PC. PC!" },
  { text: "이 Mac에, bu Mac'te", worded: "이 PC에, bu PC'te" },
  { text: "Macu, iMac, MacBook, macOS, MAC", worded: "Macu, iMac, MacBook, macOS, MAC" },
])("except on a Mac, $text becomes $worded", ({ text, worded }) => {
  expect(
    ["win32", "Win32", "linux", "Linux x86_64"].map((platform) => platformDisplayText(text, platform)),
  ).toEqual([worded, worded, worded, worded]);
  // An empty platform name counts as a Mac, so the text stays as written.
  expect(["darwin", "MacIntel", ""].map((platform) => platformDisplayText(text, platform))).toEqual([
    text,
    text,
    text,
  ]);
});

// goLiveAdmissionCopy takes no platform, so the result depends on the machine and the test is
// skipped on macOS.
test.runIf(process.platform !== "darwin")("the question before a local start names this computer", () => {
  expect(goLiveAdmissionCopy("en").startLocal).toBe("Start on this PC only");
});

test("only adapts the top level of a record, and returns the same record on a Mac", () => {
  const copy = { title: "This Mac", more: { hint: "Your Mac" } };
  expect(platformDisplayCopy(copy, "win32")).toEqual({ title: "This PC", more: { hint: "Your Mac" } });
  expect(platformDisplayCopy(copy, "darwin")).toBe(copy);
});

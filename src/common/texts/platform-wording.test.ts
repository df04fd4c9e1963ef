import { expect, test } from "vitest";
import { platformDisplayCopy, platformDisplayText } from "./platform-wording";

test.each([
  { text: "They stay on this Mac. Mac!", worded: "They stay on this PC. PC!" },
  { text: "이 Mac에, bu Mac'te", worded: "이 PC에, bu PC'te" },
  { text: "Macu, iMac, MacBook, macOS, MAC", worded: "Macu, iMac, MacBook, macOS, MAC" },
])("on Windows, $text reads $worded", ({ text, worded }) => {
  expect(["win32", "Win32", "WINDOWS"].map((platform) => platformDisplayText(text, platform))).toEqual([
    worded,
    worded,
    worded,
  ]);
  expect(["darwin", ""].map((platform) => platformDisplayText(text, platform))).toEqual([text, text]);
});

test("a record is worded at its top, and handed back as it is elsewhere", () => {
  const copy = { title: "This Mac", more: { hint: "Your Mac" } };
  expect(platformDisplayCopy(copy, "win32")).toEqual({ title: "This PC", more: { hint: "Your Mac" } });
  expect(platformDisplayCopy(copy, "darwin")).toBe(copy);
});

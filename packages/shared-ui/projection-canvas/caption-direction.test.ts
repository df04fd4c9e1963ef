/*
 * Checks which of the two decides a caption's direction: the output's language or the letters of
 * the text.
 */
import { expect, test } from "vitest";
import { captionDirection } from "./caption-direction";

test.each([
  { language: "ar", text: "Hamlet, Prince of Denmark! أين أنت؟", direction: "rtl" },
  { language: "he", text: "Ophelia, שלום.", direction: "rtl" },
  { language: "en", text: "שלום, said Ophelia.", direction: "ltr" },
  { language: "ar", text: "To be, or not to be.", direction: "ltr" },
  { language: "en", text: "Ophelia, أن تكون أو لا تكون.", direction: "rtl" },
])("$text is $direction in an output in $language", ({ language, text, direction }) => {
  // In the last row, 14 of 21 letters are Arabic, more than half, so "en" gives way.
  expect(captionDirection(text, language)).toBe(direction);
});

/*
 * Checks that a script named in the tag outranks the language's usual one, and that unparsable
 * tags fall back to the language.
 */
import { expect, test } from "vitest";
import { isRtlLanguageTag } from "./text-direction";

test.each([
  [true, "by its usual script", ["ar", "he-IL", "fa", "ur-PK", "dv", "yi", "pa-PK"]],
  [true, "by the script that it names", ["uz-Arab", "az-ARAB-IR"]],
  [false, "by its usual script", ["en", "ja", "pa-IN", ""]],
  [false, "by the script that it names", ["ar-Latn", "sr-Latn", "zh-Hant-TW"]],
  [true, "by its language, when the rest makes no sense", ["AR-x"]],
  [false, "when it is no tag at all", ["ar_EG", "?"]],
])("right to left is %s %s", (isRtl, _, tags) => {
  // Comparing the filtered list with the full one makes a failure show which tags are wrong.
  expect(tags.filter((tag) => isRtlLanguageTag(tag) === isRtl)).toEqual(tags);
});

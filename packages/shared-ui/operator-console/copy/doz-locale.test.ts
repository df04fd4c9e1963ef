/*
 * Checks how language tags are matched to the supported locales and that the menu covers each of
 * them.
 */
import { TEXT_LOCALES } from "@lanternquill/texts/text-table";
import { expect, test } from "vitest";
import { DOZ_LOCALE_OPTIONS, getDozTextDirection, normalizeDozCopyLocale } from "./doz-locale";

// Values that aren't strings, blank text and unknown languages give English. Case and outer spaces
// don't matter, but an underscore isn't accepted as a separator. "constructor" is there because
// plain objects inherit a property of that name.
test.each([
  [undefined, "en"],
  [42, "en"],
  ["  ", "en"],
  ["EN", "en"],
  ["ZH-cn", "zh-CN"],
  ["zh_CN", "en"],
  ["zh-Hans", "zh-CN"],
  ["zh-HK", "zh-TW"],
  ["yue-Hant-HK", "zh-TW"],
  ["zh-Hans-CN", "zh-TW"],
  [" pt-AO ", "pt"],
  ["he", "en"],
  ["constructor", "en"],
])("finds the locale of %o", (tag, locale) => {
  expect(normalizeDozCopyLocale(tag)).toBe(locale);
});

test("offers every locale, each with its own direction", () => {
  expect(DOZ_LOCALE_OPTIONS.map(({ locale }) => locale)).toEqual(TEXT_LOCALES);
  for (const { locale, dir } of DOZ_LOCALE_OPTIONS) expect(getDozTextDirection(locale)).toBe(dir);
  expect(getDozTextDirection("ar-EG")).toBe("rtl");
});

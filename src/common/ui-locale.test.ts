/*
 * Checks how language tags are mapped to the locales of the user interface, and that the schema
 * accepts exact locale names only.
 */
import { expect, test } from "vitest";
import { DODAZEZEV_UI_LOCALES, DodazezevUiLocaleSchema, resolveDodazezevUiLocale } from "./ui-locale";

test.each(DODAZEZEV_UI_LOCALES)("%s is itself, also with an underscore and spaces around it", (locale) => {
  expect(resolveDodazezevUiLocale(locale)).toBe(locale);
  expect(resolveDodazezevUiLocale(` ${locale.replace("-", "_")}\n`)).toBe(locale);
});

// Chinese tags are compared without regard to case, the others exactly. So `ZH` gives zh-TW, while
// `FR-CA` and `DE` fall back to English.
test.each([
  { locale: "de", tags: ["de_AT"] },
  { locale: "pt", tags: [" pt-BR "] },
  { locale: "es", tags: ["es-419"] },
  { locale: "fr", tags: ["fr-CA"] },
  { locale: "zh-TW", tags: ["zh", "ZH", "zh-tw", "zh-Hant", "zh-HK", "zh-MO", "zh-Hant-CN"] },
  { locale: "zh-TW", tags: ["yue", "yue-HK", "yue-Hans"] },
  { locale: "zh-CN", tags: ["zh-cn", "zh-Hans", "zh-SG", "zh-Hans-TW", "zh-CN-Hant"] },
  {
    locale: "en",
    tags: ["en-GB", "zh-MY", "zh-Latn", "zh-", "yuen", "cmn-Hans", "nb-NO", "FR-CA", "DE", "", " "],
  },
])("$tags are shown in $locale", ({ locale, tags }) => {
  expect(tags.map(resolveDodazezevUiLocale)).toEqual(tags.map(() => locale));
});

// The resolver finds a locale for these tags, but the schema doesn't convert anything.
test.each(["zh-cn", "zh", "en-US", ""])("%j can't be chosen as a locale", (locale) => {
  expect(DodazezevUiLocaleSchema.safeParse(locale).success).toBe(false);
});

import { isJsonObject } from "@lanternquill/projection-core/show-package/json-values";
import { TEXT_LOCALES } from "@lanternquill/projection-core/texts/text-table";
import { expect, test } from "vitest";
import { translatedTexts } from "./translated-texts";

/** The placeholders of every text, in alphabetical order, by the path of its keys. */
function placeholders(texts: object, path = ""): [path: string, names: string[]][] {
  return Object.entries(texts).flatMap(([key, text]) =>
    isJsonObject(text)
      ? placeholders(text, `${path}/${key}`)
      : [[`${path}/${key}`, (String(text).match(/\{\w+\}/g) ?? []).sort()]],
  );
}

test.each(translatedTexts)("translations in $folder keep the placeholders", ({ english, translations }) => {
  const inEnglish = Object.fromEntries(placeholders(english));
  for (const locale of TEXT_LOCALES) {
    if (locale === "en") continue;
    const translated = Object.fromEntries(placeholders(translations[locale] ?? {}));
    expect(inEnglish, locale).toMatchObject(translated);
  }
});

import { expect, test } from "vitest";
import { TEXT_LOCALES } from "./text-table";
import { en, translations } from "./texts";

/** The placeholders of every text, in alphabetical order, by the path of its keys. */
function placeholders(texts: object, path = ""): [path: string, names: string[]][] {
  return Object.entries(texts).flatMap(([key, text]) =>
    typeof text === "string"
      ? [[`${path}/${key}`, (text.match(/\{\w+\}/g) ?? []).sort()]]
      : placeholders(text, `${path}/${key}`),
  );
}

const inEnglish = Object.fromEntries(placeholders(en));

test.each(TEXT_LOCALES.filter((locale) => locale !== "en"))("%s keeps the placeholders", (locale) => {
  expect(inEnglish).toMatchObject(Object.fromEntries(placeholders(translations[locale] ?? {})));
});

test("French signs that stand apart from their word stay on its line", () => {
  const texts = JSON.stringify(translations.fr);
  expect(texts).toContain("«\u00a0{show}\u00a0»");
  expect(texts.match(/« .{9}|.{9} [:;?!»%]/g)).toBeNull();
});

/*
 * Checks that nativeLegalCopy finds both labels for every interface locale in the record that the
 * build inserts, and that it throws when the record, the locale's entry or a label is absent.
 */
import { afterEach, expect, test, vi } from "vitest";
import buildRecord from "../../../tools/native-legal-copy.json";
import { DODAZEZEV_UI_LOCALES } from "../ui-locale";
import { nativeLegalCopy } from "./legal-copy";

/**
 * Works without reloading the module, because nativeLegalCopy reads the global on each call.
 */
const build = (record: unknown) => vi.stubGlobal("__LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__", record);

afterEach(() => vi.unstubAllGlobals());

test("the build contains both labels for every locale", () => {
  build(buildRecord);
  for (const locale of DODAZEZEV_UI_LOCALES) expect(nativeLegalCopy(locale)).toEqual(buildRecord[locale]);
  // The tag with an underscore must be resolved to an interface locale before the lookup.
  expect(nativeLegalCopy("zh_HK").deleteAccount).toBe("刪除帳戶");
});

test.each([
  { name: "no record", record: undefined },
  { name: "no entry for the locale", record: { de: buildRecord.de } },
  { name: "a blank label", record: { en: { ...buildRecord.en, privacyPolicy: "  " } } },
])("refuses a build with $name", ({ record }) => {
  build(record);
  expect(() => nativeLegalCopy("en")).toThrow("Native legal menu labels are missing from the build.");
});

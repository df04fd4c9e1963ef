import { expect, test, vi } from "vitest";
import { projectionSettingsSharedCopy } from "./projection-settings-copy";

vi.mock("@lanternquill/texts/translations", async () => {
  const { TEXT_LOCALES } = await import("@lanternquill/texts/text-table");
  const titled = (title: string) => [title, { projectorSettings: { shared: { title } } }];
  return { translations: Object.fromEntries(TEXT_LOCALES.map(titled)) };
});

const english = "Projector Settings";

test.each([
  [undefined, english],
  ["  ", english],
  [" DE ", "de"],
  ["de-AT", "de"],
  ["pt-PT", "pt"],
  ["ZH-tw", "zh-TW"],
  ["zh", "zh-TW"],
  ["yue-Hant", "zh-TW"],
  ["zh-Hans", "zh-CN"],
  ["zh-Hans-CN", english],
  ["sv-SE", english],
  ["constructor", english],
])("finds the texts for the tag %o", (tag, title) => {
  expect(projectionSettingsSharedCopy(tag).title).toBe(title);
});

import { expect, test } from "vitest";
import { projectionToolbarCopy } from "./projection-toolbar-copy";

test.each([
  { tag: "de", white: "Weiß", savingSettings: "Einstellungen werden gespeichert…" },
  // The toolbar accepts a regional tag by its language, but the texts about saving need the exact tag.
  { tag: "de-AT", white: "Weiß", savingSettings: "Saving settings…" },
  { tag: "zh-TW", white: "白", savingSettings: "正在儲存設定…" },
  { tag: "zh", white: "White", savingSettings: "Saving settings…" },
  { tag: "", white: "White", savingSettings: "Saving settings…" },
])("finds the toolbar's texts for the tag '$tag'", ({ tag, ...expected }) => {
  expect(projectionToolbarCopy(tag, "darwin")).toMatchObject(expected);
});

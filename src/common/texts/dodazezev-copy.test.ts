/*
 * Checks the flat record that dodazezevCopy builds: each interface locale has the same keys as
 * English and no blank text, "Mac" becomes "PC" off macOS, and the text for a failed update comes
 * from the expected source. Spanish and Traditional Chinese are mocked, so their assertions
 * compare against fixed strings.
 */
import { expect, test, vi } from "vitest";
import { DODAZEZEV_UI_LOCALES } from "../ui-locale";
import { dodazezevCopy } from "./dodazezev-copy";

// Vitest hoists this call above the imports, so the copy modules load the mock. The two
// updateFailed texts differ, which lets the last test tell which one won.
vi.mock("@lanternquill/texts/locales/es", () => ({
  es: {
    common: { noPackage: "Ningún espectáculo en este Mac", later: "Más tarde" },
    showList: { windowsStorage: { memoryOnly: "Sin almacenamiento seguro" } },
    updates: {
      panel: { updateFailed: "Actualización sin verificar" },
      prompts: { updateFailed: "Actualización incompleta" },
    },
  },
}));
vi.mock("@lanternquill/texts/locales/zh-TW", () => ({
  zhTW: {
    updates: { panel: { updateFailed: "無法驗證更新" }, prompts: { updateFailed: "無法完成更新" } },
  },
}));

test.each(DODAZEZEV_UI_LOCALES)("%s has every text", (locale) => {
  const copy = dodazezevCopy(locale, "darwin");
  expect(Object.keys(copy).sort()).toEqual(Object.keys(dodazezevCopy("en", "darwin")).sort());
  // Undefined and empty texts both count as blank, and a failure lists the keys concerned.
  expect(Object.entries(copy).filter(([, text]) => !text)).toEqual([]);
});

test("adapts the names of the computer and its secure storage to the platform", () => {
  expect(dodazezevCopy("en", "darwin")).toMatchObject({
    noPackage: "No show synced to this Mac",
    memoryOnly: "Keychain is unavailable. This cloud session ends when the app closes.",
  });
  expect(dodazezevCopy("en", "win32")).toMatchObject({
    title: "Orrivane Cue Vezevod",
    noPackage: "No show synced to this PC",
    memoryOnly: "Secure storage is unavailable. This cloud session ends when the app closes.",
  });
  expect(dodazezevCopy("es", "Win32")).toMatchObject({
    noPackage: "Ningún espectáculo en este PC",
    memoryOnly: "Sin almacenamiento seguro",
  });
});

test("uses the dialog's text for a failed update in English and Chinese, and the panel's in other languages", () => {
  expect(dodazezevCopy("en").updateFailed).toMatch(/^The app update could not be completed\./);
  // additionalLocaleCopy returns undefined for Chinese, so nothing overwrites the dialog's text
  // that was merged earlier.
  expect(dodazezevCopy("zh-TW").updateFailed).toBe("無法完成更新");
  expect(dodazezevCopy("es")).toMatchObject({
    updateFailed: "Actualización sin verificar",
    updateLater: "Más tarde",
  });
});

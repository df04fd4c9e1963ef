// @vitest-environment happy-dom
import { expect, test } from "vitest";
import {
  defaultStyle,
  displayStorageKey,
  readDisplaySettings,
  storeDisplaySettings,
} from "./display-settings";

/**
 * Writes the raw text directly, so that a test can store content that `storeDisplaySettings` would
 * never produce.
 */
const readFrom = (stored: string) => {
  localStorage.setItem(displayStorageKey("hamlet"), stored);
  return readDisplaySettings("hamlet");
};

// The key `__proto__` must survive as an ordinary language. Both arrays are compared in order, so
// a changed sequence would fail as well.
test("stored settings are read in the order of their languages", () => {
  const settings = new Map([
    ["fr", { ...defaultStyle(0, 2), textAlignment: "right" as const }],
    ["__proto__", defaultStyle(1, 2)],
  ]);
  storeDisplaySettings("hamlet", settings);
  expect([...readDisplaySettings("hamlet")]).toEqual([...settings]);
  // Each project has its own storage key, and nothing is written for this one.
  expect(readDisplaySettings("macbeth").size).toBe(0);
});

test("invalid fields of a style are replaced, and the canvas size is rounded", () => {
  // The size of 0 is raised to 1, the colour becomes lower case, and the unknown alignment falls
  // back to the centre. Missing fields get the defaults of a single language, and the entry for
  // German is dropped because it isn't an object.
  const broken = { fontSize: 0, textColor: "#ABCDEF", canvasWidth: 1280.4, textAlignment: "justify" };
  expect([...readFrom(JSON.stringify({ en: broken, de: 5 }))]).toEqual([
    ["en", { ...defaultStyle(0, 1), fontSize: 1, textColor: "#abcdef", canvasWidth: 1280 }],
  ]);
});

// The first text fails to parse and the second has no entries to list, so both end in the catch
// branch. The number parses and simply yields no entries.
test.each(["{", "null", "7"])("%s counts as nothing stored", (stored) => {
  expect(readFrom(stored).size).toBe(0);
});

// The cut to 32 comes before the check of the styles. The damaged first entry uses up one place,
// which leaves 31; with the opposite order there would be 32.
test("only the first 32 languages are read, including damaged ones", () => {
  const languages = Array.from({ length: 40 }, (_, index) => [`l${index}`, index === 0 ? null : {}]);
  expect(readFrom(JSON.stringify(Object.fromEntries(languages))).size).toBe(31);
});

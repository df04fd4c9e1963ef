/*
 * These tests follow the captions' positions and styles while languages are swapped, added,
 * removed and reset. They start from one shared draft, which works because each edit returns a new
 * draft and leaves the given one as it was.
 */
import { expect, test } from "vitest";
import {
  chooseLanguage,
  type DisplayDraft,
  editStyle,
  resetPosition,
  startDisplayDraft,
} from "./display-draft";
import { defaultStyle } from "./display-settings";

/**
 * Goes by the list of languages, because the map of styles also holds languages that are no longer
 * chosen.
 */
const heights = ({ languages, styles }: DisplayDraft) =>
  languages.map((language) => [language, styles.get(language)?.verticalPercent]);

/**
 * English comes first and so is the edited language: it moves from 25 to 10, while German stays at
 * 75.
 */
const moved = editStyle(startDisplayDraft(["en", "de"], new Map()), { verticalPercent: 10 });

// Default heights are 50 for one language, 25 and 75 for two, and 25, 50 and 75 for three. English
// therefore keeps its 10 only while there are still two languages.
test.each([
  { name: "a third one", slot: 2, language: "fr", expected: { en: 25, de: 50, fr: 75 } },
  { name: "one less", slot: 1, language: "", expected: { en: 50 } },
  { name: "another one in the place of the second", slot: 1, language: "fr", expected: { en: 10, fr: 75 } },
  { name: "another one in the place of the first", slot: 0, language: "fr", expected: { fr: 25, de: 75 } },
])("captions only move when the number of languages changes: $name", ({ slot, language, expected }) => {
  const draft = chooseLanguage(moved, slot, language);
  expect(heights(draft)).toEqual(Object.entries(expected));
  // Matters when French replaces English: the edited language is gone, so the first of the new
  // list takes over.
  expect(draft.languages).toContain(draft.edited);
});

test("a language that is chosen again keeps its style, and all share one canvas", () => {
  const small = editStyle(moved, { fontSize: 30 });
  // The number of languages stays at two in both steps, so English also gets its own height of 10
  // back.
  const back = chooseLanguage(chooseLanguage(small, 0, "fr"), 0, "en");
  expect(back.styles.get("en")).toMatchObject({ fontSize: 30, verticalPercent: 10 });
  const { styles } = editStyle(back, { canvasWidth: 1280 });
  // There are three styles for two chosen languages, because French stays in the map after it is
  // replaced. It has to follow the canvas size too.
  expect([...styles.values()].map(({ canvasWidth }) => canvasWidth)).toEqual([1280, 1280, 1280]);
});

test("a reset only moves the edited language, and keeps its style", () => {
  const draft = resetPosition(editStyle(moved, { horizontalPercent: 0, fontSize: 30 }));
  // English is the first of two languages, so both percentages return to that place's defaults,
  // while the font size of 30 stays.
  expect(draft.styles.get("en")).toEqual({ ...defaultStyle(0, 2), fontSize: 30 });
});

import { expect, test } from "vitest";
import { letterWidths } from "./caption-letters";
import { narrowestCaptionWidth } from "./caption-width";

const widths = letterWidths({ fontFamily: "system-ui", fontWeight: 600 });
const inTwoLines = (text: string) => narrowestCaptionWidth(text, 2, widths);
const inOneLine = (text: string) => narrowestCaptionWidth(text, 1, widths);

test.each([
  {
    name: "the break that makes both lines similar in length",
    text: "Who goes there, my lord?",
    widest: "there, my lord?",
  },
  {
    name: "the longest line of a text with line breaks",
    text: "- Are you coming to dinner?\n- No.",
    widest: "- Are you coming to dinner?",
  },
  {
    name: "a word that is longer than half the text",
    text: "Die Donaudampfschifffahrt!",
    widest: "Donaudampfschifffahrt!",
  },
  { name: "a word as far as its hyphen", text: "Kaffee-Tasse", widest: "Kaffee-" },
  { name: "whole Korean words", text: "국제연합의 사람들은", widest: "국제연합의" },
  { name: "a comma at the end of its line", text: "結婚する、男", widest: "結婚す" },
  { name: "Thai words, which are written without spaces", text: "มนุษย์ทั้งหลาย", widest: "ทั้งหลาย" },
])("makes room for $name", ({ text, widest }) => {
  expect(inTwoLines(text)).toBeCloseTo(inOneLine(widest), 1);
});

test.each(["국제연합", "Tiếng Việt", "Ελλάδα ίσοι", "がぎぐ"])(
  "marks above and below the letters of %s have no width",
  (text) => {
    expect(inOneLine(text.normalize("NFD"))).toBeCloseTo(inOneLine(text), 1);
  },
);

test("a word is only split if it is too long for any line", () => {
  const text = "결혼하려는남자는모든것을알거나아무것도몰라야한다고저는늘그렇게생각해왔습니다";
  expect(inTwoLines(text)).toBeLessThan(inOneLine(text) * 0.7);
});

test("no width is enough for a text with more line breaks than lines", () => {
  expect(inTwoLines("One,\ntwo,\nthree.")).toBe(Number.POSITIVE_INFINITY);
  expect(narrowestCaptionWidth("One,\ntwo,\nthree.", 3, widths)).toBeLessThan(4);
});

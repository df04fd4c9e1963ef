import { expect, test } from "vitest";
import { letterWidths } from "./caption-letters";
import { narrowestCaptionWidth } from "./caption-width";

const widths = letterWidths({ fontFamily: "system-ui", fontWeight: 600 });
const inTwoLines = (text: string) => narrowestCaptionWidth(text, 2, widths);
const inOneLine = (text: string) => narrowestCaptionWidth(text, 1, widths);

test.each([
  { name: "the evener of two breaks", text: "Who goes there, my lord?", widest: "there, my lord?" },
  {
    name: "the longer of its own lines",
    text: "- Are you coming to dinner?\n- No.",
    widest: "- Are you coming to dinner?",
  },
  {
    name: "a word that is longer than half",
    text: "Die Donaudampfschifffahrt!",
    widest: "Donaudampfschifffahrt!",
  },
  { name: "a word up to its hyphen", text: "Kaffee-Tasse", widest: "Kaffee-" },
  { name: "whole Korean words", text: "국제연합의 사람들은", widest: "국제연합의" },
  { name: "no line that begins with a comma", text: "結婚する、男", widest: "結婚す" },
  { name: "Thai words, though nothing parts them", text: "มนุษย์ทั้งหลาย", widest: "ทั้งหลาย" },
])("makes room for $name", ({ text, widest }) => {
  expect(inTwoLines(text)).toBeCloseTo(inOneLine(widest), 1);
});

test.each(["국제연합", "Tiếng Việt", "Ελλάδα ίσοι", "がぎぐ"])("gives the marks of %s no width", (text) => {
  expect(inOneLine(text.normalize("NFD"))).toBeCloseTo(inOneLine(text), 1);
});

test("tears a word only when no line could hold it", () => {
  const text = "결혼하려는남자는모든것을알거나아무것도몰라야한다고저는늘그렇게생각해왔습니다";
  expect(inTwoLines(text)).toBeLessThan(inOneLine(text) * 0.7);
});

test("finds no width for more lines than there are", () => {
  expect(inTwoLines("One,\ntwo,\nthree.")).toBe(Number.POSITIVE_INFINITY);
  expect(narrowestCaptionWidth("One,\ntwo,\nthree.", 3, widths)).toBeLessThan(4);
});

import { describe, expect, test } from "vitest";
import { wrapQlabCaptionText } from "./qlab-text-wrap";

test.each([
  [null, ""],
  [undefined, ""],
  [7, "7"],
  ["a\r\nb\rc\n\nd", "a\nb\nc\n\nd"],
])("reads %j as %j", (value, expected) => {
  expect(wrapQlabCaptionText(value)).toBe(expected);
});

describe("by columns", () => {
  const x = (count: number) => "x".repeat(count);
  const あ = (count: number) => "あ".repeat(count);

  test.each([
    { name: "a full line stays", text: `${x(20)} ${x(21)}`, expected: `${x(20)} ${x(21)}` },
    { name: "a line too long breaks", text: `${x(20)} ${x(22)}`, expected: `${x(20)}\n${x(22)}` },
    { name: "a line that fits keeps its white space", text: `  a\tb ${" ".repeat(50)}`, expected: null },
    { name: "a broken line loses it", text: `  a  b\t${x(39)} `, expected: `a b\n${x(39)}` },
    { name: "a line without spaces is cut", text: あ(43), expected: `${あ(21)}\n${あ(21)}\n${あ(1)}` },
    {
      name: "wide spaces are no word breaks",
      text: `${あ(20)}　${あ(2)}`,
      expected: `${あ(20)}　\n${あ(2)}`,
    },
    { name: "a word too long has its own lines", text: `a ${x(50)} b`, expected: `a\n${x(42)}\n${x(8)}\nb` },
    { name: "a character is never halved", text: "😀".repeat(22), expected: `${"😀".repeat(21)}\n😀` },
  ])("$name", ({ text, expected }) => {
    expect(wrapQlabCaptionText(text)).toBe(expected ?? text);
  });

  test("no caption gets narrower than 16 columns", () => {
    expect(wrapQlabCaptionText(`${x(8)} ${x(7)} ${x(3)}`, { maxVisualColumns: 10 })).toBe(
      `${x(8)} ${x(7)}\n${x(3)}`,
    );
  });
});

describe("by the width of the canvas", () => {
  /** Wraps a text on a canvas that is `columns` columns wide. A column is half the font size. */
  const wrap = (text: string, columns: number) =>
    wrapQlabCaptionText(text, { canvasWidth: 2000, fontSize: 75, maxVisualColumns: columns }).split("\n");

  test.each([
    { name: "of equal breaks the later wins", columns: 10, text: "one two six", lines: ["one two", "six"] },
    { name: "lines get even", columns: 24, text: "W".repeat(16), lines: ["W".repeat(8), "W".repeat(8)] },
    {
      name: "a sentence keeps to its line",
      columns: 24,
      text: "Who is there? Nay, answer me now.",
      lines: ["Who is there?", "Nay, answer me now."],
    },
    {
      name: "no line starts with closing or ends with opening punctuation",
      columns: 8,
      text: "「はい」「いいえ」。",
      lines: ["「はい」", "「いい", "え」。"],
    },
    { name: "dots have no place to break", columns: 48, text: ".".repeat(60), lines: [".".repeat(60)] },
    { name: "a flag is one letter", columns: 2, text: "🇮🇹🇯🇵", lines: ["🇮🇹", "🇯🇵"] },
    { name: "a line that fits keeps its white space", columns: 10, text: " a\tb ", lines: [" a\tb "] },
    { name: "a line pushed out by spaces is trimmed", columns: 10, text: `${" ".repeat(12)}a`, lines: ["a"] },
  ])("$name", ({ columns, text, lines }) => {
    expect(wrap(text, columns)).toEqual(lines);
  });

  test("a line of nothing but spaces goes, an empty one stays", () => {
    expect(wrap(`a\n${" ".repeat(12)}\n\nb`, 10)).toEqual(["a", "", "b"]);
  });

  test.each([
    [{ horizontalPercent: 50 }, 48],
    [{ horizontalPercent: 25 }, 24],
    [{ horizontalPercent: 75 }, 24],
    [{ horizontalPercent: 100 }, 2],
    [{ maxVisualColumns: 10 }, 10],
    [{ maxVisualColumns: null }, 42],
  ])("with %j a line holds %d columns", (options, columns) => {
    const style = { canvasWidth: 1920, fontSize: 72, ...options };
    expect(wrapQlabCaptionText("x".repeat(columns), style)).toBe("x".repeat(columns));
    expect(wrapQlabCaptionText("x".repeat(columns + 1), style)).toContain("\n");
  });
});

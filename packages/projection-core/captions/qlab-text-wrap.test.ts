/*
 * Checks both ways of wrapping a caption. Without a canvas, text is filled greedily by columns,
 * where ASCII takes one column and other characters take two. With a canvas width and a font size,
 * the limit comes from the geometry and the breaks are chosen by cost, so the expected lines
 * depend on words, punctuation and evenness. The last table checks how the options lead to that
 * limit.
 */
import { describe, expect, test } from "vitest";
import { wrapQlabCaptionText } from "./qlab-text-wrap";

// "\r\n" counts as one break, while "\n\n" keeps its empty line.
test.each([
  [null, ""],
  [undefined, ""],
  [7, "7"],
  ["a\r\nb\rc\n\nd", "a\nb\nc\n\nd"],
])("converts %j to %j", (value, expected) => {
  expect(wrapQlabCaptionText(value)).toBe(expected);
});

describe("with a number of columns", () => {
  const x = (count: number) => "x".repeat(count);
  // Takes two columns per character, so 21 of them fill the default limit of 42.
  const あ = (count: number) => "あ".repeat(count);

  // The space between words counts: 20 + 1 + 21 = 42 still fits, 20 + 1 + 22 = 43 doesn't. Text
  // without an ASCII space is cut by width, so the full-width space stays at the end of its line.
  // After a word that had to be cut, the next word starts a new line, even though "b" would fit
  // behind the remaining 8 letters.
  test.each([
    {
      name: "a line of exactly the maximum length stays",
      text: `${x(20)} ${x(21)}`,
      expected: `${x(20)} ${x(21)}`,
    },
    { name: "a line that is too long breaks", text: `${x(20)} ${x(22)}`, expected: `${x(20)}\n${x(22)}` },
    { name: "a line that fits keeps its white space", text: `  a\tb ${" ".repeat(50)}`, expected: null },
    {
      name: "a broken line loses its extra white space",
      text: `  a  b\t${x(39)} `,
      expected: `a b\n${x(39)}`,
    },
    {
      name: "a line without spaces is cut at the maximum length",
      text: あ(43),
      expected: `${あ(21)}\n${あ(21)}\n${あ(1)}`,
    },
    {
      name: "full-width spaces don't separate words",
      text: `${あ(20)}　${あ(2)}`,
      expected: `${あ(20)}　\n${あ(2)}`,
    },
    {
      name: "a word that is too long gets its own lines",
      text: `a ${x(50)} b`,
      expected: `a\n${x(42)}\n${x(8)}\nb`,
    },
    { name: "a character is never split", text: "😀".repeat(22), expected: `${"😀".repeat(21)}\n😀` },
  ])("$name", ({ text, expected }) => {
    // Null stands for a text that comes back unchanged.
    expect(wrapQlabCaptionText(text)).toBe(expected ?? text);
  });

  test("the minimum width of a caption is 16 columns", () => {
    // 8 + 1 + 7 = 16 columns fit on the first line. With the requested 10, these two words would
    // be separated.
    expect(wrapQlabCaptionText(`${x(8)} ${x(7)} ${x(3)}`, { maxVisualColumns: 10 })).toBe(
      `${x(8)} ${x(7)}\n${x(3)}`,
    );
  });
});

// The canvas allows 2000 * 0.9 / 75 * 2 = 48 columns, so `columns` takes effect up to 48.
describe("with a canvas width", () => {
  /** Wraps a text on a canvas that is `columns` columns wide. A column is half the font size. */
  const wrap = (text: string, columns: number) =>
    wrapQlabCaptionText(text, { canvasWidth: 2000, fontSize: 75, maxVisualColumns: columns }).split("\n");

  // In the first case, "one two" + " six" leaves 3 and 6 columns unused, "one " + "two six" leaves
  // 6 and 3. Both cost 9 + 36 = 45, so the later start wins. The row of dots stays longer than its
  // limit because a break before closing punctuation is forbidden.
  test.each([
    {
      name: "the later one of two equally good breaks wins",
      columns: 10,
      text: "one two six",
      lines: ["one two", "six"],
    },
    {
      name: "lines have similar lengths",
      columns: 24,
      text: "W".repeat(16),
      lines: ["W".repeat(8), "W".repeat(8)],
    },
    {
      name: "lines end after sentences",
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
    {
      name: "a word stays whole, even if that takes another line",
      columns: 48,
      text: "Eine Verlobung sollte ein junges Mädchen überraschen – angenehm oder unangenehm, je nachdem.",
      lines: [
        "Eine Verlobung sollte ein junges",
        "Mädchen überraschen – angenehm",
        "oder unangenehm, je nachdem.",
      ],
    },
    {
      name: "a word with an apostrophe stays whole",
      columns: 18,
      text: "Je crois que l'homme qui n'a pas d'amis est triste aujourd'hui.",
      lines: ["Je crois que", "l'homme qui", "n'a pas d'amis", "est triste", "aujourd'hui."],
    },
    {
      name: "a time stays whole",
      columns: 30,
      text: "We meet at 10:30 in the square of the city, at number 3.14 or so.",
      lines: ["We meet at 10:30 in", "the square of the city,", "at number 3.14 or so."],
    },
    {
      name: "a word that is longer than a line is broken",
      columns: 10,
      text: "so overwhelmingly",
      lines: ["so overwh", "elmingly"],
    },
    {
      name: "an Arabic comma stays with its word",
      columns: 48,
      text: "لكن الصيادين المتسللين، فيما يبدو لي، هم وحدهم من يكسب منها شيئًا.",
      lines: ["لكن الصيادين المتسللين،", "فيما يبدو لي، هم وحدهم", "من يكسب منها شيئًا."],
    },
    { name: "a row of dots can't be broken", columns: 48, text: ".".repeat(60), lines: [".".repeat(60)] },
    { name: "a flag counts as one letter", columns: 2, text: "🇮🇹🇯🇵", lines: ["🇮🇹", "🇯🇵"] },
    { name: "a line that fits keeps its white space", columns: 10, text: " a\tb ", lines: [" a\tb "] },
    {
      name: "a line that is only too long because of spaces is trimmed",
      columns: 10,
      text: `${" ".repeat(12)}a`,
      lines: ["a"],
    },
  ])("$name", ({ columns, text, lines }) => {
    expect(wrap(text, columns)).toEqual(lines);
  });

  // Twelve spaces exceed the 10 columns, so the line is wrapped and nothing remains after
  // trimming. An empty line fits and is returned as it is.
  test("a line that only consists of spaces is removed, an empty one stays", () => {
    expect(wrap(`a\n${" ".repeat(12)}\n\nb`, 10)).toEqual(["a", "", "b"]);
  });

  // At 50 percent, 1920 * 0.9 / 72 * 2 = 48 columns fit. The distance to the nearer edge counts,
  // so 25 and 75 both give 24, and 100 leaves the minimum of 2. Null for the columns means the
  // default of 42, unlike an absent value.
  test.each([
    [{ horizontalPercent: 50 }, 48],
    [{ horizontalPercent: 25 }, 24],
    [{ horizontalPercent: 75 }, 24],
    [{ horizontalPercent: 100 }, 2],
    [{ maxVisualColumns: 10 }, 10],
    [{ maxVisualColumns: null }, 42],
  ])("with %j a line has at most %d columns", (options, columns) => {
    const style = { canvasWidth: 1920, fontSize: 72, ...options };
    expect(wrapQlabCaptionText("x".repeat(columns), style)).toBe("x".repeat(columns));
    expect(wrapQlabCaptionText("x".repeat(columns + 1), style)).toContain("\n");
  });
});

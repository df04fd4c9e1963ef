import { ScriptSyntaxError, type SourceRange } from "./syntax";

export type Token = SourceRange & {
  readonly kind: "word" | "name" | "text" | "number" | "symbol" | "raw" | "line" | "end";
  /** Words and names as written, and the content of texts. */
  readonly value: string;
};

const PIECE =
  /(?<space>[ \t]+|¬[ \t]*\r?\n)|(?<comment>--[^\n]*|\(\*[\s\S]*?\*\))|(?<line>\r?\n)|(?<word>[A-Za-z_][A-Za-z0-9_]*)|\|(?<name>[^|\n]+)\||«class (?<raw>.{4})»|"(?<text>(?:[^"\\]|\\[\s\S])*)"|(?<number>\d+(?:\.\d+)?)|(?<symbol>'s\b|[≠≤≥<>=&+\-*/(){},:])/y;

const ESCAPES: Readonly<Record<string, string>> = { n: "\n", r: "\r", t: "\t", '"': '"', "\\": "\\" };

export function readTokens(source: string): readonly Token[] {
  const tokens: Token[] = [];
  let start = 0;
  while (start < source.length) {
    PIECE.lastIndex = start;
    const match = PIECE.exec(source);
    if (!match?.groups) {
      throw new ScriptSyntaxError("Expected expression but found unknown token.", { start, end: start + 1 });
    }
    const end = PIECE.lastIndex;
    const [kind, value] = Object.entries(match.groups).find(([, found]) => found !== undefined) ?? [];
    if (kind !== "space" && kind !== "comment" && value !== undefined) {
      tokens.push({
        kind: kind as Token["kind"],
        value: kind === "text" ? unescaped(value) : value,
        start,
        end,
      });
    }
    start = end;
  }
  tokens.push(
    { kind: "line", value: "\n", start, end: start },
    { kind: "end", value: "", start, end: start },
  );
  return tokens;
}

function unescaped(text: string): string {
  return text.replace(/\\([\s\S])/g, (whole, character: string) => {
    const meant = ESCAPES[character];
    if (meant === undefined) throw new Error(`AppleScript knows no ${whole} in a text.`);
    return meant;
  });
}

/*
 * Splits the source of a script into tokens. `readTokens` applies one pattern repeatedly, each
 * time where the last match ended, and the named group that matched becomes the token's kind.
 * Spaces, comments and continued lines yield no token, while a character that fits nothing throws.
 */
import { ScriptSyntaxError, type SourceRange } from "./syntax";

export type Token = SourceRange & {
  readonly kind: "word" | "name" | "text" | "number" | "symbol" | "raw" | "line" | "end";
  /** Words and names as written, and the content of texts. */
  readonly value: string;
  /** A word or symbol in lower case, since AppleScript ignores the case. Null for other tokens. */
  readonly keyword: string | null;
};

/**
 * The order matters: comments come before symbols, or `--` would be two minus signs. The flag `y`
 * allows a match only at `lastIndex`, so no character is skipped unnoticed.
 */
const PIECE =
  /(?<space>[ \t]+|¬[ \t]*\r?\n)|(?<comment>--[^\n]*|\(\*[\s\S]*?\*\))|(?<line>\r?\n)|(?<word>[A-Za-z_][A-Za-z0-9_]*)|\|(?<name>[^|\n]+)\||«class (?<raw>.{4})»|"(?<text>(?:[^"\\]|\\[\s\S])*)"|(?<number>\d+(?:\.\d+)?)|(?<symbol>'s\b|[≠≤≥<>=&+\-*/(){},:])/y;

/**
 * `space` and `comment` are left out on purpose: their matches find no kind and are dropped.
 */
const KINDS = ["word", "symbol", "text", "line", "number", "name", "raw"] as const;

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
    const { groups } = match;
    const kind = KINDS.find((name) => groups[name] !== undefined);
    const value = groups[kind ?? ""] ?? "";
    const keyword = kind === "word" || kind === "symbol" ? value.toLowerCase() : null;
    if (kind) tokens.push({ kind, value: kind === "text" ? unescaped(value) : value, keyword, start, end });
    start = end;
  }
  // The extra line lets the last statement end without a line break in the source, and `end` gives
  // the parser something to stop at.
  tokens.push(
    { kind: "line", value: "\n", keyword: null, start, end: start },
    { kind: "end", value: "", keyword: null, start, end: start },
  );
  return tokens;
}

function unescaped(text: string): string {
  // Goes over the text once, so a backslash that results from an escape doesn't start another one.
  return text.replace(/\\([\s\S])/g, (whole, character: string) => {
    const meant = ESCAPES[character];
    if (meant === undefined) throw new Error(`AppleScript knows no ${whole} in a text.`);
    return meant;
  });
}

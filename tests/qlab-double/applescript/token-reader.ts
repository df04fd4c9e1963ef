/*
 * Gives a parser its place in the tokens and the means to look ahead, take words or fail there.
 * `position` is the only state that changes: `sees` and `words` leave it alone, while `take` and
 * `expect` move it past what they matched.
 */
import { ScriptSyntaxError } from "./syntax";
import type { Token } from "./tokens";

/** Reads the tokens of a script. Sequences of words are given as one text in lower case. */
export class TokenReader {
  protected position = 0;

  constructor(readonly tokens: readonly Token[]) {}

  protected text(): string {
    if (this.next.kind !== "text") this.fail("Expected a text.");
    return this.takeAny().value;
  }

  /**
   * The cast relies on the `end` token that `readTokens` puts last. It must not be taken, as
   * nothing follows it.
   */
  protected get next(): Token {
    return this.tokens[this.position] as Token;
  }

  protected takeAny(): Token {
    const token = this.next;
    this.position += 1;
    return token;
  }

  protected words(length: number): string | null {
    const tokens = this.tokens.slice(this.position, this.position + length);
    if (tokens.length < length || tokens.some(({ kind }) => kind !== "word")) return null;
    return tokens.map(({ value }) => value.toLowerCase()).join(" ");
  }

  /**
   * The phrase must be in lower case with single spaces. Texts have no keyword, so "end" in quotes
   * isn't mistaken for the word.
   */
  protected sees(words: string): boolean {
    return words.split(" ").every((word, index) => this.tokens[this.position + index]?.keyword === word);
  }

  /**
   * Takes all of the words or none: `end if` at `end try` leaves the position unchanged.
   */
  protected take(words: string): boolean {
    const isThere = this.sees(words);
    if (isThere) this.position += words.split(" ").length;
    return isThere;
  }

  protected expect(words: string): void {
    if (!this.take(words)) this.fail(`Expected “${words}” but found “${this.next.value}”.`);
  }

  protected skipLines(): void {
    while (this.next.kind === "line") this.position += 1;
  }

  protected endLine(): void {
    if (this.next.kind !== "line") this.fail(`Expected end of line but found “${this.next.value}”.`);
    this.position += 1;
  }

  /**
   * Reports the next token, so check a token before taking it.
   */
  protected fail(message: string): never {
    throw new ScriptSyntaxError(message, this.next);
  }
}

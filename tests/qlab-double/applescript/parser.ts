/*
 * Turns source text into a `Script` by recursive descent. The top level accepts `use`, `property`
 * and handlers; the bodies of handlers go through `#block` and `#statement`, which call each other
 * for nested statements, and expressions come from the inherited parser. The methods share the
 * position in the tokens and `isInQlab`, which decides whether QLab's commands are known. The
 * first token that doesn't fit throws, so there is either a complete tree or none.
 */
import { ExpressionParser } from "./expression-parser";
import type { Block, Expression, Handler, Place, Script, Statement } from "./syntax";
import { readTokens } from "./tokens";

/**
 * Parses a script as strictly as the real compiler. Also rejects code that would compile to something unintended:
 * Foundation calls and `as text` inside a `tell` to QLab.
 */
export function parseScript(source: string): Script {
  return new Parser(readTokens(source)).script();
}

/**
 * An instance is good for one script, as nothing sets its position back to the start.
 */
class Parser extends ExpressionParser {
  script(): Script {
    const frameworks = new Set<string>();
    let hasScriptingAdditions = false;
    const properties: [string, Expression][] = [];
    const handlers = new Map<string, Handler>();
    for (;;) {
      this.skipLines();
      if (this.next.kind === "end") break;
      if (this.take("use")) {
        if (this.take("framework")) frameworks.add(this.text());
        else if (this.take("scripting additions")) hasScriptingAdditions = true;
        else {
          // The version has to be there but isn't kept in the result.
          this.expect("applescript version");
          this.text();
        }
        this.endLine();
      } else if (this.take("property")) {
        // `newName` has moved past the name, so the search below ends at `position - 1` to leave
        // out the declaration itself. If the name is token 10, the position is 11 and tokens 0 to
        // 9 are searched.
        const name = this.newName();
        // The handlers above may take it for a variable of their own.
        if (this.tokens.slice(0, this.position - 1).some(({ keyword }) => keyword === name)) {
          this.fail(`The property ${name} is used before its declaration.`);
        }
        this.expect(":");
        properties.push([name, this.expression()]);
        this.endLine();
      } else {
        this.expect("on");
        const handler = this.#handler();
        // Without this check, the map would silently replace the first handler with the second.
        if (handlers.has(handler.name)) this.fail(`The handler ${handler.name} is specified more than once.`);
        handlers.set(handler.name, handler);
      }
    }
    return { frameworks, hasScriptingAdditions, properties, handlers };
  }

  /**
   * Reads a handler from behind its `on`. `run` has exactly one parameter, without parentheses;
   * all others need parentheses, even if empty, as in `on reset()`.
   */
  #handler(): Handler {
    if (this.take("run")) {
      const parameters = [this.newName()];
      this.endLine();
      const body = this.#block("end run");
      this.endLine();
      return { name: "run", parameters, body };
    }
    const name = this.newName();
    const parameters: string[] = [];
    this.expect("(");
    while (!this.take(")")) {
      // Expected before each name but the first: `()` and `(a, b)` pass, `(a b)` fails at `b`.
      if (parameters.length > 0) this.expect(",");
      parameters.push(this.newName());
    }
    this.endLine();
    // `take` compares with keywords, so this relies on `newName` giving the name in lower case.
    const body = this.#block(`end ${name}`);
    this.endLine();
    return { name, parameters, body };
  }

  /** Parses statements up to one of the endings. A single ending is consumed, otherwise it is left for the caller. */
  #block(...endings: readonly string[]): Block {
    const statements: Statement[] = [];
    for (;;) {
      this.skipLines();
      // With several endings, the caller still has to find out which one was met, so the words
      // stay there. With one, there is nothing left to decide.
      if (endings.length === 1 && this.take(endings[0] ?? "")) return statements;
      if (endings.length > 1 && endings.some((ending) => this.sees(ending))) return statements;
      // Has to come before the next statement is read, because nothing follows the `end` token.
      if (this.next.kind === "end") this.fail(`Expected “${endings[0]}” but found end of script.`);
      statements.push(this.#statement());
      this.endLine();
    }
  }

  #statement(): Statement {
    const { start } = this.next;
    const statement = this.#bareStatement();
    // The token before the position is the last one of the statement. For a compound statement,
    // that is the end of its closing words, so its range includes its whole body.
    const end = this.tokens[this.position - 1]?.end ?? start;
    return { ...statement, start, end } as Statement;
  }

  #bareStatement() {
    // Must be tried before `set`, which would otherwise take the first word and read `end of` as
    // the target.
    if (this.take("set end of")) {
      const list = this.variable();
      this.expect("to");
      return { kind: "append", list, value: this.expression() };
    }
    if (this.take("set")) {
      const target = this.isNewVariable() ? this.variable() : this.unary();
      this.expect("to");
      return { kind: "set", target, value: this.expression() };
    }
    if (this.take("return")) {
      // A bare `return` is recognised by the end of its line. Its null becomes undefined in the
      // interpreter, the same as a handler without a result.
      return { kind: "return", value: this.next.kind === "line" ? null : this.expression() };
    }
    if (this.take("error")) {
      const message = this.expression();
      return { kind: "error", message, number: this.take("number") ? this.expression() : null };
    }
    if (this.take("exit repeat")) return { kind: "exitRepeat" };
    if (this.take("if")) return this.#ifStatement();
    if (this.take("repeat with")) return this.#repeatStatement();
    if (this.take("try")) return this.#tryStatement();
    if (this.take("tell")) return this.#tellStatement();
    if (this.take("considering case")) {
      return { kind: "consideringCase", body: this.#block("end considering") };
    }
    // Outside of a `tell` to an application, these words are no commands and are read as an
    // expression below.
    if (this.isInQlab) {
      if (this.take("make type")) return { kind: "make", type: this.expression() };
      if (this.take("move")) {
        const cue = this.unary();
        this.expect("to");
        return { kind: "move", cue, to: this.#place() };
      }
      if (this.take("delete")) return { kind: "delete", cue: this.expression() };
      if (this.take("collapse")) return { kind: "collapse", cue: this.expression() };
    }
    return { kind: "expression", value: this.expression() };
  }

  #place(): Place {
    if (this.take("end of")) return { where: "end", of: this.unary() };
    if (this.take("before")) return { where: "before", of: this.unary() };
    this.expect("after");
    return { where: "after", of: this.unary() };
  }

  #ifStatement() {
    const branches: { condition: Expression; body: Block }[] = [];
    let otherwise: Block = [];
    const condition = this.expression();
    this.expect("then");
    // In the form on one line, a single statement is the whole body, and neither `else` nor `end
    // if` follows. The end of the line is left for the `#block` that called.
    if (this.next.kind !== "line") {
      return { kind: "if", branches: [{ condition, body: [this.#statement()] }], otherwise };
    }
    // `#block` leaves `else` or `end if` in place for the loop below. `else if` adds a branch and
    // goes round again.
    branches.push({ condition, body: this.#block("else", "end if") });
    while (!this.take("end if")) {
      this.expect("else");
      if (this.take("if")) {
        const next = this.expression();
        this.expect("then");
        branches.push({ condition: next, body: this.#block("else", "end if") });
      } else {
        // The last `#block` has one ending and so consumes `end if` itself; the loop must not look
        // for another.
        otherwise = this.#block("end if");
        break;
      }
    }
    return { kind: "if", branches, otherwise };
  }

  #repeatStatement() {
    const variable = this.newName();
    if (this.take("in")) {
      const list = this.expression();
      // A loop over "every cue" would look up each cue by its position again in every round.
      if (list.kind !== "variable" && list.kind !== "list")
        this.fail("Store what is to be looped over first.");
      // Only a variable or a written list gets here.
      return { kind: "repeatIn", variable, list, body: this.#block("end repeat") };
    }
    this.expect("from");
    const from = this.expression();
    this.expect("to");
    const to = this.expression();
    return { kind: "repeatTo", variable, from, to, body: this.#block("end repeat") };
  }

  /**
   * A `try` without `on error` gets an empty rescue: the interpreter then drops the error and
   * continues after `end try`.
   */
  #tryStatement() {
    const body = this.#block("on error", "end try");
    if (this.take("end try")) return { kind: "try", body, message: null, number: null, rescue: [] };
    this.expect("on error");
    // `number` is a word too and must not be taken for the variable of the message. `on error
    // number n` gives no message and `n` as number; `on error m number n` gives both.
    const message = this.next.kind === "word" && !this.sees("number") ? this.newName() : null;
    const number = this.take("number") ? this.newName() : null;
    return { kind: "try", body, message, number, rescue: this.#block("end try") };
  }

  #tellStatement() {
    // Kept for the end of the block. A `tell` to a workspace or cue inside one to the application
    // leaves the state as it is, so QLab's words remain known there.
    const wasInQlab = this.isInQlab;
    const target = this.expression();
    // Changed only after the target was parsed, so the target is still read by the rules of the
    // enclosing block.
    if (target.kind === "application") this.isInQlab = true;
    else if (!wasInQlab) this.fail("Expected an application: outside of one, nothing is known of QLab.");
    const body = this.#block("end tell");
    // Must follow the body: from here on, QLab's commands are unknown again unless an outer `tell`
    // allows them.
    this.isInQlab = wasInQlab;
    return { kind: "tell", target, body };
  }
}

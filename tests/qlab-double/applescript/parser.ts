import { CONSTANT_TERMS, ELEMENT_TERMS, PROPERTY_TERMS, QLAB_BUNDLE_ID, RAW_TEXT } from "../dictionary";
import {
  type Block,
  COERCIONS,
  type Expression,
  type Handler,
  type Operator,
  type Place,
  type Script,
  ScriptSyntaxError,
  type Statement,
} from "./syntax";
import { readTokens, type Token } from "./tokens";

/** Words of AppleScript itself, which no variable can have for a name. */
const RESERVED = new Set(
  (
    "and as back before beginning behind below beneath beside between but by considering contain contains " +
    "continue copy count div does eighth else end equal equals error every exit false fifth first for fourth " +
    "from front get given global if ignoring in instead into is it its last local me middle mod my ninth not " +
    "of on onto or out over prop property put ref reference repeat return returning script second set seventh " +
    "since sixth some st nd rd th tell tenth that the then third through thru timeout times to transaction " +
    "true try until where while whose with without result text string integer real boolean list record class " +
    "item items character characters word words paragraph contents version tab space linefeed pi quote length name id"
  ).split(" "),
);

const COMPARISONS: readonly (readonly [words: string, operator: Operator, isNegated?: true])[] = [
  ["does not contain", "contains", true],
  ["is not in", "is in", true],
  ["is not", "≠"],
  ["is in", "is in"],
  ["is", "="],
  ["contains", "contains"],
  ["starts with", "starts with"],
  ["=", "="],
  ["≠", "≠"],
  ["<", "<"],
  ["≤", "≤"],
  [">", ">"],
  ["≥", "≥"],
];

/** Weaker ones first. Comparisons stand between `and` and `&`. */
const ARITHMETIC: readonly (readonly Operator[])[] = [["&"], ["+", "-"], ["*", "/", "div", "mod"]];

/**
 * Reads a script as strictly as the real compiler, and stricter where that would read something else than what
 * was meant: inside a `tell` to QLab the words of Foundation and `as text` are refused.
 */
export function parseScript(source: string): Script {
  return new Parser(readTokens(source)).script();
}

class Parser {
  #position = 0;
  #isInQlab = false;

  constructor(readonly tokens: readonly Token[]) {}

  script(): Script {
    const frameworks = new Set<string>();
    let hasScriptingAdditions = false;
    const properties: [string, Expression][] = [];
    const handlers = new Map<string, Handler>();
    for (;;) {
      this.#skipLines();
      if (this.#next.kind === "end") break;
      if (this.#take("use")) {
        if (this.#take("framework")) frameworks.add(this.#text());
        else if (this.#take("scripting additions")) hasScriptingAdditions = true;
        else {
          this.#expect("applescript version");
          this.#text();
        }
        this.#endLine();
      } else if (this.#take("property")) {
        const name = this.#newName();
        this.#expect(":");
        properties.push([name, this.#expression()]);
        this.#endLine();
      } else {
        this.#expect("on");
        const handler = this.#handler();
        if (handlers.has(handler.name))
          this.#fail(`The handler ${handler.name} is specified more than once.`);
        handlers.set(handler.name, handler);
      }
    }
    return { frameworks, hasScriptingAdditions, properties, handlers };
  }

  #handler(): Handler {
    if (this.#take("run")) {
      const parameters = [this.#newName()];
      this.#endLine();
      const body = this.#block("end run");
      this.#endLine();
      return { name: "run", parameters, body };
    }
    const name = this.#newName();
    const parameters: string[] = [];
    this.#expect("(");
    while (!this.#take(")")) {
      if (parameters.length > 0) this.#expect(",");
      parameters.push(this.#newName());
    }
    this.#endLine();
    const body = this.#block(`end ${name}`);
    this.#endLine();
    return { name, parameters, body };
  }

  /** Ends before, or after, the first of the given endings. */
  #block(...endings: readonly string[]): Block {
    const statements: Statement[] = [];
    for (;;) {
      this.#skipLines();
      if (endings.length === 1 && this.#take(endings[0] ?? "")) return statements;
      if (endings.length > 1 && endings.some((ending) => this.#sees(ending))) return statements;
      if (this.#next.kind === "end") this.#fail(`Expected “${endings[0]}” but found end of script.`);
      statements.push(this.#statement());
      this.#endLine();
    }
  }

  #statement(): Statement {
    const { start } = this.#next;
    const statement = this.#bareStatement();
    const end = this.tokens[this.#position - 1]?.end ?? start;
    return { ...statement, start, end } as Statement;
  }

  #bareStatement() {
    if (this.#take("set")) {
      const target = this.#isNewVariable() ? this.#variable() : this.#unary();
      this.#expect("to");
      return { kind: "set", target, value: this.#expression() };
    }
    if (this.#take("return")) {
      return { kind: "return", value: this.#next.kind === "line" ? null : this.#expression() };
    }
    if (this.#take("error")) {
      const message = this.#expression();
      return { kind: "error", message, number: this.#take("number") ? this.#expression() : null };
    }
    if (this.#take("exit repeat")) return { kind: "exitRepeat" };
    if (this.#take("if")) return this.#ifStatement();
    if (this.#take("repeat with")) return this.#repeatStatement();
    if (this.#take("try")) return this.#tryStatement();
    if (this.#take("tell")) return this.#tellStatement();
    if (this.#take("considering case")) {
      return { kind: "consideringCase", body: this.#block("end considering") };
    }
    if (this.#isInQlab) {
      if (this.#take("make type")) return { kind: "make", type: this.#expression() };
      if (this.#take("move")) {
        const cue = this.#unary();
        this.#expect("to");
        return { kind: "move", cue, to: this.#place() };
      }
      if (this.#take("delete")) return { kind: "delete", cue: this.#expression() };
    }
    return { kind: "expression", value: this.#expression() };
  }

  #place(): Place {
    if (this.#take("end of")) return { where: "end", of: this.#unary() };
    if (this.#take("before")) return { where: "before", of: this.#unary() };
    this.#expect("after");
    return { where: "after", of: this.#unary() };
  }

  #ifStatement() {
    const branches: { condition: Expression; body: Block }[] = [];
    let otherwise: Block = [];
    const condition = this.#expression();
    this.#expect("then");
    if (this.#next.kind !== "line") {
      return { kind: "if", branches: [{ condition, body: [this.#statement()] }], otherwise };
    }
    branches.push({ condition, body: this.#block("else", "end if") });
    while (!this.#take("end if")) {
      this.#expect("else");
      if (this.#take("if")) {
        const next = this.#expression();
        this.#expect("then");
        branches.push({ condition: next, body: this.#block("else", "end if") });
      } else {
        otherwise = this.#block("end if");
        break;
      }
    }
    return { kind: "if", branches, otherwise };
  }

  #repeatStatement() {
    const variable = this.#newName();
    if (this.#take("in")) {
      const list = this.#expression();
      // Over "every cue" a loop would ask for each by its place, anew each time.
      if (list.kind !== "variable" && list.kind !== "list")
        this.#fail("Store what is to be looped over first.");
      return { kind: "repeatIn", variable, list, body: this.#block("end repeat") };
    }
    this.#expect("from");
    const from = this.#expression();
    this.#expect("to");
    const to = this.#expression();
    return { kind: "repeatTo", variable, from, to, body: this.#block("end repeat") };
  }

  #tryStatement() {
    const body = this.#block("on error", "end try");
    if (this.#take("end try")) return { kind: "try", body, message: null, number: null, rescue: [] };
    this.#expect("on error");
    const message = this.#next.kind === "word" && !this.#sees("number") ? this.#newName() : null;
    const number = this.#take("number") ? this.#newName() : null;
    return { kind: "try", body, message, number, rescue: this.#block("end try") };
  }

  #tellStatement() {
    const wasInQlab = this.#isInQlab;
    const target = this.#expression();
    if (target.kind === "application") this.#isInQlab = true;
    else if (!wasInQlab) this.#fail("Expected an application: outside of one, nothing is known of QLab.");
    const body = this.#block("end tell");
    this.#isInQlab = wasInQlab;
    return { kind: "tell", target, body };
  }

  #expression(): Expression {
    let left = this.#conjunction();
    while (this.#take("or")) left = operation("or", left, this.#conjunction());
    return left;
  }

  #conjunction(): Expression {
    let left = this.#negation();
    while (this.#take("and")) left = operation("and", left, this.#negation());
    return left;
  }

  #negation(): Expression {
    return this.#take("not") ? { kind: "not", value: this.#negation() } : this.#comparison();
  }

  #comparison(): Expression {
    const left = this.#coercion();
    for (const [words, operator, isNegated] of COMPARISONS) {
      if (!this.#take(words)) continue;
      const compared = operation(operator, left, this.#coercion());
      return isNegated ? { kind: "not", value: compared } : compared;
    }
    return left;
  }

  #coercion(): Expression {
    let value = this.#arithmetic(0);
    while (this.#take("as")) {
      const type = COERCIONS.find((name) => this.#take(name));
      if (!type) this.#fail("Expected class name.");
      if (type === "text" && this.#isInQlab) this.#fail("Inside of QLab `text` is the words of a Text cue.");
      if (type === "string" && !this.#isInQlab) this.#fail("Outside of QLab say `as text`.");
      value = { kind: "coercion", value, type };
    }
    return value;
  }

  #arithmetic(level: number): Expression {
    const operators = ARITHMETIC[level];
    if (!operators) return this.#unary();
    let left = this.#arithmetic(level + 1);
    for (;;) {
      const operator = operators.find((words) => this.#take(words));
      if (!operator) return left;
      left = operation(operator, left, this.#arithmetic(level + 1));
    }
  }

  #unary(): Expression {
    if (this.#take("-")) return { kind: "negative", value: this.#unary() };
    if (this.#take("do shell script")) return { kind: "shell", command: this.#unary() };
    if (this.#take("count of")) return { kind: "count", of: this.#unary() };
    if (this.#take("contents of")) return { kind: "contents", of: this.#unary() };
    if (this.#take("character id")) return { kind: "characterId", codes: this.#unary() };
    if (this.#take("item")) {
      const position = this.#unary();
      this.#expect("of");
      return { kind: "item", position, list: this.#unary() };
    }
    if (this.#take("last item of")) {
      return { kind: "item", position: { kind: "literal", value: -1 }, list: this.#unary() };
    }
    if (this.#take("character")) {
      const position = this.#unary();
      this.#expect("of");
      return { kind: "character", position, text: this.#unary() };
    }
    const term = this.#term();
    return term ?? this.#messages(this.#primary());
  }

  /** A word of QLab's dictionary: the longest that fits. */
  #term(): Expression | null {
    const owner = () => (this.#take("of") ? this.#unary() : null);
    if (this.#next.kind === "raw") {
      if (this.#next.value !== RAW_TEXT) this.#fail(`Nothing is known of «class ${this.#next.value}».`);
      this.#position += 1;
      return { kind: "property", name: RAW_TEXT, owner: owner() };
    }
    if (!this.#isInQlab || this.#next.kind !== "word") return null;
    for (let length = 5; length > 0; length -= 1) {
      const name = this.#words(length);
      if (name === null) continue;
      const isPlural = name in ELEMENT_TERMS;
      const isSingular = Object.values(ELEMENT_TERMS).includes(name);
      if (!isPlural && !isSingular && !(name in PROPERTY_TERMS) && !CONSTANT_TERMS.includes(name)) continue;
      this.#position += length;
      if (isPlural) return { kind: "element", name, by: "every", key: null, owner: owner() };
      if (isSingular) {
        this.#expect("id");
        const key = this.#unary();
        return { kind: "element", name, by: "id", key, owner: owner() };
      }
      if (CONSTANT_TERMS.includes(name)) return { kind: "constant", name };
      return { kind: "property", name, owner: owner() };
    }
    return null;
  }

  #primary(): Expression {
    const { kind, value } = this.#next;
    if (kind === "text" || kind === "number") {
      this.#position += 1;
      return { kind: "literal", value: kind === "text" ? value : Number(value) };
    }
    if (this.#take("true")) return { kind: "literal", value: true };
    if (this.#take("false")) return { kind: "literal", value: false };
    if (this.#take("missing value")) return { kind: "literal", value: null };
    if (this.#take("(")) {
      const inner = this.#expression();
      this.#expect(")");
      return inner;
    }
    if (this.#take("{")) return this.#listOrRecord();
    if (this.#take("application id")) {
      const id = this.#text();
      if (id !== QLAB_BUNDLE_ID) this.#fail(`There is no application ${id}.`);
      return { kind: "application", id };
    }
    if (this.#take("current application")) {
      this.#expect("'s");
      if (this.#next.kind !== "word") this.#fail("Expected a class of a framework.");
      if (this.#isInQlab) this.#fail("Inside of QLab the words of Foundation may mean something else.");
      return { kind: "foundationClass", name: this.#takeAny().value };
    }
    const isOwn = this.#take("my");
    const name = this.#newName();
    if (!this.#take("(")) return { kind: "variable", name };
    if (this.#isInQlab && !isOwn) this.#fail(`Inside of QLab the handler needs “my” before ${name}.`);
    return { kind: "call", name, values: this.#values(")") };
  }

  #listOrRecord(): Expression {
    const isRecord = this.#next.kind === "word" && this.#labelLength() > 0;
    if (!isRecord) return { kind: "list", items: this.#values("}") };
    const fields: [string, Expression][] = [];
    do {
      const length = this.#labelLength();
      const label = this.#words(length) ?? "";
      if (!this.#isInQlab || !(label in PROPERTY_TERMS))
        this.#fail(`Outside of QLab ${label} is another word.`);
      this.#position += length + 1;
      fields.push([label, this.#expression()]);
    } while (this.#take(","));
    this.#expect("}");
    return { kind: "record", fields };
  }

  /** The number of words before a colon. */
  #labelLength(): number {
    let length = 0;
    while (this.tokens[this.#position + length]?.kind === "word") length += 1;
    return this.tokens[this.#position + length]?.value === ":" ? length : 0;
  }

  #values(end: string): Expression[] {
    const values: Expression[] = [];
    while (!this.#take(end)) {
      if (values.length > 0) this.#expect(",");
      values.push(this.#expression());
    }
    return values;
  }

  /** Calls of Foundation's methods: x's doThis:a withThat:b, or x's doThis(). */
  #messages(first: Expression): Expression {
    let receiver = first;
    while (this.#take("'s")) {
      if (this.#isInQlab) this.#fail("Inside of QLab the words of Foundation may mean something else.");
      let selector = "";
      const values: Expression[] = [];
      while (this.tokens[this.#position + 1]?.value === ":" && this.#isSelectorPart()) {
        selector += `${this.#takeAny().value}:`;
        this.#expect(":");
        values.push(this.#expression());
      }
      if (selector === "") {
        if (!this.#isSelectorPart()) this.#fail("Expected a method of Foundation.");
        selector = this.#takeAny().value;
        this.#expect("(");
        this.#expect(")");
      }
      receiver = { kind: "message", receiver, selector, values };
    }
    return receiver;
  }

  /** AppleScript reads its own words as itself, unless they stand between bars. */
  #isSelectorPart(): boolean {
    const { kind, value } = this.#next;
    return kind === "name" || (kind === "word" && !RESERVED.has(value.toLowerCase()));
  }

  #isNewVariable(): boolean {
    return this.#next.kind === "word" && this.tokens[this.#position + 1]?.value.toLowerCase() === "to";
  }

  #variable(): Expression {
    if (this.#isInQlab && this.#next.value.toLowerCase() in PROPERTY_TERMS) {
      return { kind: "property", name: this.#takeAny().value.toLowerCase(), owner: null };
    }
    return { kind: "variable", name: this.#newName() };
  }

  /** A word that is free to be a name here. */
  #newName(): string {
    const { kind, value } = this.#next;
    const name = value.toLowerCase();
    if (kind !== "word" || RESERVED.has(name)) this.#fail(`Expected variable name but found “${value}”.`);
    if (this.#isInQlab && name in PROPERTY_TERMS) this.#fail(`Inside of QLab ${name} is a word of QLab.`);
    this.#position += 1;
    return name;
  }

  #text(): string {
    if (this.#next.kind !== "text") this.#fail("Expected a text.");
    return this.#takeAny().value;
  }

  get #next(): Token {
    return this.tokens[this.#position] as Token;
  }

  #takeAny(): Token {
    const token = this.#next;
    this.#position += 1;
    return token;
  }

  #words(length: number): string | null {
    const tokens = this.tokens.slice(this.#position, this.#position + length);
    if (tokens.length < length || tokens.some(({ kind }) => kind !== "word")) return null;
    return tokens.map(({ value }) => value.toLowerCase()).join(" ");
  }

  #sees(words: string): boolean {
    return words.split(" ").every((word, index) => {
      const token = this.tokens[this.#position + index];
      return (token?.kind === "word" || token?.kind === "symbol") && token.value.toLowerCase() === word;
    });
  }

  #take(words: string): boolean {
    const isThere = this.#sees(words);
    if (isThere) this.#position += words.split(" ").length;
    return isThere;
  }

  #expect(words: string): void {
    if (!this.#take(words)) this.#fail(`Expected “${words}” but found “${this.#next.value}”.`);
  }

  #skipLines(): void {
    while (this.#next.kind === "line") this.#position += 1;
  }

  #endLine(): void {
    if (this.#next.kind !== "line") this.#fail(`Expected end of line but found “${this.#next.value}”.`);
    this.#position += 1;
  }

  #fail(message: string): never {
    throw new ScriptSyntaxError(message, this.#next);
  }
}

function operation(operator: Operator, left: Expression, right: Expression): Expression {
  return { kind: "operation", operator, left, right };
}

/*
 * Turns tokens into expression trees by recursive descent. Each level of precedence has a method
 * that first reads an operand from the next tighter level and then looks for its own operators,
 * from expression for `or` down to unary, term and primary. The methods share the reading position
 * inherited from TokenReader and leave it behind what they have read. Whether a word is a term of
 * the dictionary or a variable depends on isInQlab, so that must be right before an expression is
 * read.
 */
import { CONSTANT_TERMS, ELEMENT_TERMS, PROPERTY_TERMS, QLAB_BUNDLE_ID, RAW_TEXT } from "../dictionary";
import { COERCIONS, type Expression, type Operator } from "./syntax";
import { TokenReader } from "./token-reader";

/** Reserved words of AppleScript, which can't be names of variables. */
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

/**
 * The first match wins, so a longer phrase must stand before its own beginning. If `is` came
 * first, `x is not in y` would stop at `not`, which can't begin an operand here. A third entry of
 * true wraps the comparison in a `not`.
 */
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

/** Operators from low to high precedence. Comparisons are between `and` and `&`. */
const ARITHMETIC: readonly (readonly Operator[])[] = [["&"], ["+", "-"], ["*", "/", "div", "mod"]];

/** Parses expressions. */
export class ExpressionParser extends TokenReader {
  /** True inside a `tell` to QLab, where the terms of its dictionary are available. */
  protected isInQlab = false;

  /** Reads a word that can be a new name here. */
  protected newName(): string {
    // Names are kept in lower case, so `Total` and `total` are the same variable. The position
    // moves only after both checks.
    const { kind, value } = this.next;
    const name = value.toLowerCase();
    if (kind !== "word" || RESERVED.has(name)) this.fail(`Expected variable name but found “${value}”.`);
    if (this.isInQlab && name in PROPERTY_TERMS) this.fail(`Inside of QLab ${name} is a word of QLab.`);
    this.position += 1;
    return name;
  }

  protected isNewVariable(): boolean {
    // Only looks ahead and consumes nothing: true if the next token is a word and `to` follows
    // directly.
    return this.next.kind === "word" && this.tokens[this.position + 1]?.value.toLowerCase() === "to";
  }

  protected variable(): Expression {
    // Inside of QLab a property wins over a variable of the same name. The owner null makes the
    // evaluator use the target of the `tell`.
    if (this.isInQlab && this.next.value.toLowerCase() in PROPERTY_TERMS) {
      return { kind: "property", name: this.takeAny().value.toLowerCase(), owner: null };
    }
    return { kind: "variable", name: this.newName() };
  }

  protected expression(): Expression {
    let left = this.conjunction();
    // The loop groups from the left: `a or b or c` becomes (a or b) or c. Because each side is a
    // whole conjunction, `a or b and c` becomes a or (b and c).
    while (this.take("or")) left = operation("or", left, this.conjunction());
    return left;
  }

  protected conjunction(): Expression {
    let left = this.negation();
    while (this.take("and")) left = operation("and", left, this.negation());
    return left;
  }

  protected negation(): Expression {
    // Binds tighter than `and` but looser than comparisons: `not a = b and c` becomes (not (a =
    // b)) and c.
    return this.take("not") ? { kind: "not", value: this.negation() } : this.comparison();
  }

  protected comparison(): Expression {
    const left = this.coercion();
    for (const [words, operator, isNegated] of COMPARISONS) {
      // At most one comparison is read, as there is no loop around it. In `a = b = c` the second
      // sign is left for the caller, and parentheses are needed to go on.
      if (!this.take(words)) continue;
      const compared = operation(operator, left, this.coercion());
      return isNegated ? { kind: "not", value: compared } : compared;
    }
    return left;
  }

  protected coercion(): Expression {
    // `as` applies to the whole arithmetic expression before it: `a & b as list` converts the
    // joined value, not b alone. Several conversions in a row are applied from left to right.
    let value = this.arithmetic(0);
    while (this.take("as")) {
      const type = COERCIONS.find((name) => this.take(name));
      if (!type) this.fail("Expected class name.");
      if (type === "text" && this.isInQlab) this.fail("Inside of QLab `text` is the words of a Text cue.");
      if (type === "string" && !this.isInQlab) this.fail("Outside of QLab say `as text`.");
      value = { kind: "coercion", value, type };
    }
    return value;
  }

  protected arithmetic(level: number): Expression {
    // The level is an index into ARITHMETIC, and past its last row the operands themselves are
    // read. In 1 + 2 * 3 the row of `+` reads 1 and asks the next row for its right side, which
    // takes 2 * 3 as a whole.
    const operators = ARITHMETIC[level];
    if (!operators) return this.unary();
    let left = this.arithmetic(level + 1);
    for (;;) {
      const operator = operators.find((words) => this.take(words));
      if (!operator) return left;
      // The new operation becomes the left side of the next one: 10 - 4 - 3 is (10 - 4) - 3 = 3.
      left = operation(operator, left, this.arithmetic(level + 1));
    }
  }

  protected unary(): Expression {
    // These prefixes take a single operand, not a whole expression: `count of x + 1` is (count of
    // x) + 1. Likewise a shell command put together with `&` needs parentheses, or only its first
    // piece is the command.
    if (this.take("-")) return { kind: "negative", value: this.unary() };
    if (this.take("do shell script")) return { kind: "shell", command: this.unary() };
    if (this.take("run script")) {
      const source = this.unary();
      this.expect("with parameters");
      return { kind: "runScript", source, values: this.unary() };
    }
    if (this.take("count of")) return { kind: "count", of: this.unary() };
    if (this.take("contents of")) return { kind: "contents", of: this.unary() };
    // Must be tried before `character`, which would match the first word of this phrase.
    if (this.take("character id")) return { kind: "characterId", codes: this.unary() };
    if (this.take("item")) {
      const position = this.unary();
      this.expect("of");
      return { kind: "item", position, list: this.unary() };
    }
    if (this.take("last item of")) {
      // The evaluator's item method takes -1 as the last position.
      return { kind: "item", position: { kind: "literal", value: -1 }, list: this.unary() };
    }
    if (this.take("character")) {
      const position = this.unary();
      this.expect("of");
      return { kind: "character", position, text: this.unary() };
    }
    // Terms of the dictionary are tried before primary, so inside of QLab they win over other
    // readings of the same words.
    const term = this.term();
    return term ?? this.messages(this.primary());
  }

  /** Reads the longest matching term of QLab's dictionary. */
  protected term(): Expression | null {
    // Called only once the term itself has been consumed. Through unary it nests to the right: in
    // `a of b of c` the owner of a is b, and the owner of b is c. Without `of` the owner is null.
    const owner = () => (this.take("of") ? this.unary() : null);
    // Raw terms are handled before the check of isInQlab, so they also work outside a `tell`.
    if (this.next.kind === "raw") {
      if (this.next.value !== RAW_TEXT) this.fail(`Nothing is known of «class ${this.next.value}».`);
      this.position += 1;
      return { kind: "property", name: RAW_TEXT, owner: owner() };
    }
    if (!this.isInQlab || this.next.kind !== "word") return null;
    // Tries five words first and then fewer, so a term isn't cut short where a shorter one begins
    // with the same words. Nothing is consumed until a length matches.
    for (let length = 5; length > 0; length -= 1) {
      const name = this.words(length);
      if (name === null) continue;
      const isPlural = name in ELEMENT_TERMS;
      const isSingular = Object.values(ELEMENT_TERMS).includes(name);
      if (!isPlural && !isSingular && !(name in PROPERTY_TERMS) && !CONSTANT_TERMS.includes(name)) continue;
      this.position += length;
      if (isPlural) {
        // The fields are evaluated in the order they are written, and this order is the grammar:
        // first `of` and the owner, then `whose`. If the owner is itself plural, it reads the
        // condition first.
        return { kind: "element", name, by: "every", key: null, owner: owner(), whose: this.filter() };
      }
      if (isSingular) {
        this.expect("id");
        // An element in the singular is always chosen by id, so the key is required and there is
        // no filter.
        const key = this.unary();
        return { kind: "element", name, by: "id", key, owner: owner(), whose: [] };
      }
      if (CONSTANT_TERMS.includes(name)) return { kind: "constant", name };
      return { kind: "property", name, owner: owner() };
    }
    return null;
  }

  protected filter(): Extract<Expression, { kind: "element" }>["whose"] {
    if (!this.take("whose")) return [];
    const conditions = [];
    do {
      const property = this.term();
      if (property?.kind !== "property") this.fail("Expected a property of the elements.");
      this.expect("is");
      const isNot = this.take("not");
      // The value is a single operand, which leaves the next `and` to this loop. Every `and` after
      // a condition therefore starts another condition. To combine the filtered elements with
      // something else, put them in parentheses.
      conditions.push({ name: property.name, isNot, value: this.unary() });
    } while (this.take("and"));
    return conditions;
  }

  protected primary(): Expression {
    const { kind, value } = this.next;
    if (kind === "text" || kind === "number") {
      this.position += 1;
      return { kind: "literal", value: kind === "text" ? value : Number(value) };
    }
    if (this.take("true")) return { kind: "literal", value: true };
    if (this.take("false")) return { kind: "literal", value: false };
    if (this.take("missing value")) return { kind: "literal", value: null };
    if (this.take("(")) {
      // Parentheses start again at the lowest precedence.
      const inner = this.expression();
      this.expect(")");
      return inner;
    }
    if (this.take("{")) return this.listOrRecord();
    if (this.take("application id")) {
      const id = this.text();
      if (id !== QLAB_BUNDLE_ID) this.fail(`There is no application ${id}.`);
      return { kind: "application", id };
    }
    if (this.take("current application")) {
      this.expect("'s");
      if (this.next.kind !== "word") this.fail("Expected a class of a framework.");
      if (this.isInQlab) this.fail("Inside of QLab the words of Foundation may mean something else.");
      // The name keeps its capitals, because classes are looked up by their exact name. A
      // following `'s` with a method is read by messages.
      return { kind: "foundationClass", name: this.takeAny().value };
    }
    // `my` is allowed before a variable too, but only a call inside of QLab requires it.
    const isOwn = this.take("my");
    const name = this.newName();
    if (!this.take("(")) return { kind: "variable", name };
    if (this.isInQlab && !isOwn) this.fail(`Inside of QLab the handler needs “my” before ${name}.`);
    return { kind: "call", name, values: this.values(")") };
  }

  protected listOrRecord(): Expression {
    // The first entry decides between list and record. `{}` has no label and becomes an empty
    // list.
    const isRecord = this.labelLength() > 0;
    if (!isRecord) return { kind: "list", items: this.values("}") };
    const fields: [string, Expression][] = [];
    do {
      const length = this.labelLength();
      const label = this.next.kind === "raw" ? this.next.value : (this.words(length) ?? "");
      // A label must be a raw term or, inside of QLab, a property of the dictionary.
      if (this.next.kind !== "raw" && (!this.isInQlab || !(label in PROPERTY_TERMS)))
        this.fail(`Outside of QLab ${label} is another word.`);
      // Skips the words of the label and the colon after them.
      this.position += length + 1;
      fields.push([label, this.expression()]);
    } while (this.take(","));
    this.expect("}");
    return { kind: "record", fields };
  }

  /** Number of words before a colon, or 0 if there is none. A raw term counts as one word. */
  protected labelLength(): number {
    let length = 0;
    if (this.next.kind === "raw") length = 1;
    else while (this.tokens[this.position + length]?.kind === "word") length += 1;
    // Only looks ahead. For `a b: 1` the result is 2, for `a, b` it is 0, because the token after
    // the words is a comma.
    return this.tokens[this.position + length]?.value === ":" ? length : 0;
  }

  /**
   * The opening sign is already consumed, and the closing one is consumed here. With nothing
   * between them the result is empty. After a comma another value must follow.
   */
  protected values(end: string): Expression[] {
    const values: Expression[] = [];
    while (!this.take(end)) {
      if (values.length > 0) this.expect(",");
      values.push(this.expression());
    }
    return values;
  }

  /** Parses calls of Foundation methods: x's doThis:a withThat:b, or x's doThis(). */
  protected messages(first: Expression): Expression {
    let receiver = first;
    while (this.take("'s")) {
      if (this.isInQlab) this.fail("Inside of QLab the words of Foundation may mean something else.");
      let selector = "";
      const values: Expression[] = [];
      // A part of a selector is recognised by the colon behind it. For `doThis:a withThat:b` the
      // selector grows to "doThis:withThat:" and the values are a and b. An argument reads as far
      // as it can, so a `'s` after it belongs to the argument, not to the result of this call.
      while (this.tokens[this.position + 1]?.value === ":" && this.isSelectorPart()) {
        selector += `${this.takeAny().value}:`;
        this.expect(":");
        values.push(this.expression());
      }
      if (selector === "") {
        if (!this.isSelectorPart()) this.fail("Expected a method of Foundation.");
        // A method without arguments has no colon in its selector but needs the empty parentheses.
        selector = this.takeAny().value;
        this.expect("(");
        this.expect(")");
      }
      // The result becomes the receiver of the next `'s`, so a chain of calls runs from left to
      // right.
      receiver = { kind: "message", receiver, selector, values };
    }
    return receiver;
  }

  /** AppleScript doesn't accept its reserved words as part of a selector, unless they are between bars. */
  protected isSelectorPart(): boolean {
    const { kind, value } = this.next;
    // A word between bars arrives with the kind "name" and may be a reserved one. `count` and
    // `length` can be called only in that form.
    return kind === "name" || (kind === "word" && !RESERVED.has(value.toLowerCase()));
  }
}

function operation(operator: Operator, left: Expression, right: Expression): Expression {
  return { kind: "operation", operator, left, right };
}

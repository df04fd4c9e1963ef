/*
 * Computes the value of a parsed expression tree. Control starts in evaluate, which switches on
 * the kind of node and comes back for the parts through value, so a part without a result stops
 * the script. Reads of properties and elements go through get, which reports an event and then has
 * reach walk the chain of owners. Handler calls and nested scripts are left to a subclass through
 * two abstract methods. The scope is handed down unchanged through each call, while the globals
 * and the model are shared by the whole instance.
 */
import { QlabObjects } from "../qlab-objects";
import { ScriptError } from "../script-error";
import type { QlabModel } from "../workspace-model";
import { callClass, callObject } from "./foundation";
import type { Expression, Operator, Script } from "./syntax";
import {
  areEqual,
  coerce,
  contains,
  describe,
  LoopItem,
  ScriptConstant,
  ScriptRecord,
  type ScriptValue,
} from "./values";

export type Scope = {
  /**
   * Looked up before the globals, so a local name hides a global one.
   */
  readonly variables: Map<string, ScriptValue>;
  /** Object of the innermost `tell`. */
  readonly target: ScriptValue;
  /**
   * Used by the operators in operation. Conditions after `whose` don't look at it.
   */
  readonly isCaseConsidered: boolean;
};

/**
 * Compared with the script's command character by character. Any other command ends with error
 * 127, and no process is started for this one either.
 */
const DATE_COMMAND = "/bin/date -u +%Y-%m-%dT%H:%M:%S.000Z";

/** Evaluates the expressions of a script. */
export abstract class Evaluator {
  protected readonly globals = new Map<string, ScriptValue>();
  /**
   * Built on the same model whose consent, running state and event count are used in event.
   */
  protected readonly qlab: QlabObjects;

  constructor(
    readonly script: Script,
    readonly model: QlabModel,
  ) {
    this.qlab = new QlabObjects(model);
  }

  /** Calls one of the script's own handlers. */
  protected abstract call(name: string, values: readonly ScriptValue[]): ScriptValue;

  /** Compiles and runs a text as a script. */
  protected abstract runScript(source: string, values: ScriptValue): ScriptValue;

  /** Evaluates an expression that must have a result. Commands may have none. */
  protected value(expression: Expression, scope: Scope): ScriptValue {
    // Only undefined means that there is no result. Null is the script's `missing value` and
    // passes.
    const value = this.evaluate(expression, scope);
    if (value === undefined) throw new ScriptError("The expression gave no result.", -2753);
    return value;
  }

  protected truth(expression: Expression, scope: Scope): boolean {
    // Nothing is converted here: 1 or the text "true" is an error, not a true condition.
    const value = this.value(expression, scope);
    if (typeof value !== "boolean")
      throw new ScriptError(`Can’t make ${describe(value)} into type boolean.`, -1700);
    return value;
  }

  protected evaluate(expression: Expression, scope: Scope): ScriptValue {
    switch (expression.kind) {
      case "literal":
        return expression.value;
      case "constant":
        return new ScriptConstant(expression.name);
      case "variable": {
        const { variables } = scope;
        // This picks the map that holds the name, not yet the value. Testing with `has` keeps a
        // variable that holds `missing value` defined.
        const value = variables.has(expression.name) ? variables : this.globals;
        if (!value.has(expression.name)) {
          throw new ScriptError(`The variable ${expression.name} is not defined.`, -2753);
        }
        return value.get(expression.name);
      }
      case "list":
        return this.values(expression.items, scope);
      case "record": {
        // All values are computed first, in the order of the fields, and then paired with the
        // labels by index. If a label occurs twice, the later value stays.
        const values = this.values(
          expression.fields.map(([, value]) => value),
          scope,
        );
        return new ScriptRecord(
          Object.fromEntries(expression.fields.map(([name], at) => [name, values[at]])),
        );
      }
      case "property":
      case "element":
        return this.get(expression, scope);
      case "item":
        return this.item(this.value(expression.list, scope), this.value(expression.position, scope));
      case "character": {
        const text = this.value(expression.text, scope);
        // Spreading splits by code points, so an emoji is one character here, although it takes
        // two places in a JavaScript string. A number is read as its digits: character 1 of 42 is
        // "4".
        return this.item([...String(text)], this.value(expression.position, scope));
      }
      case "characterId": {
        // Each code becomes one argument, so {72, 105} gives "Hi".
        const codes = coerce(this.value(expression.codes, scope), "list") as number[];
        return String.fromCodePoint(...codes);
      }
      case "count": {
        const whole = this.value(expression.of, scope);
        // Counts code points, in step with `character`: a letter and an emoji give 2, where the
        // JavaScript length would be 3.
        if (typeof whole === "string") return [...whole].length;
        if (Array.isArray(whole)) return whole.length;
        throw new ScriptError(`Can’t count ${describe(whole)}.`, -1700);
      }
      case "contents": {
        const item = this.value(expression.of, scope);
        // A LoopItem is a wrapper that has to be opened to get at its value. Other values are
        // returned as they are.
        return item instanceof LoopItem ? item.contents : item;
      }
      case "application":
        return this.qlab.application;
      case "call":
        return this.call(expression.name, this.values(expression.values, scope));
      case "foundationClass":
        throw new ScriptError(`Can’t use the class ${expression.name} as a value here.`, -1700);
      case "message": {
        const { receiver, selector } = expression;
        // The arguments are evaluated before the receiver, so their errors and events come first.
        const values = this.values(expression.values, scope);
        // A class name has no value of its own, and evaluating it would throw. It must therefore
        // be recognised by its kind before the receiver is evaluated.
        if (receiver.kind !== "foundationClass") {
          return callObject(this.value(receiver, scope), selector, values);
        }
        const { frameworks } = this.script;
        // The running state is read at the moment of the call. This path doesn't pass through
        // event, so it counts no event and needs no consent.
        return callClass(receiver.name, selector, values, {
          frameworks,
          isQlabRunning: this.model.isRunning,
        });
      }
      case "shell": {
        const command = this.value(expression.command, scope);
        if (!this.script.hasScriptingAdditions) throw new ScriptError("Expected end of line.", -2741);
        if (command !== DATE_COMMAND) throw new ScriptError(`No such command here: ${command}`, 127);
        // The command prints zeros for the milliseconds, so 12:30:05.678Z becomes 12:30:05.000Z.
        return new Date().toISOString().replace(/\.\d+Z$/, ".000Z");
      }
      case "runScript":
        return this.runScript(
          String(this.value(expression.source, scope)),
          this.value(expression.values, scope),
        );
      case "not":
        return !this.truth(expression.value, scope);
      case "negative":
        return -Number(this.value(expression.value, scope));
      case "coercion":
        return coerce(this.value(expression.value, scope), expression.type);
      case "operation":
        return this.operation(expression, scope);
    }
  }

  protected values(expressions: readonly Expression[], scope: Scope): ScriptValue[] {
    const values: ScriptValue[] = [];
    for (const expression of expressions) values.push(this.value(expression, scope));
    return values;
  }

  protected item(list: ScriptValue, position: ScriptValue): ScriptValue {
    if (!Array.isArray(list)) throw new ScriptError(`Can’t get an item of ${describe(list)}.`, -1728);
    // Positions count from 1 and `at` from 0, so item 1 is at(0). Position -1 is passed on
    // unchanged and gives the last item.
    const item = list.at(position === -1 ? -1 : Number(position) - 1);
    // Position 0 needs its own check, because it turns into at(-1) and would quietly give the last
    // item. An empty list or a position past the end gives undefined. An item that is `missing
    // value` is null and is returned.
    if (item === undefined || position === 0) throw new ScriptError(`Can’t get item ${position}.`, -1728);
    return item;
  }

  protected operation(
    { operator, left, right }: { operator: Operator; left: Expression; right: Expression },
    scope: Scope,
  ): ScriptValue {
    // `and` and `or` come before both sides are evaluated, so the right side is left alone when
    // the left one decides. A script can thus guard a read that would fail.
    if (operator === "and") return this.truth(left, scope) && this.truth(right, scope);
    if (operator === "or") return this.truth(left, scope) || this.truth(right, scope);
    const one = this.value(left, scope);
    const other = this.value(right, scope);
    const { isCaseConsidered } = scope;
    switch (operator) {
      case "=":
        return areEqual(one, other, isCaseConsidered);
      case "≠":
        return !areEqual(one, other, isCaseConsidered);
      case "contains":
        return contains(one, other, isCaseConsidered);
      case "is in":
        // The sides are swapped: "a" is in "abc" asks whether "abc" contains "a".
        return contains(other, one, isCaseConsidered);
      case "starts with":
        return String(one).startsWith(String(other));
      case "&":
        // Both sides must be of the same kind. "a" & 1 is an error instead of a conversion.
        if (typeof one === "string" && typeof other === "string") return one + other;
        if (Array.isArray(one) && Array.isArray(other)) return [...one, ...other];
        if (one instanceof ScriptRecord && other instanceof ScriptRecord) {
          // The left record is spread last and wins: {a:1} & {a:2, b:3} gives a = 1 and b = 3.
          return new ScriptRecord({ ...other.fields, ...one.fields });
        }
        throw new ScriptError(`Can’t join ${describe(one)} and ${describe(other)} safely.`, -1700);
    }
    // The remaining operators, ordering included, work on numbers only. The message names the left
    // operand if that is the wrong one, otherwise the right.
    if (typeof one !== "number" || typeof other !== "number") {
      throw new ScriptError(
        `Can’t make ${describe(typeof one === "number" ? other : one)} into type number.`,
        -1700,
      );
    }
    return calculate(operator, one, other);
  }

  /**
   * Reads a property with a single Apple Event, however long the chain of owners is. Fields of a record need no event.
   */
  protected get(expression: Expression, scope: Scope): ScriptValue {
    if (expression.kind === "property" && expression.owner) {
      const { owner } = expression;
      // Only a plain variable is evaluated ahead of time, because looking it up has no effect. If
      // it holds no record, reach looks it up again.
      const holder = owner.kind === "variable" ? this.value(owner, scope) : null;
      if (holder instanceof ScriptRecord) return fieldOf(holder, expression.name);
    }
    // The event comes before reach, so a refusal stops the read before any object is touched. Keys
    // and conditions inside the expression may send events of their own.
    this.event(
      `get ${expression.kind === "property" || expression.kind === "element" ? expression.name : ""}`,
    );
    return this.qlab.answer(this.reach(expression, scope));
  }

  /**
   * Resolves a chain from its far end: for `a of b of c` it finds c, then b in c, then a in b. A
   * link without an owner belongs to the target of the `tell`. Anything but a property or element
   * ends the chain and is evaluated normally. No event is sent for the links themselves.
   */
  protected reach(expression: Expression, scope: Scope): ScriptValue {
    if (expression.kind !== "property" && expression.kind !== "element") return this.value(expression, scope);
    const owner = expression.owner ? this.reach(expression.owner, scope) : scope.target;
    if (expression.kind === "element") {
      const id = expression.key ? this.value(expression.key, scope) : null;
      const elements = this.qlab.elements(owner, expression.name, id);
      if (expression.whose.length === 0 || !Array.isArray(elements)) return elements;
      if (!this.model.hasFilters) throw new ScriptError("Can’t get the cues of a condition.", -1728);
      return expression.whose.reduce((found, { name, isNot, value }) => {
        // The wanted value is computed once for each condition, not for each item. Each condition
        // narrows what the previous one left, so they are joined by "and".
        const wanted = this.value(value, scope);
        // `!== isNot` turns the result round for `is not`: an equal item gives true !== true,
        // which is false, and is dropped.
        return found.filter((item) => areEqual(this.qlab.property(item, name), wanted, false) !== isNot);
      }, elements);
    }
    if (owner instanceof ScriptRecord) return fieldOf(owner, expression.name);
    // A plural reads the property of each object at once.
    if (expression.owner && isPlural(expression.owner) && Array.isArray(owner)) {
      return owner.map((item) => this.qlab.property(item, expression.name));
    }
    return this.qlab.property(owner, expression.name);
  }

  /**
   * Counts and reports the event before it can be refused, so refused events are in the count too.
   * Consent is checked first: without consent the error is -1743 even if QLab isn't running.
   */
  protected event(name: string): void {
    this.model.eventCount += 1;
    this.model.onEvent(name);
    if (this.model.consent !== "granted") {
      throw new ScriptError("Not authorized to send Apple events to QLab.", -1743);
    }
    if (!this.model.isRunning) throw new ScriptError("Application isn’t running.", -600);
  }
}

/** Whether an expression refers to several cues, or to a property of each of them. */
export function isPlural(expression: Expression): boolean {
  // A property stays plural when its owner is, at any depth. An element chosen by id is single,
  // whatever its owner. The expression decides, not the value, so a single property that holds a
  // list isn't taken for several objects.
  if (expression.kind === "element") return expression.by === "every";
  return expression.kind === "property" && expression.owner !== null && isPlural(expression.owner);
}

function fieldOf({ fields }: ScriptRecord, name: string): ScriptValue {
  // Only the record's own labels count. Plain indexing would also find names that every JavaScript
  // object inherits, such as toString.
  if (!Object.hasOwn(fields, name)) throw new ScriptError(`Can’t get ${name} of a record.`, -1728);
  return fields[name];
}

function calculate(operator: Operator, one: number, other: number): number | boolean {
  switch (operator) {
    case "<":
      return one < other;
    case "≤":
      return one <= other;
    case ">":
      return one > other;
    case "≥":
      return one >= other;
    case "+":
      return one + other;
    case "-":
      return one - other;
    case "*":
      return one * other;
    case "/":
      return one / other;
    case "div":
      // Rounds toward zero: -7 div 2 is -3, where rounding down would give -4.
      return Math.trunc(one / other);
    case "mod":
      // The result takes the sign of the left number: -7 mod 2 is -1.
      return one % other;
    default:
      // The operators on equality, containment, joining and logic have already returned in
      // operation, so they don't get here.
      throw new Error(`No arithmetic: ${operator}`);
  }
}

/*
 * Executes a parsed script on a model of QLab's workspaces. `run` fills the globals from the
 * script's properties and calls the run handler. A handler's body goes through `#block`, which
 * passes each statement to `#statement`; compound statements come back to `#block` with their own
 * bodies. Expressions are left to the inherited evaluator, and changes of cues go to `this.qlab`.
 * `return` and `exit repeat` travel upwards as `Leave` values, while errors are thrown.
 */
import { ScriptError } from "../script-error";
import { ModelWorkspace, type QlabModel } from "../workspace-model";
import { Evaluator, isPlural, type Scope } from "./evaluator";
import { parseScript } from "./parser";
import type { Block, Expression, Script, SourceRange, Statement } from "./syntax";
import { coerce, describe, LoopItem, type ScriptValue } from "./values";

/** Why a block ended early. */
type Leave = { readonly kind: "return"; readonly value: ScriptValue } | { readonly kind: "exitRepeat" };

/** Runs a script, statement by statement. */
export class Interpreter extends Evaluator {
  /** Statement that caused the last error. */
  failedAt: SourceRange = { start: 0, end: 0 };
  /**
   * The error whose position is already in `failedAt`. It is compared by identity: if a `set`
   * inside an `if` fails, the `set` is saved first, and the `if` then sees the same object and
   * leaves the position alone.
   */
  #lastError: unknown;

  constructor(
    script: Script,
    model: QlabModel,
    readonly signal?: AbortSignal,
  ) {
    super(script, model);
  }

  /** Returns the result of the run handler as text. */
  run(argumentsOfRun: readonly string[]): string {
    // The globals serve as the variables of this scope. As each property is stored before the next
    // is evaluated, a property can use those declared above it.
    const scope = { variables: this.globals, target: null, isCaseConsidered: false };
    for (const [name, value] of this.script.properties) this.globals.set(name, this.value(value, scope));
    // The outer array is the list of parameters, the inner one the single value for `argv`:
    // arguments "a" and "b" become [["a", "b"]], which counts as one value. The inner copy also
    // keeps a script from appending to the caller's array.
    const result = this.call("run", [[...argumentsOfRun]]);
    // A handler that ends without `return` gives empty text. A list can't become text, so
    // returning one throws.
    return result === undefined ? "" : (coerce(result, "text") as string);
  }

  /**
   * Uses a separate interpreter, which has its own globals and its own `failedAt`. `values` stays
   * one argument, whatever it contains, so the inner run handler must have exactly one parameter.
   */
  protected runScript(source: string, values: ScriptValue): ScriptValue {
    return new Interpreter(parseScript(source), this.model, this.signal).call("run", [values]);
  }

  /**
   * Every call starts with fresh variables, no `tell` target and case ignored, whatever block the
   * caller is in. The count is checked before names and values are paired by position, since a
   * missing value would otherwise become undefined unnoticed.
   */
  protected call(name: string, values: readonly ScriptValue[]): ScriptValue {
    const handler = this.script.handlers.get(name);
    if (!handler) throw new ScriptError(`«script» doesn’t understand the “${name}” message.`, -1708);
    if (handler.parameters.length !== values.length) {
      throw new ScriptError(`The handler ${name} takes ${handler.parameters.length} values.`, -1721);
    }
    const variables = new Map(handler.parameters.map((parameter, index) => [parameter, values[index]]));
    const leave = this.#block(handler.body, { variables, target: null, isCaseConsidered: false });
    return leave?.kind === "return" ? leave.value : undefined;
  }

  /**
   * Stops at the first statement that gives a `Leave` and hands it on unchanged, skipping the
   * rest. Undefined means that the end was reached, as it is at once for an empty block.
   */
  #block(block: Block, scope: Scope): Leave | undefined {
    for (const statement of block) {
      let leave: Leave | undefined;
      try {
        leave = this.#statement(statement, scope);
      } catch (error) {
        // The error passes through the enclosing statements, so only the innermost one is saved.
        if (error !== this.#lastError) this.failedAt = statement;
        this.#lastError = error;
        throw error;
      }
      if (leave) return leave;
    }
    return undefined;
  }

  #statement(statement: Statement, scope: Scope): Leave | undefined {
    // Checked before each statement, including those in loops and handlers, so a long script stops
    // soon after the abort.
    this.signal?.throwIfAborted();
    switch (statement.kind) {
      case "set":
        // The value is evaluated before `#set` looks up the owner of the target.
        this.#set(statement.target, this.value(statement.value, scope), scope);
        return;
      case "append": {
        const list = this.value(statement.list, scope);
        if (!Array.isArray(list)) throw new ScriptError(`Can’t set the end of ${describe(list)}.`, -10006);
        // Nothing is written back to the variable, so this relies on `value` giving the array that
        // the variable holds instead of a copy.
        list.push(this.value(statement.value, scope));
        return;
      }
      case "expression":
        this.evaluate(statement.value, scope);
        return;
      case "return":
        return {
          kind: "return",
          value: statement.value ? this.value(statement.value, scope) : undefined,
        };
      case "exitRepeat":
        return { kind: "exitRepeat" };
      case "error": {
        // The number is evaluated before the message. Without one in the script, the error gets
        // −2700.
        const number = statement.number ? this.value(statement.number, scope) : -2700;
        throw new ScriptError(String(this.value(statement.message, scope)), Number(number));
      }
      case "if":
        for (const { condition, body } of statement.branches) {
          if (this.truth(condition, scope)) return this.#block(body, scope);
        }
        return this.#block(statement.otherwise, scope);
      case "repeatIn":
      case "repeatTo":
        return this.#repeat(statement, scope);
      case "try":
        return this.#try(statement, scope);
      case "tell":
        // The copied scope still shares the map of variables: what is set inside remains after
        // `end tell`, while the target applies to this body only. The target itself is evaluated
        // in the outer scope.
        return this.#block(statement.body, { ...scope, target: this.value(statement.target, scope) });
      case "consideringCase":
        return this.#block(statement.body, { ...scope, isCaseConsidered: true });
      case "make":
        this.event("make");
        this.qlab.make(scope.target, this.value(statement.type, scope));
        // Reached only if `make` didn't throw.
        this.model.onMade();
        return;
      case "move":
        this.event("move");
        // Both the cue and its destination are looked up before anything moves, so positions in
        // either refer to the old order.
        this.qlab.move(this.#cueInParent(statement.cue, scope), {
          where: statement.to.where,
          of: this.reach(statement.to.of, scope),
        });
        return;
      case "delete":
        this.event("delete");
        this.qlab.delete(this.#cueInParent(statement.cue, scope));
        return;
      case "collapse":
        this.event("collapse");
        this.qlab.collapse(this.reach(statement.cue, scope));
        return;
    }
  }

  /**
   * Returns a cue to be moved or deleted. Rejects one without its parent, because all scripts that are known to work
   * with QLab name the parent of a nested cue.
   */
  #cueInParent(cue: Expression, scope: Scope): ScriptValue {
    // Only the way the cue is written counts. An element whose owner turns out to be the workspace
    // is rejected; an element without an owner, or a variable that holds a cue, passes.
    const container = cue.kind === "element" && cue.owner ? this.reach(cue.owner, scope) : null;
    if (container instanceof ModelWorkspace) throw new ScriptError("Can’t do that to a cue.", -10000);
    return this.reach(cue, scope);
  }

  #repeat(statement: Extract<Statement, { kind: "repeatIn" | "repeatTo" }>, scope: Scope): Leave | undefined {
    let items: ScriptValue[];
    if (statement.kind === "repeatIn") {
      const list = this.value(statement.list, scope);
      if (!Array.isArray(list)) throw new ScriptError(`Can’t repeat over ${describe(list)}.`, -1700);
      // `areEqual` rejects a `LoopItem`, so a script has to take its contents before comparing.
      // `map` also makes a new array: items appended to the list in the body don't prolong the
      // loop.
      items = list.map((item) => new LoopItem(item));
    } else {
      const from = Number(this.value(statement.from, scope));
      const to = Number(this.value(statement.to, scope));
      // Both bounds are included: from 2 to 4 gives a length of 3 and the items 2, 3 and 4. From 3
      // to 1 gives −1, raised to 0, so the body doesn't run.
      items = Array.from({ length: Math.max(0, to - from + 1) }, (_, index) => from + index);
    }
    for (const item of items) {
      // Set anew in every round, so an assignment in the body doesn't affect the count. The
      // variable keeps its last value after the loop.
      scope.variables.set(statement.variable, item);
      const leave = this.#block(statement.body, scope);
      // `exit repeat` ends here and the statements after the loop go on. A `return` is passed on,
      // to end the handler.
      if (leave?.kind === "exitRepeat") return undefined;
      if (leave) return leave;
    }
    return undefined;
  }

  #try(statement: Extract<Statement, { kind: "try" }>, scope: Scope): Leave | undefined {
    try {
      return this.#block(statement.body, scope);
    } catch (error) {
      // Other errors, such as the usual reason of an abort, aren't for the script to handle and
      // must get past its `try`.
      if (!(error instanceof ScriptError)) throw error;
      if (statement.message) scope.variables.set(statement.message, error.message);
      if (statement.number) scope.variables.set(statement.number, error.number);
      // Runs outside of the `try` above, so an error in the rescue leaves this statement.
      return this.#block(statement.rescue, scope);
    }
  }

  #set(target: Expression, value: ScriptValue, scope: Scope): void {
    // As in AppleScript, the variable of a command without a result is undefined.
    if (value === undefined) throw new ScriptError("The variable is not defined.", -2753);
    if (target.kind === "variable") {
      // A local variable hides a property of the same name. The property is written only if there
      // is no such local; if neither exists, a new local is made.
      const isGlobal = !scope.variables.has(target.name) && this.globals.has(target.name);
      (isGlobal ? this.globals : scope.variables).set(target.name, value);
      return;
    }
    if (target.kind !== "property") throw new ScriptError("Can’t set this.", -10006);
    const owner = target.owner ? this.reach(target.owner, scope) : scope.target;
    this.event(`set ${target.name}`);
    // For a plural owner, the one value is set on each object in turn. Any other owner is wrapped
    // in a list of one, so that the loop serves both cases.
    const owners = target.owner && isPlural(target.owner) && Array.isArray(owner) ? owner : [owner];
    for (const each of owners) this.qlab.setProperty(each, target.name, value);
  }
}

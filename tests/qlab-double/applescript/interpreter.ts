import { ScriptError } from "../script-error";
import { ModelWorkspace, type QlabModel } from "../workspace-model";
import { Evaluator, isPlural, type Scope } from "./evaluator";
import type { Block, Expression, Script, SourceRange, Statement } from "./syntax";
import { coerce, describe, LoopItem, type ScriptValue } from "./values";

/** Why a block ended early. */
type Leave = { readonly kind: "return"; readonly value: ScriptValue } | { readonly kind: "exitRepeat" };

/** Runs a script, statement by statement. */
export class Interpreter extends Evaluator {
  /** Statement that caused the last error. */
  failedAt: SourceRange = { start: 0, end: 0 };
  #lastError: unknown;

  constructor(
    script: Script,
    model: QlabModel,
    readonly signal?: AbortSignal,
  ) {
    super(script, model);
  }

  /** Returns the result of the run handler as text. */
  async run(argumentsOfRun: readonly string[]): Promise<string> {
    const scope = { variables: this.globals, target: null, isCaseConsidered: false };
    for (const [name, value] of this.script.properties)
      this.globals.set(name, await this.value(value, scope));
    const result = await this.call("run", [[...argumentsOfRun]]);
    return result === undefined ? "" : (coerce(result, "text") as string);
  }

  protected async call(name: string, values: readonly ScriptValue[]): Promise<ScriptValue> {
    const handler = this.script.handlers.get(name);
    if (!handler) throw new ScriptError(`«script» doesn’t understand the “${name}” message.`, -1708);
    if (handler.parameters.length !== values.length) {
      throw new ScriptError(`The handler ${name} takes ${handler.parameters.length} values.`, -1721);
    }
    const variables = new Map(handler.parameters.map((parameter, index) => [parameter, values[index]]));
    const leave = await this.#block(handler.body, { variables, target: null, isCaseConsidered: false });
    return leave?.kind === "return" ? leave.value : undefined;
  }

  async #block(block: Block, scope: Scope): Promise<Leave | undefined> {
    for (const statement of block) {
      let leave: Leave | undefined;
      try {
        leave = await this.#statement(statement, scope);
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

  async #statement(statement: Statement, scope: Scope): Promise<Leave | undefined> {
    this.signal?.throwIfAborted();
    switch (statement.kind) {
      case "set":
        await this.#set(statement.target, await this.value(statement.value, scope), scope);
        return;
      case "append": {
        const list = await this.value(statement.list, scope);
        if (!Array.isArray(list)) throw new ScriptError(`Can’t set the end of ${describe(list)}.`, -10006);
        list.push(await this.value(statement.value, scope));
        return;
      }
      case "expression":
        await this.evaluate(statement.value, scope);
        return;
      case "return":
        return {
          kind: "return",
          value: statement.value ? await this.value(statement.value, scope) : undefined,
        };
      case "exitRepeat":
        return { kind: "exitRepeat" };
      case "error": {
        const number = statement.number ? await this.value(statement.number, scope) : -2700;
        throw new ScriptError(String(await this.value(statement.message, scope)), Number(number));
      }
      case "if":
        for (const { condition, body } of statement.branches) {
          if (await this.truth(condition, scope)) return this.#block(body, scope);
        }
        return this.#block(statement.otherwise, scope);
      case "repeatIn":
      case "repeatTo":
        return this.#repeat(statement, scope);
      case "try":
        return this.#try(statement, scope);
      case "tell":
        return this.#block(statement.body, { ...scope, target: await this.value(statement.target, scope) });
      case "consideringCase":
        return this.#block(statement.body, { ...scope, isCaseConsidered: true });
      case "make":
        await this.event("make");
        this.qlab.make(scope.target, await this.value(statement.type, scope));
        this.model.onMade();
        return;
      case "move":
        await this.event("move");
        this.qlab.move(await this.#cueInParent(statement.cue, scope), {
          where: statement.to.where,
          of: await this.reach(statement.to.of, scope),
        });
        return;
      case "delete":
        await this.event("delete");
        this.qlab.delete(await this.#cueInParent(statement.cue, scope));
        return;
    }
  }

  /**
   * Returns a cue to be moved or deleted. Rejects one without its parent, because all scripts that are known to work
   * with QLab name the parent of a nested cue.
   */
  async #cueInParent(cue: Expression, scope: Scope): Promise<ScriptValue> {
    const container = cue.kind === "element" && cue.owner ? await this.reach(cue.owner, scope) : null;
    if (container instanceof ModelWorkspace) throw new ScriptError("Can’t do that to a cue.", -10000);
    return this.reach(cue, scope);
  }

  async #repeat(
    statement: Extract<Statement, { kind: "repeatIn" | "repeatTo" }>,
    scope: Scope,
  ): Promise<Leave | undefined> {
    let items: ScriptValue[];
    if (statement.kind === "repeatIn") {
      const list = await this.value(statement.list, scope);
      if (!Array.isArray(list)) throw new ScriptError(`Can’t repeat over ${describe(list)}.`, -1700);
      items = list.map((item) => new LoopItem(item));
    } else {
      const from = Number(await this.value(statement.from, scope));
      const to = Number(await this.value(statement.to, scope));
      items = Array.from({ length: Math.max(0, to - from + 1) }, (_, index) => from + index);
    }
    for (const item of items) {
      scope.variables.set(statement.variable, item);
      const leave = await this.#block(statement.body, scope);
      if (leave?.kind === "exitRepeat") return undefined;
      if (leave) return leave;
    }
    return undefined;
  }

  async #try(statement: Extract<Statement, { kind: "try" }>, scope: Scope): Promise<Leave | undefined> {
    try {
      return await this.#block(statement.body, scope);
    } catch (error) {
      if (!(error instanceof ScriptError)) throw error;
      if (statement.message) scope.variables.set(statement.message, error.message);
      if (statement.number) scope.variables.set(statement.number, error.number);
      return this.#block(statement.rescue, scope);
    }
  }

  async #set(target: Expression, value: ScriptValue, scope: Scope): Promise<void> {
    // As in AppleScript, the variable of a command without a result is undefined.
    if (value === undefined) throw new ScriptError("The variable is not defined.", -2753);
    if (target.kind === "variable") {
      const isGlobal = !scope.variables.has(target.name) && this.globals.has(target.name);
      (isGlobal ? this.globals : scope.variables).set(target.name, value);
      return;
    }
    if (target.kind !== "property") throw new ScriptError("Can’t set this.", -10006);
    const owner = target.owner ? await this.reach(target.owner, scope) : scope.target;
    await this.event(`set ${target.name}`);
    const owners = target.owner && isPlural(target.owner) && Array.isArray(owner) ? owner : [owner];
    for (const each of owners) this.qlab.setProperty(each, target.name, value);
  }
}

// Syntax tree for the part of AppleScript that the program's scripts use.

/** Position in the source, from 0. `end` is exclusive. */
export type SourceRange = { readonly start: number; readonly end: number };

/**
 * Anything in a script that has a value. `kind` tells the variants apart, and a switch over it
 * gives access to the other fields. Expressions have no position of their own, unlike statements,
 * so a failure while running is located by the statement around it. The nodes are readonly because
 * a loop evaluates the same ones in every round.
 */
export type Expression =
  | { readonly kind: "literal"; readonly value: string | number | boolean | null }
  /** A constant of a dictionary, such as `timeline`. */
  | { readonly kind: "constant"; readonly name: string }
  | { readonly kind: "variable"; readonly name: string }
  | { readonly kind: "list"; readonly items: readonly Expression[] }
  | { readonly kind: "record"; readonly fields: readonly (readonly [string, Expression])[] }
  /** Without an owner, it belongs to the object of the enclosing `tell`. */
  | { readonly kind: "property"; readonly name: string; readonly owner: Expression | null }
  | {
      /**
       * The interpreter's `#cueInParent` reads `owner` to see whether a cue is named within its
       * parent.
       */
      readonly kind: "element";
      readonly name: string;
      readonly by: "every" | "id";
      readonly key: Expression | null;
      readonly owner: Expression | null;
      /** Keeps only the elements that meet all conditions: a property equals, or doesn't equal, a value. */
      readonly whose: readonly {
        readonly name: string;
        readonly isNot: boolean;
        readonly value: Expression;
      }[];
    }
  | { readonly kind: "item"; readonly position: Expression; readonly list: Expression }
  | { readonly kind: "character"; readonly position: Expression; readonly text: Expression }
  | { readonly kind: "characterId"; readonly codes: Expression }
  | { readonly kind: "count"; readonly of: Expression }
  | { readonly kind: "contents"; readonly of: Expression }
  | { readonly kind: "application"; readonly id: string }
  | { readonly kind: "call"; readonly name: string; readonly values: readonly Expression[] }
  | { readonly kind: "foundationClass"; readonly name: string }
  | {
      readonly kind: "message";
      readonly receiver: Expression;
      readonly selector: string;
      readonly values: readonly Expression[];
    }
  | { readonly kind: "shell"; readonly command: Expression }
  | { readonly kind: "runScript"; readonly source: Expression; readonly values: Expression }
  | { readonly kind: "not"; readonly value: Expression }
  | { readonly kind: "negative"; readonly value: Expression }
  | {
      /**
       * Precedence is expressed by nesting alone: `1 + 2 * 3` is a `+` whose right side is the
       * operation `*`.
       */
      readonly kind: "operation";
      readonly operator: Operator;
      readonly left: Expression;
      readonly right: Expression;
    }
  | { readonly kind: "coercion"; readonly value: Expression; readonly type: Coercion };

/**
 * Operators with two sides. The negation of a condition or a number has its own kind of
 * expression.
 */
export type Operator =
  | "or"
  | "and"
  | "="
  | "≠"
  | "<"
  | "≤"
  | ">"
  | "≥"
  | "contains"
  | "starts with"
  | "is in"
  | "&"
  | "+"
  | "-"
  | "*"
  | "/"
  | "div"
  | "mod";

/**
 * A constant array, so that the names exist at run time and the type below follows from them. A
 * name added here also needs a case in `coerce`.
 */
export const COERCIONS = ["text", "string", "integer", "real", "boolean", "list"] as const;
export type Coercion = (typeof COERCIONS)[number];

/**
 * Destination of a `move`. With `end`, `of` is what the cue goes into; with `before` and `after`,
 * it is the neighbour.
 */
export type Place = { readonly where: "end" | "before" | "after"; readonly of: Expression };

/**
 * Each statement includes its position, so the interpreter can store a failed one in `failedAt` as
 * it is. The parser adds the position once the statement has been read to its end.
 */
export type Statement = SourceRange &
  (
    | { readonly kind: "set"; readonly target: Expression; readonly value: Expression }
    | { readonly kind: "append"; readonly list: Expression; readonly value: Expression }
    | { readonly kind: "expression"; readonly value: Expression }
    | { readonly kind: "return"; readonly value: Expression | null }
    | { readonly kind: "error"; readonly message: Expression; readonly number: Expression | null }
    | { readonly kind: "exitRepeat" }
    | {
        /**
         * The first branch whose condition holds is run, and no later condition is evaluated.
         * `otherwise` is empty if there is no `else`.
         */
        readonly kind: "if";
        readonly branches: readonly { readonly condition: Expression; readonly body: Block }[];
        readonly otherwise: Block;
      }
    | {
        /**
         * The parser lets only a variable or a written list through as `list`.
         */
        readonly kind: "repeatIn";
        readonly variable: string;
        readonly list: Expression;
        readonly body: Block;
      }
    | {
        /**
         * Counts upwards in steps of 1, with both bounds included.
         */
        readonly kind: "repeatTo";
        readonly variable: string;
        readonly from: Expression;
        readonly to: Expression;
        readonly body: Block;
      }
    | {
        /**
         * `message` and `number` are names of variables that receive the parts of the error, or
         * null if the script doesn't ask for them.
         */
        readonly kind: "try";
        readonly body: Block;
        readonly message: string | null;
        readonly number: string | null;
        readonly rescue: Block;
      }
    | { readonly kind: "tell"; readonly target: Expression; readonly body: Block }
    | { readonly kind: "consideringCase"; readonly body: Block }
    | { readonly kind: "make"; readonly type: Expression }
    | { readonly kind: "move"; readonly cue: Expression; readonly to: Place }
    | { readonly kind: "delete"; readonly cue: Expression }
    | { readonly kind: "collapse"; readonly cue: Expression }
  );

/**
 * Statements contain blocks in turn, which is how nesting is represented. An empty block is valid
 * and does nothing.
 */
export type Block = readonly Statement[];

/**
 * Values are matched to `parameters` by position, so their order matters. The run handler is
 * stored like the others, under the name `run`.
 */
export type Handler = {
  readonly name: string;
  readonly parameters: readonly string[];
  readonly body: Block;
};

/**
 * `properties` is a list of pairs because the values are evaluated in the order of the source.
 * `handlers` is a map because calls look them up by name, which also makes the names unique.
 */
export type Script = {
  readonly frameworks: ReadonlySet<string>;
  readonly hasScriptingAdditions: boolean;
  readonly properties: readonly (readonly [string, Expression])[];
  readonly handlers: ReadonlyMap<string, Handler>;
};

/**
 * Thrown while a script is read, before any of its statements runs. It isn't a `ScriptError`, so
 * the interpreter's `#try` throws it on.
 */
export class ScriptSyntaxError extends Error {
  override readonly name = "ScriptSyntaxError";
  constructor(
    message: string,
    readonly range: SourceRange,
    /** −2741 for a syntax error, −2740 for an unknown term. */
    readonly number = -2741,
  ) {
    super(message);
  }
}

/*
 * Holds the values that scripts work with and the rules for converting, comparing and searching
 * them. Most are plain JavaScript values; classes stand for those that need to be told apart.
 * `coerce`, `areEqual` and `contains` throw error −1700 for what they reject. `contains` compares
 * the items of a list through `areEqual`, so the rules for case and for loop items apply there
 * too.
 */
import { ScriptError } from "../script-error";
import { FoundationObject } from "./foundation";
import type { Coercion } from "./syntax";

/**
 * A value of a script: text, number, boolean, null for `missing value`, a list, or one of the classes in this folder.
 */
export type ScriptValue = unknown;

export class ScriptRecord {
  constructor(readonly fields: Readonly<Record<string, ScriptValue>>) {}
}

/**
 * Compared by name, so two separate objects with the same name are equal.
 */
export class ScriptConstant {
  constructor(readonly name: string) {}
}

/** Variable of `repeat with x in …`. It is a reference to the item, and so doesn't equal any value. */
export class LoopItem {
  constructor(readonly contents: ScriptValue) {}
}

/**
 * Foundation objects are turned into script values first. A `LoopItem` isn't unwrapped: every type
 * except `list` rejects it.
 */
export function coerce(given: ScriptValue, type: Coercion): ScriptValue {
  const value = given instanceof FoundationObject ? given.toScript() : given;
  const fail = () => new ScriptError(`Can’t make ${describe(value)} into type ${type}.`, -1700);
  switch (type) {
    case "text":
    case "string":
      if (value === null) return "missing value";
      // Outside of QLab, its constants have no names.
      if (value instanceof ScriptConstant) return type === "string" ? value.name : "«constant ****qlab»";
      // On a German system, numbers have a decimal comma.
      if (typeof value === "number") return String(value).replace(".", ",");
      if (typeof value === "string" || typeof value === "boolean") return String(value);
      throw fail();
    case "integer":
    case "real": {
      // `Number` would turn blank text into 0, so such text stays as it is and is rejected in the
      // next line. Text like "12" becomes 12; "abc" becomes NaN and is rejected as well.
      const number = typeof value === "string" && value.trim() !== "" ? Number(value) : value;
      if (typeof number !== "number" || Number.isNaN(number)) throw fail();
      // Rounds instead of cutting off: 2.6 becomes 3.
      return type === "integer" ? Math.round(number) : number;
    }
    case "boolean":
      // Accepts only these two texts, in lower case, and the numbers 0 and 1. Others, such as
      // "yes" or 2, throw.
      if (value === "true" || value === "false") return value === "true";
      if (value === 0 || value === 1) return value === 1;
      if (typeof value !== "boolean") throw fail();
      return value;
    case "list":
      // A list is returned as it is, not copied, so a change to the result also changes the
      // original.
      return Array.isArray(value) ? value : [value];
  }
}

/**
 * Meant for messages: texts appear in quotes and objects by their class, so a list is "Array".
 */
export function describe(value: ScriptValue): string {
  if (value === null) return "missing value";
  if (typeof value === "object") return value.constructor.name;
  return JSON.stringify(value);
}

/**
 * Values of different types are unequal and aren't converted: 1 doesn't equal "1". Texts "A" and
 * "a" are equal unless case is considered. Lists must have the same length and equal items in the
 * same order.
 */
export function areEqual(one: ScriptValue, other: ScriptValue, isCaseConsidered: boolean): boolean {
  if (one instanceof LoopItem || other instanceof LoopItem) {
    throw new ScriptError("An item of a loop is a reference: compare its contents.", -1700);
  }
  if (typeof one === "string" && typeof other === "string") {
    return isCaseConsidered ? one === other : one.toLowerCase() === other.toLowerCase();
  }
  if (one instanceof ScriptConstant && other instanceof ScriptConstant) return one.name === other.name;
  if (Array.isArray(one) && Array.isArray(other)) {
    return (
      one.length === other.length && one.every((item, at) => areEqual(item, other[at], isCaseConsidered))
    );
  }
  return one === other;
}

export function contains(whole: ScriptValue, part: ScriptValue, isCaseConsidered: boolean): boolean {
  if (typeof whole === "string" && typeof part === "string") {
    return isCaseConsidered ? whole.includes(part) : whole.toLowerCase().includes(part.toLowerCase());
  }
  // `part` is compared with whole items here, whereas in a text it may be any section.
  if (Array.isArray(whole)) return whole.some((item) => areEqual(item, part, isCaseConsidered));
  throw new ScriptError(`Can’t look for ${describe(part)} in ${describe(whole)}.`, -1700);
}

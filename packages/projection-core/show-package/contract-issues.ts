import * as z from "zod";
import { isJsonObject } from "../validation/json-values";

export const PACKAGE_VALIDATION_MAX_ISSUES = 64;

const MAX_ISSUE_LENGTH = 1024;
const MAX_CITED_KEY_LENGTH = 256;

/** Collects the errors in a document, up to a readable number. */
export class PackageIssues {
  readonly #messages: string[] = [];

  get messages(): readonly string[] {
    return this.#messages;
  }

  get isEmpty(): boolean {
    return this.#messages.length === 0;
  }

  get isFull(): boolean {
    return this.#messages.length >= PACKAGE_VALIDATION_MAX_ISSUES;
  }

  add(message: string): void {
    if (!this.isFull) this.#messages.push(message.slice(0, MAX_ISSUE_LENGTH));
  }
}

export type ContractFailure = { readonly ok: false; readonly issues: readonly string[] };

export function contractFailure(issues: PackageIssues): ContractFailure {
  return { ok: false, issues: issues.messages };
}

/** Reports unknown fields in the record and in the records directly inside it. Returns true if there are none. */
export function knownFields(
  schema: z.ZodType,
  value: unknown,
  label: string,
  issues: PackageIssues,
): boolean {
  if (!(schema instanceof z.ZodObject) || !isJsonObject(value)) return true;
  const members: Readonly<Record<string, z.ZodType>> = schema.shape;
  let allKnown = true;
  for (const key of Object.keys(value)) {
    if (issues.isFull) break;
    const member = Object.hasOwn(members, key) ? members[key] : undefined;
    if (member === undefined) {
      issues.add(`${label}: Unrecognized key: "${key.slice(0, MAX_CITED_KEY_LENGTH)}"`);
      allKnown = false;
    } else if (!knownFields(member, value[key], `${label}.${key}`, issues)) {
      allKnown = false;
    }
  }
  return allKnown;
}

/** Returns the parsed value, or undefined after reporting the errors. `label` identifies the value in the messages. */
export function parseSchema<Schema extends z.ZodType>(
  schema: Schema,
  value: unknown,
  label: string,
  issues: PackageIssues,
): z.output<Schema> | undefined {
  if (issues.isFull || !knownFields(schema, value, label, issues)) return undefined;
  const result = schema.safeParse(value);
  if (result.success) return result.data;
  for (const { path, message } of result.error.issues) {
    if (issues.isFull) break;
    issues.add(`${[label, ...path].join(".")}: ${message}`);
  }
  return undefined;
}

/** Returns the valid items in order, and reports the errors of the others. */
export function parseItems<Schema extends z.ZodType>(
  schema: Schema,
  items: readonly unknown[],
  label: string,
  issues: PackageIssues,
): z.output<Schema>[] {
  const parsed: z.output<Schema>[] = [];
  for (const [index, item] of items.entries()) {
    if (issues.isFull) break;
    const value = parseSchema(schema, item, `${label}.${index}`, issues);
    if (value !== undefined) parsed.push(value);
  }
  return parsed;
}

/** Returns the value if it is an array of valid length, otherwise undefined. */
export function boundedArray(
  value: unknown,
  label: string,
  minimum: number,
  maximum: number,
  issues: PackageIssues,
): readonly unknown[] | undefined {
  if (Array.isArray(value) && value.length >= minimum && value.length <= maximum) return value;
  issues.add(`${label}: Expected an array with ${minimum} to ${maximum} entries.`);
  return undefined;
}

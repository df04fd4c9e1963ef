// Checks of values from outside, before their form is known.

/** Neither null nor a list. */
export function isJsonObject(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

export function isFilledText(value: unknown): value is string {
  return typeof value === "string" && value.trim() !== "";
}

/** A member of a parsed document, or undefined when the document is no object or lacks it. */
export function jsonMember(document: unknown, name: string): unknown {
  return isJsonObject(document) && Object.hasOwn(document, name) ? document[name] : undefined;
}

// Functions for values from outside whose type isn't known yet.

/** False for null and lists. */
export function isJsonObject(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

export function isFilledText(value: unknown): value is string {
  return typeof value === "string" && value.trim() !== "";
}

/** Returns a field of a parsed document, or undefined if the document isn't an object or has no such field. */
export function jsonMember(document: unknown, name: string): unknown {
  return isJsonObject(document) && Object.hasOwn(document, name) ? document[name] : undefined;
}

/** Compares two JSON values. The order of fields doesn't matter. */
export function isSameJson(one: unknown, other: unknown): boolean {
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((item, index) => isSameJson(item, other[index]));
  }
  if (!isJsonObject(one) || !isJsonObject(other)) return one === other;
  const names = Object.keys(one);
  const isSameMember = (name: string) => Object.hasOwn(other, name) && isSameJson(one[name], other[name]);
  return names.length === Object.keys(other).length && names.every(isSameMember);
}

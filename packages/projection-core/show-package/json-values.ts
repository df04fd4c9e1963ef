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

/** Whether two values of any form say the same: the order of an object's members does not count. */
export function isSameJson(one: unknown, other: unknown): boolean {
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((item, index) => isSameJson(item, other[index]));
  }
  if (!isJsonObject(one) || !isJsonObject(other)) return one === other;
  const names = Object.keys(one);
  const isSameMember = (name: string) => Object.hasOwn(other, name) && isSameJson(one[name], other[name]);
  return names.length === Object.keys(other).length && names.every(isSameMember);
}

// Far deeper than any record that is signed or compared, far shallower than the stack.
const MAX_DEPTH = 512;

/**
 * The one text form of a JSON value (RFC 8785): equal values have equal texts, whatever the order of
 * their keys. Its UTF-8 bytes are what signatures cover.
 */
export function canonicalizeJson(value: unknown): string {
  return canonicalText(value, 0);
}

function canonicalText(value: unknown, depth: number): string {
  switch (typeof value) {
    case "string":
    case "boolean":
      return JSON.stringify(value);
    case "number":
      if (!Number.isFinite(value)) throw new Error("Canonical JSON rejects non-finite numbers.");
      return JSON.stringify(value);
    case "object":
      if (value === null) return "null";
      if (depth === MAX_DEPTH) {
        throw new Error(`Canonical JSON rejects values nested deeper than ${MAX_DEPTH} levels.`);
      }
      return Array.isArray(value) ? canonicalArray(value, depth + 1) : canonicalObject(value, depth + 1);
    default:
      throw new Error(`Canonical JSON rejects ${typeof value} values.`);
  }
}

function canonicalArray(items: readonly unknown[], depth: number): string {
  // Array.from visits holes too, which map() would skip.
  return `[${Array.from(items, (item) => canonicalText(item, depth)).join(",")}]`;
}

function canonicalObject(value: object, depth: number): string {
  if (!isPlainObject(value)) throw new Error("Canonical JSON accepts plain objects only.");
  // The default order of sort() is the required one: by UTF-16 code units.
  const members = Object.keys(value)
    .sort()
    .map((key) => `${JSON.stringify(key)}:${canonicalText(value[key], depth)}`);
  return `{${members.join(",")}}`;
}

function isPlainObject(value: object): value is Record<string, unknown> {
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

// Much deeper than any signed or compared record, but safe for the call stack.
const MAX_DEPTH = 512;

/**
 * Converts a JSON value to its canonical text (RFC 8785), which doesn't depend on the order of keys. Signatures are
 * calculated over its UTF-8 bytes.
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
  // `Array.from` includes holes, which `map` would skip.
  return `[${Array.from(items, (item) => canonicalText(item, depth)).join(",")}]`;
}

function canonicalObject(value: object, depth: number): string {
  if (!isPlainObject(value)) throw new Error("Canonical JSON accepts plain objects only.");
  // `sort` uses UTF-16 code units by default, as required.
  const members = Object.keys(value)
    .sort()
    .map((key) => `${JSON.stringify(key)}:${canonicalText(value[key], depth)}`);
  return `{${members.join(",")}}`;
}

function isPlainObject(value: object): value is Record<string, unknown> {
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

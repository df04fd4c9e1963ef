// Preset files are shared by mail and on memory sticks, so they must not contain credentials or lines of the script.

/** Maximum depth of a value below the root. */
export const IMPORT_MAX_DEPTH = 64;
/** Maximum number of values: objects, lists and scalars, including the root. */
export const IMPORT_MAX_NODES = 4096;

// Compared with the complete normalized key, because `maxLines` is allowed and "lines" isn't.
const FORBIDDEN_KEYS: readonly string[] = ["__proto__", "constructor", "prototype", "cues", "lines"];

// Forbidden anywhere in a key.
const FORBIDDEN_KEY_PATTERNS = [
  "token",
  "authorization",
  "bearer",
  "firebase",
  "secret",
  "unlock",
  "viewer",
  "receipt",
  "delivery",
  "cloudack",
  "cloudpending",
  "offlineledger",
  "telemetry",
  "cache",
  "materialized",
  "payload",
  "subtitle",
  "script",
  "translation",
  "url",
  "href",
  "link",
] as const;

const FORBIDDEN_VALUE_PATTERNS = [
  /bearer\s+[a-z0-9._-]+/i,
  /runtimeToken/i,
  /authorization/i,
  /viewerDelivery/i,
  /viewerReceipt/i,
  /cloudAck/i,
  /offlineLedger/i,
] as const;

type Entry = { readonly value: unknown; readonly path: string; readonly depth: number };

/**
 * Returns an error for each forbidden key and text in a preset file. To limit the cost of a malicious file, this works
 * without recursion and stops at the first value that exceeds the maximum number or depth.
 */
export function forbiddenFieldErrors(root: unknown): readonly string[] {
  const errors: string[] = [];
  const seen = new Set<object>();
  const stack: Entry[] = [{ value: root, path: "file", depth: 0 }];
  const tooComplex = "Import file is too deeply nested or complex.";
  let visitedCount = 0;

  for (let entry = stack.pop(); entry; entry = stack.pop()) {
    const { value, path, depth } = entry;
    visitedCount += 1;
    if (visitedCount > IMPORT_MAX_NODES || depth > IMPORT_MAX_DEPTH) return [...errors, tooComplex];

    if (typeof value === "string" && FORBIDDEN_VALUE_PATTERNS.some((pattern) => pattern.test(value))) {
      errors.push(`${path} contains forbidden runtime/cloud text.`);
    }
    if (typeof value !== "object" || value === null) continue;

    if (seen.has(value)) return [...errors, "Import file must not contain cyclic data."];
    seen.add(value);

    const isList = Array.isArray(value);
    const children: readonly (readonly [string, unknown])[] = Object.entries(value);
    if (visitedCount + stack.length + children.length > IMPORT_MAX_NODES) return [...errors, tooComplex];

    // In reverse, because the last one on the stack is visited first.
    for (const [key, child] of children.toReversed()) {
      if (!isList && isForbiddenKey(key)) {
        errors.push(`${path}.${key} is not allowed in a projection preset export.`);
      }
      stack.push({ value: child, path: isList ? `${path}[${key}]` : `${path}.${key}`, depth: depth + 1 });
    }
  }
  return errors;
}

function isForbiddenKey(key: string): boolean {
  const normalized = key.toLowerCase().replace(/[^a-z0-9_]/g, "");
  return (
    FORBIDDEN_KEYS.includes(normalized) ||
    FORBIDDEN_KEY_PATTERNS.some((pattern) => normalized.includes(pattern))
  );
}

// A preset file travels by mail and memory stick: it must carry no credential and no line of the script.

/** How deep a value may lie below the root. */
export const IMPORT_MAX_DEPTH = 64;
/** How many values a file may hold: objects, lists and scalars, with the root. */
export const IMPORT_MAX_NODES = 4096;

// Compared with the whole normalized key; `maxLines` must pass although "lines" does not.
const FORBIDDEN_KEYS: readonly string[] = ["__proto__", "constructor", "prototype", "cues", "lines"];

// Refused wherever they occur in a key.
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
 * Lists every key and text that a preset file may not carry. A hostile file costs no more than the budget:
 * it is walked without recursion, and the walk ends at the first value too many or too deep.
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

    // Pushed last first, so that they are visited first to last.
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

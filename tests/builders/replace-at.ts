/** Returns a copy of a record with one value replaced. `place` is its path, such as "manifest.entries.0.path". */
export function replaceAt<Document>(document: Document, place: string, value: unknown): Document {
  const copy = structuredClone(document);
  const keys = place.split(".");
  const lastKey = keys.pop() ?? "";
  let holder = copy as Record<string, unknown>;
  for (const key of keys) holder = holder[key] as Record<string, unknown>;
  holder[lastKey] = value;
  return copy;
}

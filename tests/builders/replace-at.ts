/** A copy of a record with the value at one place, such as "manifest.entries.0.path", put in its stead. */
export function replaceAt<Document>(document: Document, place: string, value: unknown): Document {
  const copy = structuredClone(document);
  const keys = place.split(".");
  const lastKey = keys.pop() ?? "";
  let holder = copy as Record<string, unknown>;
  for (const key of keys) holder = holder[key] as Record<string, unknown>;
  holder[lastKey] = value;
  return copy;
}

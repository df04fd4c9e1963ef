import { trimmedText } from "./option-values";

const MAX_LENGTH = 48;

/** `index` counts from 0 and names an output that has no usable id. */
function normalizeProjectionOutputId(value: unknown, index: number): string {
  const id = trimmedText(value)
    .toLowerCase()
    .replace(/[^a-z0-9_-]+/g, "-")
    .replace(/^-+/, "")
    .slice(0, MAX_LENGTH)
    .replace(/-+$/, "");
  return id || `projection-${index + 1}`;
}

/** The id of the next output, which none of the outputs before it has. */
export function nextOutputId(value: unknown, taken: readonly string[]): string {
  const position = taken.length + 1;
  const base = normalizeProjectionOutputId(value, taken.length);
  let id = base;
  while (taken.includes(id)) id += `-${position}`;
  if (id.length <= MAX_LENGTH) return id;
  // No room for the suffix: the name gives way, and the number rises until the id is free.
  for (let number = position; ; number += 1) {
    const suffix = `-${number}`;
    id = base.slice(0, MAX_LENGTH - suffix.length) + suffix;
    if (!taken.includes(id)) return id;
  }
}

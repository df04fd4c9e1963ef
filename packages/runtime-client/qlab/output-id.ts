import { trimmedText } from "./option-values";

const MAX_LENGTH = 48;

/** `index` counts from 0 and is used if the value isn't a usable id. */
function normalizeProjectionOutputId(value: unknown, index: number): string {
  const id = trimmedText(value)
    .toLowerCase()
    .replace(/[^a-z0-9_-]+/g, "-")
    .replace(/^-+/, "")
    .slice(0, MAX_LENGTH)
    .replace(/-+$/, "");
  return id || `projection-${index + 1}`;
}

/** Returns an id for the next output that differs from those of the previous ones. */
export function nextOutputId(value: unknown, taken: readonly string[]): string {
  const position = taken.length + 1;
  const base = normalizeProjectionOutputId(value, taken.length);
  let id = base;
  while (taken.includes(id)) id += `-${position}`;
  if (id.length <= MAX_LENGTH) return id;
  // There is no room for the suffix, so shorten the name and increase the number until the id is free.
  for (let number = position; ; number += 1) {
    const suffix = `-${number}`;
    id = base.slice(0, MAX_LENGTH - suffix.length) + suffix;
    if (!taken.includes(id)) return id;
  }
}

import type { CSSProperties } from "react";

/** Hands computed values to the style sheet. */
export function customProperties(values: Readonly<Record<`--${string}`, string | number>>): CSSProperties {
  return values as CSSProperties;
}

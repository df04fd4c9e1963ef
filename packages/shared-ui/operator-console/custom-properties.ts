import type { CSSProperties } from "react";

/** Passes computed values to the style sheet. */
export function customProperties(values: Readonly<Record<`--${string}`, string | number>>): CSSProperties {
  return values as CSSProperties;
}

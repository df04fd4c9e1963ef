import { withLatinDigits } from "@lanternquill/texts/latin-digits";

/**
 * Normalizes a cue number, or what the operator typed, for comparisons. The script and the operator's keyboard may use
 * different digits and spaces.
 */
export function comparableCueNumber(text: string): string {
  return withLatinDigits(text).replace(/\s+/g, " ").trim().toLowerCase();
}

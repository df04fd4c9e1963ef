/** Zero in Arabic, Persian and Thai digits. The other digits follow it in Unicode. */
const ZEROS = ["٠", "۰", "๐"];

/**
 * Normalizes a cue number, or what the operator typed, for comparisons. The script and the operator's keyboard may use
 * different digits.
 */
export function comparableCueNumber(text: string): string {
  return text
    .normalize("NFKC")
    .replace(/[^\P{Nd}\d]/gu, latinDigit)
    .trim()
    .toLowerCase();
}

function latinDigit(digit: string): string {
  const values = ZEROS.map((zero) => digit.charCodeAt(0) - zero.charCodeAt(0));
  return String(values.find((value) => value >= 0 && value <= 9) ?? digit);
}

/** Arabic, Persian and Thai digits. The last four bits of each are its value. */
const LOCAL_DIGIT = /[\u0660-\u0669\u06f0-\u06f9\u0e50-\u0e59]/g;

/** Converts the digits of Arabic, Persian, Thai, Japanese and Chinese keyboards to 0–9. Also applies NFKC. */
export function withLatinDigits(text: string): string {
  return text.normalize("NFKC").replace(LOCAL_DIGIT, (digit) => String(digit.charCodeAt(0) & 0xf));
}

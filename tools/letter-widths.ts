// Measures the letters of the caption fonts and writes them into a table. With it, the program calculates the width of
// captions before a window is open. Run this again if the program is installed with other fonts.
import { execFileSync } from "node:child_process";
import { writeFileSync } from "node:fs";
import { SCRIPT_FONTS } from "@lanternquill/shared-ui/projection-canvas/script-fonts";
import { chromium } from "playwright-core";
import { installSystemPackages, systemPackages } from "./system-packages";

const FILE = "src/main/projection/letter-widths.ts";
const DIGITS = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
const ROW = 64;
const PARTS_OF_EM = 32;

/**
 * Ranges of letters with different widths: Latin, Greek, Cyrillic and further alphabets, then punctuation and symbols.
 */
const BLOCKS: readonly (readonly [from: number, to: number])[] = [
  [0x0000, 0x0600],
  [0x0600, 0x0700],
  [0x0900, 0x0f00],
  [0x1000, 0x1100],
  [0x1200, 0x1380],
  [0x1780, 0x1800],
  [0x1e00, 0x2080],
  [0x2640, 0x2680],
];

installSystemPackages(systemPackages.forTheProgram);
const browser = await chromium.launch({ executablePath: "/usr/bin/chromium", args: ["--no-sandbox"] });
const page = await browser.newPage();
const rows: string[] = [];
for (const [from, to] of BLOCKS) {
  for (let start = from; start < to; start += ROW) {
    const widths = await page.evaluate(measureLetters, {
      start,
      count: ROW,
      fontFamily: `system-ui, ${SCRIPT_FONTS}`,
    });
    // Rounded up, because a caption that is too small is better than one that is cut off.
    const digits = widths.map(
      (em) => DIGITS[Math.min(DIGITS.length - 1, Math.ceil(em * PARTS_OF_EM - 0.15))],
    );
    rows.push(`  [0x${start.toString(16).padStart(4, "0")}, "${digits.join("")}"],`);
  }
}
await browser.close();
writeFileSync(
  FILE,
  `// Written by tools/letter-widths.ts.

/** Unit of the digits 0 to z in the rows below. */
export const PARTS_OF_EM = ${PARTS_OF_EM};
export const WIDTH_DIGITS = "${DIGITS}";

/** The first letter of each row, and the widths of all in it, in the boldest letters a caption may have. */
export const LETTER_WIDTHS: readonly (readonly [firstCode: number, widths: string])[] = [
${rows.join("\n")}
];
`,
);
execFileSync("node_modules/.bin/biome", ["check", "--write", FILE], { stdio: "inherit" });

/** Runs in the page. Returns the width of each letter in em. */
function measureLetters({
  start,
  count,
  fontFamily,
}: {
  readonly start: number;
  readonly count: number;
  readonly fontFamily: string;
}): number[] {
  const EM = 100;
  const context = document.createElement("canvas").getContext("2d");
  if (!context) throw new Error("The browser has no canvas.");
  context.font = `700 ${EM}px ${fontFamily}`;
  const width = (text: string) => context.measureText(text).width / EM;
  // Arabic letters are narrower within a word, so each is measured between two others and at a word's end.
  const beh = "\u0628";
  const twoBeh = width(beh + beh);
  const innerBeh = width(beh + beh + beh) - twoBeh;
  return Array.from({ length: count }, (_, index) => {
    const code = start + index;
    const letter = String.fromCharCode(code);
    if (/\p{C}/u.test(letter)) return 0;
    if (/\p{M}/u.test(letter)) {
      // In Indian scripts, many vowel signs are beside their letter, so the sign is measured together with the letter
      // ka. It has the same position in each of their blocks.
      const ka = String.fromCharCode((code & ~0x7f) + 0x15);
      return code < 0x900 ? 0 : Math.max(0, width(ka + letter) - width(ka));
    }
    if (/\p{Script=Arabic}/u.test(letter) && /\p{L}/u.test(letter)) {
      return (width(beh + letter + beh) - twoBeh + width(beh + letter) - innerBeh) / 2;
    }
    return width(letter);
  });
}

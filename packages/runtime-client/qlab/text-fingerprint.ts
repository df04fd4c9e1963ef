// FNV-1a over UTF-16 code units. It tells two cue lists apart; it protects nothing.
const PRIME = 0x01000193;
const SEEDS = [0x811c9dc5, 0x9e3779b9, 0x85ebca6b, 0xc2b2ae35] as const;

/** 8 hexadecimal digits. */
export function hashString32(text: string): string {
  return hashWithSeed(text, SEEDS[0]);
}

/** 32 hexadecimal digits. */
export function hashString128(text: string): string {
  return SEEDS.map((seed) => hashWithSeed(text, seed)).join("");
}

function hashWithSeed(text: string, seed: number): string {
  let hash = seed;
  for (let index = 0; index < text.length; index += 1) {
    hash = Math.imul(hash ^ text.charCodeAt(index), PRIME);
  }
  return (hash >>> 0).toString(16).padStart(8, "0");
}

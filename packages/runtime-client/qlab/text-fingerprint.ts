// FNV-1a over UTF-16 code units. It distinguishes cue lists, but isn't secure against forgery.
const PRIME = 0x01000193;
const SEEDS = [0x811c9dc5, 0x9e3779b9, 0x85ebca6b, 0xc2b2ae35] as const;

/** 8 hexadecimal digits. */
export function hashString32(text: string): string {
  let hash: number = SEEDS[0];
  for (let index = 0; index < text.length; index += 1) {
    hash = Math.imul(hash ^ text.charCodeAt(index), PRIME);
  }
  return hexadecimal(hash);
}

/** 32 hexadecimal digits. */
export function hashString128(text: string): string {
  let [first, second, third, fourth]: [number, number, number, number] = [...SEEDS];
  // One pass for all four hashes, because the text may contain every cue of a show.
  for (let index = 0; index < text.length; index += 1) {
    const unit = text.charCodeAt(index);
    first = Math.imul(first ^ unit, PRIME);
    second = Math.imul(second ^ unit, PRIME);
    third = Math.imul(third ^ unit, PRIME);
    fourth = Math.imul(fourth ^ unit, PRIME);
  }
  return [first, second, third, fourth].map(hexadecimal).join("");
}

function hexadecimal(hash: number): string {
  return (hash >>> 0).toString(16).padStart(8, "0");
}

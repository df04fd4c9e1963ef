import { createHash } from "node:crypto";
import { trimmedText } from "./option-values";
import type { PackScript } from "./pack-script";

const PIECE_LENGTH = 64 * 1024;

// Fixed, since the order of the languages is hashed and must not follow the language of the system.
const languageOrder = new Intl.Collator("en-US");

/**
 * The SHA-256 that names the state of a script in every QLab cue. It covers the JSON text of the script with the
 * members of each object in alphabetical order, written piece by piece: a long script would not fit in one text.
 */
export function buildScriptChecksum(script: PackScript): string {
  const languages = [...script.languages].sort(languageOrder.compare);
  const names = languages.map((language) => `${JSON.stringify(language)}:`);

  const hash = createHash("sha256");
  hash.update(`{"includeLanguages":${JSON.stringify(script.includeLanguages)},"lines":[`);
  let piece = "";
  for (const { index, id, role, seq, translations, type } of script.lines) {
    let texts = "";
    for (const [rank, language] of languages.entries()) {
      const text = translations.get(language);
      if (text !== undefined) texts += `${texts && ","}${names[rank]}${JSON.stringify(text)}`;
    }
    piece +=
      `${index > 0 ? "," : ""}{"id":${JSON.stringify(id ?? "")},"index":${index},` +
      `"role":${JSON.stringify(role ?? "")},"seq":${JSON.stringify(trimmedText(seq))},` +
      `"translations":{${texts}},"type":${JSON.stringify(type ?? "")}}`;
    if (piece.length < PIECE_LENGTH) continue;
    hash.update(piece);
    piece = "";
  }
  hash.update(`${piece}],"masterLang":${JSON.stringify(script.masterLanguage)}}`);
  return hash.digest("hex");
}

import { createHash } from "node:crypto";
import { trimmedText } from "./option-values";
import type { PackScript } from "./pack-script";

/** In characters. Much longer pieces would be ten times as slow, because each needs new memory. */
const PIECE_LENGTH = 8 * 1024;

// Always the same locale, because the order of the languages is hashed and must not depend on the system.
const languageOrder = new Intl.Collator("en-US");

/**
 * The SHA-256 checksum that identifies the state of a script in every QLab cue. It covers the script's JSON text with
 * alphabetically sorted members. The text is hashed in pieces, because a long script wouldn't fit into one string.
 */
export function buildScriptChecksum(script: PackScript): string {
  const languages = [...script.languages].sort(languageOrder.compare);

  const hash = createHash("sha256");
  hash.update(`{"includeLanguages":${JSON.stringify(script.includeLanguages)},"lines":[`);
  let piece = "";
  for (const { index, id, role, seq, translations: texts, type } of script.lines) {
    // Objects keep the order of these keys, because languages never look like numbers.
    const translations: Record<string, string> = {};
    for (const language of languages) {
      const text = texts.get(language);
      if (text !== undefined) translations[language] = text;
    }
    const line = {
      id: id ?? "",
      index,
      role: role ?? "",
      seq: trimmedText(seq),
      translations,
      type: type ?? "",
    };
    piece += `${index > 0 ? "," : ""}${JSON.stringify(line)}`;
    if (piece.length < PIECE_LENGTH) continue;
    hash.update(piece);
    piece = "";
  }
  hash.update(`${piece}],"masterLang":${JSON.stringify(script.masterLanguage)}}`);
  return hash.digest("hex");
}

import { createHash } from "node:crypto";
import { trimmedText } from "./option-values";
import type { PackScript } from "./pack-script";

/** Characters. Far longer ones would each need memory of their own, and take ten times as long. */
const PIECE_LENGTH = 8 * 1024;

// Fixed, since the order of the languages is hashed and must not follow the language of the system.
const languageOrder = new Intl.Collator("en-US");

/**
 * The SHA-256 that names the state of a script in every QLab cue. It covers the JSON text of the script with the
 * members of each object in alphabetical order, written piece by piece: a long script would not fit in one text.
 */
export function buildScriptChecksum(script: PackScript): string {
  const languages = [...script.languages].sort(languageOrder.compare);

  const hash = createHash("sha256");
  hash.update(`{"includeLanguages":${JSON.stringify(script.includeLanguages)},"lines":[`);
  let piece = "";
  for (const { index, id, role, seq, translations: texts, type } of script.lines) {
    // A language begins with letters, and so the object keeps their order.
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

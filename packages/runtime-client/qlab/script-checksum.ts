import { createHash } from "node:crypto";
import { trimmedText } from "./option-values";
import type { PackScript } from "./pack-script";

// Fixed, since the order of the languages is hashed and must not follow the language of the system.
const languageOrder = new Intl.Collator("en-US");

/**
 * The SHA-256 that names the state of a script in every QLab cue. It covers the JSON text of the script with the
 * members of each object in alphabetical order, written piece by piece: a long script would not fit in one text.
 */
export function buildScriptChecksum(script: PackScript): string {
  const languages = [...script.languages].sort(languageOrder.compare);
  const ranks = new Map(languages.map((language, rank) => [language, rank]));
  const rankOf = (language: string) => ranks.get(language) ?? 0;

  const hash = createHash("sha256");
  hash.update(`{"includeLanguages":${JSON.stringify(script.includeLanguages)},"lines":[`);
  for (const { index, id, role, seq, translations, type } of script.lines) {
    const texts = [...translations]
      .sort(([a], [b]) => rankOf(a) - rankOf(b))
      .map((members) => members.map((text) => JSON.stringify(text)).join(":"));
    hash.update(
      `${index > 0 ? "," : ""}{"id":${JSON.stringify(id ?? "")},"index":${index},` +
        `"role":${JSON.stringify(role ?? "")},"seq":${JSON.stringify(trimmedText(seq))},` +
        `"translations":{${texts.join(",")}},"type":${JSON.stringify(type ?? "")}}`,
    );
  }
  hash.update(`],"masterLang":${JSON.stringify(script.masterLanguage)}}`);
  return hash.digest("hex");
}

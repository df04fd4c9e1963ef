const RTL_SCRIPTS: ReadonlySet<string> = new Set(["Arab", "Thaa", "Hebr", "Syrc", "Adlm", "Nkoo", "Rohg"]);

/** Fallback for tags that the browser can't parse. */
const RTL_LANGUAGES: ReadonlySet<string> = new Set("ar fa he ur ps sd ckb dv yi".split(" "));

export function isRtlLanguageTag(tag: string | null | undefined): boolean {
  if (!tag) return false;
  const parts = tag.split("-");
  // A subtag of four characters is the script. It takes precedence over the usual script of the language.
  const script = parts.find(({ length }) => length === 4) ?? likelyScript(tag);
  if (!script) return RTL_LANGUAGES.has(parts[0]?.toLowerCase() ?? "");
  return RTL_SCRIPTS.has(script.charAt(0).toUpperCase() + script.slice(1).toLowerCase());
}

function likelyScript(tag: string): string | undefined {
  try {
    return new Intl.Locale(tag).maximize().script;
  } catch {
    return undefined;
  }
}

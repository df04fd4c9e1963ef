/*
 * Turns an untyped show payload into a `PackScript`, or throws a `QlabProjectionPackError` if its
 * basic structure is wrong. Below that level it is lenient: unusable fields of a line become null
 * or are left out, and the line stays. `buildScriptChecksum` hashes the lines and languages
 * produced here, so a change in how values are cleaned can change the checksum of an unchanged
 * script.
 */
import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import { textOrNull, trimmedText, uniqueTexts } from "./option-values";
import { QlabProjectionPackError } from "./pack-error";

export type PackScriptLine = {
  /** Index among all lines of the script. */
  readonly index: number;
  /**
   * The checksum treats null like an empty string, as it does for `role` and `type`.
   */
  readonly id: string | null;
  /** The cue number as it is in the script. */
  readonly seq: string | number | null;
  readonly role: string | null;
  readonly type: string | null;
  /** The unchanged texts by language. */
  readonly translations: ReadonlyMap<string, string>;
};

/** The part of a show's script that QLab cues are created from. */
export type PackScript = {
  readonly title: string | null;
  readonly masterLanguage: string;
  readonly includeLanguages: readonly string[];
  readonly lines: readonly PackScriptLine[];
  /** Every language that is listed or used, in the order in which they were found. */
  readonly languages: readonly string[];
};

export function readPackScript(payload: unknown): PackScript {
  if (typeof payload !== "object" || payload === null) {
    throw invalidPayload("QLab Projection Pack payload must be an object.");
  }
  // An array gets this far too, but fails the next check because it has no `script`.
  const { script, title, showName } = payload as Readonly<Record<string, unknown>>;
  if (!isJsonObject(script)) {
    throw invalidPayload("QLab Projection Pack payload must include script metadata.");
  }
  // One entry that isn't an object rejects the whole script. An empty list passes `every`, so it
  // needs the separate check below, which has its own error code.
  if (!Array.isArray(script.lines) || !script.lines.every(isJsonObject)) {
    throw invalidPayload("QLab Projection Pack payload must include script.lines.");
  }
  if (script.lines.length === 0) {
    throw new QlabProjectionPackError(
      "qlab_projection_pack_no_lines",
      "QLab Projection Pack cannot be exported without script lines.",
    );
  }
  const masterLanguage = trimmedText(script.masterLang);
  const includeLanguages = Array.isArray(script.includeLanguages) ? uniqueTexts(script.includeLanguages) : [];
  // `map` supplies the index. The checksum puts a comma before each line whose index is above 0,
  // so the first line must have 0.
  const lines = script.lines.map(readLine);
  // The script's own language comes first, then the listed ones, then those found only in lines.
  // "en" with the list "ja", "ar", "en" and a line in "zh" gives en, ja, ar, zh.
  const languages = new Set(uniqueTexts([masterLanguage, ...includeLanguages]));
  for (const { translations } of lines) {
    for (const language of translations.keys()) languages.add(language);
  }
  return {
    title: textOrNull(title) ?? textOrNull(showName),
    masterLanguage,
    includeLanguages,
    lines,
    languages: [...languages],
  };
}

function readLine(line: Readonly<Record<string, unknown>>, index: number): PackScriptLine {
  const { seq } = line;
  return {
    index,
    id: textOrNull(line.id),
    seq: typeof seq === "string" || typeof seq === "number" ? seq : null,
    role: textOrNull(line.role),
    type: textOrNull(line.type),
    translations: readTranslations(line.translations),
  };
}

function readTranslations(value: unknown): ReadonlyMap<string, string> {
  const translations = new Map<string, string>();
  for (const [key, text] of Object.entries(isJsonObject(value) ? value : {})) {
    // If two keys are equal once trimmed, the later text wins. Empty texts are kept.
    const language = key.trim();
    if (language !== "" && typeof text === "string") translations.set(language, text);
  }
  return translations;
}

function invalidPayload(message: string): QlabProjectionPackError {
  return new QlabProjectionPackError("qlab_projection_pack_payload_invalid", message);
}

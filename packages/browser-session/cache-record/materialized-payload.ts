/*
 * Turns a script with many translations into a payload in one language, and wraps a complete
 * payload in a cache envelope. Each line becomes one cue, whose text comes from the selected
 * language, else from the master language, else is null; the counts and id lists are then derived
 * from the cues. Speaker labels go through the same text lookup, but with both languages at once,
 * which gives a different priority. The envelope step trusts the payload's own completeness flag,
 * checks the other inputs and collects the errors before it builds anything.
 */
import { normalizeLanguageTag } from "@lanternquill/projection-core/captions/language-tag";
import type {
  ProjectionPayload,
  ProjectionPayloadLine,
} from "@lanternquill/projection-core/captions/payload";
import {
  formatAccessibilityCaption,
  isAccessibilityCaptionLine,
  isProjectionStageLine,
} from "@lanternquill/projection-core/captions/stage-direction";
import { parseDateTime } from "@lanternquill/projection-core/validation/field-rules";
import { isFilledText } from "@lanternquill/projection-core/validation/json-values";
import { baseLanguage, ownEntry } from "@lanternquill/texts/text-table";
import {
  CACHE_ENVELOPE_KIND,
  CURRENT_CACHE_SCHEMA_VERSION,
  type LocalProjectionCacheEnvelope,
  SHA256_HEX_RE,
} from "./envelope";

export type MaterializedProjectionCue = {
  readonly id: string;
  /**
   * The role as written in the script. `roleLabel` is the name to show, and is null for captions
   * and stage directions.
   */
  readonly role: string | null;
  readonly roleLabel: string | null;
  readonly type: string | null;
  /** Null if there is no text in the selected or the master language. */
  readonly text: string | null;
  readonly textSource: "selected_language" | "master_fallback" | "missing_selected_language";
};

/** A show's script in one language, with all fallbacks already applied. */
export type MaterializedProjectionPayload = {
  readonly masterLanguage: string;
  /**
   * Kept exactly as requested, even if the texts came from a regional variant.
   */
  readonly selectedLanguage: string;
  readonly cues: readonly MaterializedProjectionCue[];
  readonly cueCount: number;
  /**
   * This count, the fallbacks and the missing lines add up to `cueCount`. With two lines, one
   * translated and one taken from the master language, the counts are 1, 1 and 0.
   */
  readonly selectedLanguageLineCount: number;
  readonly fallbackLineCount: number;
  readonly missingLineCount: number;
  readonly fallbackLineIds: readonly string[];
  readonly missingLineIds: readonly string[];
  /** Whether there are cues and each of them has a text. */
  readonly materializedComplete: boolean;
};

type TextsByLanguage = Readonly<Record<string, string>>;

export function materializeProjectionPayloadForLanguage(
  payload: ProjectionPayload,
  selectedLanguage: string,
): MaterializedProjectionPayload {
  // The cues keep the order of the script, and so do the id lists that are filtered from them.
  const cues = payload.lines.map((line) => materializeCue(line, payload, selectedLanguage));
  const idsFrom = (source: MaterializedProjectionCue["textSource"]) =>
    cues.filter(({ textSource }) => textSource === source).map(({ id }) => id);
  const fallbackLineIds = idsFrom("master_fallback");
  const missingLineIds = idsFrom("missing_selected_language");
  return {
    masterLanguage: payload.masterLanguage,
    selectedLanguage,
    cues,
    cueCount: cues.length,
    selectedLanguageLineCount: cues.length - fallbackLineIds.length - missingLineIds.length,
    fallbackLineCount: fallbackLineIds.length,
    missingLineCount: missingLineIds.length,
    fallbackLineIds,
    missingLineIds,
    materializedComplete: cues.length > 0 && missingLineIds.length === 0,
  };
}

function materializeCue(
  line: ProjectionPayloadLine,
  payload: ProjectionPayload,
  selectedLanguage: string,
): MaterializedProjectionCue {
  const { id, role, type, translations } = line;
  const selected = textIn(translations, [selectedLanguage]);
  // The master language needs a second lookup. In a single one its exact match would beat a
  // regional variant: for "pt-BR" with master "en" and texts in "en" and "pt-PT", the English text
  // would win over the Portuguese one.
  const text = selected ?? textIn(translations, [payload.masterLanguage]);
  const isCaption = isAccessibilityCaptionLine(line);
  return {
    id,
    role,
    roleLabel: isCaption || isProjectionStageLine(line) ? null : roleLabel(role, payload, selectedLanguage),
    type,
    text: text !== null && isCaption ? formatAccessibilityCaption(text) : text,
    textSource:
      selected !== null
        ? "selected_language"
        : text !== null
          ? "master_fallback"
          : "missing_selected_language",
  };
}

function roleLabel(
  role: string | null,
  { characterMap = {}, masterLanguage }: ProjectionPayload,
  selectedLanguage: string,
): string | null {
  // Roles are free text and may equal the name of an inherited object member, so the label is
  // looked up among the map's own entries.
  const labels = role === null ? undefined : ownEntry(characterMap, role);
  // One lookup for both languages means that an exact master label beats a regional variant of the
  // selected language. A role without a usable label is shown as written.
  return (labels && textIn(labels, [selectedLanguage, masterLanguage])) ?? role;
}

/**
 * Returns the text for the first of these languages that matches exactly. Otherwise returns the first stored text in a
 * regional variant of any of them.
 */
function textIn(texts: TextsByLanguage, languages: readonly string[]): string | null {
  // The order of `languages` decides here, and a blank text is passed over as if it weren't
  // stored.
  const exact = languages.map((language) => ownEntry(texts, language)).find(isFilledText);
  if (exact !== undefined) return exact.trim();
  // Holds the normalized tags together with their base languages, so that "pt-BR" can meet "pt-PT"
  // through "pt".
  const wanted = new Set(languages.flatMap(tagAndBase));
  // Here the order of the stored texts decides, not that of `languages`. A key that differs from
  // the request only in case is found in this step too, but gets no priority over an earlier
  // relative.
  const relative = Object.entries(texts).find(
    ([key, text]) => isFilledText(text) && tagAndBase(key).some((tag) => wanted.has(tag)),
  );
  return relative?.[1].trim() ?? null;
}

function tagAndBase(language: string): readonly string[] {
  const tag = normalizeLanguageTag(language);
  // Both may be the same for a tag without a region, which does no harm to the set or the search.
  return [tag, baseLanguage(tag)];
}

/**
 * The caller can't choose the kind or the version, and must pass a materialized payload where the
 * stored envelope has an unknown value.
 */
export type MaterializedCacheEnvelopeInput = Omit<
  LocalProjectionCacheEnvelope,
  "kind" | "schemaVersion" | "payload"
> & { readonly payload: MaterializedProjectionPayload };

export type MaterializedCacheEnvelopeError = {
  readonly code:
    | "missing_required_field"
    | "invalid_checksum"
    | "invalid_iso_date"
    | "invalid_expiry_order"
    | "payload_incomplete";
  readonly field: keyof MaterializedCacheEnvelopeInput;
  readonly message: string;
};

export type MaterializedCacheEnvelopeResult =
  | { readonly ok: true; readonly envelope: LocalProjectionCacheEnvelope; readonly errors: readonly [] }
  | {
      readonly ok: false;
      readonly envelope: null;
      readonly errors: readonly MaterializedCacheEnvelopeError[];
    };

/** Creates an envelope from a complete payload and its preset. The caller provides the digests and the dates. */
export function createMaterializedCacheEnvelope(
  input: MaterializedCacheEnvelopeInput,
): MaterializedCacheEnvelopeResult {
  const errors: MaterializedCacheEnvelopeError[] = [];
  // Reports a blank field and also returns the outcome, so that the format checks below can skip
  // it. A blank digest or date thus gives one error, not two.
  const requireText = (field: Exclude<keyof MaterializedCacheEnvelopeInput, "payload" | "preset">) => {
    if (isFilledText(input[field])) return true;
    const message = `Missing or empty required field: "${field}".`;
    errors.push({ code: "missing_required_field", field, message });
    return false;
  };
  for (const field of ["appBuildId", "showId", "jobId", "language"] as const) requireText(field);
  const digests = (["payloadSha256", "presetSha256"] as const).filter(requireText);
  for (const field of digests) {
    if (SHA256_HEX_RE.test(input[field])) continue;
    errors.push({ code: "invalid_checksum", field, message: `${field} must be a SHA-256 hex digest.` });
  }
  // NaN stands for a missing or invalid date, so that the comparison below needs no separate case
  // for it.
  const [start, end] = (["createdAt", "expiresAt"] as const).map((field) => {
    if (!requireText(field)) return Number.NaN;
    const instant = parseDateTime(input[field]);
    if (Number.isNaN(instant)) {
      const message = `"${field}" must be a valid ISO-8601 date-time string.`;
      errors.push({ code: "invalid_iso_date", field, message });
    }
    return instant;
  }) as [number, number];
  // An invalid date is NaN, which makes this false. It has already been reported above.
  if (end <= start) {
    // Equal times are refused as well. The current time plays no part, so an envelope that has
    // already expired can be created, but preparing a record from it fails.
    const message = '"expiresAt" must be later than "createdAt".';
    errors.push({ code: "invalid_expiry_order", field: "expiresAt", message });
  }
  if (!input.payload.materializedComplete) {
    const message = "Materialized projection payload is incomplete for the selected language.";
    errors.push({ code: "payload_incomplete", field: "payload", message });
  }
  if (errors.length > 0) return { ok: false, envelope: null, errors };
  // The ids and the language are trimmed because the validator compares them exactly: " show "
  // would never match "show". The digests and dates are stored as given, and the payload isn't
  // copied.
  const envelope: LocalProjectionCacheEnvelope = {
    kind: CACHE_ENVELOPE_KIND,
    schemaVersion: CURRENT_CACHE_SCHEMA_VERSION,
    appBuildId: input.appBuildId.trim(),
    showId: input.showId.trim(),
    jobId: input.jobId.trim(),
    language: input.language.trim(),
    payloadSha256: input.payloadSha256,
    presetSha256: input.presetSha256,
    createdAt: input.createdAt,
    expiresAt: input.expiresAt,
    payload: input.payload,
    preset: input.preset,
  };
  return { ok: true, envelope, errors: [] };
}

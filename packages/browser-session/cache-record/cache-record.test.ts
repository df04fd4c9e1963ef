/*
 * Drives the cache modules from script to verdict: a small script is materialized in one language,
 * wrapped in an envelope, turned into a record and then judged for readiness. The script, its
 * German payload and the envelope input are built once and shared, while each test that needs a
 * record gets its own copy to damage. Times are passed in wherever expiry matters, so results
 * don't depend on the day of the run. Expected errors are compared as whole ordered lists, so
 * reordering the checks breaks tests even if the same faults are found.
 */
import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { expect, test } from "vitest";
import { prepareLocalProjectionCacheRecordV1 } from "./cache-record";
import { validateCacheEnvelope } from "./envelope";
import {
  createMaterializedCacheEnvelope,
  materializeProjectionPayloadForLanguage,
} from "./materialized-payload";
import { evaluateProjectionCacheReadinessSignals } from "./readiness-signals";

/**
 * Both times are kept as numbers so that a test can step exactly one millisecond past the expiry.
 */
const CREATED = Date.parse("2026-05-01T19:00:00.000Z");
const EXPIRES = Date.parse("2026-05-02T19:00:00.000Z");

/**
 * The defaults give an ordinary spoken line. Pass another role or type to get a stage direction or
 * a caption.
 */
const line = (
  id: string,
  translations: Record<string, string>,
  role: string | null = "HAMLET",
  type = "",
) => ({
  id,
  role,
  type,
  translations,
});
const hamlet: ProjectionPayload = {
  masterLanguage: "en",
  lines: [
    line("1", { en: "Words, words, words.", de: " Worte, Worte, Worte. " }),
    line("2", { en: "Let be." }),
  ],
};

const payload = materializeProjectionPayloadForLanguage(hamlet, "de");
/**
 * The spaces around the show id check trimming: the envelope must hold "show". The digests only
 * need 64 hex digits in either case, as nothing here compares them with the contents. A null
 * preset is accepted because only undefined counts as missing.
 */
const envelopeInput = {
  appBuildId: "1.2.3",
  showId: " show ",
  jobId: "job",
  language: "de",
  payloadSha256: "A".repeat(64),
  presetSha256: "b".repeat(64),
  createdAt: new Date(CREATED).toISOString(),
  expiresAt: new Date(EXPIRES).toISOString(),
  payload,
  preset: null,
};

function preparedRecord() {
  const { envelope } = createMaterializedCacheEnvelope(envelopeInput);
  if (!envelope) throw new Error("The envelope was refused.");
  const { record } = prepareLocalProjectionCacheRecordV1({
    envelope,
    materializedPayload: payload,
    // Without this clock the validation would use the current time, and the record would be
    // refused once the envelope had expired.
    now: () => CREATED,
  });
  if (!record) throw new Error("The record was refused.");
  // The round trip through JSON imitates storage and separates the two payloads, which are the
  // same object in the fresh record. Without it, reversing the cues of one would reverse the other
  // too, and the shared payload with them.
  return JSON.parse(JSON.stringify(record));
}

test("a line without text in the selected language falls back to the master language", () => {
  expect(payload).toMatchObject({
    cues: [
      { text: "Worte, Worte, Worte.", textSource: "selected_language", roleLabel: "HAMLET" },
      { text: "Let be.", textSource: "master_fallback" },
    ],
    selectedLanguageLineCount: 1,
    fallbackLineIds: ["2"],
    missingLineIds: [],
    materializedComplete: true,
  });
  // Spanish is blank, and the English text isn't used because English is neither the selected nor
  // the master language. The cue therefore stays without a text.
  const spanish = materializeProjectionPayloadForLanguage(
    { masterLanguage: "fr", lines: [line("1", { en: "Let be.", es: "  " })] },
    "es",
  );
  expect(spanish).toMatchObject({
    cues: [{ text: null }],
    missingLineIds: ["1"],
    materializedComplete: false,
  });
});

// In the second case "en-us" isn't the same key as "en-US", so there is no exact match and the
// first stored relative, "en-GB", wins. In the third case "pt_BR" matches exactly and beats
// "pt-PT", although that is stored earlier.
test.each<{ language: string; stored: Record<string, string>; text: string }>([
  { language: "pt-BR", stored: { "pt-PT": "first", pt: "second" }, text: "first" },
  { language: "en-us", stored: { "en-GB": "first", "en-US": "second" }, text: "first" },
  { language: "pt_BR", stored: { "pt-PT": "first", pt_BR: "second" }, text: "second" },
])(
  "$language gets the text with the same tag, or else the first regional variant",
  ({ language, stored, text }) => {
    const { cues } = materializeProjectionPayloadForLanguage(
      { masterLanguage: "en", lines: [line("1", stored)] },
      language,
    );
    expect(cues[0]?.text).toBe(text);
  },
);

test("only speakers get a label, in the closest language", () => {
  // The stage direction gets no label despite its entry in the character map. "constructor" guards
  // the lookup: a plain property access would find the member that objects inherit instead of
  // falling back to the role.
  const lines = [
    line("1", { fr: "a" }, "KING"),
    line("2", { fr: "b" }, "Stage Direction"),
    line("3", { fr: "[door slams]" }, "KING", "accessibility caption"),
    line("4", { fr: "d" }, "constructor"),
  ];
  const characterMap = { KING: { "fr-CA": "Le Roi", en: "The King" }, "Stage Direction": { fr: "Note" } };
  const { cues } = materializeProjectionPayloadForLanguage(
    { masterLanguage: "en", lines, characterMap },
    "fr",
  );
  // For KING the exact master language entry beats "fr-CA", which is only a relative of "fr".
  expect(cues.map(({ roleLabel, text }) => [roleLabel, text])).toEqual([
    ["The King", "a"],
    [null, "b"],
    [null, "[ door slams ]"],
    ["constructor", "d"],
  ]);
});

test("a record is valid up to the time of its expiry", () => {
  const cacheRecordCandidate = preparedRecord();
  expect(evaluateProjectionCacheReadinessSignals({ cacheRecordCandidate, now: () => EXPIRES })).toMatchObject(
    {
      blockingReasons: [],
      cacheRecordValid: true,
      readinessInputPatch: {
        languageMaterialized: true,
        cueCount: 2,
        loadedCueCount: 2,
        cacheEnvelopeValid: true,
      },
    },
  );
  // The payload is still read from an expired record, so the cue count stays 2 while the language
  // no longer counts as materialized.
  const late = evaluateProjectionCacheReadinessSignals({ cacheRecordCandidate, now: () => EXPIRES + 1 });
  expect(late).toMatchObject({
    blockingReasons: ["cache_envelope_expired"],
    cueCount: 2,
    languageMaterialized: false,
  });
});

const changed = (change: (record: ReturnType<typeof preparedRecord>) => void) => {
  const record = preparedRecord();
  change(record);
  return record;
};
const incompleteRecord = changed((record) => {
  const incomplete = materializeProjectionPayloadForLanguage(
    { masterLanguage: "en", lines: [line("1", {}), line("2", {})] },
    "de",
  );
  // Both places get the same payload, otherwise a mismatch would be reported as well.
  record.materializedPayload = incomplete;
  record.envelope.payload = incomplete;
});

test.each([
  { name: "nothing", candidate: undefined, reasons: ["missing_cache_record", "invalid_record_kind"] },
  { name: "a list", candidate: [], reasons: ["invalid_record_kind"] },
  {
    name: "an empty record",
    candidate: { kind: preparedRecord().kind },
    reasons: ["cache_payload_incomplete", "invalid_cache_envelope", "invalid_record_kind"],
  },
  {
    name: "a record for another language and show",
    candidate: preparedRecord(),
    expected: { expectedLanguage: "DE", expectedShowId: "other" },
    reasons: ["cache_wrong_show", "cache_language_mismatch"],
  },
  {
    name: "payloads in different order",
    candidate: changed((record) => record.envelope.payload.cues.reverse()),
    reasons: ["cache_payload_mismatch"],
  },
  {
    name: "lines without a text",
    candidate: incompleteRecord,
    reasons: [
      "cache_payload_incomplete",
      "materialized_payload_incomplete",
      "materialized_language_incomplete",
    ],
  },
])("$name is blocked for $reasons", ({ candidate, expected, reasons }) => {
  // Spreading an undefined `expected` adds nothing, so cases without it run with no expected ids
  // or language.
  const input = { cacheRecordCandidate: candidate, now: () => CREATED, ...expected };
  const signals = evaluateProjectionCacheReadinessSignals(input);
  expect(signals.blockingReasons).toEqual(reasons);
  expect(signals.blockingMessages).toHaveLength(reasons.length);
  expect(signals.cacheRecordValid).toBe(false);
});

test("reports every fault of an envelope, in order", () => {
  expect(validateCacheEnvelope(null).errors).toEqual([
    { code: "invalid_kind", message: "Cache envelope must be a plain object." },
  ]);
  // A missing field is reported once: the date, version and expected show checks pass over values
  // that are absent.
  expect(validateCacheEnvelope({}, { expectedShowId: "show" }).errors.map(({ field }) => field)).toEqual([
    "kind",
    "appBuildId",
    "showId",
    "jobId",
    "language",
    "createdAt",
    "expiresAt",
    "payload",
    "preset",
    "schemaVersion",
    "payloadSha256",
    "presetSha256",
  ]);

  // Dates that don't exist must be rejected, not moved to the next month.
  const { envelope } = createMaterializedCacheEnvelope(envelopeInput);
  // No clock is needed here, since an expiry that can't be parsed is never compared with the
  // current time.
  const undated = { ...envelope, createdAt: "2026-02-30", expiresAt: "2026-02-30T19:00:00.000Z" };
  expect(validateCacheEnvelope(undated).errors.map(({ code, field }) => [code, field])).toEqual([
    ["missing_required_field", "createdAt"],
    ["missing_required_field", "expiresAt"],
  ]);

  // One fault of each remaining kind shows that creation collects errors instead of stopping at
  // the first. An expiry equal to the creation time is already refused.
  const result = createMaterializedCacheEnvelope({
    ...envelopeInput,
    jobId: " ",
    presetSha256: "b",
    expiresAt: envelopeInput.createdAt,
    payload: { ...payload, materializedComplete: false },
  });
  expect(result.errors.map(({ code, field }) => [code, field])).toEqual([
    ["missing_required_field", "jobId"],
    ["invalid_checksum", "presetSha256"],
    ["invalid_expiry_order", "expiresAt"],
    ["payload_incomplete", "payload"],
  ]);
});

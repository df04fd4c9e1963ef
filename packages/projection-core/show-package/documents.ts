/*
 * Validates the manifest, signature, cues and profiles of a show package together with the
 * references between them. Control runs from the metadata, through the length bounds of the long
 * lists and the parsing of their items, to the checks across documents, and a stage that finds
 * issues ends the run before the next one starts. After the metadata, one PackageIssues collector
 * passes through the parsing and checking functions, which add messages to it instead of throwing.
 * The QLab source has a schema here but takes no part in this validation.
 */
import * as z from "zod";
import { ProjectionPresetSchema } from "../settings/preset-schema";
import { ProjectionSetupSchema } from "../settings/setup-schema";
import { CueTextSchema, IdentifierSchema, LanguageCodeSchema, MAX_CUES } from "../validation/field-rules";
import { isJsonObject, jsonMember } from "../validation/json-values";
import {
  boundedArray,
  type ContractFailure,
  contractFailure,
  PackageIssues,
  parseItems,
  parseSchema,
} from "./contract-issues";
import {
  type ShowPackageManifestV1,
  type ShowPackageSignatureV1,
  validateShowPackageMetadata,
} from "./manifest";

export const SHOW_PACKAGE_QLAB_SOURCE_PATH = "assets/qlab-source.json";
export const SHOW_PACKAGE_QLAB_CUES_PATH = "assets/qlab-cues.json";

const MAX_CUE_LANGUAGES = 32;
const MAX_PROFILES = 64;
/**
 * Equals the number of names in the outputId enum, so with unique ids each name can be used once.
 */
const MAX_OUTPUTS = 3;

/**
 * Sets no limit on the number of languages. CueSchema adds one with a refinement, while the QLab
 * translations use the record as it is.
 */
const TextsSchema = z.record(LanguageCodeSchema, CueTextSchema);
const RoleSchema = z.string().max(512).nullable();

/**
 * The cue number is trimmed before its length is tested: " 12a " becomes "12a", but a text of
 * spaces fails min(1), so a cue without a number must say null.
 */
const CueSchema = z.strictObject({
  /** Id of the line, which stays the same in all revisions of the show. */
  lineId: IdentifierSchema,
  sequence: z.int().min(0),
  cueNumber: z.string().trim().min(1).max(64).nullable(),
  sourceRevisionId: IdentifierSchema,
  sourceLanguage: LanguageCodeSchema,
  texts: TextsSchema.refine((texts) => Object.keys(texts).length <= MAX_CUE_LANGUAGES),
  roleLabel: RoleSchema,
  /** "other" is an accessibility caption. */
  kind: z.enum(["dialogue", "stage_direction", "other"]),
});

export const ShowPackageCuesV1Schema = z.strictObject({
  kind: z.literal("lanternquill.show-package.cues"),
  schemaVersion: z.literal(1),
  cues: z.array(CueSchema).min(1).max(MAX_CUES),
});

/**
 * The id inside the preset identifies the whole pair; the profileId of an output refers to it.
 */
const ProfileSchema = z.strictObject({ preset: ProjectionPresetSchema, setup: ProjectionSetupSchema });

const OutputSchema = z.strictObject({
  outputId: z.enum(["main", "screen-b", "screen-c"]),
  /** Id of the preset that this output uses. It is in one of the profiles. */
  profileId: IdentifierSchema,
  language: LanguageCodeSchema,
  secondaryLanguage: LanguageCodeSchema.nullable(),
  expectedDisplayId: z.string().trim().min(1).max(512).nullable(),
});

export const ShowPackageProfilesV1Schema = z.strictObject({
  kind: z.literal("lanternquill.show-package.profiles"),
  schemaVersion: z.literal(1),
  profiles: z.array(ProfileSchema).min(1).max(MAX_PROFILES),
  outputs: z.array(OutputSchema).min(1).max(MAX_OUTPUTS),
});

/** The script in the format for the QLab features. */
export const ShowPackageQlabSourceV1Schema = z.strictObject({
  kind: z.literal("lanternquill.show-package.qlab-source"),
  schemaVersion: z.literal(1),
  title: z.string().max(512).nullable(),
  script: z.strictObject({
    masterLang: LanguageCodeSchema,
    includeLanguages: z.array(LanguageCodeSchema).max(32),
    lines: z
      .array(
        z.strictObject({
          id: IdentifierSchema,
          seq: z.union([z.string().max(64), z.number(), z.null()]),
          role: RoleSchema,
          type: z.string().max(128).nullable(),
          translations: TextsSchema,
        }),
      )
      .min(1)
      .max(MAX_CUES),
  }),
});

/**
 * These types describe the parsed values, not the raw input. Readonly covers only the outermost
 * members, so the arrays and objects inside them stay mutable to the compiler.
 */
export type ShowPackageCuesV1 = Readonly<z.infer<typeof ShowPackageCuesV1Schema>>;
export type ShowPackageCueV1 = Readonly<z.infer<typeof CueSchema>>;
export type ShowPackageProfilesV1 = Readonly<z.infer<typeof ShowPackageProfilesV1Schema>>;
export type ShowPackageQlabSourceV1 = Readonly<z.infer<typeof ShowPackageQlabSourceV1Schema>>;

export type ShowPackageContract = {
  readonly ok: true;
  readonly manifest: ShowPackageManifestV1;
  readonly cues: ShowPackageCuesV1;
  readonly profiles: ShowPackageProfilesV1;
  readonly signature: ShowPackageSignatureV1;
};

// The long lists are parsed item by item, so that parsing a malicious document can stop after the first errors.
const CuesWithoutListSchema = ShowPackageCuesV1Schema.extend({ cues: z.unknown() });
/**
 * A missing texts member passes here, so that parseTexts reports it with the same message as a
 * member of the wrong type.
 */
const CueWithoutTextsSchema = CueSchema.extend({ texts: z.unknown().optional() });
/**
 * Still refuses a wrong kind, a wrong version and unknown members; only the two lists are left
 * open, and their parsed versions replace them later.
 */
const ProfilesWithoutListsSchema = ShowPackageProfilesV1Schema.extend({
  profiles: z.unknown(),
  outputs: z.unknown(),
});

/** Validates all documents of a package and the references between them. */
export function validateShowPackageContract(documents: {
  readonly manifest: unknown;
  readonly signature: unknown;
  readonly cues: unknown;
  readonly profiles: unknown;
}): ShowPackageContract | ContractFailure {
  // Comes first because the later checks compare cues and outputs with a manifest that must
  // already be valid. If it fails, its issues are returned alone and the cues and profiles are not
  // looked at.
  const metadata = validateShowPackageMetadata(documents);
  if (!metadata.ok) return metadata;
  const { manifest, signature } = metadata;

  const issues = new PackageIssues();
  const cueItems = boundedArray(jsonMember(documents.cues, "cues"), "cues.cues", 1, MAX_CUES, issues);
  const profileItems = boundedArray(
    jsonMember(documents.profiles, "profiles"),
    "profiles.profiles",
    1,
    MAX_PROFILES,
    issues,
  );
  const outputItems = boundedArray(
    jsonMember(documents.profiles, "outputs"),
    "profiles.outputs",
    1,
    MAX_OUTPUTS,
    issues,
  );
  // Tested after all three calls, so that several lists with a wrong length are reported together,
  // and before any item is parsed.
  if (!cueItems || !profileItems || !outputItems) return contractFailure(issues);

  const cuesMembers = parseSchema(CuesWithoutListSchema, documents.cues, "cues", issues);
  const profilesMembers = parseSchema(ProfilesWithoutListsSchema, documents.profiles, "profiles", issues);
  const cueList = parseCues(cueItems, issues);
  const profileList = parseItems(ProfileSchema, profileItems, "profiles.profiles", issues);
  const outputs = parseItems(OutputSchema, outputItems, "profiles.outputs", issues);
  // The lists may lack items that failed to parse. Without the isEmpty test, a dropped cue 1 would
  // move cue 2 to index 1, and checkCues would report a wrong sequence for it.
  if (!cuesMembers || !profilesMembers || !issues.isEmpty) return contractFailure(issues);

  // Built from the parsed parts and not from the input, so that callers get normalised values,
  // such as ids without surrounding spaces.
  const cues = { ...cuesMembers, cues: cueList };
  const profiles = { ...profilesMembers, profiles: profileList, outputs };
  checkCues(cueList, manifest, issues);
  // Reports duplicate preset ids, which checkOutputs can't notice because it puts the ids into a
  // set.
  checkProfileIds(profiles, issues);
  checkOutputs(profiles, cueList, manifest, issues);
  return issues.isEmpty ? { ok: true, manifest, cues, profiles, signature } : contractFailure(issues);
}

/**
 * Parses each cue in two steps, first its plain members and then its texts. Cues that fail are
 * left out, so the result matches the input by index only while no issue has been added.
 */
function parseCues(items: readonly unknown[], issues: PackageIssues): ShowPackageCueV1[] {
  const cues: ShowPackageCueV1[] = [];
  for (const [index, item] of items.entries()) {
    if (issues.isFull) break;
    const label = `cues.cues.${index}`;
    const cue = parseSchema(CueWithoutTextsSchema, item, label, issues);
    // The texts of a cue whose other members failed are not parsed.
    const texts = cue && parseTexts(cue.texts, `${label}.texts`, issues);
    // An empty record is truthy, so a cue without any text is kept here. It becomes an issue later
    // if an output shows a language that it lacks.
    if (texts) cues.push({ ...cue, texts });
  }
  return cues;
}

function parseTexts(
  value: unknown,
  label: string,
  issues: PackageIssues,
): Record<string, string> | undefined {
  if (!isJsonObject(value)) {
    issues.add(`${label}: Expected a language-to-text record.`);
    return undefined;
  }
  const members = Object.entries(value);
  // Counts before parsing any entry: 32 languages pass, while 33 give one message instead of one
  // for each bad entry.
  if (members.length > MAX_CUE_LANGUAGES) {
    issues.add(`${label}: At most ${MAX_CUE_LANGUAGES} language entries are accepted.`);
    return undefined;
  }
  const texts: Record<string, string> = {};
  for (const [key, member] of members) {
    // The record returned after this is incomplete, but the caller can't use it by mistake, since
    // the collected issues already make the validation fail.
    if (issues.isFull) break;
    const language = parseSchema(LanguageCodeSchema, key, `${label}.${key}`, issues);
    const text = parseSchema(CueTextSchema, member, `${label}.${key}`, issues);
    // Compares with undefined because an empty text is a valid parse result, and a truthiness test
    // would drop it silently.
    if (language !== undefined && text !== undefined) texts[language] = text;
  }
  return texts;
}

/**
 * Compares each cue with its position, with the cues before it and with the manifest. Language
 * codes are compared exactly, so "EN" in a cue is not covered by "en" in the manifest.
 */
function checkCues(
  cues: readonly ShowPackageCueV1[],
  manifest: ShowPackageManifestV1,
  issues: PackageIssues,
): void {
  if (manifest.cueCount !== cues.length) issues.add("manifest.cueCount must equal cues.cues length.");
  const languages = new Set(manifest.languages);
  const lineIds = new Set<string>();
  for (const [index, cue] of cues.entries()) {
    if (issues.isFull) return;
    const label = `cues.cues.${index}`;
    // Sequences start at 0 and have no gaps: a cue at index 2 with sequence 3 gives
    // "cues.cues.2.sequence must equal 2."
    if (cue.sequence !== index) issues.add(`${label}.sequence must equal ${index}.`);
    if (lineIds.has(cue.lineId)) issues.add(`${label}.lineId must be unique.`);
    lineIds.add(cue.lineId);
    if (cue.sourceRevisionId !== manifest.source.revisionId) {
      issues.add(`${label}.sourceRevisionId does not match the manifest.`);
    }
    if (!languages.has(cue.sourceLanguage)) {
      issues.add(`${label}.sourceLanguage is absent from manifest.languages.`);
    }
    // Looks at the keys alone, so even an empty text needs its language in the manifest.
    for (const language of Object.keys(cue.texts)) {
      if (!languages.has(language)) {
        issues.add(`${label}.texts.${language} is absent from manifest.languages.`);
      }
    }
  }
}

function checkProfileIds({ profiles }: ShowPackageProfilesV1, issues: PackageIssues): void {
  const presetIds = new Set<string>();
  for (const { preset } of profiles) {
    if (presetIds.has(preset.id)) issues.add(`profiles contains duplicate preset id ${preset.id}.`);
    presetIds.add(preset.id);
  }
}

function checkOutputs(
  { profiles, outputs }: ShowPackageProfilesV1,
  cues: readonly ShowPackageCueV1[],
  manifest: ShowPackageManifestV1,
  issues: PackageIssues,
): void {
  // Built once for all outputs. Several outputs may share one profile.
  const presetIds = new Set(profiles.map(({ preset }) => preset.id));
  const outputIds = new Set<string>();
  for (const { outputId, profileId, language, secondaryLanguage } of outputs) {
    if (issues.isFull) return;
    if (outputIds.has(outputId)) issues.add(`profiles contains duplicate output id ${outputId}.`);
    outputIds.add(outputId);
    if (!presetIds.has(profileId)) issues.add(`output ${outputId} references an unknown profile.`);
    if (!manifest.languages.includes(language)) issues.add(`output ${outputId} language is unavailable.`);
    if (secondaryLanguage !== null) {
      if (!manifest.languages.includes(secondaryLanguage)) {
        issues.add(`output ${outputId} secondaryLanguage is unavailable.`);
      }
      // Added for every value but null, even an available language, so an accepted package has
      // null here in all its outputs.
      issues.add(
        `output ${outputId} secondaryLanguage is reserved in profile v1; use a separate named output.`,
      );
    }
    // Both languages are checked for gaps, which lets one run report these along with the reserved
    // member.
    for (const shown of secondaryLanguage === null ? [language] : [language, secondaryLanguage]) {
      checkComplete(shown, outputId, cues, issues);
    }
  }
  // The capability permits several outputs but does not demand them: a package with one output
  // passes with either value.
  if (!manifest.capabilities.multipleOutputs && outputs.length > 1) {
    issues.add("Multiple outputs require the multipleOutputs capability.");
  }
}

// Every cue needs a text in the language. Otherwise part of the audience would see an empty screen.
function checkComplete(
  language: string,
  outputId: string,
  cues: readonly ShowPackageCueV1[],
  issues: PackageIssues,
): void {
  for (const [index, cue] of cues.entries()) {
    if (issues.isFull) return;
    // A missing, empty or blank text counts as a gap. The optional chaining covers the missing
    // one, as the type of the record does not show that a key may be absent.
    if (!cue.texts[language]?.trim()) {
      issues.add(`output ${outputId} language ${language} is incomplete at cue ${index}.`);
    }
  }
}

/*
 * Computes what the projection shows at one moment from the payload, the preset and the operator's
 * switches, without keeping any state. The switches are checked before the line is looked up, and
 * the kind of the line then decides whether it is hidden, blacked out or shown. Cue texts and role
 * labels share one search through the languages, which ends in an empty text or the role itself.
 * The reminder of the previous line is built separately and can be requested on its own, so it
 * works out its language again unless it is passed.
 */
import { baseLanguage, ownEntry } from "@lanternquill/texts/text-table";
import { normalizeLanguageTag } from "../captions/language-tag";
import type { ProjectionCharacterMap, ProjectionPayload, ProjectionPayloadLine } from "../captions/payload";
import {
  formatAccessibilityCaption,
  isAccessibilityCaptionLine,
  isProjectionStageLine,
} from "../captions/stage-direction";
import type { ProjectionPreset } from "../settings/preset-schema";

export type ProjectionDisplayModel = {
  readonly mode: "cue" | "blackout" | "test-card" | "standby" | "blank";
  /**
   * The requested index, even if there is no line at it.
   */
  readonly cueIndex: number | null;
  /** Line that determines what is shown. Null if the operator decided it or there is no cue. */
  readonly lineId: string | null;
  readonly roleLabel: string | null;
  readonly previousLine: ProjectionPreviousLine | null;
  /**
   * Can be empty in the mode "cue" if neither language nor a variant of it has a text.
   */
  readonly text: string;
  /** Requested language. The text may be in another one if there is no translation. */
  readonly language: string;
  readonly backgroundColor: string;
  readonly textColor: string;
  /**
   * Tells apart the causes of one mode: a blackout comes from the operator or a stage direction, a
   * blank from a missing cue or a hidden stage direction.
   */
  readonly hiddenReason:
    | "blackout"
    | "standby"
    | "missing-cue"
    | "stage-direction-hidden"
    | "stage-direction-blackout"
    | null;
};

/** A short reminder of the previous line, for people who looked away. */
export type ProjectionPreviousLine = {
  readonly text: string;
  readonly roleLabel: string | null;
  /**
   * Compares the roles themselves, so it can be true while roleLabel is null.
   */
  readonly sameRole: boolean;
};

export type ProjectionDisplayInput = {
  readonly payload: ProjectionPayload;
  readonly preset: Pick<
    ProjectionPreset,
    "language" | "stageDirectionMode" | "showCharacterNames" | "backgroundColor" | "textColor"
  >;
  readonly cueIndex: number | null;
  readonly blackoutActive: boolean;
  readonly standbyActive?: boolean | undefined;
  readonly testCardActive?: boolean | undefined;
  readonly hideCharacterNames?: boolean | undefined;
  /** True by default. */
  readonly showPreviousLine?: boolean | undefined;
};

export type ProjectionPreviousLineInput = Pick<
  ProjectionDisplayInput,
  "payload" | "cueIndex" | "hideCharacterNames" | "showPreviousLine"
> & {
  readonly preset: Pick<ProjectionPreset, "language" | "showCharacterNames">;
  readonly language?: string | undefined;
};

const TEST_CARD_TEXT = "Projection test card";

// Hiragana, katakana and the ideographs of the Basic Multilingual Plane.
const CJK_REGEX = /[\u3040-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]/;

export function buildProjectionDisplayModel(input: ProjectionDisplayInput): ProjectionDisplayModel {
  const { payload, preset, cueIndex } = input;
  const language = preset.language || payload.masterLanguage;
  // Every result starts from these values and overrides some of them, so they must be spread
  // first.
  const withoutCaption = {
    cueIndex,
    lineId: null,
    roleLabel: null,
    previousLine: null,
    text: "",
    language,
    backgroundColor: preset.backgroundColor,
    textColor: preset.textColor,
  };

  // The order of these checks is the precedence: blackout, test card, standby, then the cue. They
  // come before the lookup, so they also work without a valid cue.
  if (input.blackoutActive) return { ...withoutCaption, mode: "blackout", hiddenReason: "blackout" };
  if (input.testCardActive) {
    return { ...withoutCaption, mode: "test-card", text: TEST_CARD_TEXT, hiddenReason: null };
  }
  if (input.standbyActive) return { ...withoutCaption, mode: "standby", hiddenReason: "standby" };

  const line = lineAt(payload, cueIndex);
  if (!line) return { ...withoutCaption, mode: "blank", hiddenReason: "missing-cue" };

  // From here on the line decides, so its id is reported even if its text is hidden.
  const ofLine = { ...withoutCaption, lineId: line.id };
  const isStageDirection = isProjectionStageLine(line);
  if (isStageDirection && preset.stageDirectionMode === "hide") {
    return { ...ofLine, mode: "blank", hiddenReason: "stage-direction-hidden" };
  }
  if (isStageDirection && preset.stageDirectionMode === "blackout") {
    return { ...ofLine, mode: "blackout", hiddenReason: "stage-direction-blackout" };
  }

  // An empty role falls back to the type, such as "dialogue". A sound has no speaker, even if the
  // script names one.
  const role = isAccessibilityCaptionLine(line) ? null : line.role || line.type || null;
  const showsRole = !isStageDirection && preset.showCharacterNames && !input.hideCharacterNames;
  return {
    ...ofLine,
    mode: "cue",
    text: shownCueText(line, language, payload.masterLanguage),
    roleLabel:
      showsRole && role
        ? resolveProjectionRoleLabel(role, payload.characterMap, language, payload.masterLanguage)
        : null,
    previousLine: isStageDirection ? null : buildProjectionPreviousLine({ ...input, language }),
    hiddenReason: null,
  };
}

/** Returns null if the reminder is disabled, or if the previous line is too long to be read beside the current one. */
export function buildProjectionPreviousLine(
  input: ProjectionPreviousLineInput,
): ProjectionPreviousLine | null {
  const { payload, preset, cueIndex } = input;
  // Left out, the option means true, so the comparison is with false. The first cue has no line
  // before it.
  if (input.showPreviousLine === false || cueIndex === null || cueIndex <= 0) return null;
  const previous = previousSpokenLine(payload, cueIndex);
  if (!previous) return null;

  const language = input.language || preset.language || payload.masterLanguage;
  // Unlike the cue itself, the reminder accepts any language as a last resort: with only { de:
  // "Wer da?" } it shows the German text in an English show.
  const text =
    resolveProjectionCueText(previous, language, payload.masterLanguage) ||
    firstText(previous.translations, () => true);
  // Measured before the brackets are added. "[ bell ]" would count as three words instead of one.
  if (text === "" || !isShortEnough(text)) return null;

  const role = spokenRole(previous);
  const showsRole = preset.showCharacterNames && !input.hideCharacterNames;
  // Two sounds never have the same role, because null is excluded. Two lines without roles do if
  // their types are equal.
  return {
    text: isAccessibilityCaptionLine(previous) ? formatAccessibilityCaption(text) : text,
    roleLabel:
      showsRole && role
        ? resolveProjectionRoleLabel(role, payload.characterMap, language, payload.masterLanguage)
        : null,
    sameRole: role !== null && role === spokenRole(lineAt(payload, cueIndex)),
  };
}

function lineAt(payload: ProjectionPayload, cueIndex: number | null): ProjectionPayloadLine | undefined {
  // An index below zero or after the last line also gives undefined, which the caller treats as a
  // missing cue.
  return cueIndex === null ? undefined : payload.lines[cueIndex];
}

/** Returns the line before the cue, ignoring stage directions. */
export function previousSpokenLine(
  payload: ProjectionPayload,
  cueIndex: number,
): ProjectionPayloadLine | undefined {
  let index = cueIndex - 1;
  // Ends before the first line at the latest, because a missing line doesn't count as a stage
  // direction. For cue 3 after a dialogue and two stage directions, the index goes from 2 to 0.
  while (isProjectionStageLine(payload.lines[index])) index -= 1;
  return payload.lines[index];
}

function spokenRole(line: ProjectionPayloadLine | undefined): string | null {
  if (!line || isAccessibilityCaptionLine(line)) return null;
  // Trimmed, so that "BERNARDO " and "BERNARDO" are equal when the lines are compared.
  return line.role?.trim() || line.type?.trim() || null;
}

function isShortEnough(text: string): boolean {
  // One matching character is enough to count characters instead of words, since such text may
  // have no spaces. At most 14 characters or 6 words pass.
  return CJK_REGEX.test(text) ? text.length < 15 : text.split(/\s+/).length < 7;
}

/** Returns the complete caption of a line. Use this text to measure captions. */
export function shownCueText(line: ProjectionPayloadLine, language: string, masterLanguage: string): string {
  const text = resolveProjectionCueText(line, language, masterLanguage);
  // A sound without a text stays empty and doesn't become a pair of brackets.
  return isAccessibilityCaptionLine(line) ? formatAccessibilityCaption(text) : text;
}

function resolveProjectionCueText(
  line: ProjectionPayloadLine,
  language: string,
  masterLanguage: string,
): string {
  return resolveText(line.translations, language, masterLanguage);
}

function resolveProjectionRoleLabel(
  role: string,
  characterMap: ProjectionCharacterMap | undefined,
  language: string,
  masterLanguage: string,
): string {
  // The key as written takes precedence over the trimmed one.
  const labels = characterMap && (ownEntry(characterMap, role) ?? ownEntry(characterMap, role.trim()));
  // The role itself is the last resort, whether the map, its entry or a text in a suitable
  // language is missing.
  return (labels && resolveText(labels, language, masterLanguage)) || role;
}

type TextsByLanguage = Readonly<Record<string, string>>;

/**
 * Returns the text in the display language or the master language, or in a regional variant of either. The exact master
 * text takes precedence over variants, because the author wrote it.
 */
function resolveText(texts: TextsByLanguage, language: string, masterLanguage: string): string {
  // A missing or empty text leads on to the master language. A text of spaces doesn't: it ends
  // this lookup, and the search below decides.
  const exact = (ownEntry(texts, language) || ownEntry(texts, masterLanguage))?.trim();
  if (exact) return exact;
  const wanted = [language, masterLanguage]
    .map(normalizeLanguageTag)
    .flatMap((tag) => [tag, baseLanguage(tag)]);
  // The order of the record decides here, not the order of the wanted tags. With { fr: "   ",
  // "en-GB": "Hi", en: "Hello" } and the display language "fr", the result is "Hi".
  return firstText(texts, (key) => {
    const tag = normalizeLanguageTag(key);
    // Comparing base languages lets two variants match: "PT-pt" serves a display in "pt_BR".
    return wanted.includes(tag) || wanted.includes(baseLanguage(tag));
  });
}

function firstText(texts: TextsByLanguage, isWanted: (language: string) => boolean): string {
  for (const [language, text] of Object.entries(texts)) {
    const trimmed = text.trim();
    // Blank texts are skipped, so that a later entry can still be used.
    if (trimmed !== "" && isWanted(language)) return trimmed;
  }
  return "";
}

/*
 * Checks what the projection shows for a cue: the choice of text and role label among languages,
 * the precedence of the operator's states, and the reminder of the previous line. Small helpers
 * build a payload whose last line is the current cue, and each table changes what matters to it.
 * The final test calls the builder of the previous line directly, because it compares the whole
 * result with names shown and hidden.
 */
import { expect, test } from "vitest";
import type { ProjectionPayload, ProjectionPayloadLine } from "../captions/payload";
import { DEFAULT_PROJECTION_PRESET } from "../settings/preset";
import {
  buildProjectionDisplayModel,
  buildProjectionPreviousLine,
  type ProjectionDisplayInput,
} from "./display-model";

/**
 * The text also serves as the id. Without a role, the type "dialogue" becomes the label.
 */
const line = (text: string, changes: Partial<ProjectionPayloadLine> = {}): ProjectionPayloadLine => ({
  id: text,
  role: null,
  type: "dialogue",
  translations: { en: text },
  ...changes,
});

/**
 * Changes are applied last, so a test can replace the preset or move the cue away from the last
 * line.
 */
const displayOf = (
  lines: readonly ProjectionPayloadLine[],
  changes: Partial<ProjectionDisplayInput> = {},
  characterMap?: ProjectionPayload["characterMap"],
) =>
  buildProjectionDisplayModel({
    payload: { masterLanguage: "en", lines, characterMap },
    preset: DEFAULT_PROJECTION_PRESET,
    cueIndex: lines.length - 1,
    blackoutActive: false,
    ...changes,
  });

const inLanguage = (language: string) => ({ preset: { ...DEFAULT_PROJECTION_PRESET, language } });

type TextCase = {
  readonly name: string;
  readonly language: string;
  readonly translations: Readonly<Record<string, string>>;
  readonly text: string;
};

// A translation of spaces counts as found in the exact lookup, which therefore doesn't go on to
// the exact master text. In the third case, the search by variants then takes the first usable
// entry in the order of the record, "en-GB" before "en".
test.each<TextCase>([
  {
    name: "the exact master text before a regional variant of the display language",
    language: "fr-CA",
    translations: { en: "Hello", fr: "Bonjour" },
    text: "Hello",
  },
  {
    name: "a regional variant of the display language if there is no master text",
    language: "pt_BR",
    translations: { es: "Hola", en: " ", "PT-pt": " Olá " },
    text: "Olá",
  },
  {
    name: "the first regional variant of either language if the display text is blank",
    language: "fr",
    translations: { fr: "   ", "en-GB": "Hi", en: "Hello" },
    text: "Hi",
  },
  {
    name: "nothing if there is only an unrelated language",
    language: "fr",
    translations: { de: "Hallo" },
    text: "",
  },
  {
    name: "nothing for the name of an inherited property",
    language: "constructor",
    translations: { de: "Hallo" },
    text: "",
  },
  {
    name: "the master language if the preset has none",
    language: "",
    translations: { en: "Hello" },
    text: "Hello",
  },
])("shows $name", ({ language, translations, text }) => {
  // An empty preset language is reported as the master language.
  const model = displayOf([line("x", { translations })], inLanguage(language));
  expect(model).toMatchObject({ mode: "cue", text, language: language || "en" });
});

// A role is looked up as written and then trimmed, so " NURSE " finds its label. Without a label,
// it is shown as written, including its spaces.
test.each([
  { name: "translates a role", role: " NURSE ", label: "La nourrice" },
  { name: "keeps a role without a translation", role: " JULIET ", label: " JULIET " },
  { name: "finds no label for the name of an inherited property", role: "constructor", label: "constructor" },
  { name: "labels a line without a role by its type", role: null, label: "dialogue" },
  { name: "shows no speaker for a sound", role: "NURSE", type: "accessibility_caption", label: null },
  { name: "hides names on request", role: "NURSE", hideCharacterNames: true, label: null },
])("$name", ({ role, type = "dialogue", hideCharacterNames, label }) => {
  const characterMap = { NURSE: { en: "Nurse", "fr-FR": "La nourrice" } };
  const model = displayOf(
    [line("x", { role, type })],
    { ...inLanguage("fr-FR"), hideCharacterNames },
    characterMap,
  );
  expect(model.roleLabel).toBe(label);
});

test.each([
  {
    name: "blackout before everything else",
    flags: { blackoutActive: true, testCardActive: true, standbyActive: true },
    mode: "blackout",
  },
  {
    name: "the test card before standby",
    flags: { testCardActive: true, standbyActive: true },
    mode: "test-card",
  },
  { name: "standby before the cue", flags: { standbyActive: true }, mode: "standby" },
  { name: "nothing before the first cue", flags: { cueIndex: -1 }, mode: "blank" },
  { name: "nothing after the last cue", flags: { cueIndex: 1 }, mode: "blank" },
])("shows $name", ({ flags, mode }) => {
  // The line id is null in these modes because no line decided what is shown.
  expect(displayOf([line("x")], flags)).toMatchObject({ mode, lineId: null, roleLabel: null });
});

/**
 * The type is compared without regard to case, so "SD" makes this a stage direction.
 */
const stage = line("Thunder.", { type: "SD" });
/**
 * The longest reminder that is allowed for text without Japanese characters.
 */
const sixWords = "one two three four five six";
const fourteenKana = "あ".repeat(14);

// A blank line isn't skipped like a stage direction: it is the previous line, but has nothing to
// show. "Macbeth enter の" has three words, but its one Japanese character makes the limit of 14
// characters apply, and it has 7 + 1 + 5 + 1 + 1 = 15.
test.each([
  { name: "ignores stage directions", lines: [line("Who's there?"), stage, stage], text: "Who's there?" },
  { name: "is empty if there are only stage directions before", lines: [stage], text: undefined },
  { name: "is empty after a blank line", lines: [line("Who's there?"), line(" ")], text: undefined },
  { name: "can be a sound", lines: [line("bell", { type: "accessibility_caption" })], text: "[ bell ]" },
  {
    name: "is shown in another language if there is no translation",
    lines: [line("x", { translations: { de: "Wer da?" } })],
    text: "Wer da?",
  },
  { name: "can have six words", lines: [line(sixWords)], text: sixWords },
  { name: "can't have seven words", lines: [line(`${sixWords} seven`)], text: undefined },
  { name: "can have 14 characters of Japanese", lines: [line(fourteenKana)], text: fourteenKana },
  {
    name: "can't have 15 characters if one is Japanese",
    lines: [line("Macbeth enter の")],
    text: undefined,
  },
])("the previous line $name", ({ lines, text }) => {
  // The added line is the current cue, so the last line of each case comes directly before it. A
  // missing reminder is null, which the optional access turns into undefined.
  expect(displayOf([...lines, line("Nay, answer me.")]).previousLine?.text).toBe(text);
});

test("the previous line reports whether the same role continues, even if names are hidden", () => {
  // The roles differ by a trailing space, which must not count as a change of speaker.
  const payload = {
    masterLanguage: "en",
    lines: [line("Hark!", { role: "BERNARDO " }), line("Peace!", { role: "BERNARDO" })],
  };
  const input = { payload, preset: DEFAULT_PROJECTION_PRESET, cueIndex: 1 };
  expect(buildProjectionPreviousLine(input)).toEqual({
    text: "Hark!",
    roleLabel: "BERNARDO",
    sameRole: true,
  });
  // Hiding names removes the label, but the comparison of the roles must not depend on it.
  expect(buildProjectionPreviousLine({ ...input, hideCharacterNames: true })).toEqual({
    text: "Hark!",
    roleLabel: null,
    sameRole: true,
  });
  // An explicit false disables the reminder, while the calls above leave the option out and get
  // one.
  expect(buildProjectionPreviousLine({ ...input, showPreviousLine: false })).toBeNull();
});

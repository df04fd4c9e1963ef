import { expect, test } from "vitest";
import type { ProjectionPayload, ProjectionPayloadLine } from "../captions/payload";
import { DEFAULT_PROJECTION_PRESET } from "../settings/preset";
import {
  buildProjectionDisplayModel,
  buildProjectionPreviousLine,
  type ProjectionDisplayInput,
} from "./display-model";

const line = (text: string, changes: Partial<ProjectionPayloadLine> = {}): ProjectionPayloadLine => ({
  id: text,
  role: null,
  type: "dialogue",
  translations: { en: text },
  ...changes,
});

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

test.each<TextCase>([
  {
    name: "the exact master text before a relative of the display language",
    language: "fr-CA",
    translations: { en: "Hello", fr: "Bonjour" },
    text: "Hello",
  },
  {
    name: "a relative of the display language where the master has no text",
    language: "pt_BR",
    translations: { es: "Hola", en: " ", "PT-pt": " Olá " },
    text: "Olá",
  },
  {
    name: "the first relative of either where the display text is blank",
    language: "fr",
    translations: { fr: "   ", "en-GB": "Hi", en: "Hello" },
    text: "Hi",
  },
  { name: "nothing in a foreign language", language: "fr", translations: { de: "Hallo" }, text: "" },
  {
    name: "nothing that every object inherits",
    language: "constructor",
    translations: { de: "Hallo" },
    text: "",
  },
  {
    name: "the master language when the preset names none",
    language: "",
    translations: { en: "Hello" },
    text: "Hello",
  },
])("reads $name", ({ language, translations, text }) => {
  const model = displayOf([line("x", { translations })], inLanguage(language));
  expect(model).toMatchObject({ mode: "cue", text, language: language || "en" });
});

test.each([
  { name: "translates a role", role: " NURSE ", label: "La nourrice" },
  { name: "keeps a role without a name as stored", role: " JULIET ", label: " JULIET " },
  { name: "finds no name that every object inherits", role: "constructor", label: "constructor" },
  { name: "labels a line without a role by its type", role: null, label: "dialogue" },
  { name: "names no speaker of a sound", role: "NURSE", type: "accessibility_caption", label: null },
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
    name: "blackout before all",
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
  expect(displayOf([line("x")], flags)).toMatchObject({ mode, lineId: null, roleLabel: null });
});

const stage = line("Thunder.", { type: "SD" });
const sixWords = "one two three four five six";
const fourteenKana = "あ".repeat(14);

test.each([
  { name: "passes over stage directions", lines: [line("Who's there?"), stage, stage], text: "Who's there?" },
  { name: "finds none behind the first stage direction", lines: [stage], text: undefined },
  { name: "does not look behind a blank line", lines: [line("Who's there?"), line(" ")], text: undefined },
  { name: "keeps sounds", lines: [line("bell", { type: "accessibility_caption" })], text: "[ bell ]" },
  {
    name: "takes any language rather than none",
    lines: [line("x", { translations: { de: "Wer da?" } })],
    text: "Wer da?",
  },
  { name: "takes six words", lines: [line(sixWords)], text: sixWords },
  { name: "leaves seven words out", lines: [line(`${sixWords} seven`)], text: undefined },
  { name: "takes 14 characters of Japanese", lines: [line(fourteenKana)], text: fourteenKana },
  {
    name: "leaves 15 characters out once one is Japanese",
    lines: [line("Macbeth enter の")],
    text: undefined,
  },
])("the previous line $name", ({ lines, text }) => {
  expect(displayOf([...lines, line("Nay, answer me.")]).previousLine?.text).toBe(text);
});

test("the previous line tells whether the same role goes on, with names hidden too", () => {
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
  expect(buildProjectionPreviousLine({ ...input, hideCharacterNames: true })).toEqual({
    text: "Hark!",
    roleLabel: null,
    sameRole: true,
  });
  expect(buildProjectionPreviousLine({ ...input, showPreviousLine: false })).toBeNull();
});

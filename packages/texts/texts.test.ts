/*
 * Checks the real translations of each language against the English texts. Both sides are
 * flattened to pairs of path and text, so a translation is compared with the English text at the
 * same path. Most checks collect the offending pairs and expect an empty list, so a failure shows
 * the paths and texts concerned. Missing translations pass, because they are shown in English.
 */
import { describe, expect, test } from "vitest";
import { en } from "./locales/en";
import { TEXT_LOCALES } from "./text-table";
import { translations } from "./translations";

/** Returns all texts with their paths. */
function flat(texts: object, path = ""): [path: string, text: string][] {
  // Lists are entered too, with the index as the last part of the path: the second text of a list
  // "steps" becomes "steps/1".
  return Object.entries(texts).flatMap(([key, text]) =>
    typeof text === "string" ? [[`${path}${key}`, text]] : flat(text, `${path}${key}/`),
  );
}

/**
 * Longer names come before the shorter ones they contain, because the first matching alternative
 * wins: "Go Live" has to be kept whole, not just its "Live".
 */
const NAMES =
  /\b(?:Orrivane Cue Vezevod|Orrivane Cue|App Store|Finder|Go Live|Live|QLab|DOZ|Viewer|GO|Mac)\b/g;
const SUPPORT_CODE = / · DODAZEZEV_\w+$/;

/** Texts whose translations may omit a name that is in the English text. */
const WITHOUT_NAME = ["showList/localCopy/localCacheUpdateRequired", "showList/failures/packageAdmission"];
/** Only shown on a Mac, so the Polish text may inflect the word "Mac". */
const ON_A_MAC = "system/messages/moveToApplicationsDetail";

/** Buttons on the console and in its panels that can be used while a show is live. */
const LIVE_BUTTONS = [
  "navigation/entry/backToShows",
  "console/header/endShow",
  "console/header/intermission/buttonLabel",
  "console/header/intermission/extend",
  "console/header/intermission/end",
  "console/paging/earlierLines",
  "console/paging/laterLines",
  "console/previewPanel/mobileMode",
  "console/previewPanel/projectionMode",
  "console/previewPanel/rotateLabel",
  "console/controlBar/jumpAction",
  "common/skipStageDirections",
  "common/hideCharacterNames",
  "console/controlBar/showPreviousLine",
  "console/controlBar/lowGlareMode",
  "console/controlBar/previousTitle",
  "console/controlBar/nextTitle",
  "console/controlBar/blackout",
  "console/controlBar/resync",
  "console/quitting/cancelQuit",
  "console/quitting/blackoutAndQuit",
  "console/shortcuts/shortcutSettings",
  "console/footer/qlabEnabled",
  "console/phones/phoneDelivery",
  "console/phones/closeAudiencePanel",
  "console/phones/connectPhones",
  "console/phones/reconnectPhones",
  "console/phones/disconnectPhones",
  "console/phones/resyncPhones",
  "console/subtitleUpdates/title",
  "console/subtitleUpdates/apply",
  "projectorSettings/shared/title",
  "outputs/windows/reactivate",
  "qlab/page/switchManual",
  "qlab/page/resumeFollow",
  "system/menu/standard/quit",
];

const english = new Map(flat(en));

describe.each(TEXT_LOCALES.filter((locale) => locale !== "en"))("%s", (locale) => {
  const translated = flat(translations[locale] ?? {});
  const inEnglish = (path: string) => english.get(path) ?? "";
  /** Returns the translations that don't match the English text in some respect. */
  const offending = (agrees: (text: string, original: string, path: string) => boolean) =>
    translated.filter(([path, text]) => !agrees(text, inEnglish(path), path));

  test("has no translations without an English text", () => {
    // A path that English lacks yields "", so this reports unknown paths as well as translations
    // of empty English texts.
    expect(offending((_, original) => original !== "")).toEqual([]);
  });

  test('keeps placeholders, names, support codes and a final "…"', () => {
    // Sorting lets a translation reorder its placeholders, but each must occur equally often: "{n}
    // of {count}" and "{count}: {n}" both give "{count},{n}".
    const placeholders = (text: string) => (text.match(/\{\w+\}/g) ?? []).sort().join();
    const kept = (text: string) => `${placeholders(text)}${SUPPORT_CODE.exec(text)} ${text.endsWith("…")}`;
    expect(offending((text, original) => kept(text) === kept(original))).toEqual([]);
    expect(
      offending(
        (text, original, path) =>
          WITHOUT_NAME.includes(path) ||
          path === ON_A_MAC ||
          (original.match(NAMES) ?? []).every((name) => text.includes(name)),
      ),
    ).toEqual([]);
  });

  test("only mentions the Mac where English does, and in a form that can be replaced by PC", () => {
    const names = (text: string) => /\bMac\b/.test(text);
    expect(
      offending(
        (text, original, path) =>
          path === ON_A_MAC || (!/Mac[a-z]/.test(text) && (names(original) || !names(text))),
      ),
    ).toEqual([]);
  });

  test("gives each button of a live show a different label", () => {
    // Later entries win, so untranslated buttons keep their English label and are compared as the
    // user would see them.
    const words = new Map([...english, ...translated]);
    const buttons = LIVE_BUTTONS.map((path) => words.get(path));
    // Reports a label whose first occurrence is at an earlier index, and also an empty one or a
    // path that no longer exists.
    expect(buttons.filter((word, index) => !word || buttons.indexOf(word) !== index)).toEqual([]);
  });

  test("contains no invisible characters", () => {
    // No-break spaces belong to another Unicode category than Cf, so the French texts may contain
    // them.
    expect(offending((text) => !/[\p{Cf}\n\t]/u.test(text))).toEqual([]);
  });
});

test("French punctuation has no-break spaces", () => {
  const texts = JSON.stringify(translations.fr);
  expect(texts).toContain("«\u00a0{show}\u00a0»");
  // Finds ordinary spaces where a no-break space belongs. The nine neighbouring characters only
  // help to locate the text in a failure.
  expect(texts.match(/« .{9}|.{9} [:;?!»%]/g)).toBeNull();
});

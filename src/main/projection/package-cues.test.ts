/*
 * Checks the two questions that are asked about a package's cues: whether the enabled outputs have
 * all their texts, and what the operator sees around the current cue. The cases change single
 * values of the sample show with `replaceAt`.
 */
import { expect, test } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { presentPackageCueContext, selectedProjectionLanguagesMaterialized } from "./package-cues";

const { cues } = showPackageDocuments();
/**
 * German is needed by "screen-b" as its main language and by "screen-c" as its second one, so each
 * of them must notice a missing German text.
 */
const outputs = [
  { outputId: "main", language: "en", secondaryLanguage: null },
  { outputId: "screen-b", language: "de", secondaryLanguage: null },
  { outputId: "screen-c", language: "en", secondaryLanguage: "de" },
] as const;

test.each([
  { enabled: [], isComplete: true },
  { enabled: ["main"], isComplete: true },
  { enabled: ["main", "screen-b"], isComplete: false },
  { enabled: ["screen-c"], isComplete: false },
] as const)(
  "with a blank German cue, outputs [$enabled] are complete: $isComplete",
  ({ enabled, isComplete }) => {
    // Two spaces count as no text, because the texts are trimmed.
    const withBlank = replaceAt(cues, "cues.1.texts.de", "  ");
    expect(selectedProjectionLanguagesMaterialized(withBlank.cues, enabled, outputs)).toBe(isComplete);
    // The unchanged list must still be complete, although the result for the changed one is cached
    // by now.
    expect(selectedProjectionLanguagesMaterialized(cues.cues, enabled, outputs)).toBe(true);
  },
);

test("contains the current cue and its neighbours in the operator's language", () => {
  const activePackage = { verified: { cues: replaceAt(cues, "cues.0.kind", "stage_direction") } };
  expect(presentPackageCueContext(activePackage, 1, "fr")).toEqual({
    count: 2,
    currentIndex: 1,
    previous: {
      cueNumber: "1",
      roleLabel: "Bernardo",
      text: "Who's there?",
      isStageDirection: true,
      index: 0,
      position: 1,
    },
    current: expect.objectContaining({ text: "Nay, answer me.", isStageDirection: false, position: 2 }),
    next: null,
  });
  expect(presentPackageCueContext(activePackage, 0, "de").next?.text).toBe("Nein, mir antwortet.");
  // Without a package the given index 0 becomes null, as there is no cue it could point to.
  expect(presentPackageCueContext(null, 0, "en")).toMatchObject({
    count: 0,
    currentIndex: null,
    current: null,
  });
});

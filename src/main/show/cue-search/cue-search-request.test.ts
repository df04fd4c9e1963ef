/*
 * Runs search requests against the documents of a sample package and checks the complete way from
 * query to checked response, once with a match and once with a cue that the contract rejects.
 */
import { expect, test } from "vitest";
import { showPackageDocuments } from "../../../../tests/builders/show-package-documents";
import { answerCueSearchRequest } from "./cue-search-request";

const { cues, profiles } = showPackageDocuments();
const [firstCue] = cues.cues;
if (!firstCue) throw new Error("The package has no cue.");

/**
 * Only the first cue is marked as a sound, so the bracketed text below shows that the payload's
 * line type reaches the result.
 */
const lines = cues.cues.map(({ lineId, texts }) => ({
  id: lineId,
  role: null,
  type: lineId === firstCue.lineId ? "accessibility_caption" : "dialogue",
  translations: texts,
}));
const show = { cues, profiles, payload: { masterLanguage: "en", lines } };

test("the controller finds a cue, in the language of the first output", () => {
  // The query is English but the row is German: a cue is found by any translation and shown in the
  // output's language.
  expect(answerCueSearchRequest(show, { query: "there" })).toMatchObject({
    ok: true,
    results: [{ lineId: firstCue.lineId, text: "[ Wer da? ]", isAccessibilityCaption: true }],
  });
});

// The cue number is longer than the contract allows.
const brokenCues = { ...cues, cues: [{ ...firstCue, cueNumber: "1".repeat(65) }] };

test("a cue that violates the contract makes the search fail with its code", () => {
  // The error arises when the finished answer is checked, and comes back as a refusal instead of
  // being thrown.
  expect(answerCueSearchRequest({ ...show, cues: brokenCues }, { query: "" })).toEqual({
    ok: false,
    code: "internal_error",
    diagnosticCode: "DODAZEZEV_CUE_LOOKUP_SEARCH_FAILED",
  });
});

import { expect, test } from "vitest";
import { showPackageDocuments } from "../../../../tests/builders/show-package-documents";
import { answerCueSearchRequest } from "./cue-search-request";

const { cues, profiles } = showPackageDocuments();
const [firstCue] = cues.cues;
if (!firstCue) throw new Error("The package has no cue.");

const lines = cues.cues.map(({ lineId, texts }) => ({
  id: lineId,
  role: null,
  type: lineId === firstCue.lineId ? "accessibility_caption" : "dialogue",
  translations: texts,
}));
const valid = {
  isFromController: true,
  show: { cues, profiles, payload: { masterLanguage: "en", lines } },
  request: { query: " there " },
};

test("the controller finds a cue and reads it in the first output's language", () => {
  expect(answerCueSearchRequest(valid)).toMatchObject({
    ok: true,
    results: [{ lineId: firstCue.lineId, text: "[ Wer da? ]", isAccessibilityCaption: true }],
  });
});

// Longer than any row may be.
const brokenCues = { ...cues, cues: [{ ...firstCue, cueNumber: "1".repeat(65) }] };

test.each([
  {
    name: "another window",
    change: { isFromController: false, show: null },
    code: "invalid_request",
    reason: "SENDER_REJECTED",
  },
  {
    name: "no open show",
    change: { show: null, request: null },
    code: "not_ready",
    reason: "NO_ACTIVE_PACKAGE",
  },
  {
    name: "a page of a search",
    change: { request: { query: "there", window: { offset: 0, limit: 10 } } },
    code: "invalid_request",
    reason: "INVALID_REQUEST",
  },
  {
    name: "a row that breaks the contract",
    change: { show: { ...valid.show, cues: brokenCues }, request: { query: "" } },
    code: "internal_error",
    reason: "SEARCH_FAILED",
  },
])("$name is refused with $code", ({ change, code, reason }) => {
  expect(answerCueSearchRequest({ ...valid, ...change })).toEqual({
    ok: false,
    code,
    diagnosticCode: `DODAZEZEV_CUE_LOOKUP_${reason}`,
  });
});

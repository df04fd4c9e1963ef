/*
 * Checks how script lines are classified by type and role, and how sound captions get their
 * brackets.
 */
import { expect, test } from "vitest";
import {
  formatAccessibilityCaption,
  isAccessibilityCaptionLine,
  isProjectionStageLine,
} from "./stage-direction";

// Runs of spaces and hyphens become one underscore in accessibility types, but existing
// underscores aren't merged. Stage terms are merely trimmed and lowercased, so two spaces inside
// one don't match.
test.each([
  { type: "accessibility_caption", kind: "accessibility" },
  { type: "ACCESSIBILITY - CAPTION", kind: "accessibility" },
  { type: " accessibility-caption ", kind: "accessibility" },
  { type: "accessibility_caption", role: "SD", kind: "accessibility" },
  { type: "accessibility__caption", kind: "dialogue" },
  { type: "accessibility captions", kind: "dialogue" },
  { type: "Stage Direction", kind: "stage" },
  { type: " Stage_Dir ", kind: "stage" },
  { type: "dialogue", role: "S.D.", kind: "stage" },
  { type: "stage  direction", kind: "dialogue" },
  { type: "S.D", kind: "dialogue" },
  { type: null, role: null, kind: "dialogue" },
  { type: undefined, kind: "dialogue" },
] as const)("classifies type $type with role $role as $kind", ({ kind, ...line }) => {
  // Comparing both results at once shows that a line never has both kinds, even with the role
  // "SD".
  expect({
    accessibility: isAccessibilityCaptionLine(line),
    stage: isProjectionStageLine(line),
  }).toEqual({ accessibility: kind === "accessibility", stage: kind === "stage" });
});

// Brackets are removed if the text starts and ends with them, and one pair at most, so
// "[[thunder]]" keeps its inner pair.
test.each([
  { text: "door slams", caption: "[ door slams ]" },
  { text: "  [door slams]\n", caption: "[ door slams ]" },
  { text: "   ", caption: "" },
  { text: "[]", caption: "[  ]" },
  { text: "[", caption: "[ [ ]" },
  { text: "[[thunder]]", caption: "[ [thunder] ]" },
  { text: "[a] and [b]", caption: "[ a] and [b ]" },
])('writes "$text" as "$caption"', ({ text, caption }) => {
  expect(formatAccessibilityCaption(text)).toBe(caption);
});

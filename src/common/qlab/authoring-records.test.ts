/*
 * Tests the schema of the request that prepares writing captions into QLab. Each case replaces one
 * place of a valid request, given as a dotted path, so the outcome can be traced to that place.
 * The tables cover accepted values, refusals with their own message and path, and plain refusals.
 */
import { expect, test } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { uuid } from "../../../tests/builders/snapshots";
import {
  QLAB_SELECTION_LIMIT,
  type QlabAuthoringPrepareRequest,
  QlabAuthoringPrepareRequestSchema,
} from "./authoring-records";

const request: QlabAuthoringPrepareRequest = {
  packageId: uuid(1),
  expectedSourceRevisionId: "a".repeat(64),
  normalWorkspaceConfirmed: true,
  selectedStableCueKeys: ["line:1", "line:2"],
  options: {
    projectionOutputs: [
      {
        language: "en",
        displayStyle: {
          fontFamily: "Menlo",
          fontSize: 72,
          textColor: "#FFFFff",
          horizontalPercent: 50,
          verticalPercent: 25,
          canvasWidth: 1920,
          canvasHeight: 1080,
        },
      },
    ],
  },
  target: {
    workspaceUniqueId: "workspace",
    cueListUniqueId: "list",
    parentCueUniqueId: null,
    anchorCueUniqueId: "cue",
    placement: "after",
  },
};

/**
 * The keys are distinct, so at the limit and one above it only the length matters, not the check
 * for duplicates.
 */
const keys = (count: number) => Array.from({ length: count }, (_, index) => `line:${index}`);

// The optional third value is what parsing returns, by default the input itself. Identifiers are
// trimmed, so " cue " becomes "cue".
test.each([
  ["selectedStableCueKeys", keys(QLAB_SELECTION_LIMIT)],
  ["options", {}],
  ["target.anchorCueUniqueId", " cue ", "cue"],
  ["options.projectionOutputs.0.qlabLayer", null],
])("a request with %s as %j is accepted", (place, value, crosses: unknown = value) => {
  const parsed = QlabAuthoringPrepareRequestSchema.parse(replaceAt(request, place, value));
  expect(parsed).toEqual(replaceAt(request, place, crosses));
});

const anchor = "target.anchorCueUniqueId";

// Placement and anchor are checked together, and the issue is reported at the anchor even when the
// placement was changed. " line:1 " counts as a duplicate because keys are trimmed before they are
// compared.
test.each([
  ["target.placement", "end", anchor, "End placement cannot include an anchor cue."],
  [anchor, null, anchor, "Before/after placement requires an exact anchor cue."],
  [
    "selectedStableCueKeys",
    ["line:1", " line:1 "],
    "selectedStableCueKeys",
    "Cue selection contains duplicate stable keys.",
  ],
])("a request with %s as %j is refused at %s: %s", (place, value, reportedAt, message) => {
  const { error } = QlabAuthoringPrepareRequestSchema.safeParse(replaceAt(request, place, value));
  expect(error?.issues).toMatchObject([{ path: reportedAt.split("."), message }]);
});

const style = "options.projectionOutputs.0.displayStyle";

// Two spaces are refused as an identifier because nothing is left after trimming. The revision
// must be in lower case, unlike the text colour, which may mix cases.
test.each([
  ["selectedStableCueKeys", keys(QLAB_SELECTION_LIMIT + 1)],
  ["selectedStableCueKeys", []],
  ["normalWorkspaceConfirmed", false],
  ["expectedSourceRevisionId", "A".repeat(64)],
  ["target.workspaceUniqueId", "  "],
  ["options.shadow", true],
  [`${style}.fontFamily`, "Comic"],
  [`${style}.canvasWidth`, 319],
  [`${style}.canvasHeight`, 1080.5],
  [`${style}.textColor`, "white"],
])("a request with %s as %j is refused", (place, value) => {
  const { error } = QlabAuthoringPrepareRequestSchema.safeParse(replaceAt(request, place, value));
  // A single issue shows that nothing but the replaced value was refused.
  expect(error?.issues).toHaveLength(1);
});

import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { readQlabBridgeScriptPayload } from "../../go-input/bridge-script";
import { UNFINISHED_CAPTION } from "../reading/place-script";
import type { QlabAuthoringReadbackCue } from "../reading/readback-records";
import { withWholeCharacters } from "../scripts/whole-characters";
import {
  appearanceMatches,
  awaitsStages,
  type ExpectedAppearance,
  isForeignFont,
  type ReadTextCue,
} from "./appearance-match";
import { captionChildrenOf } from "./caption-text";
import {
  bridgeChildrenOf,
  CUE_TIMING,
  captionGroupTimingMatches,
  earlierChildrenOf,
  isGroupRow,
  outputChildrenOf,
  outputIdOf,
  timingMatches,
} from "./owned-cues";
import { stableJson } from "./stable-json";

export type ReadbackRules = {
  /** The file from which Script cues read the launch token. Absent for the default one. */
  readonly tokenFilePath?: string | undefined;
  /** The Group was dragged into QLab, and may still lack its Script cue. */
  readonly stagedNative?: boolean;
  readonly ignoreAppearance?: boolean;
};

/** Whether a cue in QLab matches its row. Only this proves that a caption was written. */
export function readbackRowMatches(
  cue: QlabAuthoringReadbackCue,
  row: QlabProjectionCueRow,
  rules: ReadbackRules = {},
): boolean {
  if (row.qlabCueType === "memo") return memoMatches(cue, row);
  const isGroup = isGroupRow(row);
  if (isGroup && cue.qlabCueType !== "Group") return false;
  if (!isGroup && row.qlabCueType === "text" && cue.qlabCueType !== "Text") return false;
  return (
    !hasStrayCaption(cue, row) &&
    textsMatch(cue, row, rules) &&
    (row.dozSync === null || bridgeMatches(cue, row.dozSync.bridgeMessage, rules)) &&
    rowTimingMatches(cue, row)
  );
}

function memoMatches(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  return (
    cue.qlabCueType === "Memo" &&
    cue.qName === withWholeCharacters(row.qlab.qName) &&
    cue.notes.includes(memoNotesOf(row))
  );
}

export function memoNotesOf({ notes, action, lineId, sequence }: QlabProjectionCueRow): string {
  return notes || `Lanternquill ${action}; lineId=${lineId}; sequence=${sequence}`;
}

/** Whether the cue shows a text for an output that the row doesn't have. An emptied Text cue is harmless. */
function hasStrayCaption(
  cue: QlabAuthoringReadbackCue,
  { projectionOutputs }: QlabProjectionCueRow,
): boolean {
  const ids = new Set(projectionOutputs.map(({ id }) => id));
  return (
    outputChildrenOf(cue).some((child) => child.text && !ids.has(outputIdOf(child))) ||
    (projectionOutputs.length === 0 && earlierChildrenOf(cue).length > 1)
  );
}

function textsMatch(
  cue: QlabAuthoringReadbackCue,
  row: QlabProjectionCueRow,
  { ignoreAppearance = false }: ReadbackRules,
): boolean {
  const shows = (actual: ReadTextCue, text: string, appearance: ExpectedAppearance) =>
    actual.text === text && (ignoreAppearance || appearanceMatches(actual, appearance));
  const { projectionOutputs } = row;
  const [output] = projectionOutputs;
  const outputChildren = outputChildrenOf(cue);
  const [earlierChild, ...moreEarlierChildren] = earlierChildrenOf(cue);
  const onlyEarlierChild = moreEarlierChildren.length === 0 ? earlierChild : undefined;
  if (output && (isGroupRow(row) || outputChildren.length > 0)) {
    return projectionOutputs.every(({ id, text, qlab }) => {
      const [child, ...others] = outputChildren.filter((other) => outputIdOf(other) === id);
      return child !== undefined && others.length === 0 && shows(child, text, qlab);
    });
  }
  if (output && row.qlabCueType === "text") {
    return [cue, onlyEarlierChild].some((actual) => actual && shows(actual, output.text, output.qlab));
  }
  if (isGroupRow(row)) return onlyEarlierChild !== undefined && shows(onlyEarlierChild, row.text, row.qlab);
  return shows(cue, row.text, row.qlab);
}

function bridgeMatches(
  cue: QlabAuthoringReadbackCue,
  expectedMessage: string,
  { tokenFilePath, stagedNative = false }: ReadbackRules,
): boolean {
  const [bridge, ...others] = bridgeChildrenOf(cue);
  if (!bridge) return stagedNative;
  const payload = readQlabBridgeScriptPayload(bridge.scriptSource ?? "", tokenFilePath);
  return (
    others.length === 0 &&
    payload !== null &&
    matchesFlatBridgeMessage(payload, expectedMessage) &&
    timingMatches(bridge, CUE_TIMING.bridgeChild)
  );
}

const MAX_MESSAGE_MEMBERS = 32;

/**
 * Whether the payload has exactly the members of the expected message. Messages with nested values never
 * match.
 */
export function matchesFlatBridgeMessage(
  payload: Readonly<Record<string, unknown>>,
  expectedMessage: string,
): boolean {
  let expected: unknown;
  try {
    expected = JSON.parse(expectedMessage);
  } catch {
    return false;
  }
  if (!isJsonObject(expected)) return false;
  const members = Object.entries(expected);
  return (
    members.length >= 1 &&
    members.length <= MAX_MESSAGE_MEMBERS &&
    Object.keys(payload).length === members.length &&
    members.every(
      ([name, value]) =>
        (value === null || typeof value !== "object") &&
        Object.hasOwn(payload, name) &&
        payload[name] === value,
    )
  );
}

function rowTimingMatches(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  if (row.qlabCueType !== "text") return true;
  if (!isGroupRow(row)) {
    const shown = outputChildrenOf(cue)[0] ?? earlierChildrenOf(cue)[0] ?? cue;
    return timingMatches(shown, CUE_TIMING.caption);
  }
  return (
    cue.groupMode === "timeline" &&
    captionGroupTimingMatches(cue) &&
    captionChildrenOf(cue).every((child) => timingMatches(child, CUE_TIMING.captionChild))
  );
}

/** Settings that an update must not change when the operator keeps those made in QLab. */
const PRESERVED_SETTINGS = [
  "uniqueId",
  "qName",
  "stageName",
  "stageId",
  "layer",
  "textAlignment",
  "translationX",
  "translationY",
  "fontFamily",
  "fontName",
  "fontSize",
  "fixedWidth",
  "textColor",
  "groupMode",
  "preWait",
  "postWait",
  "duration",
  "fadeAndStopOthers",
  "fadeAndStopOthersTime",
] as const satisfies readonly (keyof ReadTextCue)[];

type PreservedSetting = (typeof PRESERVED_SETTINGS)[number];

/** Differences that an update is expected to cause. */
function mayDiffer(
  setting: PreservedSetting,
  before: ReadTextCue,
  after: ReadTextCue,
  mayGetStage: boolean,
): boolean {
  // An empty text has no style.
  const hasStyle = before.text !== "" && after.text !== "";
  switch (setting) {
    case "stageName":
    case "stageId":
      return mayGetStage && !before.stageId;
    case "fontFamily":
    case "fontName":
      // QLab substitutes another font for characters that the chosen one lacks.
      return !hasStyle || before[setting] === null || isForeignFont(before) || isForeignFont(after);
    case "fontSize":
    case "textColor":
      // Null stands for mixed styles, and new text has a single one.
      return !hasStyle || before[setting] === null;
    default:
      return false;
  }
}

export function preservedQlabSettingsMatch(
  before: QlabAuthoringReadbackCue,
  after: QlabAuthoringReadbackCue,
): boolean {
  const mayGetStage = awaitsStages(before);
  const isSame = (one: ReadTextCue, other: ReadTextCue | undefined) =>
    other !== undefined &&
    PRESERVED_SETTINGS.every(
      (setting) =>
        stableJson(one[setting]) === stableJson(other[setting]) ||
        mayDiffer(setting, one, other, mayGetStage),
    );
  return (
    isSame(before, after) &&
    before.children.every(
      (child) =>
        // Left behind by an interrupted run, and deleted by the next one.
        child.notes === UNFINISHED_CAPTION ||
        isSame(
          child,
          after.children.find(({ uniqueId }) => uniqueId === child.uniqueId),
        ),
    )
  );
}

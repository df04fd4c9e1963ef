/*
 * Turns rows of a QLab projection manifest into the cue records that reading the workspace
 * returns. A row becomes a memo, a single text cue or a timeline group with children, depending on
 * its type, its number of outputs and whether it has DOZ sync. The finished cues can then be
 * wrapped as the readback of a whole cue list.
 */
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type {
  QlabAuthoringReadbackChild,
  QlabAuthoringReadbackCue,
  QlabAuthoringTargetReadback,
} from "../../src/main/qlab/authoring/reading/readback-records";
import { bridgeScriptSource } from "../../src/main/qlab/go-input/bridge-script";

/**
 * Part of the owner text in the notes of the main cue and its caption children. The bridge child
 * does not carry it.
 */
export const JOB_ID = "c4e7b1a0-95d3-4e6f-b8a2-1f6c0d3e7a43";

const anyCue = {
  qlabCueType: "Text",
  text: null,
  stageName: null,
  stageId: null,
  layer: null,
  textAlignment: null,
  translationY: null,
  groupMode: null,
  preWait: 0,
  postWait: 0,
  duration: 43_200,
  fadeAndStopOthers: 0,
  fadeAndStopOthersTime: 0,
};

/** The cue that QLab returns for a caption that has not been changed since it was placed. */
export function placedCaption(row: QlabProjectionCueRow): QlabAuthoringReadbackCue {
  const { stableCueKey, cueNumber, dozSync, projectionOutputs, qlab, qlabCueType } = row;
  const owner = `Lanternquill job: ${JOB_ID} | Lanternquill cue key: ${stableCueKey}`;
  const cue = {
    ...anyCue,
    uniqueId: `cue-${stableCueKey}`,
    qName: qlab.qName,
    cueNumber,
    notes: `${owner} | ${row.notes ?? ""}`,
    fadeAndStopOthers: 2,
    children: [],
  };
  // A memo returns before its outputs are looked at, so its text stays null and it has no
  // children.
  if (qlabCueType === "memo") return { ...cue, qlabCueType: "Memo" };
  const captions = projectionOutputs.map(
    (output): QlabAuthoringReadbackChild => ({
      ...anyCue,
      uniqueId: `${cue.uniqueId}-${output.id}`,
      qName: output.qlab.qName,
      notes: `Lanternquill projection child cue: ${output.id}; | ${owner}`,
      text: output.text,
      layer: output.qlab.layer,
      textAlignment: output.qlab.textAlignment,
      translationY: output.qlab.translationY,
      scriptSource: null,
    }),
  );
  const [caption] = captions;
  // A lone caption without sync is not wrapped in a group: its text and layout move to the main
  // cue, which keeps its own id and notes. Two captions, or one caption with sync, become a group.
  if (caption && captions.length === 1 && !dozSync) {
    const { text, layer, textAlignment, translationY } = caption;
    return { ...cue, text, layer, textAlignment, translationY };
  }
  const bridge = dozSync && {
    ...anyCue,
    uniqueId: `${cue.uniqueId}-bridge`,
    qlabCueType: "Script",
    qName: dozSync.qName,
    notes: "Lanternquill DOZ sync local-bridge Script cue",
    duration: 0,
    scriptSource: bridgeScriptSource(dozSync.bridgeMessage),
  };
  // The bridge comes after the captions, so one caption with sync gives two children.
  return {
    ...cue,
    qlabCueType: "Group",
    groupMode: "timeline",
    children: bridge ? [...captions, bridge] : captions,
  };
}

/** Result of reading a cue list with these captions. `numbers` are the cue numbers of other cues in the workspace. */
export function readbackOf(
  cues: readonly QlabAuthoringReadbackCue[],
  numbers: Readonly<Record<string, string>> = {},
): QlabAuthoringTargetReadback {
  const others = Object.entries(numbers).map(([cueNumber, uniqueId]) => ({ cueNumber, uniqueId }));
  // The occupied numbers include those of the given cues as well as the others, while cueCount
  // counts only the given cues.
  return {
    identity: { workspaceUniqueId: "workspace", cueListUniqueId: "list", parentCueUniqueId: null },
    checkedAt: "2030-03-01T19:30:00.000Z",
    workspaceRunning: false,
    isEditMode: true,
    isShowMode: false,
    isDemoMode: null,
    cueCount: cues.length,
    occupiedCueNumbers: [...cues.map(({ cueNumber, uniqueId }) => ({ cueNumber, uniqueId })), ...others],
    anchorCueUniqueId: null,
    cues,
  };
}

import {
  QLAB_BRIDGE_CHILD_LABEL,
  QLAB_EARLIER_CHILD_LABEL,
  QLAB_JOB_LABEL,
  QLAB_OUTPUT_CHILD_LABEL,
  readQlabStableCueKey,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type {
  QlabAuthoringReadbackChild,
  QlabAuthoringReadbackCue,
  QlabAuthoringTargetReadback,
  QlabWorkspaceScan,
} from "../reading/readback-records";

export type PlacedGroup = QlabWorkspaceScan["groups"][number];

export function isOwnedByJob({ notes }: { readonly notes: string }, jobId: string): boolean {
  return notes.includes(QLAB_JOB_LABEL + jobId);
}

/** The show's captions in a workspace, by their stable cue keys. */
export function indexOwnedQlabGroups(
  scan: QlabWorkspaceScan,
  jobId: string,
): ReadonlyMap<string, readonly PlacedGroup[]> {
  return byStableKey(scan.groups.filter((cue) => isOwnedByJob(cue, jobId)));
}

/** Finds the target's cues that have one of the keys. */
export function selectedCueMap(
  { cues }: QlabAuthoringTargetReadback,
  keys: readonly string[],
): ReadonlyMap<string, readonly QlabAuthoringReadbackCue[]> {
  const wanted = new Set(keys);
  return byStableKey(cues, (key) => wanted.has(key));
}

function byStableKey<Cue extends { readonly notes: string }>(
  cues: readonly Cue[],
  isWanted: (key: string) => boolean = () => true,
): ReadonlyMap<string, readonly Cue[]> {
  const index = new Map<string, Cue[]>();
  for (const cue of cues) {
    const key = readQlabStableCueKey(cue.notes);
    if (key === null || !isWanted(key)) continue;
    const others = index.get(key);
    if (others) others.push(cue);
    else index.set(key, [cue]);
  }
  return index;
}

/** A caption needs a Group when it has more than one Text cue, or a Script cue that reports its GO. */
export function isGroupRow({ qlabCueType, projectionOutputs, dozSync }: QlabProjectionCueRow): boolean {
  return qlabCueType === "text" && (projectionOutputs.length > 1 || dozSync !== null);
}

export function outputChildrenOf({
  children,
}: QlabAuthoringReadbackCue): readonly QlabAuthoringReadbackChild[] {
  return children.filter(({ notes }) => notes.includes(QLAB_OUTPUT_CHILD_LABEL));
}

export function earlierChildrenOf({
  children,
}: QlabAuthoringReadbackCue): readonly QlabAuthoringReadbackChild[] {
  return children.filter(({ notes }) => notes.includes(QLAB_EARLIER_CHILD_LABEL));
}

export function bridgeChildrenOf({
  children,
}: QlabAuthoringReadbackCue): readonly QlabAuthoringReadbackChild[] {
  return children.filter(
    ({ qlabCueType, notes }) => qlabCueType === "Script" && notes.includes(QLAB_BRIDGE_CHILD_LABEL),
  );
}

// Reads the whole id, because "output-1" must not match "output-10".
const OUTPUT_ID = new RegExp(`${QLAB_OUTPUT_CHILD_LABEL} ([^;|\\s]*)`);

export function outputIdOf({ notes }: { readonly notes: string }): string {
  return OUTPUT_ID.exec(notes)?.[1] ?? "";
}

/**
 * `duration` is in seconds. `fadeAndStopOthers` is QLab's own number: 0 stops no other cue, 2 stops those of
 * the same list.
 */
export type CueTiming = { readonly duration: number; readonly fadeAndStopOthers: number };

/** Twelve hours in seconds: a caption stays until the next one. */
const CAPTION_DURATION = 43_200;

/** With this timing, a GO shows a caption and removes the previous one. */
export const CUE_TIMING = {
  caption: { duration: CAPTION_DURATION, fadeAndStopOthers: 2 },
  captionChild: { duration: CAPTION_DURATION, fadeAndStopOthers: 0 },
  bridgeChild: { duration: 0, fadeAndStopOthers: 0 },
} as const;

export function timingMatches(
  cue: Omit<QlabAuthoringReadbackChild, "scriptSource">,
  { duration, fadeAndStopOthers }: CueTiming,
): boolean {
  return (
    cue.preWait === 0 &&
    cue.postWait === 0 &&
    cue.duration === duration &&
    cue.fadeAndStopOthers === fadeAndStopOthers &&
    cue.fadeAndStopOthersTime === 0
  );
}

/** QLab calculates a Group's duration from its cues, and the designer's own may last longer than the caption. */
export function captionGroupTimingMatches(group: QlabAuthoringReadbackCue): boolean {
  const outputIds = new Set(outputChildrenOf(group).map(outputIdOf));
  const own = [...outputIds, ...earlierChildrenOf(group), ...bridgeChildrenOf(group)];
  const isLonger = own.length < group.children.length && (group.duration ?? 0) > CAPTION_DURATION;
  return timingMatches(isLonger ? { ...group, duration: CAPTION_DURATION } : group, CUE_TIMING.caption);
}

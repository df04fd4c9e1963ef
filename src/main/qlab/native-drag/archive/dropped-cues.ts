/*
 * Adds a caption's Group cue and its Text cues to a keyed archive by copying the template's cues
 * and replacing the fields that differ. Notes are checked first, then one Text cue is created per
 * projection output, and last the Group whose child list refers to them. New values are added to
 * the archive as objects, and the cues hold references to them. The caller gets the Group's new id
 * and its reference in the archive, together with the caption's own key and marker.
 */
import { randomUUID } from "node:crypto";
import {
  QLAB_CUE_KEY_LABEL,
  QLAB_JOB_LABEL,
  QLAB_OUTPUT_CHILD_LABEL,
  QLAB_REVISION_LABEL,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import type {
  QlabProjectionOutput,
  QlabProjectionPackManifest,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import { qlabLayer } from "@lanternquill/runtime-client/qlab/record-fields";
import { CUE_TIMING } from "../../authoring/placement/owned-cues";
import { withWholeCharacters } from "../../authoring/scripts/whole-characters";
import type { PlistUid } from "../../property-list/plist-value";
import type { SavedStage } from "../stages/saved-stages";
import type { CueTemplate } from "./cue-template";
import { notesField, numberField, timingFields } from "./cue-values";
import type { DraggableCue } from "./draggable-cues";
import { styledText } from "./text-style";

/**
 * Counted in UTF-16 code units, as string length is. Longer Group notes raise an error instead of
 * being cut, because a cut could remove the marker or part of a label.
 */
const MAX_NOTES_LENGTH = 4096;
/** QLab's number for the Group mode "timeline". */
const TIMELINE_MODE = 3;

/**
 * The id is the one written into the archive as the Group's uniqueID. The key and the marker are
 * copied from the caption and also stand in the Group's notes.
 */
export type DroppedGroup = {
  readonly stableCueKey: string;
  readonly groupCueUniqueId: string;
  readonly marker: string;
};

type MakeOptions = {
  readonly manifest: QlabProjectionPackManifest;
  readonly stages: readonly SavedStage[];
};

/** Creates the Group of one caption, with a Text cue for each output. Its Script cue is added after the drop. */
export function makeGroup(
  template: CueTemplate,
  cue: DraggableCue,
  { manifest, stages }: MakeOptions,
): DroppedGroup & { readonly reference: PlistUid } {
  const { archive, group, children } = template;
  const { row, stableCueKey, marker } = cue;
  // The length is checked before anything is added, because the archive can't remove objects
  // again.
  const notes = groupNotes(manifest, cue);
  if (notes.length > MAX_NOTES_LENGTH) throw new Error("Cue notes exceed the native transfer limit.");
  const groupCueUniqueId = newCueId();
  // The children come before the Group because its NS.objects must hold their references. They
  // keep the order of projectionOutputs.
  const textCues = row.projectionOutputs.map((output) => makeTextCue(template, cue, output, stages));
  // The template is spread first so that the fields after it win. Fields not named here keep the
  // template's value.
  const reference = archive.addObject({
    ...group,
    uniqueID: archive.addObject(groupCueUniqueId),
    name: archive.addObject(withWholeCharacters(row.qlab.qName)),
    number: numberField(archive, group, row.cueNumber),
    notes: notesField(archive, group, notes),
    expanded: archive.addObject(false),
    groupMode: archive.addObject(TIMELINE_MODE),
    fadeAndStopOthers: archive.addObject(CUE_TIMING.caption.fadeAndStopOthers),
    ...timingFields(archive, { fadeAndStopOthersTime: 0, preWait: 0, postWait: 0 }),
    cues: archive.addObject({ ...children, "NS.objects": textCues }),
  });
  return { stableCueKey, groupCueUniqueId, marker, reference };
}

function makeTextCue(
  { archive, text }: CueTemplate,
  { row, stableCueKey }: DraggableCue,
  { id, text: words, qlab }: QlabProjectionOutput,
  stages: readonly SavedStage[],
): PlistUid {
  // The cue key is the same as in the Group's notes, which ties each Text cue to its caption. The
  // marker is left to the Group.
  const notes = [
    `${QLAB_OUTPUT_CHILD_LABEL} ${id}; parent group carries the cue number.`,
    `${QLAB_JOB_LABEL}${row.dozSync?.localBridge.jobId}`,
    `${QLAB_CUE_KEY_LABEL}${stableCueKey}`,
  ].join(" | ");
  const { displayStyle, translationX } = qlab;
  const { duration, fadeAndStopOthers } = CUE_TIMING.captionChild;
  // Names are compared exactly, including case and outer spaces. The parser of saved workspaces
  // refuses duplicate names, so in its list the first match is the only one.
  const stage = stages.find(({ stageName }) => stageName === qlab.stageName);
  // Read for its other fields. The copy below empties only the list, so the template's font names
  // don't carry over to the new text.
  const fontNames = archive.objectAt(text.lastSeenFontNames, "Text font names");
  // Absent settings leave the template's values: translationX without an offset, fullScreen and
  // fixedWidth without a display style. An offset of 0 is still written, because the test is for
  // undefined.
  return archive.addObject({
    ...text,
    uniqueID: archive.addObject(newCueId()),
    name: archive.addObject(withWholeCharacters(qlab.qName)),
    // Only the Group has the number, because numbers must be unique.
    number: numberField(archive, text, ""),
    notes: notesField(archive, text, notes),
    titlesAttributedString: styledText(archive, text, words, qlab),
    scriptTextAlignment: archive.addObject(qlab.textAlignment),
    lastSeenFontNames: archive.addObject({ ...fontNames, "NS.objects": [] }),
    layer: archive.addReal(qlabLayer(qlab.layer)),
    translationY: archive.addReal(qlab.translationY),
    ...(translationX !== undefined && { translationX: archive.addReal(translationX) }),
    ...(displayStyle && {
      fullScreen: archive.addObject(false),
      fixedWidth: archive.addReal(displayStyle.canvasWidth),
    }),
    viewportID: archive.addObject(stage?.viewportId ?? ""),
    // Reference 0 means null in a keyed archive.
    lastSeenViewportInfo: { UID: 0 },
    ...timingFields(archive, { preWait: 0, postWait: 0, duration, fadeAndStopOthersTime: 0 }),
    fadeAndStopOthers: archive.addObject(fadeAndStopOthers),
  });
}

/**
 * Empty parts are dropped before joining, so a row whose notes are missing or blank leaves no
 * separator at the end. Notes of "  Slow " after the marker give "marker | Slow".
 */
function groupNotes(
  { show }: QlabProjectionPackManifest,
  { row, stableCueKey, marker }: DraggableCue,
): string {
  return [
    `${QLAB_JOB_LABEL}${show.jobId}`,
    `${QLAB_REVISION_LABEL}${show.sourceRevisionId}`,
    `Lanternquill source checksum: ${show.sourcePayloadChecksum}`,
    `${QLAB_CUE_KEY_LABEL}${stableCueKey}`,
    marker,
    row.notes?.trim(),
  ]
    .filter(Boolean)
    .join(" | ");
}

/** QLab writes its ids in upper case. */
function newCueId(): string {
  return randomUUID().toUpperCase();
}

/*
 * Decides whether the selected captions can be dragged, and returns them sorted, each with its
 * marker and its bridge message. The transfer id and the number of rows are checked first, then
 * each row against the manifest, and finally the selection as a whole for duplicates. The first
 * problem throws, so a caller gets either all captions or none. An unsupported cue type and a
 * stage without exactly one match throw a `DragRefusal` with a code, other problems a plain error.
 */
import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import { buildQlabDozLocalBridgeEvent } from "@lanternquill/runtime-client/qlab/bridge-event";
import {
  QLAB_PROJECTION_PACK_SCHEMA_VERSION,
  type QlabDozSyncRow,
  type QlabProjectionCueRow,
  type QlabProjectionPackManifest,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import { stableMarker } from "../../authoring/placement/transfer-marker";
import { DragRefusal } from "../drag-refusal";
import { isQlabId, type SavedStage } from "../stages/saved-stages";

/** A caption that can be dragged into QLab, where it becomes a Group. */
export type DraggableCue = {
  /**
   * The caller's own row, not a copy.
   */
  readonly row: QlabProjectionCueRow;
  /**
   * Equal to "line:" followed by the row's `lineId`, and unique in the selection.
   */
  readonly stableCueKey: string;
  /** Entry in the Group's notes by which the Group is found after the drop. */
  readonly marker: string;
  /** The message that its Script cue will post at a GO. */
  readonly bridgeMessage: string;
};

export type CueSelection = {
  readonly manifest: QlabProjectionPackManifest;
  /**
   * In any order, as the validation sorts them.
   */
  readonly rows: readonly QlabProjectionCueRow[];
  readonly transferId: string;
  /** The Stages that captions may name. */
  readonly stages?: readonly SavedStage[];
};

const MAX_ROWS = 10_000;
/**
 * The error message spells this number out as "sixteen", so change both together.
 */
const MAX_OUTPUTS_PER_ROW = 16;
/**
 * Counts UTF-16 units, not bytes, and applies to the row's text and to each output's text
 * separately.
 */
const MAX_INPUT_TEXT_LENGTH = 64_000;
const MAX_NAME_LENGTH = 512;
const MAX_CUE_NUMBER_LENGTH = 64;

/**
 * Accepts version 4 only, in upper or lower case.
 */
const RANDOM_UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;
/**
 * Used for the revision id and for the payload checksum. Capital letters don't match.
 */
const REVISION = /^[0-9a-f]{64}$/;

/** Returns the captions in the order of the show. Throws when one of them can't be dragged. */
export function validateManifestRows(selection: CueSelection): readonly DraggableCue[] {
  const { rows, transferId } = selection;
  refuseUnless(RANDOM_UUID.test(transferId), "Native drag transfer ID must be a UUID.");
  refuseUnless(
    rows.length >= 1 && rows.length <= MAX_ROWS,
    `Native drag accepts between one and ${MAX_ROWS.toLocaleString()} selected source cues.`,
  );
  // `toSorted` leaves the caller's array as it is. The sequences are still unchecked here, but a
  // bad one makes `validateSource` throw, so a wrong order is never returned.
  const cues = rows
    .toSorted((one, other) => one.sequence - other.sequence)
    .map((row) => {
      const { stableCueKey, bridgeMessage } = validateSource(selection, row);
      return { row, stableCueKey, bridgeMessage, marker: stableMarker(transferId, stableCueKey) };
    });
  // Each set must be as large as the selection. Two rows with the key "line:1" and the sequences 1
  // and 9 give sets of size 1 and 2, so they are refused. Equal sequences would leave the order
  // open.
  const isDistinct = [
    new Set(cues.map(({ stableCueKey }) => stableCueKey)),
    new Set(rows.map(({ sequence }) => sequence)),
  ].every(({ size }) => size === rows.length);
  refuseUnless(isDistinct, "Native drag selection contains duplicate cue identity or source order.");
  return cues;
}

function validateSource(
  { manifest, stages = [] }: CueSelection,
  row: QlabProjectionCueRow,
): Pick<DraggableCue, "stableCueKey" | "bridgeMessage"> {
  validateShow(manifest);
  const { stableCueKey, lineId, targetIndex, sequence, dozSync, projectionOutputs } = row;
  // A Text cue whose action is "note" is refused as well.
  if (row.qlabCueType !== "text" || row.action === "note") {
    throw new DragRefusal(
      "memo_not_draggable",
      "This selection contains a cue type that native Group drag does not support. Use Send for memo or non-Text cues.",
    );
  }
  // For the line "7", the key must be "line:7". The first two operands also rule out missing
  // values, which the return type needs.
  refuseUnless(
    stableCueKey && lineId && stableCueKey === `line:${lineId}`,
    "Native drag only supports verified current-job subtitle cue keys.",
  );
  refuseUnless(isIndex(targetIndex), "Native drag requires each cue's absolute source package index.");
  // The sequence may be 0, so it isn't tested for truth. The cue number is a text, so "0" passes
  // too.
  refuseUnless(
    isIndex(sequence) && row.cueNumber.trim(),
    "Native drag requires the original source order and cue number.",
  );
  refuseUnless(row.qlab.qName.trim(), "Native drag requires the reviewed QLab Group cue name.");
  refuseUnless(
    projectionOutputs.length >= 1 && projectionOutputs.length <= MAX_OUTPUTS_PER_ROW,
    "Native drag requires one to sixteen verified Text outputs per source cue.",
  );
  // Also tells the compiler that `dozSync` exists, which the following lines rely on.
  refuseUnless(
    dozSync?.enabled && dozSync.qlabCueType === "script",
    "Native drag requires a fresh current-job DOZ Script child for every source cue.",
  );
  const bridgeMessage = validateBridge(manifest, row, dozSync);
  validateOutputs(projectionOutputs, stages);
  refuseUnless(
    row.text.length <= MAX_INPUT_TEXT_LENGTH && dozSync.qName.length <= MAX_NAME_LENGTH,
    "A source cue exceeds the native transfer size limit.",
  );
  return { stableCueKey, bridgeMessage };
}

function validateShow({ schemaVersion, show }: QlabProjectionPackManifest): void {
  refuseUnless(
    schemaVersion === QLAB_PROJECTION_PACK_SCHEMA_VERSION,
    "This QLab manifest schema is not supported for native drag.",
  );
  // A missing revision id is tested as an empty text, which the pattern refuses.
  refuseUnless(
    show.showId && show.jobId && REVISION.test(show.sourceRevisionId ?? ""),
    "Native drag needs a current show, job, and signed source revision.",
  );
  refuseUnless(
    REVISION.test(show.sourcePayloadChecksum),
    "Native drag needs the verified package content checksum.",
  );
}

/**
 * Checks the message of the Script cue. If it belonged to another show or revision, a GO would show the wrong
 * caption.
 */
function validateBridge(
  { show }: QlabProjectionPackManifest,
  { targetIndex, lineId, stableCueKey }: QlabProjectionCueRow,
  { localBridge: identity, bridgeMessage }: QlabDozSyncRow,
): string {
  const { showId, jobId, sourceRevisionId, sourcePayloadChecksum } = show;
  // Built from the manifest and the row alone, so it can be compared with what the Script cue
  // claims. The names must stay those of `localBridge`, because `hasMembers` looks them up.
  const source = {
    showId,
    jobId,
    sourceRevisionId,
    sourcePayloadChecksum,
    targetIndex,
    lineId,
    stableCueKey,
  };
  // First comparison: the identity stored beside the message has to belong to this row.
  refuseUnless(
    hasMembers(identity, source),
    "The DOZ Script child does not match the active signed source row.",
  );
  const { sourceIdentityKey, sourceIdentityKeyV2, revisionLabel, cueNumber } = identity;
  // These can't be derived from the row, so the message is only required to agree with
  // `localBridge` on them.
  const named = { sourceIdentityKey, sourceIdentityKeyV2, revisionLabel, cueNumber };
  const event = parseJson(bridgeMessage);
  // Second comparison: the message itself. Members that aren't expected don't fail it. `named` is
  // spread last, so its values win over those of the built event.
  refuseUnless(
    isJsonObject(event) &&
      hasMembers(event, { ...buildQlabDozLocalBridgeEvent(source), ...named }) &&
      cueNumber.length >= 1 &&
      cueNumber.length <= MAX_CUE_NUMBER_LENGTH,
    "The bridge Script payload is not bound to this current show revision and source cue.",
  );
  // Written from the parsed object, so the Script cue gets what was compared. If the text had one
  // key twice, only the last value would remain.
  return JSON.stringify(event);
}

function validateOutputs(
  outputs: QlabProjectionCueRow["projectionOutputs"],
  stages: readonly SavedStage[],
): void {
  // New for each caption, so ids have to be unique within one caption only.
  const ids = new Set<string>();
  for (const { id, language, text, qlab } of outputs) {
    refuseUnless(
      id && language && text.length <= MAX_INPUT_TEXT_LENGTH,
      "A projection output is missing a stable identity or has text beyond the native transfer limit.",
    );
    refuseUnless(!ids.has(id), "A source cue contains duplicate projection output identities.");
    ids.add(id);
    refuseUnless(
      qlab.qName.trim() && Number.isInteger(qlab.layer) && qlab.layer >= 1 && qlab.layer <= 9999,
      "A projection output is missing a valid QLab name or layer.",
    );
    // An output with no stage name, or a blank one, needs no saved stage.
    if (!qlab.stageName?.trim()) continue;
    // The name must match exactly, including spaces. Two saved stages of the same name are refused
    // like none, since the choice between them would be a guess.
    const [stage, ...others] = stages.filter(({ stageName }) => stageName === qlab.stageName);
    if (!stage || others.length > 0) {
      throw new DragRefusal(
        "stage_needs_save",
        "Native drag cannot safely route to this QLab stage without one verified saved-workspace viewport. Use Send for routed cues.",
      );
    }
    refuseUnless(
      isQlabId(stage.stageId) && isQlabId(stage.viewportId),
      "The saved QLab stage viewport identity is malformed. Use Send for routed cues.",
    );
  }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (cause) {
    // Keeps the parser's error as the cause.
    throw new Error("The current-job DOZ Script child has an invalid bridge message.", { cause });
  }
}

/**
 * Compares with `===`, so it suits texts and numbers: two equal but separate objects would count
 * as different.
 */
function hasMembers(object: Readonly<Record<string, unknown>>, members: object): boolean {
  return Object.entries(members).every(([name, value]) => object[name] === value);
}

/**
 * 0 passes, while null, -1 and 1.5 don't. `Number()` is there for the type, as null has already
 * failed the first test.
 */
function isIndex(value: number | null): boolean {
  return Number.isInteger(value) && Number(value) >= 0;
}

/**
 * Tests for truth, so an empty text or 0 is refused like a missing value. After the call, the
 * compiler treats the condition as true, which removes null and undefined from the checked fields.
 */
function refuseUnless(condition: unknown, message: string): asserts condition {
  if (!condition) throw new Error(message);
}

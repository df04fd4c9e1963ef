/*
 * Finds the video stages in the bytes of a saved QLab workspace. The workspace id in the archive's
 * root dictionary must match before any stage is read. Stages are then picked by class from the
 * whole object list, and each is followed to its viewport. A stage that can't be read raises an
 * error instead of being skipped, so the caller gets a complete list or none.
 */
import { isPlistRecord, type PlistRecord, type PlistValue } from "../../property-list/plist-value";
import { KeyedArchive } from "../archive/keyed-archive";

/** A video Stage from the file of a saved workspace. */
export type SavedStage = {
  /** The exact name, including spaces at its ends. */
  readonly stageName: string;
  readonly stageId: string;
  /**
   * The id of the viewport object to which the stage refers. Text cues made for the drag are given
   * it as their viewportID.
   */
  readonly viewportId: string;
};

const MAX_STAGES = 64;
/**
 * Accepts upper and lower case. Without the g flag the shared expression keeps no position between
 * calls.
 */
const QLAB_ID = /^[0-9a-f-]{36}$/i;

export function isQlabId(text: string): boolean {
  return QLAB_ID.test(text);
}

/** Throws unless the file belongs to this workspace and every Stage in it is unambiguous. */
export function parseQlabSavedWorkspaceStageBindings(
  file: Uint8Array,
  workspaceUniqueId: string,
): readonly SavedStage[] {
  const archive = KeyedArchive.read(file);
  if (!archive) throw new Error("The saved QLab workspace is not a supported keyed archive.");
  const workspace = dictionaryFields(archive, archive.objectAt(archive.root, "workspace root"));
  // A missing or unreadable id gives null, which also counts as a mismatch.
  if (scalarString(archive, workspace.get("uniqueID")) !== workspaceUniqueId) {
    throw new Error("The saved QLab file does not match the selected workspace identity.");
  }
  const stages = archive.objects
    .filter((object) => isPlistRecord(object))
    .filter((object) => archive.className(object) === "VideoStage")
    .map((stage) => readStage(archive, stage));
  // A set drops duplicates: the names A, B, A give a size of 2 against 3 stages, so the file is
  // refused. Text cues look up their stage by name alone, so a duplicate would make the choice
  // arbitrary.
  for (const field of ["stageName", "stageId", "viewportId"] as const) {
    if (new Set(stages.map((stage) => stage[field])).size === stages.length) continue;
    throw new Error("The saved QLab workspace contains ambiguous stage or viewport identities.");
  }
  if (stages.length <= MAX_STAGES) return stages;
  throw new Error("The saved QLab workspace exceeds the supported stage count.");
}

function readStage(archive: KeyedArchive, { name, uniqueID, viewport }: PlistRecord): SavedStage {
  const stageName = scalarString(archive, name);
  const stageId = scalarString(archive, uniqueID);
  // Trimming only tests for a blank name. The name is returned with its outer spaces, because it
  // is compared exactly later.
  if (!stageName?.trim() || !stageId) throw new Error("A saved QLab stage has no exact name or identity.");
  const shown = archive.objectAt(viewport, "stage viewport");
  const viewportId = scalarString(archive, shown.uniqueID);
  if (archive.className(shown) !== "VideoStageViewport" || !viewportId) {
    throw new Error("A saved QLab stage does not point to a supported viewport.");
  }
  if (isQlabId(stageId) && isQlabId(viewportId)) return { stageName, stageId, viewportId };
  throw new Error("A saved QLab stage or viewport has an invalid unique identifier.");
}

function dictionaryFields(
  archive: KeyedArchive,
  { "NS.keys": keys, "NS.objects": values }: PlistRecord,
): ReadonlyMap<string, PlistValue> {
  if (!Array.isArray(keys) || !Array.isArray(values) || keys.length !== values.length) {
    throw new Error("The saved QLab workspace archive has a malformed keyed dictionary.");
  }
  const names = keys.map((key) => scalarString(archive, key));
  // An unreadable key becomes an empty name, which is refused below. Equal keys make the map
  // smaller than the list; without that check the last value would silently win.
  const fields = new Map(names.map((name, index) => [name ?? "", values[index]]));
  if (fields.size === keys.length && !fields.has("")) return fields;
  throw new Error("The saved QLab workspace archive has duplicate or invalid dictionary keys.");
}

/** Reads a text that may be wrapped in up to three objects. */
function scalarString(archive: KeyedArchive, value: PlistValue | undefined): string | null {
  let inner = archive.dereference(value);
  // Plain text skips the loop. The limit also ends it when objects refer to each other in a
  // circle, and a record that remains after three rounds gives null.
  for (let wraps = 0; wraps < 3 && isPlistRecord(inner); wraps += 1) {
    inner = archive.dereference(inner["NS.string"]);
  }
  return typeof inner === "string" ? inner : null;
}

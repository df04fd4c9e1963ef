// A QLab cue belongs to the station by what its notes say. The operator may write around it.

export const QLAB_OWNED_METADATA_OPEN = "[Lanternquill metadata]";
export const QLAB_OWNED_METADATA_CLOSE = "[/Lanternquill metadata]";

/** The job id follows. */
export const QLAB_JOB_LABEL = "Lanternquill job: ";
/** The revision of the show that a dragged Group was made from follows. */
export const QLAB_REVISION_LABEL = "Lanternquill source revision: ";
/** The stable key of the caption follows. */
export const QLAB_CUE_KEY_LABEL = "Lanternquill cue key: ";
/** On the Text cue of one output in a caption's Group; the output id follows. */
export const QLAB_OUTPUT_CHILD_LABEL = "Lanternquill projection child cue:";
/** On the only Text cue of a Group from before captions had several outputs. */
export const QLAB_EARLIER_CHILD_LABEL = "Lanternquill caption child cue";
/** On the Script cue that tells the station of a GO. */
export const QLAB_BRIDGE_CHILD_LABEL = "Lanternquill DOZ sync local-bridge Script cue";
/** On a Group that came by drag and drop; the transfer and the caption follow. */
export const QLAB_TRANSFER_LABEL = "Lanternquill native drag v1 transfer=";

const ENTRY_END = / \| |\r|\n|Lanternquill cue key: /;

/** The stable key of the caption that a QLab cue carries; null when its notes name none, or not clearly. */
export function readQlabStableCueKey(notes: string): string | null {
  const owned = ownedPartOf(notes);
  const start = owned?.indexOf(QLAB_CUE_KEY_LABEL) ?? -1;
  if (!owned || start === -1) return null;
  const [key = ""] = owned.slice(start + QLAB_CUE_KEY_LABEL.length).split(ENTRY_END, 1);
  return key.trim() || null;
}

function ownedPartOf(notes: string): string | null {
  const [, block, ...moreBlocks] = notes.split(QLAB_OWNED_METADATA_OPEN);
  if (block === undefined) return notes;
  const [owned, rest, ...moreEnds] = block.split(QLAB_OWNED_METADATA_CLOSE);
  const isClear = moreBlocks.length === 0 && rest !== undefined && moreEnds.length === 0;
  return isClear ? (owned ?? null) : null;
}

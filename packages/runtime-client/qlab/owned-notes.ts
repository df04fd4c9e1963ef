// The notes of a QLab cue identify it as one of this program's. The operator may add other text to them.

export const QLAB_OWNED_METADATA_OPEN = "[Lanternquill metadata]";
export const QLAB_OWNED_METADATA_CLOSE = "[/Lanternquill metadata]";

/** Followed by the job id. */
export const QLAB_JOB_LABEL = "Lanternquill job: ";
/** On a Group that was dragged into QLab. Followed by the revision of the show. */
export const QLAB_REVISION_LABEL = "Lanternquill source revision: ";
/** Followed by the caption's stable key. */
export const QLAB_CUE_KEY_LABEL = "Lanternquill cue key: ";
/** On the Text cue for one output of a caption. Followed by the output id. */
export const QLAB_OUTPUT_CHILD_LABEL = "Lanternquill projection child cue:";
/** On the only Text cue of a Group that an earlier version created, before captions could have several outputs. */
export const QLAB_EARLIER_CHILD_LABEL = "Lanternquill caption child cue";
/** On the Script cue that reports a GO to the program. */
export const QLAB_BRIDGE_CHILD_LABEL = "Lanternquill DOZ sync local-bridge Script cue";
/** On a Group that was dragged into QLab. Followed by the transfer id and the caption. */
export const QLAB_TRANSFER_LABEL = "Lanternquill native drag v1 transfer=";

const ENTRY_END = / \| |\r|\n|Lanternquill cue key: /;

/** Returns the stable key of a QLab cue's caption. Null when the notes contain none or are ambiguous. */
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

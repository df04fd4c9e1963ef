// A QLab cue belongs to the station by what its notes say. The operator may write around it.

export const QLAB_OWNED_METADATA_OPEN = "[Lanternquill metadata]";
export const QLAB_OWNED_METADATA_CLOSE = "[/Lanternquill metadata]";

const CUE_KEY_LABEL = "Lanternquill cue key: ";
const ENTRY_END = / \| |\r|\n|Lanternquill cue key: /;

/** The stable key of the caption that a QLab cue carries; null when its notes name none, or not clearly. */
export function readQlabStableCueKey(notes: string): string | null {
  const owned = ownedPartOf(notes);
  const start = owned?.indexOf(CUE_KEY_LABEL) ?? -1;
  if (!owned || start === -1) return null;
  const [key = ""] = owned.slice(start + CUE_KEY_LABEL.length).split(ENTRY_END, 1);
  return key.trim() || null;
}

function ownedPartOf(notes: string): string | null {
  const [, block, ...moreBlocks] = notes.split(QLAB_OWNED_METADATA_OPEN);
  if (block === undefined) return notes;
  const [owned, rest, ...moreEnds] = block.split(QLAB_OWNED_METADATA_CLOSE);
  const isClear = moreBlocks.length === 0 && rest !== undefined && moreEnds.length === 0;
  return isClear ? (owned ?? null) : null;
}

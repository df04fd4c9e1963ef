import { QLAB_TRANSFER_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";

/** Entry in the notes of a Group that was dragged into QLab. It identifies the drag and the caption. */
export function stableMarker(transferId: string, stableCueKey: string): string {
  return `${QLAB_TRANSFER_LABEL}${transferId} cue=${Buffer.from(stableCueKey).toString("base64url")}`;
}

const TRANSFER_ID = /(?:^|\s)transfer=([0-9a-f-]{36})(?=\s|$)/i;

export function transferIdOf(marker: string): string | null {
  return TRANSFER_ID.exec(marker)?.[1] ?? null;
}

/** Whether these are the notes of a Group that was dragged into QLab for this caption. */
export function isDraggedFor(notes: string, stableCueKey: string): boolean {
  return notes.split(/[|\r\n]/).some((part) => {
    const transferId = transferIdOf(part);
    return transferId !== null && part.trim() === stableMarker(transferId, stableCueKey);
  });
}

import { QLAB_TRANSFER_LABEL, readQlabStableCueKey } from "@lanternquill/runtime-client/qlab/owned-notes";

/** Entry in the notes of a Group that was dragged into QLab. It identifies the drag and the caption. */
export function stableMarker(transferId: string, stableCueKey: string): string {
  return `${QLAB_TRANSFER_LABEL}${transferId} cue=${Buffer.from(stableCueKey).toString("base64url")}`;
}

const TRANSFER_ID = /(?:^|\s)transfer=([0-9a-f-]{36})(?=\s|$)/i;

export function transferIdOf(marker: string): string | null {
  return TRANSFER_ID.exec(marker)?.[1] ?? null;
}

/** Whether these are the notes of a caption that was dragged into QLab. */
export function isDragged(notes: string): boolean {
  const stableCueKey = readQlabStableCueKey(notes) ?? "";
  return notes.split(/[|\r\n]/).some((part) => {
    const transferId = transferIdOf(part);
    return transferId !== null && part.trim() === stableMarker(transferId, stableCueKey);
  });
}

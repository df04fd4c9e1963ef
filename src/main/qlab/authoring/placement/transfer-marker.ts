import { QLAB_TRANSFER_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";

/** In the notes of a Group that came by drag and drop: which drag, and which caption. */
export function stableMarker(transferId: string, stableCueKey: string): string {
  return `${QLAB_TRANSFER_LABEL}${transferId} cue=${Buffer.from(stableCueKey).toString("base64url")}`;
}

const TRANSFER_ID = /(?:^|\s)transfer=([0-9a-f-]{36})(?=\s|$)/i;

export function transferIdOf(marker: string): string | null {
  return TRANSFER_ID.exec(marker)?.[1] ?? null;
}

/** Whether a drag brought the Group for this very caption. */
export function isDraggedFor(notes: string, stableCueKey: string): boolean {
  return notes.split(/[|\r\n]/).some((part) => {
    const transferId = transferIdOf(part);
    return transferId !== null && part.trim() === stableMarker(transferId, stableCueKey);
  });
}

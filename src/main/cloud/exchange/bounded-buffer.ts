/** Receives the share of the body that has arrived, from 0 to 1. Only called when the reply announces its length. */
export type ProgressListener = (share: number) => void;

interface ReplyBody {
  readonly headers: Headers;
  readonly body: AsyncIterable<Uint8Array> | null;
}

/** Reads the body of a reply. Resolves to null if there is none, or if it is longer than `limit` bytes. */
export async function readBoundedBuffer(
  { headers, body }: ReplyBody,
  limit: number,
  onProgress?: ProgressListener,
): Promise<Uint8Array | null> {
  const announced = Number(headers.get("content-length") ?? Number.NaN);
  if (!body || announced > limit) return null;
  // Allocated at its full size, because joining 200 MB afterwards would hold up the show.
  let bytes: Uint8Array = Buffer.allocUnsafe(announced > 0 ? announced : 16 * 1024);
  let length = 0;
  for await (const chunk of body) {
    const end = length + chunk.length;
    if (end > limit) return null;
    if (end > bytes.length) bytes = enlarged(bytes, Math.min(limit, Math.max(end, bytes.length * 2)));
    bytes.set(chunk, length);
    length = end;
    if (announced > 0) onProgress?.(Math.min(1, length / announced));
  }
  return bytes.subarray(0, length);
}

function enlarged(bytes: Uint8Array, size: number): Uint8Array {
  const larger = Buffer.allocUnsafe(size);
  larger.set(bytes);
  return larger;
}

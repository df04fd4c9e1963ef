/**
 * Reads a reply's body piece by piece, and fails as soon as the signal is aborted.
 *
 * Passing the signal to `fetch` is not enough: Node.js loses it at the next garbage collection once the body is being
 * read (undici issue 4627), and a silent service would never time out.
 */
export async function* readPieces(
  body: ReadableStream<Uint8Array>,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array, void> {
  signal.throwIfAborted();
  const reader = body.getReader();
  const stop = () => void reader.cancel().catch(() => {});
  signal.addEventListener("abort", stop, { once: true });
  try {
    while (true) {
      const { done, value } = await reader.read();
      signal.throwIfAborted();
      if (done) return;
      yield value;
    }
  } finally {
    signal.removeEventListener("abort", stop);
    stop();
  }
}

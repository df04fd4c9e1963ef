import { ConnectedControlClientError } from "../connected-control-client-error";
import { type ConnectedControlEvent, ConnectedControlEventSchema } from "./control-event";
import { EventFrames } from "./event-frames";

interface SseReader {
  readonly signal: AbortSignal;
  readonly silenceTimeoutMs: number;
  /** Must not wait for the stream: the next event comes only after it. */
  readonly onEvent: (event: ConnectedControlEvent) => void;
  readonly onSilence: () => void;
}

/** Reads events until the stream ends or the signal is given. An event that is cut off by the end is dropped. */
export async function consumeSse(
  body: ReadableStream<Uint8Array>,
  { signal, silenceTimeoutMs, onEvent, onSilence }: SseReader,
): Promise<void> {
  const frames = new EventFrames();
  const reader = body.getReader();
  // Ends a read that waits for bytes which may never come.
  const stop = () => void reader.cancel().catch(() => {});
  let silence = setTimeout(onSilence, silenceTimeoutMs).unref();
  signal.addEventListener("abort", stop, { once: true });
  try {
    while (!signal.aborted) {
      const { done, value } = await reader.read();
      if (done) return;
      if (value.byteLength === 0) continue;
      clearTimeout(silence);
      silence = setTimeout(onSilence, silenceTimeoutMs).unref();
      for (const data of frames.push(value)) {
        if (data.trim()) onEvent(parseEvent(data));
      }
    }
  } finally {
    clearTimeout(silence);
    signal.removeEventListener("abort", stop);
    stop();
  }
}

function parseEvent(data: string): ConnectedControlEvent {
  try {
    return ConnectedControlEventSchema.parse(JSON.parse(data));
  } catch {
    throw new ConnectedControlClientError("invalid_response", { stage: "subscribe" });
  }
}

import { readPieces } from "../../cloud/exchange/read-pieces";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import { type ConnectedControlEvent, ConnectedControlEventSchema } from "../protocol/control-event";
import { EventFrames } from "./event-frames";

interface SseReader {
  readonly signal: AbortSignal;
  readonly silenceTimeoutMs: number;
  /** Must return quickly, because the next event is only read afterwards. */
  readonly onEvent: (event: ConnectedControlEvent) => void;
  readonly onSilence: () => void;
}

/** Reads events until the stream ends. Fails when the signal is aborted. An event that is cut off by the end is dropped. */
export async function consumeSse(
  body: ReadableStream<Uint8Array>,
  { signal, silenceTimeoutMs, onEvent, onSilence }: SseReader,
): Promise<void> {
  const frames = new EventFrames();
  let silence = setTimeout(onSilence, silenceTimeoutMs).unref();
  try {
    for await (const bytes of readPieces(body, signal)) {
      if (bytes.byteLength === 0) continue;
      clearTimeout(silence);
      silence = setTimeout(onSilence, silenceTimeoutMs).unref();
      for (const data of frames.push(bytes)) {
        if (data.trim()) onEvent(parseEvent(data));
      }
    }
  } finally {
    clearTimeout(silence);
  }
}

function parseEvent(data: string): ConnectedControlEvent {
  try {
    return ConnectedControlEventSchema.parse(JSON.parse(data));
  } catch {
    throw new ConnectedControlClientError("transient", { stage: "subscribe" });
  }
}

/*
 * Holds one server-sent event stream open with fetch and passes its events to the listener. One
 * AbortController gathers three reasons to stop: the listener's signal, the limit for the headers
 * and too long a silence. The catch block then tells them apart: it returns quietly if the
 * listener has aborted, and otherwise logs and throws a ConnectedControlClientError.
 */
import { readBoundedBuffer } from "../../cloud/exchange/bounded-buffer";
import { MAX_RESPONSE_BYTES } from "../../cloud/exchange/exchange";
import { readPieces } from "../../cloud/exchange/read-pieces";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { ConnectedControlEvent } from "../protocol/control-event";
import { classifyRefusal, warnOfFailure } from "../protocol/control-request";
import { consumeSse } from "./consume-sse";

export interface StreamConnection {
  readonly fetch: typeof fetch;
  /** Limit until the reply's headers arrive. */
  readonly timeoutMs: number;
  /** Longest silence before the connection counts as lost. */
  readonly silenceTimeoutMs: number;
}

export interface EventListener {
  readonly signal: AbortSignal;
  readonly onEvent: (event: ConnectedControlEvent) => void;
}

/** Ends quietly when the service closes the stream, or the listener no longer wants it. */
export async function followEvents(
  { fetch, timeoutMs, silenceTimeoutMs }: StreamConnection,
  url: URL,
  { credential, signal, onEvent }: EventListener & { readonly credential: string },
): Promise<void> {
  // A signal that is already aborted doesn't fire "abort" again, so the handler added below would
  // never run.
  if (signal.aborted) return;
  const ending = new AbortController();
  const end = () => ending.abort();
  // Keeps running while the body of a refusal is read, so a slow error reply is limited too.
  const opening = setTimeout(end, timeoutMs).unref();
  signal.addEventListener("abort", end, { once: true });
  try {
    const response = await fetch(url, {
      headers: { Accept: "text/event-stream", "X-Control-Channel-Operator-Lease": credential },
      cache: "no-store",
      redirect: "error",
      signal: ending.signal,
    });
    const { ok, status, headers, body } = response;
    if (!ok) {
      const readJson = async () => {
        const pieces = body && readPieces(body, ending.signal);
        const bytes = await readBoundedBuffer({ headers, body: pieces }, MAX_RESPONSE_BYTES);
        return JSON.parse(new TextDecoder().decode(bytes ?? undefined));
      };
      throw await classifyRefusal({ status, headers, readJson }, "subscribe");
    }
    // From here on, silence is the limit. Left running, this timer would cut a working stream
    // after timeoutMs.
    clearTimeout(opening);
    const [mediaType = ""] = (headers.get("content-type") ?? "").split(";");
    if (!body || mediaType.trim().toLowerCase() !== "text/event-stream") {
      throw new ConnectedControlClientError("transient", { stage: "subscribe" });
    }
    await consumeSse(body, { signal: ending.signal, silenceTimeoutMs, onEvent, onSilence: end });
  } catch (error) {
    if (signal.aborted) return;
    // Must be evaluated before the finally block calls end(). Here, an aborted controller means
    // that the headers or the next data took too long.
    const failure = failureOf(error, ending.signal.aborted);
    warnOfFailure(failure);
    throw failure;
  } finally {
    clearTimeout(opening);
    signal.removeEventListener("abort", end);
    // Also drops a connection whose body was never read, such as a reply of the wrong media type.
    end();
  }
}

function failureOf(error: unknown, isTimeout: boolean): ConnectedControlClientError {
  // A timeout outranks a classified error, since the abort itself may have disturbed the reading
  // of the refusal.
  if (error instanceof ConnectedControlClientError && !isTimeout) return error;
  const transportFailure = isTimeout ? "timeout" : "network";
  return new ConnectedControlClientError("transient", { stage: "subscribe", transportFailure });
}

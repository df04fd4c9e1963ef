import { type ProgressListener, readBoundedBuffer } from "./bounded-buffer";
import { ExchangeError, type TransportFailure } from "./exchange-error";

/** What the clients of the cloud service take for a JSON reply. */
export const MAX_RESPONSE_BYTES = 64 * 1024;

const DEFAULT_TIMEOUT_MS = 12_000;

/** The time-out of a client that is given another than the usual one, or none. */
export function requestTimeoutMs(wishedMs = DEFAULT_TIMEOUT_MS): number {
  return Number.isFinite(wishedMs) ? Math.min(Math.max(wishedMs, 1_000), 30_000) : DEFAULT_TIMEOUT_MS;
}

/** A reply whose headers are here and whose body is read when asked for. */
export interface Reply {
  readonly isOk: boolean;
  readonly status: number;
  readonly headers: Headers;
  /** Fails as soon as more than `limit` bytes are announced or come. */
  readBytes(limit: number, onProgress?: ProgressListener): Promise<Uint8Array>;
  readJson(limit?: number): Promise<unknown>;
}

interface ExchangeRequest extends Omit<RequestInit, "cache" | "redirect" | "signal"> {
  readonly fetch: typeof fetch;
  /** For the reply's body as well as its headers. */
  readonly timeoutMs: number;
  /** Ends the exchange early. */
  readonly signal?: AbortSignal | undefined;
}

/**
 * Sends a request and gives what `read` makes of the reply. Where no reply comes, or none that can be read, it
 * fails with an ExchangeError; what `read` throws itself passes unchanged.
 */
export async function exchange<Result>(
  url: URL,
  { fetch, timeoutMs, signal, ...request }: ExchangeRequest,
  read: (reply: Reply) => Promise<Result> | Result,
): Promise<Result> {
  const ending = new AbortController();
  const endAs = (failure: TransportFailure) => ending.abort(failure);
  const timer = setTimeout(endAs, timeoutMs, "timeout").unref();
  const cancel = () => endAs("cancelled");
  if (signal?.aborted) cancel();
  signal?.addEventListener("abort", cancel);

  let httpStatus: number | null = null;
  const failed = (transportFailure: TransportFailure | null) =>
    new ExchangeError({ transportFailure, httpStatus });
  const transport = <Value>(step: Promise<Value>): Promise<Value> =>
    step.catch(() => {
      throw failed(ending.signal.aborted ? ending.signal.reason : "network");
    });

  try {
    const response = await transport(
      fetch(url, { ...request, cache: "no-store", redirect: "error", signal: ending.signal }),
    );
    httpStatus = response.status;
    const readBytes = async (limit: number, onProgress?: ProgressListener) => {
      const bytes = await transport(readBoundedBuffer(response, limit, onProgress));
      if (!bytes) throw failed(null);
      return bytes;
    };
    return await read({
      isOk: response.ok,
      status: response.status,
      headers: response.headers,
      readBytes,
      readJson: async (limit = MAX_RESPONSE_BYTES) => {
        const text = new TextDecoder().decode(await readBytes(limit));
        try {
          return JSON.parse(text);
        } catch {
          throw failed(null);
        }
      },
    });
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener("abort", cancel);
    // A body that nobody wanted to read would keep its connection.
    ending.abort();
  }
}

import * as z from "zod";
import { type ProgressListener, readBoundedBuffer } from "./bounded-buffer";
import { ExchangeError, type TransportFailure } from "./exchange-error";
import { readPieces } from "./read-pieces";

/** Default size limit of a JSON reply. */
export const MAX_RESPONSE_BYTES = 64 * 1024;

const DEFAULT_TIMEOUT_MS = 12_000;

/** Keeps a client's configured time-out between 1 and 30 s. */
export function requestTimeoutMs(requestedMs = DEFAULT_TIMEOUT_MS): number {
  return Number.isFinite(requestedMs) ? Math.min(Math.max(requestedMs, 1_000), 30_000) : DEFAULT_TIMEOUT_MS;
}

/** A reply whose headers have arrived. Its body is read on demand. */
export interface Reply {
  readonly isOk: boolean;
  readonly status: number;
  readonly headers: Headers;
  /** Fails as soon as more than `limit` bytes are announced or received. */
  readBytes(limit: number, onProgress?: ProgressListener): Promise<Uint8Array>;
  readJson(limit?: number): Promise<unknown>;
  /** For a body that is too large for the memory. */
  readPieces(): AsyncIterable<Uint8Array>;
}

const RefusalSchema = z.looseObject({});

/**
 * Reads the JSON object in which a service gives the reason for a refusal. Resolves to null if a gateway or a captive
 * portal has answered in its place. Such an answer says nothing about the request, which may succeed later.
 */
export async function readRefusal({ readJson }: Pick<Reply, "readJson">): Promise<object | null> {
  return RefusalSchema.safeParse(await readJson().catch(() => null)).data ?? null;
}

interface ExchangeRequest extends Omit<RequestInit, "cache" | "redirect" | "signal"> {
  readonly fetch: typeof fetch;
  /** Covers the headers and the whole body, unless `isLongTransfer` is set. */
  readonly timeoutMs: number;
  /** Restarts the time-out with each piece of the body, so that a large file can come over a slow connection. */
  readonly isLongTransfer?: boolean | undefined;
  /** Ends the exchange early. */
  readonly signal?: AbortSignal | undefined;
}

/**
 * Sends a request and returns what `read` makes of the reply. Throws an ExchangeError when no reply arrives or it can't
 * be read. Errors of `read` itself pass unchanged.
 */
export async function exchange<Result>(
  url: URL,
  { fetch, timeoutMs, isLongTransfer = false, signal, ...request }: ExchangeRequest,
  read: (reply: Reply) => Promise<Result> | Result,
): Promise<Result> {
  const ending = new AbortController();
  const endAs = (failure: TransportFailure) => ending.abort(failure);
  const timer = setTimeout(endAs, timeoutMs, "timeout").unref();
  const cancel = () => endAs("cancelled");
  if (signal?.aborted) cancel();
  signal?.addEventListener("abort", cancel);

  let httpStatus: number | null = null;
  const unreadable = () => new ExchangeError({ transportFailure: null, httpStatus });
  const interrupted = () => {
    const transportFailure = ending.signal.aborted ? ending.signal.reason : "network";
    return new ExchangeError({ transportFailure, httpStatus });
  };
  async function* receive(body: ReadableStream<Uint8Array>) {
    try {
      for await (const piece of readPieces(body, ending.signal)) {
        if (isLongTransfer) timer.refresh();
        yield piece;
      }
    } catch {
      throw interrupted();
    }
  }

  try {
    const options = { ...request, cache: "no-store", redirect: "error", signal: ending.signal } as const;
    const response = await fetch(url, options).catch(() => {
      throw interrupted();
    });
    const { ok, status, headers } = response;
    httpStatus = status;
    const body = response.body && receive(response.body);
    const readBytes = async (limit: number, onProgress?: ProgressListener) => {
      const bytes = await readBoundedBuffer({ headers, body }, limit, onProgress);
      if (!bytes) throw unreadable();
      return bytes;
    };
    return await read({
      isOk: ok,
      status,
      headers,
      readBytes,
      readJson: async (limit = MAX_RESPONSE_BYTES) => {
        const text = new TextDecoder().decode(await readBytes(limit));
        try {
          return JSON.parse(text);
        } catch {
          throw unreadable();
        }
      },
      readPieces: () => {
        if (!body) throw unreadable();
        return body;
      },
    });
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener("abort", cancel);
    // Frees the connection of a body that was not read to its end.
    ending.abort();
  }
}

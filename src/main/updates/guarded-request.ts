/** A show that goes live stops a running request after at most this time. */
const GUARD_INTERVAL_MS = 250;

type GuardedRequest = {
  readonly fetch: typeof fetch;
  /** For everything, also for what is done with the reply. */
  readonly timeoutMs: number;
  /** Whether the show needs the computer for itself. */
  readonly isBlocked: () => boolean;
};

/** Gets a file of the update service and gives what `read` makes of the reply. */
export async function guardedRequest<Result>(
  url: string,
  { fetch, timeoutMs, isBlocked }: GuardedRequest,
  read: (reply: Response) => Promise<Result>,
): Promise<Result> {
  const ending = new AbortController();
  const timer = setTimeout(() => ending.abort(), timeoutMs);
  const guard = setInterval(() => {
    if (isBlocked()) ending.abort();
  }, GUARD_INTERVAL_MS);
  try {
    const reply = await fetch(url, {
      cache: "no-store",
      credentials: "omit",
      redirect: "error",
      referrerPolicy: "no-referrer",
      signal: ending.signal,
    });
    if (!reply.ok || reply.url !== url) throw new Error("update_request_failed");
    return await read(reply);
  } finally {
    clearTimeout(timer);
    clearInterval(guard);
    // A body that nobody has read would keep its connection.
    ending.abort();
  }
}

/** "application/json" of "Application/JSON; charset=utf-8". */
export function mediaType({ headers }: Response): string {
  const [type = ""] = (headers.get("content-type") ?? "").split(";");
  return type.trim().toLowerCase();
}

/** The whole body. Fails as soon as more than `limit` bytes are announced or come. */
export async function readBoundedResponse({ headers, body }: Response, limit: number): Promise<Uint8Array> {
  if (Number(headers.get("content-length")) > limit) throw new Error("response_too_large");
  if (!body) throw new Error("response_missing");
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of body) {
    length += chunk.length;
    if (length > limit) throw new Error("response_too_large");
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

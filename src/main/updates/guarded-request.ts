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

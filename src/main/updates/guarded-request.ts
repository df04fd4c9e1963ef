import { exchange, type Reply } from "../cloud/exchange/exchange";

/** A running request stops within this time after a show goes live. */
const GUARD_INTERVAL_MS = 250;

const TIMEOUT_MS = 15_000;

/** Limit for the headers of a large file, and for each piece of it. A proxy may scan the whole file before it sends any. */
const LONG_TRANSFER_TIMEOUT_MS = 10 * 60_000;

type GuardedRequest = {
  readonly fetch: typeof fetch;
  /** Whether requests must stop, for example because a show is live. */
  readonly isBlocked: () => boolean;
  readonly isLongTransfer?: boolean;
};

/** Requests a file from the update service. Resolves to the result of `read`. */
export async function guardedRequest<Result>(
  url: string,
  { isBlocked, ...request }: GuardedRequest,
  read: (reply: Reply) => Promise<Result>,
): Promise<Result> {
  const ending = new AbortController();
  const guard = setInterval(() => {
    if (isBlocked()) ending.abort();
  }, GUARD_INTERVAL_MS);
  try {
    const options = {
      ...request,
      timeoutMs: request.isLongTransfer ? LONG_TRANSFER_TIMEOUT_MS : TIMEOUT_MS,
      credentials: "omit",
      referrerPolicy: "no-referrer",
      signal: ending.signal,
    } as const;
    return await exchange(new URL(url), options, (reply) => {
      if (!reply.isOk) throw new Error("update_request_failed");
      return read(reply);
    });
  } finally {
    clearInterval(guard);
  }
}

/** Returns "application/json" for "Application/JSON; charset=utf-8". */
export function mediaType({ headers }: Pick<Reply, "headers">): string {
  const [type = ""] = (headers.get("content-type") ?? "").split(";");
  return type.trim().toLowerCase();
}

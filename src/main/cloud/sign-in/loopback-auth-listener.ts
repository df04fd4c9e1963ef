import { createHash, randomBytes } from "node:crypto";
import { once } from "node:events";
import type { IncomingMessage, Server, ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { nativeUiCopy } from "../../../common/texts/native-copy";
import { resolveDodazezevUiLocale } from "../../../common/ui-locale";
import { createServer } from "../../program/http";
import { respond } from "./callback-page";

export class LoopbackAuthError extends Error {
  override readonly name = "LoopbackAuthError";

  constructor(readonly code: "listen_failed" | "timeout" | "aborted") {
    super("Orrivane Cue Vezevod browser authorization failed.");
  }
}

/** An attempt to get a code from the browser. */
export interface LoopbackAuthAttempt {
  readonly callbackUri: string;
  /** Never sent before the code is redeemed. Proves that the code was issued to this program. */
  readonly codeVerifier: string;
  readonly codeChallenge: string;
  readonly state: string;
  /** Rejects with a LoopbackAuthError. */
  readonly callback: Promise<{ readonly code: string }>;
  abort(): void;
}

interface AttemptOptions {
  readonly locale?: string;
  readonly state?: string;
  readonly codeVerifier?: string;
  readonly timeoutMs?: number;
}

const HOST = "127.0.0.1";
const DEFAULT_TIMEOUT_MS = 10 * 60_000;
const MIN_TIMEOUT_MS = 1000;
const MAX_TIMEOUT_MS = 15 * 60_000;

/** Opens a port on this computer to which the browser returns after the sign-in. */
export async function startLoopbackAuthAttempt({
  locale = "en",
  state = randomText(),
  codeVerifier = randomText(),
  timeoutMs = DEFAULT_TIMEOUT_MS,
}: AttemptOptions = {}): Promise<LoopbackAuthAttempt> {
  if (!/^[A-Za-z0-9_-]{32,128}$/.test(state) || !/^[A-Za-z0-9._~-]{43,128}$/.test(codeVerifier)) {
    throw new LoopbackAuthError("listen_failed");
  }
  const server = createServer();
  const host = `${HOST}:${await listen(server)}`;
  const callbackUri = `http://${host}/callback`;

  let end: (outcome: { readonly code: string } | LoopbackAuthError) => void = () => undefined;
  const callback = new Promise<{ readonly code: string }>((resolve, reject) => {
    end = (outcome) => {
      clearTimeout(timer);
      server.close();
      server.closeAllConnections();
      if (outcome instanceof LoopbackAuthError) reject(outcome);
      else resolve(outcome);
    };
  });
  const timer = setTimeout(
    () => end(new LoopbackAuthError("timeout")),
    Math.min(Math.max(timeoutMs, MIN_TIMEOUT_MS), MAX_TIMEOUT_MS),
  ).unref();

  const copy = nativeUiCopy(locale);
  const answer = (reply: ServerResponse, status: number, text: string) =>
    respond(reply, status, text, resolveDodazezevUiLocale(locale));
  server.on("error", () => end(new LoopbackAuthError("listen_failed")));
  server.on("request", (request, reply) => {
    const outcome = readCallback(request, { host, callbackUri, state });
    // Any program on this computer can send requests. Only one with the right `state` ends the attempt.
    if (!outcome) return answer(reply, 400, copy.authCallbackInvalid);
    // Wait until the browser has received the page, or has closed the connection.
    reply.once("close", () => end(outcome));
    const isCancelled = outcome instanceof LoopbackAuthError;
    answer(reply, 200, isCancelled ? copy.authCallbackCancelled : copy.authCallbackReceived);
  });
  return {
    callbackUri,
    codeVerifier,
    codeChallenge: createHash("sha256").update(codeVerifier).digest("base64url"),
    state,
    callback,
    abort: () => end(new LoopbackAuthError("aborted")),
  };
}

function randomText(): string {
  return randomBytes(32).toString("base64url");
}

/** Returns the port that the system chose. */
async function listen(server: Server): Promise<number> {
  server.unref();
  server.listen({ host: HOST, port: 0, exclusive: true });
  try {
    await once(server, "listening");
  } catch {
    throw new LoopbackAuthError("listen_failed");
  }
  return (server.address() as AddressInfo).port;
}

interface Expected {
  readonly host: string;
  readonly callbackUri: string;
  readonly state: string;
}

/** Returns null if the request isn't the expected callback. */
function readCallback(
  { method, headers, url: target = "" }: IncomingMessage,
  { host, callbackUri, state }: Expected,
): { readonly code: string } | LoopbackAuthError | null {
  // A web page can make its own host name point to this computer. The browser then sends that name as Host.
  if (method !== "GET" || headers.host !== host || !URL.canParse(target, callbackUri)) return null;
  const { origin, pathname, searchParams } = new URL(target, callbackUri);
  if (origin + pathname !== callbackUri || searchParams.get("state") !== state) return null;
  const code = searchParams.get("code");
  switch ([...searchParams.keys()].sort().join()) {
    case "cancelled,state":
      return searchParams.get("cancelled") === "1" ? new LoopbackAuthError("aborted") : null;
    case "code,state":
      return code && /^[A-Za-z0-9_-]{43,128}$/.test(code) ? { code } : null;
    default:
      return null;
  }
}

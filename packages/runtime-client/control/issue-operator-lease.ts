/*
 * Requests a lease over HTTP and returns it after the reply has passed all checks. The request
 * offers protocol version 2 and names the show by a scope, which the reply must repeat. The body
 * is read with a size limit before it is parsed, then the lease is checked by itself and finally
 * against the reply's headers. Every failure rejects the promise, so a caller gets no partial
 * lease.
 */
import { type RuntimeEnvironment, resolveCentralApiBase } from "../runtime/runtime-environment";
import { offerControlProtocol, SUBTITLE_APPROVAL_CAPABILITY } from "./control-protocol";
import {
  assertAdmittedOperatorLease,
  isRuntimeDozOperatorLease,
  type RuntimeDozOperatorLease,
} from "./operator-lease";

const RUNTIME_CLIENT_VERSION = "2";
const MAX_RESPONSE_BYTES = 65_536;
const TIMEOUT_MS = 12_000;

interface LeaseRequest {
  readonly environment: RuntimeEnvironment;
  readonly tenantId: string;
  readonly jobId: string;
  readonly bearerToken: string;
  readonly deviceId: string;
  readonly fetch?: typeof fetch;
}

/**
 * Requests the first lease for an operator in a web browser. The desktop program uses its own client and the show's
 * password.
 */
export async function issueDozOperatorLease({
  environment,
  tenantId,
  jobId,
  bearerToken,
  deviceId,
  fetch = globalThis.fetch,
}: LeaseRequest): Promise<RuntimeDozOperatorLease> {
  const scope = `${tenantId}:${jobId}`;
  const url = new URL(`${resolveCentralApiBase(environment)}/control-channel/operator-lease/issue`);
  url.searchParams.set("scope", scope);
  offerControlProtocol(url, [SUBTITLE_APPROVAL_CAPABILITY]);
  // The timeout also covers reading the body, so a reply that stalls halfway fails too. A redirect
  // makes the request fail instead of being followed.
  const reply = await fetch(url, {
    method: "POST",
    cache: "no-store",
    redirect: "error",
    signal: AbortSignal.timeout(TIMEOUT_MS),
    headers: {
      accept: "application/json",
      authorization: `Bearer ${bearerToken}`,
      "content-type": "application/json",
      "x-runtime-client-version": RUNTIME_CLIENT_VERSION,
    },
    body: JSON.stringify({ deviceId }),
  });
  if (!reply.ok) throw new Error(`DOZ operator lease bootstrap failed (${reply.status}).`);
  const answer = parseJson(await readText(reply));
  // The scope is compared first, so a valid lease for another show is refused. A body that is
  // empty or isn't JSON arrives here as null and fails the same comparison.
  if (answer?.scope !== scope || !isRuntimeDozOperatorLease(answer.lease)) {
    throw new Error("DOZ operator lease response was invalid.");
  }
  // The lease may be valid for either version by itself. This refuses, for example, a version 2
  // lease in a reply whose headers name version 1.
  assertAdmittedOperatorLease(reply.headers, answer.lease);
  return answer.lease;
}

async function readText({ headers, body }: Response): Promise<string> {
  const tooLarge = () => new Error("DOZ operator lease response was too large.");
  // Refuses early if the declared length is too high. A missing header gives 0 and an unreadable
  // one NaN, and both pass, so the bytes are counted below as well.
  if (Number(headers.get("content-length")) > MAX_RESPONSE_BYTES) throw tooLarge();
  const decoder = new TextDecoder();
  let text = "";
  let length = 0;
  for await (const chunk of body ?? []) {
    length += chunk.byteLength;
    if (length > MAX_RESPONSE_BYTES) throw tooLarge();
    // With `stream`, the decoder keeps the first bytes of a character that is split between two
    // chunks. The last call after the loop outputs whatever is left.
    text += decoder.decode(chunk, { stream: true });
  }
  return text + decoder.decode();
}

function parseJson(text: string): { readonly scope?: unknown; readonly lease?: unknown } | null {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/*
 * Turns a lease and a body into a POST request and hands back the reply's JSON unchecked, so
 * callers must parse it with a schema. Without a target the request goes to the central service,
 * where a `pendingId` in the body selects staging instead of polling. With a target it goes to
 * that region, and the body's `action` says what to do.
 */
import { exchange } from "../../cloud/exchange/exchange";
import { normalizeConnectedControlTarget } from "../client/control-target";
import type { ConnectedControlLease } from "../protocol/lease-records";
import { ScopeSchema } from "./subtitle-receipt";

const REQUEST_TIMEOUT_MS = 15_000;
const MAX_REPLY_BYTES = 16_384;

interface SubtitleTransportOptions {
  readonly apiBaseUrl: string;
  readonly allowedControlOrigins?: readonly string[] | undefined;
  readonly fetch?: typeof fetch;
}

/** Sends a request to the service, or to `target` if given. Returns the JSON of the reply. */
export type SubtitleRequest = (
  lease: ConnectedControlLease,
  body: Readonly<Record<string, unknown>>,
  target?: string,
) => Promise<unknown>;

/** The service has answered with an error status. */
export class SubtitleServiceError extends Error {
  override readonly name = "SubtitleServiceError";

  constructor(readonly httpStatus: number) {
    super("Subtitle update service unavailable");
  }
}

export function createNativeSubtitleTransport({
  fetch = globalThis.fetch,
  ...trust
}: SubtitleTransportOptions): SubtitleRequest {
  // Not an async function, so an invalid scope throws at once instead of rejecting. Callers need
  // to be async or catch both.
  return ({ scope, lease }, body, target) => {
    const url =
      target === undefined
        ? approvalUrl(trust.apiBaseUrl, scope, Boolean(body.pendingId))
        : regionalUrl(normalizeConnectedControlTarget(target, trust), scope);
    // The credential comes after the spread, so no field of `body` can replace it. It travels in
    // the body and never in the URL.
    const request = {
      fetch,
      timeoutMs: REQUEST_TIMEOUT_MS,
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ ...body, credential: lease.credential }),
    };
    return exchange(url, request, ({ isOk, status, readJson }) => {
      if (!isOk) throw new SubtitleServiceError(status);
      return readJson(MAX_REPLY_BYTES);
    });
  };
}

/** The scope comes from the service. Anything but two ids could lead the credential to another address. */
function approvalUrl(apiBaseUrl: string, scope: string, isStaging: boolean): URL {
  // After the schema check there are exactly two parts, so the empty defaults are never used.
  const [tenantId = "", jobId = ""] = ScopeSchema.parse(scope).split(":").map(encodeURIComponent);
  const path = `/runtime/shows/${tenantId}/${jobId}/live-subtitles/pending`;
  // The path starts with a slash, so it replaces any path in `apiBaseUrl`. `regionalUrl` appends
  // to its target instead and keeps the path there.
  return new URL(isStaging ? `${path}/apply` : path, apiBaseUrl);
}

function regionalUrl(target: string, scope: string): URL {
  const url = new URL(`${target}/subtitles`);
  // Encodes the scope, with its colon as `%3A`, so it can't add further parameters.
  url.searchParams.set("scope", scope);
  return url;
}

import { isLanternquillHost, isLoopbackOrigin } from "../../cloud/cloud-origins";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";

interface TargetTrust {
  readonly apiBaseUrl: string;
  /** Allowed origins. Absent when a developer runs the program: then any host of the service is allowed. */
  readonly allowedControlOrigins?: readonly string[] | undefined;
}

/**
 * Checks the address of a control target. It receives the lease's credentials, so it must belong to the service. Only a
 * service on this computer may use other addresses on this computer.
 */
export function normalizeConnectedControlTarget(
  raw: string,
  { apiBaseUrl, allowedControlOrigins }: TargetTrust,
): string {
  if (!URL.canParse(raw)) throw new ConnectedControlClientError("invalid_response");
  const url = new URL(raw);
  const isBare = !url.username && !url.password && !url.search && !url.hash;
  const isLocal = isLoopbackOrigin(apiBaseUrl) && isLoopbackOrigin(url.origin);
  const isService = url.protocol === "https:" && !url.port;
  const isAllowed = allowedControlOrigins
    ? allowedControlOrigins.includes(url.origin)
    : isLocal || isLanternquillHost(url.hostname);
  if (!isBare || !/^\/control-channel\/*$/.test(url.pathname) || !(isLocal || isService) || !isAllowed) {
    throw new ConnectedControlClientError("invalid_response");
  }
  return `${url.origin}/control-channel`;
}

import { isLanternquillHost, isLoopbackOrigin } from "../../cloud/cloud-origins";
import { ConnectedControlClientError } from "../connected-control-client-error";

interface TargetTrust {
  readonly apiBaseUrl: string;
  /** Origins. Absent in a developer's own run, which takes any of the service's. */
  readonly allowedControlOrigins?: readonly string[] | undefined;
}

/**
 * Credentials of the lease go to this address, so it must be the service's own. A service on this computer may name
 * others on this computer.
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

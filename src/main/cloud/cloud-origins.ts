import { apiOrigin, serviceDomain, webOrigin } from "../../../deployment.json";
import { CloudAuthClientError } from "./cloud-auth-client-error";

/** Origins of the cloud service, without a path. "" if a build has none. */
export interface CloudOrigins {
  readonly webBaseUrl: string;
  readonly apiBaseUrl: string;
}

interface CloudOriginOptions {
  readonly webBaseUrl?: string | undefined;
  readonly apiBaseUrl?: string | undefined;
  /** Accept a service on the developer's own computer. */
  readonly allowLocalhost?: boolean;
}

const LOCAL_HOSTS = ["localhost", "127.0.0.1", "[::1]"];

export function resolveDodazezevCloudOrigins({
  webBaseUrl,
  apiBaseUrl,
  allowLocalhost = false,
}: CloudOriginOptions = {}): CloudOrigins {
  return {
    webBaseUrl: normalizeTrustedOrigin(webBaseUrl, webOrigin, allowLocalhost),
    apiBaseUrl: normalizeTrustedOrigin(apiBaseUrl, apiOrigin, allowLocalhost),
  };
}

/**
 * Returns the origin. Throws unless it is the service's own, or local if that is allowed, because credentials are sent
 * to it.
 */
export function normalizeTrustedOrigin(
  raw: string | undefined,
  fallback: string,
  allowLocalhost: boolean,
): string {
  const text = raw?.trim() || fallback;
  if (!URL.canParse(text)) throw new CloudAuthClientError("invalid_response");
  const url = new URL(text);
  const isBare = !url.username && !url.password && url.pathname === "/" && !url.search && !url.hash;
  const isTrusted = LOCAL_HOSTS.includes(url.hostname)
    ? allowLocalhost && url.protocol === "http:"
    : url.protocol === "https:" && !url.port && isLanternquillHost(url.hostname);
  if (!isBare || !isTrusted) throw new CloudAuthClientError("invalid_response");
  return url.origin;
}

/** Whether the service runs on this computer. */
export function isLoopbackOrigin(origin: string): boolean {
  if (!URL.canParse(origin)) return false;
  const { protocol, hostname } = new URL(origin);
  return protocol === "http:" && LOCAL_HOSTS.includes(hostname);
}

export function isLanternquillHost(host: string): boolean {
  return host === serviceDomain || host.endsWith(`.${serviceDomain}`);
}

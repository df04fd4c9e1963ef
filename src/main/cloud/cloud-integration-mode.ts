import { type CloudOrigins, isLoopbackOrigin } from "./cloud-origins";

interface RunFacts {
  readonly isPackaged: boolean;
  readonly isIntegrationEnabled: boolean;
  /** Number of keys that this build trusts for show packages. */
  readonly trustedKeyCount: number;
  /** A developer has set keys for this run. */
  readonly hasDeveloperTrust: boolean;
  readonly origins: CloudOrigins;
}

/**
 * Whether this run offers the cloud features. Without a trusted key no downloaded show could be verified. A developer's
 * run offers them only with a service on this computer.
 */
export function resolveDodazezevCloudIntegrationMode({
  isPackaged,
  isIntegrationEnabled,
  trustedKeyCount,
  hasDeveloperTrust,
  origins,
}: RunFacts): { readonly available: boolean } {
  const isLocal = isLoopbackOrigin(origins.webBaseUrl) && isLoopbackOrigin(origins.apiBaseUrl);
  return {
    available: isPackaged ? isIntegrationEnabled && trustedKeyCount > 0 : hasDeveloperTrust && isLocal,
  };
}

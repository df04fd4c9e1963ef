import { type CloudOrigins, isLoopbackOrigin } from "./cloud-origins";

interface RunFacts {
  readonly isPackaged: boolean;
  readonly isIntegrationEnabled: boolean;
  /** Of the keys that the build trusts for show packages. */
  readonly trustedKeyCount: number;
  /** A developer has named keys for this run. */
  readonly hasDeveloperTrust: boolean;
  readonly origins: CloudOrigins;
}

/**
 * Whether this run offers the cloud features. A show that no key could prove is not worth downloading. A
 * developer's run offers them for a service on this computer alone.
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

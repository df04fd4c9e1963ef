interface BuildTrust {
  readonly isPackaged: boolean;
  readonly isIntegrationEnabled: boolean;
  /** Of the keys that the build trusts for show packages. */
  readonly trustedKeyCount: number;
}

/** Whether this run offers the cloud features. A show that no key could prove is not worth downloading. */
export function resolveDodazezevCloudIntegrationMode({
  isPackaged,
  isIntegrationEnabled,
  trustedKeyCount,
}: BuildTrust): { readonly available: boolean } {
  return { available: isPackaged && isIntegrationEnabled && trustedKeyCount > 0 };
}

/**
 * Maps private addresses such as "scheme://host/path" to https addresses, because Chromium doesn't let other programs
 * register schemes. The https addresses don't exist in any network, but count as secure. Only the engine uses them.
 */
const RESERVED_DOMAIN = "invalid";

/** Returns the https address for the engine, or null if the scheme isn't registered. */
export function engineAddress(url: string, schemes: ReadonlySet<string>): string | null {
  const [, scheme = "", host, rest] = /^([a-z][a-z0-9.+-]*):\/\/([a-z0-9-]+)(\/.*)$/s.exec(url) ?? [];
  if (host === undefined || !schemes.has(scheme)) return null;
  return `https://${host}.${scheme}.${RESERVED_DOMAIN}${rest}`;
}

/** Returns the private form of an engine address without changing its path, or null for any other address. */
export function privateAddress(url: string, schemes: ReadonlySet<string>): string | null {
  const [, host, scheme = "", rest] =
    /^https:\/\/([a-z0-9-]+)\.([a-z0-9-]+)\.invalid(\/.*)$/s.exec(url) ?? [];
  if (host === undefined || !schemes.has(scheme)) return null;
  return `${scheme}://${host}${rest}`;
}

/**
 * Chromium takes no private scheme from outside. So the pages live at made-up https addresses that exist in
 * no network, and count as secure. Outside of the engine only the private form is known.
 */
const RESERVED_DOMAIN = "invalid";

/** The address as the engine loads it; null for what is not on the scheme. */
export function engineAddress(url: string, schemes: ReadonlySet<string>): string | null {
  const [, scheme = "", host, rest] = /^([a-z][a-z0-9.+-]*):\/\/([a-z0-9-]+)(\/.*)$/s.exec(url) ?? [];
  if (host === undefined || !schemes.has(scheme)) return null;
  return `https://${host}.${scheme}.${RESERVED_DOMAIN}${rest}`;
}

/** The private form of an address of the engine, character for character; null for any other address. */
export function privateAddress(url: string, schemes: ReadonlySet<string>): string | null {
  const [, host, scheme = "", rest] =
    /^https:\/\/([a-z0-9-]+)\.([a-z0-9-]+)\.invalid(\/.*)$/s.exec(url) ?? [];
  if (host === undefined || !schemes.has(scheme)) return null;
  return `${scheme}://${host}${rest}`;
}

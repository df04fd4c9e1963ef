import { serviceDomain, webOrigin } from "../../../../deployment.json";

const DEVELOPMENT_PORT = 3003;

/** Web pages that may use the bridge: those of the service, and of a developer's computer. */
export const DEFAULT_ALLOWED_BROWSER_ORIGINS: readonly string[] = [
  webOrigin,
  webOrigin.replace("//", "//www."),
  `https://doz.${serviceDomain}`,
  `http://localhost:${DEVELOPMENT_PORT}`,
  `http://127.0.0.1:${DEVELOPMENT_PORT}`,
];

/** `more` contains further origins, separated by commas. */
export function allowedBrowserOrigins(more = ""): ReadonlySet<string> {
  const origins = more.split(",").map((origin) => origin.trim());
  return new Set([...DEFAULT_ALLOWED_BROWSER_ORIGINS, ...origins.filter(Boolean)]);
}

export function isAllowedOrigin(text: string, allowed: ReadonlySet<string>): boolean {
  if (!URL.canParse(text)) return false;
  const { protocol, origin } = new URL(text);
  return (protocol === "http:" || protocol === "https:") && allowed.has(origin);
}

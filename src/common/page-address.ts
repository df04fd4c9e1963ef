import { TEXT_LOCALES } from "@lanternquill/texts/text-table";

/** Private addresses of the two pages and of the files that they can load. */

export const LOCAL_APP_SCHEME = "lanternquill-app";
export const LOCAL_APP_HOST = "app";

export type RendererKind = "controller" | "projection";

const ORIGIN = `${LOCAL_APP_SCHEME}://${LOCAL_APP_HOST}`;

/**
 * Returns the path of the script with the texts of one language. Every page loads the chosen one before its own script.
 */
export function languageScript(locale: string): string {
  return `languages/${locale}.js`;
}

/** The main process answers this path with the script of the chosen locale. */
export const CHOSEN_LANGUAGE_SCRIPT = languageScript("chosen");

/** Files in the page folder. Requests for other files fail. */
export const RENDERER_ASSETS: ReadonlySet<string> = new Set([
  "controller/index.html",
  "controller/index.js",
  "controller/shared-operator-workspace.css",
  "controller/projection-v1-renderer.css",
  "controller/styles.css",
  "controller/workspace.css",
  "controller/qlab-panel.css",
  "projection/index.html",
  "projection/index.js",
  "projection/projection-v1-renderer.css",
  "projection/styles.css",
  ...["chosen", ...TEXT_LOCALES].map(languageScript),
]);

const CONTENT_TYPES: ReadonlyMap<string, string> = new Map([
  [".css", "text/css; charset=utf-8"],
  [".html", "text/html; charset=utf-8"],
  [".js", "text/javascript; charset=utf-8"],
]);

export const RENDERER_CONTENT_SECURITY_POLICY =
  "default-src 'none'; script-src 'self'; style-src 'self'; connect-src 'none'; font-src 'self'; " +
  "base-uri 'none'; form-action 'none'; frame-ancestors 'none'";

export function rendererUrl(kind: RendererKind): string {
  return `${ORIGIN}/${kind}/index.html`;
}

/** Compares exactly, without normalising: a different spelling of the address doesn't come from the program. */
export function isTrustedRendererUrl(rawUrl: string, kind: RendererKind): boolean {
  return rawUrl === rendererUrl(kind);
}

export function rendererContentType(asset: string): string {
  return CONTENT_TYPES.get(asset.slice(asset.lastIndexOf("."))) ?? "application/octet-stream";
}

export function localAppContentSecurityPolicy(asset: string): string | null {
  if (asset === "projection/index.html") return RENDERER_CONTENT_SECURITY_POLICY;
  // For the QR code of the audience link, which is a data URL.
  if (asset === "controller/index.html") return `${RENDERER_CONTENT_SECURITY_POLICY}; img-src 'self' data:`;
  return null;
}

/** Checked on the unparsed address, because parsing resolves dot segments. */
const DISGUISED_PATH = /\\|\/\.{1,2}(?:[/?#]|$)|%(?:2e|2f|5c)/i;

/** Returns the file in the page folder for an address, or null if there is none. */
export function resolveLocalAppAsset(rawUrl: string): string | null {
  if (DISGUISED_PATH.test(rawUrl) || !URL.canParse(rawUrl)) return null;
  const url = new URL(rawUrl);
  if (url.protocol !== `${LOCAL_APP_SCHEME}:` || url.host !== LOCAL_APP_HOST) return null;
  if (url.username || url.password || url.search || url.hash) return null;
  const asset = url.pathname.slice(1);
  return RENDERER_ASSETS.has(asset) ? asset : null;
}

/*
 * Serves the pages of the app over a private scheme from a folder on disk, and keeps those pages
 * from navigating. The scheme is registered first; the installed handler then resolves each URL to
 * an asset, reads its file and answers with headers that fit the asset, or with one shared 404.
 */
import { readFile } from "node:fs/promises";
import path from "node:path";
import {
  CHOSEN_LANGUAGE_SCRIPT,
  LOCAL_APP_SCHEME,
  languageScript,
  localAppContentSecurityPolicy,
  rendererContentType,
  resolveLocalAppAsset,
} from "../../common/page-address";
import type { Page, PageSession, SchemeAnswer } from "../../shell/contract";

const NOT_FOUND: SchemeAnswer = {
  status: 404,
  headers: { "content-type": "text/plain; charset=utf-8" },
  body: "Not found",
};

/** Call this before the shell is ready. */
export function registerLocalAppScheme(session: PageSession): void {
  session.registerPrivateScheme(LOCAL_APP_SCHEME);
}

export function installLocalAppProtocol(
  session: PageSession,
  pageFolder: string,
  chosenLocale: () => string,
): Promise<void> {
  // The locale is asked for on every request, so a language chosen later takes effect at the next
  // load.
  return session.servePrivateScheme(LOCAL_APP_SCHEME, (url) =>
    answerLocalAppRequest(url, pageFolder, chosenLocale()),
  );
}

export async function answerLocalAppRequest(
  url: string,
  pageFolder: string,
  chosenLocale: string,
): Promise<SchemeAnswer> {
  const asset = resolveLocalAppAsset(url);
  if (asset === null) return NOT_FOUND;
  // Only the file name depends on the locale. Content type and policy below still follow the
  // requested asset.
  const file = asset === CHOSEN_LANGUAGE_SCRIPT ? languageScript(chosenLocale) : asset;
  // A failed read becomes the same 404 as an unresolvable URL instead of a rejected promise.
  const body = await readFile(path.join(pageFolder, file)).catch(() => null);
  if (body === null) return NOT_FOUND;
  const policy = localAppContentSecurityPolicy(asset);
  return {
    status: 200,
    headers: {
      "cache-control": "no-store",
      "content-type": rendererContentType(asset),
      "x-content-type-options": "nosniff",
      ...(policy === null ? {} : { "content-security-policy": policy }),
    },
    body,
  };
}

/** Refuses every navigation by the page itself. */
export function installNavigationGuards(page: Page): void {
  page.refuseNewWindows();
  page.refuseNavigation();
}

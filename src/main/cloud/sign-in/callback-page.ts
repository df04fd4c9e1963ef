import type { ServerResponse } from "node:http";
import { DODAZEZEV_WINDOW_TITLE } from "../../../common/texts/platform-wording";
import type { DodazezevUiLocale } from "../../../common/ui-locale";

const HEADERS = {
  "Cache-Control": "no-store, max-age=0",
  "Content-Security-Policy":
    "default-src 'none'; style-src 'unsafe-inline'; base-uri 'none'; frame-ancestors 'none'",
  "Content-Type": "text/html; charset=utf-8",
  // The page's address contains the sign-in code, which no other site may receive.
  "Referrer-Policy": "no-referrer",
  "X-Content-Type-Options": "nosniff",
  Connection: "close",
};

const STYLE = "margin:0;padding:3rem;font:16px system-ui,sans-serif;color:#fff;background:#0b0b0f";

/** Sends the last page of the sign-in to the browser. `text` isn't escaped, so it must be one of the program's own. */
export function respond(
  reply: ServerResponse,
  status: number,
  text: string,
  locale: DodazezevUiLocale,
): void {
  const direction = locale === "ar" ? "rtl" : "ltr";
  reply.writeHead(status, HEADERS);
  reply.end(
    `<!doctype html><html lang="${locale}" dir="${direction}"><head><meta charset="utf-8">` +
      `<title>${DODAZEZEV_WINDOW_TITLE}</title></head><body style="${STYLE}"><p>${text}</p></body></html>`,
  );
}

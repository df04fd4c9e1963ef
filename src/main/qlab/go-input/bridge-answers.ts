/*
 * Builds the bridge's HTTP answers: JSON bodies that end with a line break and must not be cached,
 * and the headers for browsers.
 */
import type { ServerResponse } from "node:http";
import { COMMAND_ID_HEADER, LAUNCH_TOKEN_HEADER } from "./bridge-protocol";

export type AnswerHeaders = Readonly<Record<string, string>>;

export function answerJson(
  response: ServerResponse,
  status: number,
  answer: object,
  headers: AnswerHeaders = {},
): void {
  // The caller's headers come last, so they win over the two above them.
  response
    .writeHead(status, {
      "Content-Type": "application/json; charset=utf-8",
      "Cache-Control": "no-store",
      ...headers,
    })
    .end(`${JSON.stringify(answer)}\n`);
}

/** Headers that allow a browser's page to read the answer. `origin` is null for other clients. */
export function corsHeaders(origin: string | null): AnswerHeaders {
  // Without an origin only the first header is left out.
  return {
    ...(origin === null ? {} : { "Access-Control-Allow-Origin": origin }),
    "Access-Control-Allow-Methods": "GET,POST,OPTIONS",
    "Access-Control-Allow-Headers": `content-type,${COMMAND_ID_HEADER},${LAUNCH_TOKEN_HEADER}`,
    "Access-Control-Allow-Private-Network": "true",
  };
}

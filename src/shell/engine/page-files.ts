import type { PageSession, SchemeAnswer } from "../contract";
import type { DevToolsSession } from "./devtools-connection";
import { privateAddress } from "./private-addresses";

export type SchemeServer = (url: string) => Promise<SchemeAnswer>;

/** Registers private schemes and the functions that answer their requests. */
export class PrivateSchemes implements PageSession {
  readonly names = new Set<string>();
  readonly #servers = new Map<string, SchemeServer>();

  registerPrivateScheme(scheme: string): void {
    this.names.add(scheme);
  }

  async servePrivateScheme(scheme: string, server: SchemeServer): Promise<void> {
    if (!this.names.has(scheme)) throw new Error(`The scheme "${scheme}" is not registered.`);
    this.#servers.set(scheme, server);
  }

  refusePermissions(): void {
    // Nothing to do: the browser denies all permissions from the start.
  }

  async answer(url: string): Promise<SchemeAnswer | null> {
    const server = this.#servers.get(url.slice(0, url.indexOf(":")));
    return server ? server(url) : null;
  }
}

/** Types of requests that come from scripts instead of the page's markup. */
const SCRIPTED_REQUESTS = ["XHR", "Fetch", "EventSource", "Ping"];

/** Answers every request of the page, so that none reaches a network. */
export function answerPageRequests(
  session: DevToolsSession,
  schemes: PrivateSchemes,
  documents: {
    readonly mayLoad: (engineUrl: string, frameId: string) => boolean;
    readonly onStatus: (engineUrl: string, status: number) => void;
  },
): void {
  session.on("Fetch.requestPaused", async ({ requestId, frameId, resourceType, request }) => {
    const isDocument = resourceType === "Document";
    const refuse = () => {
      // After status 204, the page stays as it is. A failure would replace it with an error page.
      if (isDocument) session.send("Fetch.fulfillRequest", { requestId, responseCode: 204 });
      else session.send("Fetch.failRequest", { requestId, errorReason: "BlockedByClient" });
    };
    const url = privateAddress(request.url, schemes.names);
    const isAllowed = isDocument
      ? documents.mayLoad(request.url, frameId)
      : !SCRIPTED_REQUESTS.includes(resourceType);
    if (url === null || !isAllowed) return refuse();
    const answer = await schemes.answer(url).catch(() => null);
    if (!answer) return refuse();
    if (isDocument) documents.onStatus(request.url, answer.status);
    session.send("Fetch.fulfillRequest", {
      requestId,
      responseCode: answer.status,
      responseHeaders: Object.entries(answer.headers).map(([name, value]) => ({ name, value })),
      body: Buffer.from(answer.body).toString("base64"),
    });
  });
}

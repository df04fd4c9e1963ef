/*
 * Runs endpoints behind an HTTP server and applies simulated faults to their replies. For each
 * request it finds the route, takes the next fault, reads the body, obtains an answer, reports the
 * request, and then writes the reply. Faults act at different points on this path: some prevent
 * the endpoint from running, some alter its answer, and others disturb only the sending. Replies
 * that are left unfinished are handed to `faults`, which ends them later.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type RequestListener, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout as pause } from "node:timers/promises";
import { type Answer, type Endpoint, type EndpointName, json, Refusal, ServiceRequest } from "./endpoint";
import type { Faults } from "./faults";

export interface SeenRequest {
  /** Null for an unknown address. */
  readonly endpoint: EndpointName | null;
  readonly method: string;
  /** Path and query. */
  readonly path: string;
  readonly status: number;
  /** Reason if the request was refused. */
  readonly refusal: string | null;
}

interface ServiceOptions {
  readonly faults: Faults;
  /** ms since 1970 */
  readonly now: () => number;
  readonly onRequest: (request: SeenRequest) => void;
  readonly open?: OpenAddress | undefined;
}

export interface ListeningService {
  readonly origin: string;
  close(): Promise<void>;
}

/** Opens a new address, and passes the requests that arrive there to `answer`. */
export type OpenAddress = (answer: RequestListener) => Promise<ListeningService>;

const MAX_REQUEST_BYTES = 65_536;

/** Serves the endpoints at an address of their own. */
export async function listen(
  endpoints: readonly Endpoint[],
  { faults, now, onRequest, open = openPort }: ServiceOptions,
): Promise<ListeningService> {
  const routes = endpoints.map((endpoint) => ({ endpoint, pattern: patternOf(endpoint.path) }));
  const service = await open((message, reply) => {
    // Errors outside the inner `try`, such as a body over the size limit, end the connection
    // without a reply.
    void respond(message, reply).catch(() => reply.destroy());
  });
  return service;

  async function respond(message: IncomingMessage, reply: ServerResponse): Promise<void> {
    const url = new URL(message.url ?? "/", service.origin);
    const route = routes.find(
      ({ endpoint, pattern }) => endpoint.method === message.method && pattern.test(url.pathname),
    );
    const name = route?.endpoint.name ?? null;
    // Taking a fault uses it up, so this happens once per request. An unknown address takes none.
    const fault = name ? faults.take(name) : {};
    const bytes = await readAll(message);
    // Leaves before `onRequest`, so such a request isn't reported.
    if (fault.neverReplies) return faults.hold(reply);
    if (fault.delayMs) await pause(fault.delayMs);
    let refusal: string | null = null;
    let answer: Answer;
    try {
      // Thrown inside the `try` to take the same path as a real refusal. The endpoint doesn't run,
      // so the request changes nothing.
      if (fault.status) throw new Refusal(fault.status, "This is a practice failure.");
      if (!route) throw new Refusal(404, "There is nothing here.");
      const parameters = route.pattern.exec(url.pathname)?.groups ?? {};
      // An answer of the gateway also keeps the endpoint from running.
      answer =
        fault.gateway ?? route.endpoint.answer(new ServiceRequest(url, parameters, message.headers, bytes));
    } catch (error) {
      // Other errors become a 500 with their text, so a failing endpoint still gives a reply.
      const refused = error instanceof Refusal ? error : new Refusal(500, String(error));
      refusal = refused.message;
      answer = refused.toAnswer();
    }
    if (fault.json !== undefined) {
      // Replaces the body but keeps the status, the headers and a possible stream of the answer.
      answer = { ...answer, ...json(changed(answer, fault.json), answer.headers) };
    }
    const { status = 200, body = "", stream } = answer;
    const headers = {
      date: new Date(now()).toUTCString(),
      ...(!fault.dropsHeaders && answer.headers),
      ...(fault.retryAfter !== undefined && { "retry-after": `${fault.retryAfter}` }),
    };
    // Reported before anything is sent, so a client that has its reply can already find the
    // request. A lost reply is reported as well, with the status that the client never sees.
    onRequest({
      endpoint: name,
      method: message.method ?? "",
      path: url.pathname + url.search,
      status,
      refusal,
    });
    if (fault.losesReply) return void reply.destroy();
    const content = Buffer.from(body);
    const middle = content.length >> 1;
    // Flips the lowest bit and keeps the length, so only the content can reveal the damage. In a
    // body of 10 bytes this is the byte at index 5.
    if (fault.damagesBody) content.writeUInt8(content.readUInt8(middle) ^ 1, middle);
    // The length of a stream isn't known in advance, and a 204 has no body, so neither gets a
    // "content-length".
    reply.writeHead(
      status,
      stream || status === 204 ? headers : { ...headers, "content-length": content.length },
    );
    reply.flushHeaders();
    if (fault.hangsInBody) {
      // The header has already announced the full length: of 5 bytes 3 are sent, and the client
      // keeps waiting for the other 2.
      reply.write(content.subarray(0, Math.ceil(content.length / 2)));
      return faults.hold(reply);
    }
    if (!stream) return void reply.end(content);
    reply.write(content);
    stream(reply);
  }
}

/** Listens on a free port of this computer. */
async function openPort(answer: RequestListener): Promise<ListeningService> {
  const server = createServer(answer);
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  return {
    origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      // Listens for the event before closing, so that it can't be missed. Open event streams would
      // hold the server open, which is why all connections are cut before the wait.
      const closed = once(server, "close");
      server.close();
      server.closeAllConnections();
      await closed;
    },
  };
}

function patternOf(path: string): RegExp {
  // "/api/shows/{jobId}" becomes "^/api/shows/(?<jobId>[^/]+)$". A value can't contain a slash,
  // and the group's name becomes the key in `parameters`. Dots are escaped first, so that they
  // match only themselves.
  const pattern = path.replaceAll(".", "\\.").replace(/\{(\w+)\}/g, "(?<$1>[^/]+)");
  return new RegExp(`^${pattern}$`);
}

async function readAll(message: IncomingMessage): Promise<Uint8Array> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of message) {
    length += chunk.length;
    // Checked per chunk, so an oversized body isn't collected to its end.
    if (length > MAX_REQUEST_BYTES) throw new Error("The request is too large.");
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

function changed({ body = "" }: Answer, change: unknown): unknown {
  return typeof change === "function" ? change(JSON.parse(Buffer.from(body).toString())) : change;
}

/*
 * Runs a small HTTP server on a loopback host that takes posted commands and passes them to a
 * single subscriber as server-sent events. A request goes through the origin check, the URL check
 * and the preflight answer before its method and path choose a handler. A command needs the launch
 * token, an unseen id and a readable body before `broadcast` writes it to the subscriber's open
 * response. That response is held in `#subscriber`, which is set once a proof is accepted and
 * cleared when the connection ends. `start` must finish before anyone subscribes, because the
 * proofs include the port it finds out.
 */
import { timingSafeEqual } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION } from "@lanternquill/runtime-client/qlab/bridge-event";
import { createServer } from "../../program/http";
import { type AnswerHeaders, answerJson, corsHeaders } from "./bridge-answers";
import {
  type BridgeAddress,
  COMMAND_ID_HEADER,
  LAUNCH_TOKEN_HEADER,
  NATIVE_RESPONSE_PROOF_HEADER,
  QLAB_LOCAL_BRIDGE_CAPABILITIES,
  QLAB_LOCAL_BRIDGE_HOST,
  QLAB_LOCAL_BRIDGE_PORT,
  QLAB_LOCAL_BRIDGE_VERSION,
} from "./bridge-protocol";
import { admitSubscription, type BridgeSubscription, eventKey, isForSubscriber } from "./bridge-subscription";
import { allowedBrowserOrigins, isAllowedOrigin } from "./browser-origins";
import { type BridgeEvent, readPostedCommand } from "./posted-command";
import { RecentIds } from "./recent-ids";

export interface QlabLocalBridgeServerOptions {
  /** A loopback host. The default is 127.0.0.1. */
  readonly host?: string;
  /** 0 lets the system choose a free port. */
  readonly port?: number;
  readonly logger?: { readonly log?: (line: string) => void };
  /** Additional origins of web pages that may use the bridge, separated by commas. */
  readonly allowedOrigins?: string;
  /** Without a token, the bridge accepts neither commands nor subscribers. */
  readonly launchToken?: string;
}

export interface QlabLocalBridgeServer {
  /** Rejects with the system's error, for example when the port is in use. */
  start(): Promise<BridgeAddress>;
  stop(): Promise<void>;
  /** Returns the number of subscribers that received the event. */
  broadcast(event: BridgeEvent): number;
  readonly clientCount: number;
}

interface Subscriber extends BridgeSubscription {
  readonly stream: ServerResponse;
}

const LOOPBACK_HOSTS = [QLAB_LOCAL_BRIDGE_HOST, "::1", "localhost"];
const MAX_COMMAND_BYTES = 4096;
const MAX_COMMAND_ID_LENGTH = 128;

export function createQlabLocalBridgeServer(
  options: QlabLocalBridgeServerOptions = {},
): QlabLocalBridgeServer {
  return new LocalBridge(options);
}

/**
 * Receives the GOs that Script cues in QLab post on this computer, and immediately forwards each to the one
 * subscriber. Events are not stored: without a subscriber, a GO is lost.
 */
class LocalBridge implements QlabLocalBridgeServer {
  readonly #server = createServer((request, response) => void this.#serve(request, response));
  readonly #host: string;
  readonly #allowedOrigins: ReadonlySet<string>;
  readonly #launchToken: string;
  readonly #log: (line: string) => void;
  /**
   * The requested port until `start` replaces it with the real one, which matters when 0 was
   * requested.
   */
  #port: number;
  #subscriber: Subscriber | null = null;
  readonly #seenCommandIds = new RecentIds();
  readonly #lastCommands = {
    lastCommandAt: null as string | null,
    lastCommandSourceIdentityKey: null as string | null,
    lastCommandAction: null as string | null,
    lastCommandDelivered: null as number | null,
    lastRejectedAt: null as string | null,
    lastRejectedReason: null as string | null,
  };

  constructor({
    host = QLAB_LOCAL_BRIDGE_HOST,
    port = QLAB_LOCAL_BRIDGE_PORT,
    logger = console,
    allowedOrigins = process.env.QLAB_BRIDGE_ALLOWED_ORIGINS,
    launchToken = process.env.QLAB_BRIDGE_LAUNCH_TOKEN ?? "",
  }: QlabLocalBridgeServerOptions) {
    if (!LOOPBACK_HOSTS.includes(host)) throw new Error("QLab local bridge must bind to a loopback host.");
    this.#host = host;
    // 0 is an integer and stays, while `NaN` or 1.5 gives the default port.
    this.#port = Number.isInteger(port) ? port : QLAB_LOCAL_BRIDGE_PORT;
    this.#log = (line) => logger.log?.(line);
    this.#allowedOrigins = allowedBrowserOrigins(allowedOrigins);
    this.#launchToken = launchToken.trim();
  }

  get clientCount(): number {
    return this.#subscriber ? 1 : 0;
  }

  async start(): Promise<BridgeAddress> {
    await new Promise<void>((resolve, reject) => {
      // A port in use is reported as an event, not thrown. The listener goes once the server
      // listens, since it belongs to this promise alone.
      this.#server.once("error", reject);
      this.#server.listen(this.#port, this.#host, () => {
        this.#server.off("error", reject);
        resolve();
      });
    });
    this.#port = (this.#server.address() as AddressInfo).port;
    this.#log(`Lanternquill QLab local bridge listening on http://${this.#host}:${this.#port}`);
    return { host: this.#host, port: this.#port };
  }

  async stop(): Promise<void> {
    this.#subscriber?.stream.end();
    this.#subscriber = null;
    await new Promise<void>((resolve, reject) => {
      // `close` refuses new connections but waits for the open ones, so they are cut right after
      // it. Otherwise an open connection could keep `stop` waiting.
      this.#server.close((error) => (error ? reject(error) : resolve()));
      this.#server.closeAllConnections();
    });
  }

  /**
   * Records the command for `/status` even when nobody receives it, so a GO that was lost shows up
   * with 0 delivered.
   */
  broadcast(event: BridgeEvent): number {
    const isWanted = this.#subscriber !== null && isForSubscriber(event, this.#subscriber);
    // `JSON.stringify` escapes line breaks, so the event stays on one `data:` line, and the blank
    // line ends the frame.
    if (isWanted) this.#subscriber?.stream.write(`data: ${JSON.stringify(event)}\n\n`);
    const delivered = isWanted ? 1 : 0;
    Object.assign(this.#lastCommands, {
      lastCommandAt: event.bridgeReceivedAt ?? new Date().toISOString(),
      lastCommandSourceIdentityKey: eventKey(event),
      lastCommandAction: "action" in event ? event.action : "sync_cue",
      lastCommandDelivered: delivered,
    });
    return delivered;
  }

  async #serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      await this.#answer(request, response);
    } catch {
      // The client has usually disconnected. A Script cue ignores the answer anyway.
      if (this.#subscriber?.stream === response) this.#subscriber = null;
      // Once the headers are out, a 500 can no longer be sent, and cutting the connection is the
      // only sign of failure left.
      if (response.headersSent || request.socket.destroyed) request.socket.destroy();
      else answerJson(response, 500, { ok: false, code: "BRIDGE_REQUEST_FAILED" });
    }
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // An empty header counts as no origin. The text "null", which browsers send for opaque
    // origins, doesn't, and must pass the check.
    const origin = request.headers.origin?.trim() || null;
    if (origin !== null && !isAllowedOrigin(origin, this.#allowedOrigins)) {
      return answerJson(response, 403, { ok: false, code: "ORIGIN_NOT_ALLOWED" });
    }
    const cors = corsHeaders(origin);
    const target = request.url ?? "";
    const base = "http://localhost";
    if (!URL.canParse(target, base)) {
      return answerJson(response, 400, { ok: false, code: "INVALID_REQUEST_TARGET" }, cors);
    }
    const { pathname, searchParams } = new URL(target, base);

    // A preflight request comes from a browser and names an origin, so one without it gets 403.
    if (request.method === "OPTIONS") {
      const headers = { "Cache-Control": "no-store", ...(origin === null ? {} : cors) };
      response.writeHead(origin === null ? 403 : 204, headers).end();
      return;
    }
    // Only accept a POST, because any web page could link to this address.
    if (pathname === "/sync") {
      return answerJson(
        response,
        405,
        { ok: false, code: "POST_COMMAND_REQUIRED" },
        { Allow: "POST", ...cors },
      );
    }
    switch (`${request.method} ${pathname}`) {
      case "GET /healthz":
        return answerJson(response, 200, { ok: true, clients: this.clientCount }, cors);
      case "GET /status":
        return answerJson(response, 200, this.#status(), cors);
      case "GET /events":
        return refuseSubscriber(response);
      case "GET /native/events":
        return this.#subscribe(request, response, searchParams);
      case "POST /commands":
        return this.#takeCommand(request, response, cors);
      default:
        return answerJson(response, 404, { ok: false, code: "NOT_FOUND" }, cors);
    }
  }

  #status(): object {
    return {
      ok: true,
      bridgeVersion: QLAB_LOCAL_BRIDGE_VERSION,
      schemaVersions: [QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION],
      capabilities: this.#launchToken ? QLAB_LOCAL_BRIDGE_CAPABILITIES : ["exclusiveSubscriber"],
      host: this.#host,
      port: this.#port,
      clients: this.clientCount,
      activeSourceIdentityKeys: this.#subscriber ? [this.#subscriber.sourceIdentityKey] : [],
      ...this.#lastCommands,
    };
  }

  /** The response doesn't reveal which check has failed. */
  async #takeCommand(request: IncomingMessage, response: ServerResponse, cors: AnswerHeaders): Promise<void> {
    const id = headerText(request, COMMAND_ID_HEADER);
    // A function, because the answer can change while the body is read; it is asked before and
    // after.
    const isNew = () => id !== "" && id.length <= MAX_COMMAND_ID_LENGTH && !this.#seenCommandIds.has(id);
    // Checked before the body is read, so that a command without the token costs no reading.
    const isAdmitted = this.#isLaunchToken(headerText(request, LAUNCH_TOKEN_HEADER)) && isNew();
    const body = isAdmitted ? await readBody(request) : null;
    const event = body === null ? null : readPostedCommand(body);
    // The same command may have arrived a second time while the body was read.
    if (!event || !isNew()) {
      this.#lastCommands.lastRejectedAt = new Date().toISOString();
      this.#lastCommands.lastRejectedReason = "INVALID_BRIDGE_COMMAND";
      // Part of the body may still be on its way, so the connection can't carry another request.
      if (!request.complete) response.setHeader("Connection", "close");
      return answerJson(response, 400, { ok: false, code: "INVALID_BRIDGE_COMMAND" }, cors);
    }
    // Nothing is awaited between the second check and this line, so two requests with one id can't
    // both get here. A refused command isn't recorded, and its id can be used again.
    this.#seenCommandIds.add(id);
    const bridgeReceivedAt = new Date().toISOString();
    const delivered = this.broadcast({ ...event, bridgeReceivedAt });
    answerJson(response, 202, { ok: true, delivered, bridgeReceivedAt }, cors);
  }

  #isLaunchToken(text: string): boolean {
    const [received, expected] = [Buffer.from(text), Buffer.from(this.#launchToken)];
    // `timingSafeEqual` throws for unequal lengths, so they are compared first. An empty expected
    // token matches nothing, not even an empty header.
    return expected.length > 0 && received.length === expected.length && timingSafeEqual(received, expected);
  }

  #subscribe(request: IncomingMessage, response: ServerResponse, query: URLSearchParams): void {
    const bridge = { host: this.#host, port: this.#port, token: this.#launchToken };
    const admitted = admitSubscription(request, query, bridge);
    if (!admitted) {
      refuseSubscriber(response);
      return;
    }
    // The first subscriber keeps its place; a newcomer with a valid proof is turned away, not
    // swapped in.
    if (this.#subscriber) {
      answerJson(response, 409, { ok: false, code: "BRIDGE_SUBSCRIBER_BUSY" });
      return;
    }

    const { responseProof, ...subscription } = admitted;
    const subscriber = { ...subscription, stream: response };
    this.#subscriber = subscriber;
    // By the time an old response closes, another subscriber may have taken the place, and must
    // not be removed.
    response.once("close", () => {
      if (this.#subscriber === subscriber) this.#subscriber = null;
    });
    response.writeHead(200, {
      [NATIVE_RESPONSE_PROOF_HEADER]: responseProof,
      "Content-Type": "text/event-stream; charset=utf-8",
      "Cache-Control": "no-store",
      Connection: "keep-alive",
      "X-Accel-Buffering": "no",
    });
    // A line that starts with a colon is a comment in an event stream. Writing it sends the
    // headers at once; otherwise Node would hold them back until the first GO, and the subscriber
    // would wait for its proof.
    response.write(": Lanternquill QLab native bridge ready\n\n");
  }
}

/**
 * `name` must be in lower case, as Node stores header names that way. A missing header gives an
 * empty string.
 */
function headerText(request: IncomingMessage, name: string): string {
  return String(request.headers[name] ?? "").trim();
}

/** Returns null when the body is too long, and leaves the rest unread. */
async function readBody(request: IncomingMessage): Promise<string | null> {
  const chunks: Buffer[] = [];
  let length = 0;
  // By default, leaving the loop early destroys the request and its connection, and the refusal
  // could not be sent.
  for await (const chunk of request.iterator({ destroyOnReturn: false })) {
    length += chunk.length;
    if (length > MAX_COMMAND_BYTES) return null;
    chunks.push(chunk);
  }
  // Decoded only when complete, because a character of several bytes may be split between two
  // chunks.
  return Buffer.concat(chunks).toString();
}

function refuseSubscriber(response: ServerResponse): void {
  answerJson(response, 403, { ok: false, code: "BRIDGE_CLIENT_NOT_AUTHORIZED" });
}

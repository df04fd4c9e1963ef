import { EventEmitter } from "node:events";
import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { Readable } from "node:stream";
import type { OpenAddress } from "../../tools/practice-cloud/listen";

/** All times in ms. They are chosen anew for each message. */
export interface NetworkPace {
  /** Time that a request, a reply or an event is on its way. */
  readonly delayMs: () => number;
  /** Time to open a connection. Only an event stream needs a new one, the requests share those that are open. */
  readonly openingMs: () => number;
}

/**
 * A network inside this process. The messages of one connection keep their order, but those of different ones can
 * overtake each other.
 */
export class SlowNetwork {
  readonly #services = new Map<string, RequestListener>();

  constructor(private readonly pace: NetworkPace) {}

  /** Gives a service an address. */
  readonly open: OpenAddress = async (answer) => {
    const origin = `http://127.0.0.1:${8001 + this.#services.size}`;
    this.#services.set(origin, answer);
    return { origin, close: async () => undefined };
  };

  /** Connects a computer. After `unplugged`, nothing arrives there or comes from there any more. */
  connect(unplugged: AbortSignal): typeof fetch {
    return (input, { method = "GET", headers, body, signal } = {}) =>
      new Promise((resolve, reject) => {
        if (unplugged.aborted) return;
        const { origin, pathname, search } = new URL(`${input}`);
        const fields = Object.fromEntries(new Headers(headers));
        const isStream = fields.accept === "text/event-stream";
        const toService = this.#createLine(isStream ? this.pace.openingMs() : 0);
        const toStation = this.#createLine();

        let isOpen = true;
        let received: ReadableStreamDefaultController;
        const stream = new ReadableStream({
          start: (controller) => {
            received = controller;
          },
        });
        const receive = (act: () => void) => toStation(() => isOpen && act());
        const fail = (reason: unknown) => {
          isOpen = false;
          reject(reason);
          received.error(reason);
        };
        const reply = Object.assign(new EventEmitter(), {
          writeHead: (status: number, answered: Record<string, string>) =>
            receive(() =>
              resolve(new Response(status === 204 ? null : stream, { status, headers: answered })),
            ),
          flushHeaders: () => undefined,
          write: (bytes: string | Uint8Array) => receive(() => received.enqueue(Buffer.from(bytes))),
          end(bytes?: Uint8Array) {
            if (bytes) reply.write(bytes);
            receive(() => {
              isOpen = false;
              received.close();
            });
            reply.emit("close");
          },
          destroy() {
            receive(() => fail(new TypeError("The connection was lost.")));
            reply.emit("close");
          },
        });
        signal?.addEventListener("abort", () => {
          if (!isOpen) return;
          fail(signal.reason);
          // The request itself may be on its way, and still arrives.
          toService(() => reply.emit("close"));
        });
        unplugged.addEventListener("abort", () => {
          isOpen = false;
          toService(() => reply.emit("close"));
        });

        const message = Object.assign(Readable.from([Buffer.from(`${body ?? ""}`)]), {
          method,
          url: pathname + search,
          headers: fields,
        });
        const answer = this.#services.get(origin);
        toService(() =>
          answer?.(
            message as unknown as IncomingMessage,
            reply as unknown as ServerResponse & { req: IncomingMessage },
          ),
        );
      });
  }

  /** One direction of a connection. */
  #createLine(openingMs = 0): (deliver: () => void) => void {
    let arrivesAt = Date.now() + openingMs;
    return (deliver) => {
      // All timers of the same moment run together, but a message must find the one before it handled.
      arrivesAt = Math.max(arrivesAt + 1, Date.now() + this.pace.delayMs());
      setTimeout(deliver, arrivesAt - Date.now());
    };
  }
}

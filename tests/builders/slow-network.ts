import { EventEmitter } from "node:events";
import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { Readable } from "node:stream";
import type { OpenAddress } from "../../tools/practice-cloud/listen";

/**
 * A network inside this process. Every request, reply and event arrives after a delay of its own. Those of one connection
 * keep their order, but those of different ones can overtake each other.
 */
export class SlowNetwork {
  readonly #services = new Map<string, RequestListener>();

  constructor(private readonly delayMs: () => number) {}

  readonly open: OpenAddress = async (answer) => {
    const origin = `http://127.0.0.1:${8001 + this.#services.size}`;
    this.#services.set(origin, answer);
    return { origin, close: async () => undefined };
  };

  readonly fetch: typeof fetch = (input, { method = "GET", headers, body, signal } = {}) =>
    new Promise((resolve, reject) => {
      const { origin, pathname, search } = new URL(`${input}`);
      const toService = createLine(this.delayMs);
      const toStation = createLine(this.delayMs);
      let isOpen = true;
      let received: ReadableStreamDefaultController;
      const stream = new ReadableStream({
        start: (controller) => {
          received = controller;
        },
      });
      const receive = (act: () => void) => toStation(() => isOpen && act());
      const finish = (reason?: unknown) => {
        isOpen = false;
        if (reason === undefined) return received.close();
        reject(reason);
        received.error(reason);
      };

      const reply = Object.assign(new EventEmitter(), {
        writeHead: (status: number, fields: Record<string, string>) =>
          receive(() => resolve(new Response(status === 204 ? null : stream, { status, headers: fields }))),
        flushHeaders: () => undefined,
        write: (bytes: string | Uint8Array) => receive(() => received.enqueue(Buffer.from(bytes))),
        end(bytes?: Uint8Array) {
          if (bytes) reply.write(bytes);
          receive(finish);
          reply.emit("close");
        },
        destroy() {
          receive(() => finish(new TypeError("The connection was lost.")));
          reply.emit("close");
        },
      });
      const message = Object.assign(Readable.from([Buffer.from(`${body ?? ""}`)]), {
        method,
        url: pathname + search,
        headers: Object.fromEntries(new Headers(headers)),
      });
      signal?.addEventListener("abort", () => {
        if (!isOpen) return;
        finish(signal.reason);
        // The request itself may be on its way, and still arrives.
        toService(() => reply.emit("close"));
      });
      toService(() =>
        this.#services.get(origin)?.(
          message as unknown as IncomingMessage,
          reply as unknown as ServerResponse & { req: IncomingMessage },
        ),
      );
    });
}

/** One direction of a connection. */
function createLine(delayMs: () => number): (deliver: () => void) => void {
  let arrivesAt = 0;
  return (deliver) => {
    const now = Date.now();
    arrivesAt = Math.max(arrivesAt, now + delayMs());
    setTimeout(deliver, arrivesAt - now);
  };
}

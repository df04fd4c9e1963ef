import type { ServerResponse } from "node:http";
import type { EndpointName } from "./endpoint";

/** What an endpoint does wrong. Nothing set means that it answers as it should. */
export interface Fault {
  /** Answers with this and does nothing else. */
  readonly status?: number;
  /** Stands in for the service's own JSON, or is made from it. */
  readonly json?: unknown | ((own: never) => unknown);
  readonly delayMs?: number;
  /** Changes one byte in the middle of the body. */
  readonly damagesBody?: boolean;
  /** Sends half of the body, and then nothing more. */
  readonly hangsInBody?: boolean;
  /** Does its work, but the reply is lost. */
  readonly losesReply?: boolean;
  /** Takes the request and doesn't reply. */
  readonly neverReplies?: boolean;
  /** Tells the client when to ask again, in seconds. */
  readonly retryAfter?: number;
  /** Only the requests beyond this many in a second meet the fault. */
  readonly allowedPerSecond?: number;
  /** How often, until all is well again. Without it: until it is mended. */
  readonly times?: number;
}

interface ActiveFault {
  readonly fault: Fault;
  left: number;
  /** When requests got through lately, in ms since 1970. */
  allowedAt: readonly number[];
}

/** The switches: which endpoint does what wrong. */
export class Faults {
  readonly #faults = new Map<EndpointName, ActiveFault>();
  readonly #held: ServerResponse[] = [];

  /** The faults of the whole service also hold for each of its parts. */
  constructor(private readonly whole?: Faults) {}

  break(endpoint: EndpointName, fault: Fault): void {
    this.#faults.set(endpoint, { fault, left: fault.times ?? Number.POSITIVE_INFINITY, allowedAt: [] });
  }

  mend(endpoint: EndpointName): void {
    this.#faults.delete(endpoint);
  }

  mendAll(): void {
    this.#faults.clear();
    for (const reply of this.#held.splice(0)) reply.destroy();
  }

  /** Keeps a client waiting until all is mended. */
  hold(reply: ServerResponse): void {
    this.#held.push(reply);
  }

  /** For one request. */
  take(endpoint: EndpointName): Fault {
    const entry = this.#faults.get(endpoint);
    if (!entry) return this.whole?.take(endpoint) ?? {};
    const { allowedPerSecond = 0 } = entry.fault;
    const now = Date.now();
    entry.allowedAt = entry.allowedAt.filter((at) => at > now - 1000);
    if (entry.allowedAt.length < allowedPerSecond) {
      entry.allowedAt = [...entry.allowedAt, now];
      return {};
    }
    entry.left -= 1;
    if (entry.left <= 0) this.#faults.delete(endpoint);
    return entry.fault;
  }
}

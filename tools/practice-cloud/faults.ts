import type { ServerResponse } from "node:http";
import type { EndpointName } from "./endpoint";

/** Faults of an endpoint. Without any, it answers correctly. */
export interface Fault {
  /** Answers with this status and does nothing else. */
  readonly status?: number;
  /** Replaces the service's JSON, or computes a new one from it. */
  readonly json?: unknown | ((own: never) => unknown);
  readonly delayMs?: number;
  /** Changes one byte in the middle of the body. */
  readonly damagesBody?: boolean;
  /** Sends half of the body, and then nothing more. */
  readonly hangsInBody?: boolean;
  /** Carries out the request, but loses the reply. */
  readonly losesReply?: boolean;
  /** Takes the request and doesn't reply. */
  readonly neverReplies?: boolean;
  /** Tells the client when to ask again, in seconds. */
  readonly retryAfter?: number;
  /** Only the requests beyond this many in a second meet the fault. */
  readonly allowedPerSecond?: number;
  /** Number of requests that meet the fault. Without it, the fault stays until it is mended. */
  readonly times?: number;
}

interface ActiveFault {
  readonly fault: Fault;
  left: number;
  /** Times of the requests that got through lately, in ms since 1970. */
  allowedAt: readonly number[];
}

/** Makes single endpoints fail. */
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

  /** Returns the fault for one request. */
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

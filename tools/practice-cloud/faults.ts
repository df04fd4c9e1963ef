import type { ServerResponse } from "node:http";
import type { Answer, EndpointName } from "./endpoint";

/** A simulated fault of an endpoint. */
export interface Fault {
  /** Answers with this status and does nothing else. */
  readonly status?: number;
  /** Answers in place of the service, as a gateway does. */
  readonly gateway?: Answer;
  /** Replaces the service's JSON, or computes a new one from it. */
  readonly json?: unknown | ((own: never) => unknown);
  /** Omits the service's own headers, such as the protocol's version. */
  readonly dropsHeaders?: boolean;
  readonly delayMs?: number;
  /** Changes one byte in the middle of the body. */
  readonly damagesBody?: boolean;
  /** Sends half of the body, and then nothing more. */
  readonly hangsInBody?: boolean;
  /** Carries out the request, but loses the reply. */
  readonly losesReply?: boolean;
  /** Receives the request and never replies. */
  readonly neverReplies?: boolean;
  /** Value of the "Retry-After" header, in seconds. */
  readonly retryAfter?: number;
  /** Number of requests in each second that succeed. Only further ones fail. */
  readonly allowedPerSecond?: number;
  /** Number of requests that fail. If undefined, all fail until `mend` is called. */
  readonly times?: number;
}

interface ActiveFault {
  readonly fault: Fault;
  left: number;
  /** Times of the requests that succeeded in the last second, in ms since 1970. */
  allowedAt: readonly number[];
}

/** Simulates faults of single endpoints. */
export class Faults {
  readonly #faults = new Map<EndpointName, ActiveFault>();
  readonly #held: ServerResponse[] = [];

  /** `whole` contains the faults of the whole service, which also apply to this part of it. */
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

  /** Leaves a request without a reply, or without the rest of it, until `mendAll` is called. */
  hold(reply: ServerResponse): void {
    this.#held.push(reply);
    this.whole?.hold(reply);
  }

  /** Returns the fault for the next request. Empty if the request should succeed. */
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

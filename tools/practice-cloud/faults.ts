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
  /** How often, until all is well again. Without it: until it is mended. */
  readonly times?: number;
}

/** The switches: which endpoint does what wrong. */
export class Faults {
  readonly #faults = new Map<EndpointName, { readonly fault: Fault; left: number }>();

  break(endpoint: EndpointName, fault: Fault): void {
    this.#faults.set(endpoint, { fault, left: fault.times ?? Number.POSITIVE_INFINITY });
  }

  mend(endpoint: EndpointName): void {
    this.#faults.delete(endpoint);
  }

  mendAll(): void {
    this.#faults.clear();
  }

  /** For one request. */
  take(endpoint: EndpointName): Fault {
    const entry = this.#faults.get(endpoint);
    if (!entry) return {};
    entry.left -= 1;
    if (entry.left <= 0) this.#faults.delete(endpoint);
    return entry.fault;
  }
}

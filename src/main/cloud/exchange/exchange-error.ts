/** Why no whole reply came. A refused redirect counts as the network's fault. */
export type TransportFailure = "network" | "timeout" | "cancelled";

interface FailedExchange {
  /** null: a reply came, but it is too long, has no body, or is no JSON. */
  readonly transportFailure: TransportFailure | null;
  /** null: not even the reply's headers came. */
  readonly httpStatus: number | null;
}

/** A request to a service brought nothing to read. Each client makes its own error of it. */
export class ExchangeError extends Error {
  override readonly name = "ExchangeError";
  readonly transportFailure: TransportFailure | null;
  readonly httpStatus: number | null;

  constructor({ transportFailure, httpStatus }: FailedExchange) {
    super("The exchange with the service failed.");
    this.transportFailure = transportFailure;
    this.httpStatus = httpStatus;
  }
}

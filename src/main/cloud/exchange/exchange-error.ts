/** Why no complete reply arrived. A refused redirect counts as "network". */
export type TransportFailure = "network" | "timeout" | "cancelled";

interface FailedExchange {
  /** Null if a reply arrived, but was too long, empty or not JSON. */
  readonly transportFailure: TransportFailure | null;
  /** Null if not even the headers of a reply arrived. */
  readonly httpStatus: number | null;
}

/** A request brought no readable reply. Each client converts it to an error of its own. */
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

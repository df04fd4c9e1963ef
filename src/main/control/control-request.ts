/*
 * Sends JSON requests of the control channel and turns failed exchanges into typed errors.
 * postJson passes exchange a callback that reads a successful reply or throws a classified
 * refusal. Failures of the callback and of the exchange itself meet in one catch block, where
 * controlFailureOf gives them a kind. That block also separates a cancelled request, which is not
 * logged, from a failure, which is.
 */
import { exchange, type Reply } from "../cloud/exchange/exchange";
import { ExchangeError } from "../cloud/exchange/exchange-error";
import {
  ConnectedControlClientError,
  type ControlFailureKind,
  type ControlStage,
} from "./connected-control-client-error";

export interface ControlConnection {
  readonly fetch: typeof fetch;
  readonly timeoutMs: number;
}

/** Statuses of a gateway whose server is unavailable for a moment. */
export const PASSING_STATUSES: ReadonlySet<number | null> = new Set([502, 503, 504]);

interface ControlRequest {
  readonly stage: ControlStage;
  readonly body: object;
  readonly headers?: Readonly<Record<string, string>>;
  readonly signal?: AbortSignal | undefined;
  /** Explains a refusal whose status alone is ambiguous. */
  readonly explainRefusal?: (reply: Reply) => Promise<ConnectedControlClientError>;
}

interface ControlReply {
  readonly body: unknown;
  readonly headers: Headers;
}

/** Every failure is a ConnectedControlClientError of the request's stage. */
export async function postJson(
  { fetch, timeoutMs }: ControlConnection,
  url: URL,
  { stage, body, headers, signal, explainRefusal }: ControlRequest,
): Promise<ControlReply> {
  // The caller's headers are spread first, so a "Content-Type" key among them is overwritten.
  const request = {
    fetch,
    timeoutMs,
    signal,
    method: "POST",
    headers: { ...headers, "Content-Type": "application/json" },
    body: JSON.stringify(body),
  };
  try {
    return await exchange(url, request, async (reply) => {
      if (reply.isOk) return { body: await reply.readJson(), headers: reply.headers };
      // An explainer replaces classifyStatus altogether, so it has to return an error for each
      // status it may meet.
      throw explainRefusal ? await explainRefusal(reply) : classifyStatus(reply, stage);
    });
  } catch (error) {
    const failure = controlFailureOf(error, stage);
    // The signal decides, not the error: a 401 that arrives as the caller aborts becomes transient
    // and cancelled, keeps its status, and is not logged.
    if (signal?.aborted) {
      const { httpStatus } = failure;
      throw new ConnectedControlClientError("transient", {
        stage,
        httpStatus,
        transportFailure: "cancelled",
      });
    }
    warnOfFailure(failure);
    throw failure;
  }
}

export function classifyStatus(
  { status, headers }: Pick<Reply, "status" | "headers">,
  stage: ControlStage,
): ConnectedControlClientError {
  return new ConnectedControlClientError(kindOfStatus(status), {
    stage,
    httpStatus: status,
    retryAfterMs: retryAfterMs(headers),
  });
}

/** Null when the header is missing or contains a date, because this computer's clock may be wrong. */
function retryAfterMs(headers: Headers): number | null {
  const value = headers.get("retry-after")?.trim() ?? "";
  // One to six digits count as seconds: "120" gives 120,000 ms, while "1.5", "-1" and a seventh
  // digit give null.
  return /^\d{1,6}$/.test(value) ? Number(value) * 1000 : null;
}

function kindOfStatus(httpStatus: number): ControlFailureKind {
  if (httpStatus === 401 || httpStatus === 403) return "invalid_credential";
  if (httpStatus === 409) return "lease_replaced";
  // Other statuses fall through to invalid_response, so 503 is transient but 404 is not.
  return httpStatus === 429 || httpStatus >= 500 ? "transient" : "invalid_response";
}

/** The diagnostics log reads the parts of this line. */
export function warnOfFailure(failure: ConnectedControlClientError): void {
  const { stage, kind, httpStatus, transportFailure } = failure;
  console.warn(
    `[dodazezev-control] request failed stage=${stage} kind=${kind} status=${httpStatus ?? "none"} transport=${transportFailure ?? "none"}`,
  );
}

function controlFailureOf(error: unknown, stage: ControlStage): ConnectedControlClientError {
  // An error classified earlier keeps its kind, stage and status.
  if (error instanceof ConnectedControlClientError) return error;
  if (!(error instanceof ExchangeError)) {
    return new ConnectedControlClientError("transient", { stage, transportFailure: "network" });
  }
  const { transportFailure, httpStatus } = error;
  // Only the transport failure decides the kind: "timeout" gives transient, and null gives
  // invalid_response, whatever the status.
  return new ConnectedControlClientError(transportFailure ? "transient" : "invalid_response", {
    stage,
    httpStatus,
    transportFailure,
  });
}

import type * as z from "zod";
import { exchange, type Reply, readRefusal } from "../../cloud/exchange/exchange";
import { ExchangeError } from "../../cloud/exchange/exchange-error";
import {
  ConnectedControlClientError,
  type ControlFailure,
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
  readonly explainRefusal?: RefusalExplainer;
}

/** Reads the JSON of a refusal whose status alone is ambiguous. Returns null if the status identifies the failure. */
export type RefusalExplainer = (
  status: number,
  body: object,
) => (ControlFailure & { readonly kind: ControlFailureKind }) | null;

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
  const request = {
    fetch,
    timeoutMs,
    signal,
    method: "POST",
    headers: { ...headers, "Content-Type": "application/json" },
    body: JSON.stringify(body),
  };
  const ask = () =>
    exchange(url, request, async (reply) => {
      if (reply.isOk) return { body: await reply.readJson(), headers: reply.headers };
      throw await classifyRefusal(reply, stage, explainRefusal);
    });
  try {
    // A gateway may have answered by mistake. If another operator has taken over, the second answer is the same.
    return await ask().catch((error) => {
      if (!isUnexplainedConflict(error)) throw error;
      return ask();
    });
  } catch (error) {
    const failure = isUnexplainedConflict(error)
      ? new ConnectedControlClientError("lease_replaced", { stage, httpStatus: error.httpStatus })
      : controlFailureOf(error, stage);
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

/** The request may succeed later, or the show was removed from the cloud and can still be run on this computer. */
const NO_REFUSALS: ReadonlySet<number> = new Set([404, 408, 410, 429]);

/** What a refusal by the service means, unless its JSON says otherwise. */
const REFUSALS: ReadonlyMap<number, ControlFailureKind> = new Map([
  [401, "invalid_credential"],
  [403, "invalid_credential"],
  [409, "lease_replaced"],
]);

/** Only a refusal by the service itself ends the connection to the phones. */
export async function classifyRefusal(
  reply: Pick<Reply, "status" | "headers" | "readJson">,
  stage: ControlStage,
  explain: RefusalExplainer = () => null,
): Promise<ConnectedControlClientError> {
  const { status, headers } = reply;
  const reason = NO_REFUSALS.has(status) || status >= 500 ? null : await readRefusal(reply);
  const explained = reason && explain(status, reason);
  return new ConnectedControlClientError(explained?.kind ?? (reason && REFUSALS.get(status)) ?? "transient", {
    stage,
    httpStatus: status,
    retryAfterMs: retryAfterMs(headers),
    ...explained,
  });
}

/** Fails if the service can't have sent this reply. */
export function parseReply<Result>(schema: z.ZodType<Result>, body: unknown, stage: ControlStage): Result {
  const { success, data } = schema.safeParse(body);
  if (!success) throw new ConnectedControlClientError("transient", { stage });
  return data;
}

/** Null when the header is missing or contains a date, because this computer's clock may be wrong. */
function retryAfterMs(headers: Headers): number | null {
  const value = headers.get("retry-after")?.trim() ?? "";
  return /^\d{1,6}$/.test(value) ? Number(value) * 1000 : null;
}

/** The diagnostics log reads the parts of this line. */
export function warnOfFailure(failure: ConnectedControlClientError): void {
  const { stage, kind, httpStatus, transportFailure } = failure;
  console.warn(
    `[dodazezev-control] request failed stage=${stage} kind=${kind} status=${httpStatus ?? "none"} transport=${transportFailure ?? "none"}`,
  );
}

/** A 409 without the JSON in which the service gives the reason. */
function isUnexplainedConflict(error: unknown): error is ConnectedControlClientError {
  return (
    error instanceof ConnectedControlClientError && error.kind === "transient" && error.httpStatus === 409
  );
}

function controlFailureOf(error: unknown, stage: ControlStage): ConnectedControlClientError {
  if (error instanceof ConnectedControlClientError) return error;
  const { transportFailure, httpStatus } =
    error instanceof ExchangeError ? error : { transportFailure: "network" as const, httpStatus: null };
  return new ConnectedControlClientError("transient", { stage, httpStatus, transportFailure });
}

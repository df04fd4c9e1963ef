import { CloudAuthClientError, type CloudAuthStage } from "../cloud-auth-client-error";
import type { CloudOrigins } from "../cloud-origins";
import { exchange, type Reply, readRefusal } from "../exchange/exchange";
import { ExchangeError } from "../exchange/exchange-error";

/** Addresses of the cloud service and its identity provider, and how to reach them. */
export interface ServiceConnection {
  readonly origins: CloudOrigins;
  readonly identityOrigins: { readonly signIn: string; readonly token: string };
  /** Project of the identity provider, or "" if any will do. */
  readonly expectedProjectId: string;
  readonly fetch: typeof fetch;
  readonly timeoutMs: number;
  /** In ms since 1970. */
  readonly now: () => number;
}

export interface ServiceRequest extends Pick<RequestInit, "method" | "headers" | "body"> {
  readonly stage: CloudAuthStage;
  /** Whether a reply of 400 or 403 means that the credential is refused. */
  readonly forbiddenIsCredential?: boolean;
  readonly signal?: AbortSignal | undefined;
  readonly isLongTransfer?: boolean;
}

/** Every failure is a CloudAuthClientError of the request's stage. */
export async function request<Result>(
  { fetch, timeoutMs }: Pick<ServiceConnection, "fetch" | "timeoutMs">,
  url: URL,
  { stage, forbiddenIsCredential = true, ...options }: ServiceRequest,
  read: (reply: Reply) => Promise<Result> | Result,
): Promise<Result> {
  try {
    return await exchange(url, { ...options, fetch, timeoutMs }, async (reply) => {
      if (!reply.isOk) throw await classifyHttpFailure(reply, forbiddenIsCredential, stage);
      return read(reply);
    });
  } catch (error) {
    if (!(error instanceof ExchangeError)) return failAtStage(error, stage);
    const { transportFailure } = error;
    throw new CloudAuthClientError(transportFailure ? "transient" : "invalid_response", {
      stage,
      transportFailure,
    });
  }
}

export function requestJson(
  connection: Pick<ServiceConnection, "fetch" | "timeoutMs">,
  url: URL,
  { maxBytes, ...options }: ServiceRequest & { readonly maxBytes?: number },
): Promise<unknown> {
  return request(connection, url, options, ({ readJson }) => readJson(maxBytes));
}

async function classifyHttpFailure(
  reply: Reply,
  forbiddenIsCredential: boolean,
  stage: CloudAuthStage,
): Promise<CloudAuthClientError> {
  const httpStatus = reply.status;
  const mayBeRefusal = httpStatus === 400 || httpStatus === 401 || httpStatus === 403;
  // A gateway's page must not sign the account out.
  if (mayBeRefusal && !(await readRefusal(reply))) {
    return new CloudAuthClientError("transient", { stage, httpStatus });
  }
  const kindOfFailure = () => {
    if (httpStatus === 401) return "invalid_credential";
    if (forbiddenIsCredential && (httpStatus === 400 || httpStatus === 403)) return "invalid_credential";
    return httpStatus === 403 ? "invalid_response" : "transient";
  };
  return new CloudAuthClientError(kindOfFailure(), { stage, httpStatus });
}

/** Throws the error again. Errors of the cloud client get this stage. */
export function failAtStage(error: unknown, stage: CloudAuthStage): never {
  throw error instanceof CloudAuthClientError
    ? new CloudAuthClientError(error.kind, { ...error, stage })
    : error;
}

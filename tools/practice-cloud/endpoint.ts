/*
 * Defines what an endpoint is and gives the endpoints their tools for reading requests and
 * building answers. An endpoint gets a `ServiceRequest`, whose readers pass the raw values through
 * a schema and throw a `Refusal` if they don't fit. Whoever calls the endpoint has to catch that
 * error and turn it into a reply with `toAnswer`. Answers are plain data, so they can still be
 * altered before anything is sent.
 */
import type { IncomingHttpHeaders, ServerResponse } from "node:http";
import type * as z from "zod";

/** Names of the endpoints, by which tests simulate faults and find requests. */
export type EndpointName =
  | "sign_in_page"
  | "identity_settings"
  | "grant_redeem"
  | "custom_token_sign_in"
  | "token_refresh"
  | "session_end"
  | "package_list"
  | "offline_admission"
  | "package_download"
  | "lease_admission"
  | "lease_renewal"
  | "lease_activation"
  | "lease_release"
  | "command"
  | "event_stream"
  | "subtitle_check"
  | "subtitle_staging"
  | "subtitle_activation"
  | "diagnostics"
  | "phone_page"
  | "phone_captions"
  | "workspace_page"
  | "text_correction";

export interface Endpoint {
  readonly name: EndpointName;
  readonly method: "GET" | "POST" | "DELETE";
  /** A part in braces matches any value: "/api/shows/{jobId}". */
  readonly path: string;
  readonly answer: (request: ServiceRequest) => Answer;
}

export interface Answer {
  readonly status?: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string | Uint8Array;
  /** Keeps the reply open, so that the endpoint can continue to write to it. */
  readonly stream?: (reply: ServerResponse) => void;
}

export function json(value: unknown, headers: Answer["headers"] = {}): Answer {
  // The caller's headers come last and can therefore replace the content type.
  return { headers: { "content-type": "application/json", ...headers }, body: JSON.stringify(value) };
}

export function page(title: string, content: string): Answer {
  const body = `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport"
content="width=device-width"><title>${title}</title><style>body{font:16px system-ui;margin:3rem}</style>
<h1>${title}</h1>${content}</html>`;
  return { headers: { "content-type": "text/html; charset=utf-8", "cache-control": "no-store" }, body };
}

export function eventStream(stream: NonNullable<Answer["stream"]>): Answer {
  // There is no body here: the text is written by `stream` once the reply is open.
  return { headers: { "content-type": "text/event-stream", "cache-control": "no-store" }, stream };
}

/** Refusal by the service, with its reason. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly details: Readonly<Record<string, unknown>> = {},
  ) {
    super(message);
  }

  toAnswer(): Answer {
    const { status, message, details } = this;
    // The details come last and can replace `message` in the body. The admission for old clients
    // uses this to send a list of messages there, while the error itself keeps its single text.
    // The status is added outside, because `json` sets none.
    return { ...json({ statusCode: status, message, ...details }), status };
  }
}

/** Request of a client. Every getter refuses missing, malformed and unknown values. */
export class ServiceRequest {
  constructor(
    readonly url: URL,
    /** Values of the parts in braces of the path. */
    readonly parameters: Readonly<Record<string, string>>,
    readonly headers: IncomingHttpHeaders,
    readonly bytes: Uint8Array,
  ) {}

  header(name: string, expected?: string): string {
    // Node.js stores the names of incoming headers in lower case, so the name is converted before
    // the lookup.
    const value = this.headers[name.toLowerCase()];
    // An empty value counts as missing, and so does a header that Node.js delivers as an array.
    if (typeof value !== "string" || !value) throw new Refusal(400, `The header ${name} is missing.`);
    if (expected !== undefined && value !== expected) {
      throw new Refusal(400, `The header ${name} must be "${expected}".`);
    }
    return value;
  }

  query<T>(schema: z.ZodType<T>): T {
    return readFields(schema, this.url.searchParams, "query");
  }

  form<T>(schema: z.ZodType<T>): T {
    this.header("Content-Type", "application/x-www-form-urlencoded");
    return readFields(schema, new URLSearchParams(this.#text()), "form");
  }

  json<T>(schema: z.ZodType<T>): T {
    // The match is exact: "application/json; charset=utf-8" is refused.
    this.header("Content-Type", "application/json");
    let value: unknown;
    try {
      value = JSON.parse(this.#text());
    } catch {
      throw new Refusal(400, "The body is not JSON.");
    }
    return check(schema, value, "body");
  }

  #text(): string {
    return Buffer.from(this.bytes).toString("utf8");
  }
}

function readFields<T>(schema: z.ZodType<T>, fields: URLSearchParams, place: string): T {
  const names = [...fields.keys()];
  // `Object.fromEntries` would silently keep the last of two equal keys. For "a=1&a=2" there are
  // two names but a set of one, so the request is refused before that happens.
  if (new Set(names).size < names.length) throw new Refusal(400, `The ${place} names a key twice.`);
  return check(schema, Object.fromEntries(fields), place);
}

function check<T>(schema: z.ZodType<T>, value: unknown, place: string): T {
  const result = schema.safeParse(value);
  // Returns the output of the schema and not the input, since a schema may transform values, such
  // as the text of a version into a number.
  if (result.success) return result.data;
  // Only the first issue is reported, with its path joined by dots, as in "payload.active".
  const [issue] = result.error.issues;
  throw new Refusal(400, `The ${place} is wrong at "${issue?.path.join(".")}": ${issue?.message}`);
}

import type { Readable, Writable } from "node:stream";
import type { Unsubscribe } from "../contract";
import type { EngineEvents, EngineValue } from "./engine-events";

/** A page whose process has died never answers. */
const CALL_TIMEOUT_MS = 10_000;

interface Call {
  readonly method: string;
  readonly sessionId: string | undefined;
  readonly resolve: (result: never) => void;
  readonly reject: (error: Error) => void;
  readonly timer: NodeJS.Timeout;
}

interface Message {
  readonly id?: number;
  readonly method?: string;
  readonly params?: unknown;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
  readonly sessionId?: string;
}

/** Exchanges JSON messages with the engine. Each ends with a zero byte. */
export class DevToolsConnection {
  readonly browser = new DevToolsSession(this, undefined);
  readonly #output: Writable;
  readonly #calls = new Map<number, Call>();
  readonly #sessions = new Map<string | undefined, DevToolsSession>([[undefined, this.browser]]);
  #partial: Buffer[] = [];
  #lastId = 0;
  #isClosed = false;

  constructor(output: Writable, input: Readable) {
    this.#output = output;
    // Writing fails if the engine has just ended, which `EngineProcess` reports.
    output.on("error", () => undefined);
    input.on("error", () => undefined);
    input.on("data", (chunk: Buffer) => this.#receive(chunk));
  }

  session(id: string): DevToolsSession {
    const session = this.#sessions.get(id) ?? new DevToolsSession(this, id);
    this.#sessions.set(id, session);
    return session;
  }

  /** Rejects the pending calls to a page that has gone. */
  endSession(id: string): void {
    this.#sessions.delete(id);
    for (const [callId, { method, sessionId, reject, timer }] of this.#calls) {
      if (sessionId !== id) continue;
      this.#calls.delete(callId);
      clearTimeout(timer);
      reject(new Error(`The page has gone: ${method}`));
    }
  }

  call<Result>(
    method: string,
    params: object,
    sessionId: string | undefined,
    timeoutMs: number,
  ): Promise<Result> {
    if (this.#isClosed) return Promise.reject(new Error(`The browser engine has ended: ${method}`));
    return new Promise((resolve, reject) => {
      const id = this.#write(method, params, sessionId);
      const timer = setTimeout(() => {
        this.#calls.delete(id);
        reject(new Error(`The browser engine did not answer within ${timeoutMs} ms: ${method}`));
      }, timeoutMs);
      this.#calls.set(id, { method, sessionId, resolve, reject, timer });
    });
  }

  /** Sends a call without waiting for its answer. */
  send(method: string, params: object, sessionId: string | undefined): void {
    if (!this.#isClosed) this.#write(method, params, sessionId);
  }

  close(): void {
    this.#isClosed = true;
    for (const { method, reject, timer } of this.#calls.values()) {
      clearTimeout(timer);
      reject(new Error(`The browser engine has ended: ${method}`));
    }
    this.#calls.clear();
  }

  #write(method: string, params: object, sessionId: string | undefined): number {
    this.#lastId += 1;
    this.#output.write(`${JSON.stringify({ id: this.#lastId, method, params, sessionId })}\0`);
    return this.#lastId;
  }

  #receive(chunk: Buffer): void {
    let start = 0;
    for (let end = chunk.indexOf(0); end !== -1; end = chunk.indexOf(0, start)) {
      this.#partial.push(chunk.subarray(start, end));
      const text = Buffer.concat(this.#partial).toString();
      this.#partial = [];
      start = end + 1;
      try {
        this.#dispatch(JSON.parse(text));
      } catch (error) {
        // An error in handling one message must not lose the others, which may belong to other pages.
        queueMicrotask(() => {
          throw error;
        });
      }
    }
    if (start < chunk.length) this.#partial.push(chunk.subarray(start));
  }

  #dispatch({ id, method, params, result, error, sessionId }: Message): void {
    if (method !== undefined) {
      this.#sessions.get(sessionId)?.receive(method as keyof EngineEvents, params as never);
      return;
    }
    const call = id === undefined ? undefined : this.#calls.get(id);
    if (id === undefined || !call) return;
    this.#calls.delete(id);
    clearTimeout(call.timer);
    if (error) call.reject(new Error(`${error.message} (${call.method})`));
    else call.resolve(result as never);
  }
}

/** The calls and events of one page, or of the browser as a whole. */
export class DevToolsSession {
  readonly #connection: DevToolsConnection;
  readonly #id: string | undefined;
  readonly #listeners = new Map<keyof EngineEvents, Set<(event: never) => void>>();

  constructor(connection: DevToolsConnection, id: string | undefined) {
    this.#connection = connection;
    this.#id = id;
  }

  call<Result = unknown>(method: string, params: object = {}, timeoutMs = CALL_TIMEOUT_MS): Promise<Result> {
    return this.#connection.call(method, params, this.#id, timeoutMs);
  }

  /** Runs a script in the page and returns its result, after awaiting it. Rejects if the script throws. */
  async evaluate(
    expression: string,
    { userGesture = false, timeoutMs = CALL_TIMEOUT_MS } = {},
  ): Promise<unknown> {
    const { result, exceptionDetails } = await this.call<{
      readonly result: EngineValue;
      readonly exceptionDetails?: EngineEvents["Runtime.exceptionThrown"]["exceptionDetails"];
    }>("Runtime.evaluate", { expression, awaitPromise: true, returnByValue: true, userGesture }, timeoutMs);
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  send(method: string, params: object = {}): void {
    this.#connection.send(method, params, this.#id);
  }

  on<Name extends keyof EngineEvents>(
    name: Name,
    listener: (event: EngineEvents[Name]) => void,
  ): Unsubscribe {
    const listeners = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, listeners);
    listeners.add(listener);
    return () => listeners.delete(listener);
  }

  receive<Name extends keyof EngineEvents>(name: Name, event: EngineEvents[Name]): void {
    for (const listener of [...(this.#listeners.get(name) ?? [])]) listener(event as never);
  }
}

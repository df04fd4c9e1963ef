import { randomBytes } from "node:crypto";
import type { ClientRequest, IncomingMessage } from "node:http";
import { get } from "../../program/http";
import { QlabBridgeError } from "./bridge-error";
import {
  type BridgeProofInput,
  type BridgeShowScope,
  bridgeProof,
  isBridgeProof,
  NATIVE_NONCE_HEADER,
  NATIVE_REQUEST_PROOF_HEADER,
  NATIVE_RESPONSE_PROOF_HEADER,
  QLAB_LOCAL_BRIDGE_HOST,
  QLAB_LOCAL_BRIDGE_PORT,
  subscriptionIdentity,
} from "./bridge-protocol";
import { EventFrames, FrameTooLongError, readEventFrame } from "./event-frames";

export interface BridgeSubscriberOptions {
  /** Must be the host and port on which the bridge listens, because both are part of the proofs. */
  readonly host?: string;
  readonly port?: number;
  readonly sourceIdentityKey: string;
  readonly showScope?: BridgeShowScope;
  readonly token: string;
  /** Called for each event in order, each in its own turn of the event loop. Must not block. */
  readonly onEvent: (event: Readonly<Record<string, unknown>>) => void;
  /** Called for errors after `connected`. The first one is the cause, and later ones are its consequences. */
  readonly onError?: (error: QlabBridgeError) => void;
}

export interface BridgeSubscriberHandle {
  /** Resolves when both sides have proved that they have the launch token. */
  readonly connected: Promise<void>;
  /** Stops all callbacks. Rejects `connected` if it is still pending. */
  close(): void;
}

const CONNECT_IDLE_MS = 5000;

export function connectNativeQlabBridgeSubscriber(options: BridgeSubscriberOptions): BridgeSubscriberHandle {
  return new Subscriber(options);
}

class Subscriber implements BridgeSubscriberHandle {
  readonly connected: Promise<void>;
  readonly #options: BridgeSubscriberOptions;
  readonly #proof: Omit<BridgeProofInput, "direction">;
  readonly #request: ClientRequest;
  #state: "connecting" | "connected" | "over" = "connecting";
  #resolve: () => void = () => undefined;
  #reject: (error: QlabBridgeError) => void = () => undefined;

  constructor(options: BridgeSubscriberOptions) {
    this.#options = options;
    const { host = QLAB_LOCAL_BRIDGE_HOST, port = QLAB_LOCAL_BRIDGE_PORT } = options;
    const { token, sourceIdentityKey, showScope } = options;
    this.connected = new Promise((resolve, reject) => {
      this.#resolve = resolve;
      this.#reject = reject;
    });
    // A caller that closes the subscription may no longer handle the rejection.
    this.connected.catch(() => undefined);

    const nonce = randomBytes(32).toString("hex");
    const identity = subscriptionIdentity(sourceIdentityKey, showScope ?? null);
    this.#proof = { token, nonce, identity, host, port };
    const query = new URLSearchParams({ sourceIdentityKey });
    if (showScope) {
      query.set("showId", showScope.showId);
      query.set("jobId", showScope.jobId);
    }
    this.#request = get({
      host,
      port,
      path: `/native/events?${query}`,
      headers: {
        [NATIVE_NONCE_HEADER]: nonce,
        [NATIVE_REQUEST_PROOF_HEADER]: bridgeProof({ ...this.#proof, direction: "request" }),
      },
      timeout: CONNECT_IDLE_MS,
      agent: false,
    });
    this.#request.on("timeout", () => this.#request.destroy());
    this.#request.on("error", (error) => this.#fail(unreachable(error)));
    this.#request.on("response", (answer) => this.#read(answer));
  }

  close(): void {
    if (this.#state === "connecting") this.#reject(disconnected("was closed"));
    this.#state = "over";
    this.#request.destroy();
  }

  #read(answer: IncomingMessage): void {
    if (answer.statusCode !== 200) {
      answer.resume();
      this.#fail(refusal(answer.statusCode));
      return;
    }
    const responseProof = answer.headers[NATIVE_RESPONSE_PROOF_HEADER];
    if (!isBridgeProof(responseProof, { ...this.#proof, direction: "response" })) {
      this.#fail(
        new QlabBridgeError("BRIDGE_UNAUTHORIZED", "The QLab receiver could not prove its identity."),
      );
      this.#request.destroy();
      return;
    }
    // There may be no GO for an hour, so an idle connection is fine.
    this.#request.setTimeout(0);
    this.#state = "connected";
    this.#resolve();

    const frames = new EventFrames();
    answer.setEncoding("utf8");
    answer.on("data", (text: string) => this.#readFrames(frames, text));
    answer.on("error", () => undefined);
    answer.on("close", () => this.#fail(disconnected(answer.readableEnded ? "ended" : "was interrupted")));
  }

  #readFrames(frames: EventFrames, text: string): void {
    try {
      for (const frame of frames.read(text)) {
        const event = readEventFrame(frame);
        // If two GOs arrive at once, the show must have moved to the first before it is asked for the second.
        if (event) setImmediate(() => this.#deliver(event));
      }
    } catch (error) {
      this.#fail(error instanceof FrameTooLongError ? unreachable(error) : invalidEvent(error));
      this.#request.destroy();
    }
  }

  #deliver(event: Readonly<Record<string, unknown>>): void {
    if (this.#state === "connected") this.#options.onEvent(event);
  }

  #fail(error: QlabBridgeError): void {
    if (this.#state === "connected") this.#options.onError?.(error);
    if (this.#state !== "connecting") return;
    this.#state = "over";
    this.#reject(error);
  }
}

function refusal(status: number | undefined): QlabBridgeError {
  if (status === 409) return new QlabBridgeError("BRIDGE_BUSY", "Another QLab input consumer is connected.");
  const code = status === 403 ? "BRIDGE_UNAUTHORIZED" : "BRIDGE_UNSUPPORTED";
  return new QlabBridgeError(code, "The QLab bridge rejected Dodazezev input.");
}

function unreachable(cause: unknown): QlabBridgeError {
  return new QlabBridgeError("BRIDGE_UNAVAILABLE", "The QLab local bridge could not be reached.", { cause });
}

function invalidEvent(cause: unknown): QlabBridgeError {
  return new QlabBridgeError("BRIDGE_PROTOCOL_ERROR", "The QLab bridge sent an invalid event.", { cause });
}

function disconnected(how: "ended" | "was interrupted" | "was closed"): QlabBridgeError {
  return new QlabBridgeError("BRIDGE_DISCONNECTED", `The QLab bridge input connection ${how}.`);
}

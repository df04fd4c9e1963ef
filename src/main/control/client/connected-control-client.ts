/*
 * Turns the operations on a lease into HTTP requests to the service and its targets. A caller
 * acquires a lease, activates it on each target, then publishes commands or follows events, renews
 * it in time and finally releases it target by target. Admission and renewal go to the API
 * address; the other calls build their address in one private method, which checks the target
 * before a credential is sent. Replies pass a schema, and renewal and activation are also compared
 * with the lease in hand. The caller keeps the lease and must go on with the one that a renewal
 * returns.
 */
import type { ControlProtocolBinding } from "@lanternquill/runtime-client/control/operator-lease";
import { requestTimeoutMs } from "../../cloud/exchange/exchange";
import { type EventListener, followEvents, type StreamConnection } from "../events/follow-events";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { ControlCommand } from "../protocol/control-command";
import { parseReply, postJson } from "../protocol/control-request";
import {
  ActivationResponseSchema,
  type ConnectedControlLease,
  ReleaseResponseSchema,
  RenewalResponseSchema,
  readServiceTime,
} from "../protocol/lease-records";
import { normalizeConnectedControlTarget } from "./control-target";
import { type AdmissionConnection, acquireLease, type LeaseAdmission } from "./lease-admission";
import { assertProtocolBinding } from "./protocol-binding";
import { publishCommand } from "./publish-command";

/**
 * Also applies if the option is passed as undefined, because the constructor uses it as a
 * parameter default.
 */
const DEFAULT_SILENCE_TIMEOUT_MS = 30_000;

interface ClientOptions extends Pick<AdmissionConnection, "apiBaseUrl" | "allowedControlOrigins"> {
  readonly fetch?: typeof fetch;
  readonly timeoutMs?: number;
  readonly silenceTimeoutMs?: number;
}

/** Address and credentials of an event stream. */
export interface EventSource {
  readonly target: string;
  readonly scope: string;
  readonly credential: string;
  readonly deviceId: string;
  /** Contains the revision of the script that this station shows. */
  readonly binding?: ControlProtocolBinding | undefined;
}

/** HTTP client of the control channel. Keeps no state between requests. */
export class ConnectedControlClient {
  /**
   * Settings fixed at construction and shared by all requests; no lease or credential is stored
   * here.
   */
  readonly #connection: AdmissionConnection & StreamConnection;

  /**
   * `globalThis.fetch` is read once, here, so replacing the global function later doesn't affect
   * an existing client. `trust` collects the API address and the allowed origins that target
   * checks need.
   */
  constructor({
    fetch = globalThis.fetch,
    timeoutMs,
    silenceTimeoutMs = DEFAULT_SILENCE_TIMEOUT_MS,
    ...trust
  }: ClientOptions) {
    this.#connection = { ...trust, fetch, timeoutMs: requestTimeoutMs(timeoutMs), silenceTimeoutMs };
  }

  acquireLease(admission: LeaseAdmission): Promise<ConnectedControlLease> {
    return acquireLease(this.#connection, admission);
  }

  /** Extends a lease. Needs no account, only the lease's own credential. */
  async renewLease(current: ConnectedControlLease, deviceId: string): Promise<ConnectedControlLease> {
    const stage = "lease_renewal";
    const { scope, lease } = current;
    const url = new URL("/control-channel/operator-lease/issue", this.#connection.apiBaseUrl);
    url.searchParams.set("scope", scope);
    const { body, headers } = await postJson(this.#connection, url, {
      stage,
      body: { deviceId, credential: lease.credential },
    });
    const answer = parseReply(RenewalResponseSchema, body, stage);
    // A lease with another ID, a higher generation or a takeover is a new lease, which the targets
    // haven't activated for this client. It must not pass as an extension of the old one.
    const isSameLease =
      answer.scope === scope &&
      answer.lease.leaseId === lease.leaseId &&
      answer.lease.generation === lease.generation &&
      !answer.lease.replacedExisting;
    if (!isSameLease) throw new ConnectedControlClientError("transient", { stage });
    // Protocol, deployment generation and script revision must also stay as they were.
    assertProtocolBinding(headers, answer.lease, { stage, expected: lease });
    // `current` stays unchanged. Scope and targets are carried over, while the snapshot from the
    // admission is cleared, as it isn't renewed with the lease.
    return {
      ...current,
      lease: answer.lease,
      cloudSnapshot: null,
      cloudSnapshotTarget: undefined,
      issuedAt: readServiceTime(headers),
    };
  }

  /** Makes the target accept commands under this lease. */
  async activate(target: string, { scope, lease }: ConnectedControlLease): Promise<void> {
    const stage = "target_activate";
    const { body, headers } = await postJson(
      this.#connection,
      this.#targetUrl(target, "/operator-lease/activate", scope),
      { stage, body: { credential: lease.credential } },
    );
    const answer = parseReply(ActivationResponseSchema, body, stage);
    // A well-formed answer isn't enough: it must confirm this very lease in this generation.
    if (answer.leaseId !== lease.leaseId || answer.generation !== lease.generation) {
      throw new ConnectedControlClientError("transient", { stage });
    }
    assertProtocolBinding(headers, answer, { stage, expected: lease });
  }

  /** Succeeds also if the target has forgotten the lease. */
  async release(target: string, { scope, lease }: ConnectedControlLease): Promise<void> {
    const stage = "target_release";
    const url = this.#targetUrl(target, "/operator-lease/release", scope);
    const { body } = await postJson(this.#connection, url, { stage, body: { credential: lease.credential } });
    parseReply(ReleaseResponseSchema, body, stage);
  }

  /**
   * Sends one command. The sequence number in it must rise from command to command, as the target
   * refuses a lower one as superseded.
   */
  async publish(
    target: string,
    { scope, lease }: ConnectedControlLease,
    command: ControlCommand,
    signal?: AbortSignal,
  ): Promise<void> {
    const { credential } = lease;
    const url = this.#targetUrl(target, "", scope);
    await publishCommand(this.#connection, url, { credential, command, signal });
  }

  /** Follows a target's events. Resolves when the service closes the stream, or when the listener has ended it. */
  async stream(
    { target, scope, credential, deviceId, binding }: EventSource,
    listener: EventListener,
  ): Promise<void> {
    // The credential is not put into the query; it is handed to `followEvents` separately.
    const url = this.#targetUrl(target, "", scope);
    url.searchParams.set("role", "viewer");
    url.searchParams.set("deviceId", deviceId);
    // Left out if the revision is missing or 0.
    if (binding?.contentRevision) url.searchParams.set("runtimeVersion", `${binding.contentRevision}`);
    // `credential` comes after the spread, so a property of the listener can't replace it.
    await followEvents(this.#connection, url, { ...listener, credential });
  }

  /**
   * The checked address has no slash at the end, so `path` must be empty or begin with one. A
   * refused target throws here; the callers are async, so they reject before any request.
   */
  #targetUrl(target: string, path: string, scope: string): URL {
    const url = new URL(normalizeConnectedControlTarget(target, this.#connection) + path);
    url.searchParams.set("scope", scope);
    return url;
  }
}

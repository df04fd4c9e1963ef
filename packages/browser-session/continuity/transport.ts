/*
 * Defines the messages between operator console and projection window, and tracks the state of
 * their connection. A received value is treated as unknown until validation has checked envelope,
 * scope and the fields of its type; only then is it read as a typed message. Next comes a check
 * that it fits the current connection, and finally the new state is computed. A window binds
 * itself with a hello, and its heartbeats keep the connection fresh. State is passed in and
 * returned, never mutated, and time only enters through arguments, so the caller has to run the
 * stale check itself.
 */
import type { ProjectionCommand } from "@lanternquill/projection-core/session/command";
import { isProjectionOutputId, type ProjectionScope } from "@lanternquill/projection-core/session/scope";
import { parseDateTime } from "@lanternquill/projection-core/validation/field-rules";
import { isFilledText } from "@lanternquill/projection-core/validation/json-values";

export { isProjectionOutputId as isSupportedLocalProjectionOutputId } from "@lanternquill/projection-core/session/scope";

/**
 * Part of the channel name as well as of each message, so after a change both sides use another
 * channel and also refuse each other's messages.
 */
export const LOCAL_PROJECTION_CHANNEL_VERSION = 1;

type Envelope<Type extends string> = {
  readonly type: Type;
  readonly messageId: string;
  readonly sentAt: string;
  readonly channelVersion: number;
  readonly scope: ProjectionScope;
};

type WindowMessage<Type extends string> = Envelope<Type> & { readonly projectionWindowId: string };

/** Messages between the operator console ("doz") and the projection window. */
export type LocalProjectionTransportMessage =
  | WindowMessage<"projection/hello">
  | WindowMessage<"projection/heartbeat">
  | (WindowMessage<"projection/command_applied"> & { readonly commandId: string })
  | (WindowMessage<"projection/command_failed"> & { readonly commandId: string; readonly reason: string })
  | (WindowMessage<"projection/disconnected"> & { readonly reason?: string | null | undefined })
  | (Envelope<"doz/hello_ack"> & { readonly dozInstanceId: string })
  | (Envelope<"doz/command"> & { readonly command: ProjectionCommand });

export type LocalProjectionTransportOptions = {
  readonly expectedScope: ProjectionScope;
  /**
   * Defaults to the current channel version.
   */
  readonly expectedChannelVersion?: number | undefined;
};

export type LocalProjectionTransportState = {
  /**
   * Goes from "idle" to "handshaking" on a hello, and to "ready" on an acknowledgement, a
   * heartbeat or a command report. The stale check switches between "ready" and "stale".
   */
  readonly status: "idle" | "handshaking" | "ready" | "stale" | "disconnected";
  /** ISO time from the window's clock. */
  readonly lastHeartbeatAt: string | null;
  readonly lastAppliedCommandId: string | null;
  /** Last failure reported by the window. Rejected messages don't change it. */
  readonly lastError: string | null;
  /**
   * Kept after a disconnection, so a window id here doesn't prove a live connection; look at the
   * status too.
   */
  readonly connectedWindowId: string | null;
};

export type LocalProjectionTransportResult =
  | { readonly accepted: true; readonly nextState: LocalProjectionTransportState; readonly error: null }
  | { readonly accepted: false; readonly nextState: LocalProjectionTransportState; readonly error: string };

type UntrustedRecord = Readonly<Record<string, unknown>>;

const SHOW_FIELDS = ["tenantId", "showId", "jobId"] as const;

/**
 * Names the fields that must hold filled text for each type. "doz/command" is left out because it
 * has checks of its own. A Map finds only its own keys, so a received type like "constructor" is
 * unknown, which a plain object lookup wouldn't guarantee.
 */
const REQUIRED_FIELDS: ReadonlyMap<unknown, readonly string[]> = new Map([
  ["projection/hello", ["projectionWindowId"]],
  ["projection/heartbeat", ["projectionWindowId"]],
  ["projection/command_applied", ["projectionWindowId", "commandId"]],
  ["projection/command_failed", ["projectionWindowId", "commandId", "reason"]],
  ["projection/disconnected", ["projectionWindowId"]],
  ["doz/hello_ack", ["dozInstanceId"]],
]);

export function buildLocalProjectionChannelName(scope: ProjectionScope): string {
  const { tenantId, showId, jobId, broadcastId, outputId } = scope;
  const version = `v${LOCAL_PROJECTION_CHANNEL_VERSION}`;
  // A null or undefined broadcast id becomes "none": the scope t1, s1, j1, null, main gives
  // v1:t1:s1:j1:none:main. Both sides must build the name from the same scope to meet on one
  // channel.
  const parts = [version, tenantId, showId, jobId, broadcastId ?? "none", outputId];
  return `lanternquill:projection-v1:${parts.join(":")}`;
}

export function createInitialLocalProjectionTransportState(): LocalProjectionTransportState {
  return {
    status: "idle",
    lastHeartbeatAt: null,
    lastAppliedCommandId: null,
    lastError: null,
    connectedWindowId: null,
  };
}

/** Returns the first fault of a received message, or null if it is valid. */
export function validateLocalProjectionTransportMessage(
  message: unknown,
  options: LocalProjectionTransportOptions,
): string | null {
  const { expectedScope, expectedChannelVersion = LOCAL_PROJECTION_CHANNEL_VERSION } = options;
  // The caller's own scope is checked first, so a wrong setup is reported as such and not blamed
  // on the message.
  const ownError = scopeError(expectedScope, "Expected transport scope", "expected outputId");
  if (ownError) return ownError;
  // A value that isn't an object gets the same error as a wrong version. The comparison is strict:
  // "1" doesn't match 1.
  if (!isRecord(message) || message.channelVersion !== expectedChannelVersion) {
    return "Transport channelVersion mismatch.";
  }
  if (!isFilledText(message.messageId)) return "Transport messageId is missing.";
  if (!isDateTime(message.sentAt)) return "Transport sentAt is missing or invalid.";
  // The order matters: the first check proves that the scope is an object, which the cast in the
  // second relies on, and the type is looked at only once the scope is known to match.
  return (
    scopeError(message.scope, "Transport scope", "outputId") ??
    scopeMismatch(message.scope as UntrustedRecord, expectedScope, "Transport scope") ??
    (message.type === "doz/command" ? commandError(message) : fieldError(message))
  );
}

/**
 * The last two parameters only shape the error text, so that a fault in the caller's scope reads
 * differently from one in the message.
 */
function scopeError(scope: unknown, subject: string, outputId: string): string | null {
  if (!isRecord(scope)) return `${subject} is missing.`;
  if (!SHOW_FIELDS.every((field) => isFilledText(scope[field]))) {
    return `${subject} is missing tenantId/showId/jobId.`;
  }
  // Accepts more outputs than the session controller, which only issues commands for "main".
  return isProjectionOutputId(scope.outputId) ? null : unsupportedOutput(outputId);
}

function unsupportedOutput(field: string): string {
  return `Projection V1 transport only supports ${field} "main", "screen-b", or "screen-c".`;
}

/** Compares strictly: a broadcast id that is missing differs from one that is null. */
function scopeMismatch(scope: UntrustedRecord, expected: UntrustedRecord, subject: string): string | null {
  const fields = [...SHOW_FIELDS, "outputId", "broadcastId"];
  // Reports the first difference in list order: if both showId and outputId differ, the error
  // names showId.
  const field = fields.find((name) => scope[name] !== expected[name]);
  return field ? `${subject} ${field} mismatch.` : null;
}

function fieldError(message: UntrustedRecord): string | null {
  const required = REQUIRED_FIELDS.get(message.type);
  if (!required) return "Unsupported local projection transport message type.";
  // Blank text counts as missing, so a failure with the reason " " is refused.
  const missing = required.find((field) => !isFilledText(message[field]));
  return missing ? `Transport ${missing} is missing.` : null;
}

/**
 * Compares the command's scope with that of the message, which has already been matched against
 * the expected one. A command for show s2 inside a message for s1 is therefore refused.
 */
function commandError({ command, scope }: UntrustedRecord): string | null {
  if (!isRecord(command)) return "Transport command is missing.";
  if (!isFilledText(command.id)) return "Transport command id is missing.";
  if (!isFilledText(command.type)) return "Transport command type is missing.";
  if (!isDateTime(command.issuedAt)) return "Transport command issuedAt is missing or invalid.";
  if (command.source !== "doz") return "Transport command source must be doz.";
  if (!isRecord(command.scope)) return "Transport command scope is missing.";
  // Comes before the comparison so that an unknown output gets its own error instead of a
  // mismatch.
  if (!isProjectionOutputId(command.scope.outputId)) return unsupportedOutput("outputId");
  const mismatch = scopeMismatch(command.scope, scope as UntrustedRecord, "Transport command scope");
  if (mismatch) return mismatch;
  if (!isRecord(command.payload)) return "Transport command payload must be an object.";
  // The key must be there: a missing sequence is undefined, which is neither null nor a number.
  // The same goes for lineId below.
  if (command.sequence !== null && typeof command.sequence !== "number") {
    return "Transport command sequence must be a number or null.";
  }
  if (command.lineId !== null && !isFilledText(command.lineId)) {
    return "Transport command lineId must be a non-empty string or null.";
  }
  return null;
}

/**
 * Validation has to run before the affinity check, which reads the message as typed. Either
 * rejection returns the state it was given, so a bad message can't disturb a running connection.
 */
export function applyLocalProjectionTransportMessage(
  state: LocalProjectionTransportState,
  untrusted: unknown,
  options: LocalProjectionTransportOptions,
): LocalProjectionTransportResult {
  const invalid = validateLocalProjectionTransportMessage(untrusted, options);
  if (invalid) return { accepted: false, nextState: state, error: invalid };
  const message = untrusted as LocalProjectionTransportMessage;
  const foreign = affinityError(state, message);
  if (foreign) return { accepted: false, nextState: state, error: foreign };
  return { accepted: true, nextState: stateAfter(state, message), error: null };
}

/** Refuses messages from other windows, until the connected one has disconnected. */
function affinityError(
  { status, connectedWindowId }: LocalProjectionTransportState,
  message: LocalProjectionTransportMessage,
): string | null {
  // Console messages carry no window id, so they are judged without one. A command passes in any
  // status, even before a window is bound.
  if (message.type === "doz/command") return null;
  if (message.type === "doz/hello_ack") {
    // The first acknowledgement sets the status to "ready", so a second one is refused until
    // another hello arrives.
    const isGreeted = status === "handshaking" && connectedWindowId !== null;
    return isGreeted ? null : "Transport hello_ack received before projection hello.";
  }
  // Lets a new window take over after a disconnection. A hello from the window that is already
  // bound also passes, through the id comparison at the end, and starts a new handshake.
  const isFree = connectedWindowId === null || status === "disconnected";
  if (message.type === "projection/hello" && isFree) return null;
  if (connectedWindowId === null) return "Transport projection window is not bound.";
  return message.projectionWindowId === connectedWindowId ? null : "Transport projectionWindowId mismatch.";
}

function stateAfter(
  state: LocalProjectionTransportState,
  message: LocalProjectionTransportMessage,
): LocalProjectionTransportState {
  // Sending a command proves nothing about the window, so the state stays the same object; the
  // window's own report of the command changes it.
  if (message.type === "doz/command") return state;
  if (message.type === "doz/hello_ack") return { ...state, status: "ready", lastError: null };
  // Any accepted window message binds its id and clears the last error. The cases for a failure
  // and a disconnection then set an error of their own.
  const heard = { ...state, connectedWindowId: message.projectionWindowId, lastError: null };
  switch (message.type) {
    case "projection/hello":
      return { ...heard, status: "handshaking" };
    case "projection/heartbeat":
      // Only a heartbeat moves this time. Command reports set the status to "ready" but don't
      // postpone the moment the connection goes stale.
      return { ...heard, status: "ready", lastHeartbeatAt: message.sentAt };
    case "projection/command_applied":
      return { ...heard, status: "ready", lastAppliedCommandId: message.commandId };
    case "projection/command_failed":
      return { ...heard, status: "ready", lastError: message.reason };
    case "projection/disconnected":
      return {
        ...heard,
        status: "disconnected",
        lastError: message.reason ?? "Projection window disconnected.",
      };
  }
}

/** `now` is in ms since 1970. A missing or invalid heartbeat counts as stale. */
export function isLocalProjectionHeartbeatStale(
  lastHeartbeatAt: string | null,
  now: number,
  staleAfterMs: number,
): boolean {
  const age = now - Date.parse(lastHeartbeatAt ?? "");
  // The NaN test is needed because a comparison with NaN is false, which would make an unreadable
  // time look fresh. An age equal to the limit isn't stale yet.
  return Number.isNaN(age) || age > staleAfterMs;
}

export function applyLocalProjectionHeartbeatStaleCheck(
  state: LocalProjectionTransportState,
  now: number,
  staleAfterMs: number,
): LocalProjectionTransportState {
  // Without a connection there is nothing to go stale, and a disconnected window must not turn
  // "ready" through a recent heartbeat.
  if (state.status === "idle" || state.status === "disconnected") return state;
  const isStale = isLocalProjectionHeartbeatStale(state.lastHeartbeatAt, now, staleAfterMs);
  // Works in both directions: a stale connection becomes "ready" again if its last heartbeat is
  // recent enough.
  return { ...state, status: isStale ? "stale" : "ready" };
}

/** Also accepts arrays. */
function isRecord(value: unknown): value is UntrustedRecord {
  // typeof null is "object", hence the second test.
  return typeof value === "object" && value !== null;
}

function isDateTime(value: unknown): boolean {
  // The text test comes first because the value may be of any type, and parsing is meant for
  // strings.
  return isFilledText(value) && !Number.isNaN(parseDateTime(value));
}

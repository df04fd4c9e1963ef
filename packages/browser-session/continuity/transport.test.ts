/*
 * Checks the transport protocol from three sides: the channel name, the validation of single
 * messages, and the state that results from a sequence of them. Messages are built by a helper
 * whose defaults are valid, so each case spells out only the field it breaks. The sequence test
 * carries the state from step to step, which makes the order of its steps part of the test.
 */
import { createProjectionCommand } from "@lanternquill/projection-core/session/command";
import type { ProjectionScope } from "@lanternquill/projection-core/session/scope";
import { expect, test } from "vitest";
import {
  applyLocalProjectionHeartbeatStaleCheck,
  applyLocalProjectionTransportMessage,
  buildLocalProjectionChannelName,
  createInitialLocalProjectionTransportState,
  validateLocalProjectionTransportMessage,
} from "./transport";

const scope: ProjectionScope = {
  tenantId: "t1",
  showId: "s1",
  jobId: "j1",
  broadcastId: null,
  outputId: "main",
};
const SENT = Date.parse("2026-05-01T19:00:00.000Z");
/**
 * The extra fields are spread last, so a case can also replace the envelope's own values, such as
 * scope or channelVersion. Passing any fields drops the default window id.
 */
const message = (type: string, fields: object = { projectionWindowId: "A" }) => ({
  type,
  messageId: "m",
  sentAt: new Date(SENT).toISOString(),
  channelVersion: 1,
  scope,
  ...fields,
});
const command = createProjectionCommand({ type: "blackout", scope, payload: { active: true } });
/**
 * Removes the key altogether, which validation treats differently from a value of null.
 */
const without = (record: object, field: string) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => name !== field));

test("each output of a show has its own channel", () => {
  expect(buildLocalProjectionChannelName(scope)).toBe("lanternquill:projection-v1:v1:t1:s1:j1:none:main");
  expect(buildLocalProjectionChannelName({ ...scope, broadcastId: "" })).toContain(":j1::main");
});

// The expected texts also fix the order of checks: an unknown type with version "1" is reported as
// a version mismatch, and the string "1" doesn't equal the number 1. The type "constructor" makes
// sure that names every object inherits aren't taken for known types.
test.each([
  { name: "a command", received: message("doz/command", { command }), error: null },
  { name: "no message", received: null, error: "Transport channelVersion mismatch." },
  {
    name: "an unknown type of another version",
    received: message("x", { channelVersion: "1" }),
    error: "Transport channelVersion mismatch.",
  },
  {
    name: "an unknown type",
    received: message("constructor"),
    error: "Unsupported local projection transport message type.",
  },
  {
    name: "a scope without a broadcast id, where null is expected",
    received: message("projection/hello", { scope: without(scope, "broadcastId") }),
    error: "Transport scope broadcastId mismatch.",
  },
  {
    name: "a failure without a reason",
    received: message("projection/command_failed", { projectionWindowId: "A", commandId: "c", reason: " " }),
    error: "Transport reason is missing.",
  },
  {
    name: "a command for another show",
    received: message("doz/command", { command: { ...command, scope: { ...scope, showId: "s2" } } }),
    error: "Transport command scope showId mismatch.",
  },
  {
    name: "a command without a sequence",
    received: message("doz/command", { command: without(command, "sequence") }),
    error: "Transport command sequence must be a number or null.",
  },
])("$name: $error", ({ received, error }) => {
  expect(validateLocalProjectionTransportMessage(received, { expectedScope: scope })).toBe(error);
});

test("only the connected window can send messages, until it disconnects", () => {
  const from = (projectionWindowId: string, type: string) => message(type, { projectionWindowId });
  // Window B is refused while A is connected and accepted once A has disconnected. The second
  // acknowledgement fails because the first has already ended the handshake.
  const steps = [
    { received: from("A", "projection/heartbeat"), error: "Transport projection window is not bound." },
    { received: from("A", "projection/hello"), status: "handshaking" },
    { received: message("doz/hello_ack", { dozInstanceId: "d" }), status: "ready" },
    {
      received: message("doz/hello_ack", { dozInstanceId: "d" }),
      error: "Transport hello_ack received before projection hello.",
    },
    { received: from("B", "projection/hello"), error: "Transport projectionWindowId mismatch." },
    { received: from("A", "projection/disconnected"), status: "disconnected" },
    { received: from("B", "projection/hello"), status: "handshaking" },
    { received: from("B", "projection/heartbeat"), status: "ready" },
  ];
  let state = createInitialLocalProjectionTransportState();
  // A step without a status expects the current one, so each rejected message is also checked to
  // leave the status as it was.
  for (const { received, error = null, status = state.status } of steps) {
    const result = applyLocalProjectionTransportMessage(state, received, { expectedScope: scope });
    expect(result).toMatchObject({ accepted: error === null, error, nextState: { status } });
    state = result.nextState;
  }
  // A's disconnection had set an error text; the hello from B cleared it.
  expect(state).toMatchObject({ connectedWindowId: "B", lastError: null });
  const statusAt = (now: number) => applyLocalProjectionHeartbeatStaleCheck(state, now, 1000).status;
  // The last heartbeat was sent at SENT, so an age of exactly 1000 ms is still fresh and 1001 ms
  // is stale.
  expect([statusAt(SENT + 1000), statusAt(SENT + 1001)]).toEqual(["ready", "stale"]);
});

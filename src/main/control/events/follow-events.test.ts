/*
 * Runs followEvents against a fake fetch whose reply body is fed by the test. listen starts the
 * request at once and returns the means to send text, to abort, and to await the end. The tests
 * cover how events are put together from pieces, how refusals are classified, and how silence, a
 * stalled refusal and an abort end the stream.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ConnectedControlEvent } from "../protocol/control-event";
import { followEvents } from "./follow-events";

const URL_OF_EVENTS = new URL("https://api.example.com/control-channel");

beforeEach(() => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

interface Station {
  readonly events: ConnectedControlEvent[];
  readonly caller: AbortController;
  readonly end: Promise<void>;
  /** Null makes the service close the stream. */
  send(text: string | null): Promise<void>;
}

/**
 * The default content type has mixed case and a parameter, and must still be accepted.
 */
function listen(
  init: ResponseInit = { headers: { "content-type": "Text/Event-Stream; charset=utf-8" } },
): Station {
  const events: ConnectedControlEvent[] = [];
  const caller = new AbortController();
  const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>();
  const writer = writable.getWriter();
  // The writer fails when the reader cancels, and an unhandled rejection would fail the run.
  writer.closed.catch(() => {});
  const end = followEvents(
    { fetch: async () => new Response(readable, init), timeoutMs: 12_000, silenceTimeoutMs: 30_000 },
    URL_OF_EVENTS,
    { credential: "secret", signal: caller.signal, onEvent: (event) => events.push(event) },
  );
  // A test may look at this promise only later. The handler keeps an early rejection from counting
  // as unhandled, and the returned promise still rejects.
  end.catch(() => {});
  const send = (text: string | null) =>
    text === null ? writer.close() : writer.write(Buffer.from(text)).catch(() => {});
  return { events, caller, end, send };
}

test("reports each event once, and skips messages without one", async () => {
  const { events, end, send } = listen();
  // The ping is cut inside its type, and its JSON spans two data lines. The last event has no
  // blank line after it, so it is dropped.
  await send(': still here\n\ndata:\n\nevent: x\ndata: {"type":"pi');
  await send('ng",\r\ndata: "later":1}\r\n\r\ndata: {"type":"cut off"}');
  await send(null);
  await end;
  expect(events).toEqual([{ type: "ping", later: 1 }]);
});

test.each([
  { name: "no JSON", data: "{" },
  { name: "no type", data: '{"index":1}' },
  { name: "an empty type", data: '{"type":""}' },
  { name: "a cue before the first", data: '{"type":"snapshot","index":-1}' },
])("an event with $name ends the stream", async ({ data }) => {
  const { end, send } = listen();
  await send(`data: ${data}\n\n`);
  await expect(end).rejects.toMatchObject({ kind: "transient", stage: "subscribe" });
});

// A refusal takes its kind from 401 or 409 only with a JSON body. An empty body or a page of
// markup makes it transient, with the status kept.
test.each([
  { status: 401, body: "{}", kind: "invalid_credential", httpStatus: 401 },
  { status: 409, body: "{}", kind: "lease_replaced", httpStatus: 409 },
  { status: 403, body: "<h1>Forbidden</h1>", kind: "transient", httpStatus: 403 },
  { status: 409, body: "", kind: "transient", httpStatus: 409 },
  { status: 404, body: "{}", kind: "transient", httpStatus: 404 },
  { status: 200, body: "<h1>Welcome</h1>", kind: "transient", httpStatus: null },
])('a reply of $status with "$body" is $kind', async ({ status, body, ...failure }) => {
  const { end, send } = listen({ status });
  // Not every body is read to its end.
  void send(body);
  send(null).catch(() => {});
  await expect(end).rejects.toMatchObject({ ...failure, transportFailure: null });
});

test("the stream ends after 30 seconds of silence, but not if a ping arrives every 20", async () => {
  vi.useFakeTimers();
  const { events, end, send } = listen();
  // Sixty seconds pass in all, twice the silence limit, so each event must have restarted the
  // wait.
  for (const type of ["one", "two", "three"]) {
    await vi.advanceTimersByTimeAsync(20_000);
    await send(`data: {"type":"${type}"}\n\n`);
  }
  expect(events).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(30_000);
  await expect(end).rejects.toMatchObject({ kind: "transient", transportFailure: "timeout" });
});

test("a refusal that never ends counts as a lost connection", async () => {
  vi.useFakeTimers();
  const { end, send } = listen({ status: 409 });
  await send('{"code":');
  // This is timeoutMs, which also limits the reading of a refusal's body.
  await vi.advanceTimersByTimeAsync(12_000);
  await expect(end).rejects.toMatchObject({ kind: "transient", transportFailure: "timeout" });
});

test("a failure isn't reported to a listener that has stopped", async () => {
  const { caller, end, send } = listen();
  await send(": hello\n\n");
  caller.abort();
  // After an abort the promise resolves instead of rejecting.
  await end;
  expect(console.warn).not.toHaveBeenCalled();
});

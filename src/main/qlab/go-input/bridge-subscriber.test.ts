/*
 * Checks the subscriber client and the status probe against plain HTTP servers that play the
 * bridge, including faulty ones. `listen` opens a server with any handler, `proven` makes a
 * handler that first answers the nonce with a valid proof, and `connect` collects events and
 * faults. Errors before the proof is accepted reject `connected`, while later ones arrive in
 * `faults`, so the tests look at both.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { afterEach, expect, test } from "vitest";
import type { QlabBridgeError } from "./bridge-error";
import { isCompatibleQlabLocalBridge, probeQlabLocalBridge } from "./bridge-probe";
import { bridgeProof, NATIVE_NONCE_HEADER, NATIVE_RESPONSE_PROOF_HEADER } from "./bridge-protocol";
import { connectNativeQlabBridgeSubscriber } from "./bridge-subscriber";

const token = "5".repeat(64);
const host = "127.0.0.1";
let server: Server | null = null;

afterEach(() => {
  server?.close();
  server?.closeAllConnections();
  server = null;
});

/** A server at the address of a bridge. */
async function listen(answer: (request: IncomingMessage, response: ServerResponse) => void): Promise<number> {
  const listener = createServer(answer);
  server = listener;
  await new Promise<void>((resolve) => listener.listen(0, host, resolve));
  return (listener.address() as AddressInfo).port;
}

function connect(port: number) {
  const events: object[] = [];
  const faults: string[] = [];
  const subscriber = connectNativeQlabBridgeSubscriber({
    port,
    token,
    sourceIdentityKey: "key",
    onEvent: (event) => events.push(event),
    onError: ({ code }: QlabBridgeError) => faults.push(code),
  });
  return { subscriber, events, faults };
}

/** A bridge with a valid proof that then sends what the test wants. */
const proven =
  (send: (response: ServerResponse) => void) => (request: IncomingMessage, response: ServerResponse) => {
    // Host, port and identity must equal those the client puts in its own proof. Without a show,
    // the identity is the plain key.
    const proof = { token, identity: "key", host, port: request.socket.localPort ?? 0 };
    const nonce = String(request.headers[NATIVE_NONCE_HEADER]);
    response.setHeader(NATIVE_RESPONSE_PROOF_HEADER, bridgeProof({ ...proof, nonce, direction: "response" }));
    // Sends the proof at once, so the client connects even if `send` writes nothing.
    response.flushHeaders();
    send(response);
  };

test.each([
  { status: 409, code: "BRIDGE_BUSY" },
  { status: 403, code: "BRIDGE_UNAUTHORIZED" },
  { status: 500, code: "BRIDGE_UNSUPPORTED" },
  // Another program that has taken the port must not send cues to the show.
  { status: 200, code: "BRIDGE_UNAUTHORIZED" },
])("an answer $status without a proof is $code", async ({ status, code }) => {
  // The body holds a well-formed event, which must not reach `onEvent` because no proof came
  // before it.
  const port = await listen((_, response) => response.writeHead(status).end('data: {"cue":1}\n\n'));
  const { subscriber, events, faults } = connect(port);
  await expect(subscriber.connected).rejects.toMatchObject({ code });
  expect({ events, faults }).toEqual({ events: [], faults: [] });
});

// In the first case, the blank line that ends a frame is split between two writes. In the last,
// `data: {"cue":"` and `"}` add 16 bytes to 16,368, which makes 16,384, and `data: ` adds 6 to
// 16,379, which makes 16,385.
test.each([
  {
    name: "splits frames where the bridge ends them",
    parts: [': ready\n\ndata: {"cue":1}\n', '\nevent: go\ndata: {"cue":2}\n\n'],
    events: [{ cue: 1 }, { cue: 2 }],
    faults: ["BRIDGE_DISCONNECTED"],
  },
  {
    name: "stops reading after an event that is not a record",
    parts: ['data: 5\n\ndata: {"cue":1}\n\n'],
    events: [],
    faults: ["BRIDGE_PROTOCOL_ERROR", "BRIDGE_DISCONNECTED"],
  },
  {
    name: "accepts a frame of 16,384 bytes, but not one more",
    parts: [`data: {"cue":"${"x".repeat(16_368)}"}\n\n`, `data: ${"x".repeat(16_379)}`],
    events: [{ cue: "x".repeat(16_368) }],
    faults: ["BRIDGE_UNAVAILABLE", "BRIDGE_DISCONNECTED"],
  },
])("$name", async ({ parts, events, faults }) => {
  const port = await listen(
    proven(async (response) => {
      for (const part of parts) {
        response.write(part);
        // The pause lets the parts arrive as separate chunks.
        await new Promise((resolve) => setTimeout(resolve, 5));
      }
      response.end();
    }),
  );
  const client = connect(port);
  await client.subscriber.connected;
  // The cause comes first, then the disconnection that follows from it.
  await expect.poll(() => client.faults).toEqual(faults);
  expect(client.events).toEqual(events);
});

test("of two GOs that arrive together, the second waits until the first has moved the show", async () => {
  const steps: string[] = [];
  // One write, so that both events can arrive in one chunk.
  const port = await listen(proven((response) => response.write('data: {"cue":1}\n\ndata: {"cue":2}\n\n')));
  const subscriber = connectNativeQlabBridgeSubscriber({
    port,
    token,
    sourceIdentityKey: "key",
    onEvent: async ({ cue }) => {
      steps.push(`begin ${cue}`);
      // Continues in a microtask, which runs before the next `setImmediate` callback. If both
      // events were delivered in one loop, the steps would be begin 1, begin 2, end 1, end 2.
      await Promise.resolve();
      steps.push(`end ${cue}`);
    },
  });
  await expect.poll(() => steps).toEqual(["begin 1", "end 1", "begin 2", "end 2"]);
  subscriber.close();
});

test("a closed subscription reports nothing, and rejects a pending connection", async () => {
  // Never answers, so the connection is still pending when it is closed.
  const port = await listen(() => undefined);
  const silent = connect(port);
  silent.subscriber.close();
  await expect(silent.subscriber.connected).rejects.toMatchObject({ code: "BRIDGE_DISCONNECTED" });

  // Swaps the handler of the same server, so the port stays valid.
  server?.removeAllListeners("request").on(
    "request",
    proven(() => undefined),
  );
  const open = connect(port);
  await open.subscriber.connected;
  open.subscriber.close();
  // `close` must also end the connection itself, not just silence the callbacks.
  await expect
    .poll(() => new Promise((resolve) => server?.getConnections((_, count) => resolve(count))))
    .toBe(0);
  expect([...silent.faults, ...open.faults]).toEqual([]);
});

/**
 * Compatible as it stands; the rows below alter or replace it.
 */
const status = {
  ok: true,
  bridgeVersion: 3,
  schemaVersions: ["lanternquill.qlab-local-bridge-event.v2"],
  capabilities: ["exclusiveSubscriber", "nativeSubscription", "nativeMutualAuth", "nativeEndpointProof"],
};

test.each([
  { name: "a newer bridge", reply: status, isFound: true, isCompatible: true },
  { name: "an older bridge", reply: { ...status, bridgeVersion: 1 }, isFound: true, isCompatible: false },
  {
    name: "a bridge without a token",
    reply: { ...status, capabilities: ["exclusiveSubscriber"] },
    isFound: true,
    isCompatible: false,
  },
  { name: "another service", reply: { ...status, ok: false }, isFound: false, isCompatible: false },
  {
    name: "an endless answer",
    reply: { ...status, filler: "x".repeat(5000) },
    isFound: false,
    isCompatible: false,
  },
  { name: "a silent listener", reply: null, isFound: false, isCompatible: false },
])("checks the status of $name", async ({ reply, isFound, isCompatible }) => {
  // For `null`, the response is left open without an answer.
  const port = await listen((_, response) => reply && response.end(JSON.stringify(reply)));
  // The silent listener can only end in a timeout, so it gets a short one; the others get time for
  // a slow machine.
  const found = await probeQlabLocalBridge({ port, timeoutMs: reply ? 5000 : 50 });
  expect(found !== null).toBe(isFound);
  expect(isCompatibleQlabLocalBridge(found)).toBe(isCompatible);
});

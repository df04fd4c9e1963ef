/*
 * Starts a real bridge on a free port for each test and talks to it over HTTP, with raw requests
 * on one side and the real subscriber client on the other. `ask` sends any request, `post` builds
 * a valid command on top of it, and `follow` connects a subscriber whose events land in
 * `received`. Because events travel over a separate stream, a finished `post` doesn't mean that
 * the event has arrived, so the tests poll `received`. The bridge admits one subscriber at a time,
 * so a second `follow` within a test needs the first to be gone.
 */
import { request } from "node:http";
import { renderQlabDozLocalBridgeMessage } from "@lanternquill/runtime-client/qlab/bridge-event";
import { afterEach, beforeEach, expect, test } from "vitest";
import { webOrigin } from "../../../../deployment.json";
import { COMMAND_ID_HEADER, LAUNCH_TOKEN_HEADER } from "./bridge-protocol";
import { createQlabLocalBridgeServer, type QlabLocalBridgeServer } from "./bridge-server";
import { type BridgeSubscriberHandle, connectNativeQlabBridgeSubscriber } from "./bridge-subscriber";

/**
 * As long as the wrong token of sixes, so that a refusal must come from comparing the bytes, not
 * the lengths.
 */
const token = "5".repeat(64);
const showScope = { showId: "hamlet", jobId: "tonight" };
/**
 * The key differs from the one that `follow` uses, so delivery here depends on the show and job
 * ids.
 */
const cue = { ...showScope, sourceIdentityKey: "lnq2_key", targetIndex: 3, lineId: "line-3" };
const command = renderQlabDozLocalBridgeMessage(cue);

let bridge: QlabLocalBridgeServer;
let port: number;
let received: Readonly<Record<string, unknown>>[];
let lastId = 0;

beforeEach(async () => {
  bridge = createQlabLocalBridgeServer({ port: 0, launchToken: token, logger: {} });
  ({ port } = await bridge.start());
  // A new array, not an emptied one: `follow` keeps the array of its own test, so a late event
  // can't leak into the next test.
  received = [];
});
afterEach(() => bridge.stop());

interface Ask {
  readonly method?: string;
  readonly path?: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string;
}

function ask({ method = "GET", path = "/status", headers = {}, body = "" }: Ask) {
  return new Promise<{ status?: number; headers: NodeJS.Dict<string | string[]>; answer: string }>(
    (resolve, reject) => {
      const sent = request({ port, method, path, headers, agent: false }, async (response) => {
        let answer = "";
        for await (const part of response) answer += part;
        resolve({ status: response.statusCode ?? 0, headers: response.headers, answer });
      });
      sent.on("error", reject);
      sent.end(body);
    },
  );
}

/**
 * Spreads `headers` last, so a test can replace the token or the id. Without an id of its own, a
 * call takes the next number, because the bridge refuses an id it has seen.
 */
function post(body = command, headers: Readonly<Record<string, string>> = {}) {
  lastId += 1;
  return ask({
    method: "POST",
    path: "/commands",
    headers: { [LAUNCH_TOKEN_HEADER]: token, [COMMAND_ID_HEADER]: `command-${lastId}`, ...headers },
    body,
  });
}

/**
 * Rejects when the bridge refuses the subscriber. The options come last, so an explicit
 * `showScope: undefined` removes the show.
 */
async function follow(options: object = {}): Promise<BridgeSubscriberHandle> {
  const events = received;
  const subscriber = connectNativeQlabBridgeSubscriber({
    port,
    token,
    sourceIdentityKey: "lnq2_other_revision",
    showScope,
    onEvent: (event) => events.push(event),
    ...options,
  });
  await subscriber.connected;
  return subscriber;
}

test("forwards each GO once to the program that follows this show", async () => {
  const subscriber = await follow();
  const { status, answer } = await post(command, { [COMMAND_ID_HEADER]: "go-1" });
  expect({ status, ...JSON.parse(answer) }).toMatchObject({ status: 202, ok: true, delivered: 1 });
  expect(await post(command, { [COMMAND_ID_HEADER]: "go-1" })).toMatchObject({ status: 400 });
  await expect.poll(() => received).toEqual([expect.objectContaining({ ...cue, action: "sync_cue" })]);
  expect(received[0]?.eventId).toMatch(/^[0-9a-f-]{36}$/);

  expect(JSON.parse((await post(command.replace("tonight", "another"))).answer).delivered).toBe(0);
  // The old format names no show.
  expect(JSON.parse((await post("lnq sync lnq2_other_revision 3")).answer).delivered).toBe(0);

  // The bridge frees the place when it sees the connection close, and until then it would answer
  // the next `follow` with BRIDGE_BUSY.
  subscriber.close();
  await expect.poll(() => bridge.clientCount).toBe(0);
  await follow({ showScope: undefined, sourceIdentityKey: "lnq2_old" });
  expect(JSON.parse((await post("lnq sync lnq2_old 3")).answer).delivered).toBe(1);
});

const readings: readonly { readonly posted: object; readonly passedOn: object }[] = [
  { posted: { action: "go_live", targetIndex: " 12 " }, passedOn: { action: "sync_cue", targetIndex: 12 } },
  { posted: { action: " toggle_blackout " }, passedOn: { action: "toggle_blackout" } },
  { posted: { eventId: " sound-desk-7 " }, passedOn: { eventId: "sound-desk-7" } },
  { posted: { lineId: 5 }, passedOn: { lineId: null } },
];

test.each(readings)("reads $posted as $passedOn", async ({ posted, passedOn }) => {
  await follow();
  await post(JSON.stringify({ ...cue, ...posted }));
  await expect.poll(() => received).toHaveLength(1);
  expect(received[0]).toMatchObject(passedOn);
});

/**
 * The characters are ASCII, so one character is one byte. The pair of quotes is found in `filler`
 * alone, as no other value is empty.
 */
const filler = (bytes: number) =>
  JSON.stringify({ ...cue, filler: "" }).replace('""', `"${"x".repeat(bytes)}"`);
/**
 * `filler(0)` has 114 bytes, so `longest` is 3982: `filler(3982)` has exactly 4096 bytes and is
 * accepted, `filler(3983)` has 4097 and is not.
 */
const longest = 4096 - filler(0).length;

interface Refused {
  readonly name: string;
  readonly body?: string;
  readonly headers?: Readonly<Record<string, string>>;
}

test.each<Refused>([
  { name: "a wrong token", headers: { [LAUNCH_TOKEN_HEADER]: "6".repeat(64) } },
  { name: "an empty token", headers: { [LAUNCH_TOKEN_HEADER]: "" } },
  { name: "no id", headers: { [COMMAND_ID_HEADER]: " " } },
  { name: "an id of 129 characters", headers: { [COMMAND_ID_HEADER]: "i".repeat(129) } },
  { name: "4,097 bytes", body: filler(longest + 1) },
  { name: "no identity key", body: JSON.stringify({ ...cue, sourceIdentityKey: null }) },
  { name: "a fractional index", body: JSON.stringify({ ...cue, targetIndex: 1.5 }) },
  { name: "a negative index", body: JSON.stringify({ ...cue, targetIndex: -1 }) },
  { name: "broken JSON", body: command.slice(0, -1) },
  { name: "nothing", body: "" },
])("refuses a command with $name, without revealing the reason", async ({ body, headers }) => {
  await follow();
  // A row without a body posts the valid command, because `undefined` selects the default, while
  // the empty string is sent as it is.
  expect(await post(body, headers)).toMatchObject({
    status: 400,
    answer: '{"ok":false,"code":"INVALID_BRIDGE_COMMAND"}\n',
  });
  // Both limits are inclusive: 4096 bytes and an id of 128 characters pass.
  expect(await post(filler(longest), { [COMMAND_ID_HEADER]: "i".repeat(128) })).toMatchObject({
    status: 202,
  });
  await expect.poll(() => received).toHaveLength(1);
});

test("two posts with the same id whose bodies arrive together count once", async () => {
  await follow();
  // Either post may win, hence the sorting. Both can pass the first check of the id before one of
  // them has recorded it.
  const twice = await Promise.all([1, 2].map(() => post(command, { [COMMAND_ID_HEADER]: "the same" })));
  expect(twice.map(({ status }) => status).sort()).toEqual([202, 400]);
});

const foreign = { origin: "https://elsewhere.example" };
const own = { origin: webOrigin };

test.each<Ask & { readonly status: number; readonly code?: string }>([
  { path: "/healthz", headers: foreign, status: 403, code: "ORIGIN_NOT_ALLOWED" },
  { method: "OPTIONS", headers: { origin: "null" }, status: 403, code: "ORIGIN_NOT_ALLOWED" },
  { method: "POST", path: "/commands", headers: foreign, status: 403, code: "ORIGIN_NOT_ALLOWED" },
  { method: "OPTIONS", status: 403 },
  { method: "OPTIONS", headers: own, status: 204 },
  { path: "/healthz", headers: own, status: 200 },
  { path: "//", status: 400, code: "INVALID_REQUEST_TARGET" },
  { path: "/events", headers: own, status: 403, code: "BRIDGE_CLIENT_NOT_AUTHORIZED" },
  { method: "POST", path: "/sync", status: 405, code: "POST_COMMAND_REQUIRED" },
  { path: "/commands", status: 404, code: "NOT_FOUND" },
])("answers $method $path from $headers with $status $code", async ({ status, code, ...asked }) => {
  const reply = await ask(asked);
  expect(reply.status).toBe(status);
  expect(reply.answer ? JSON.parse(reply.answer).code : undefined).toBe(code);
  // Compares the object itself, not its content. The refusal of `/events` has no CORS header even
  // for the own page.
  const isOwnPage = asked.headers === own && code === undefined;
  expect(reply.headers["access-control-allow-origin"]).toBe(isOwnPage ? webOrigin : undefined);
});

test.each([
  { name: "a wrong token", options: { token: "6".repeat(64) }, code: "BRIDGE_UNAUTHORIZED" },
  // The bridge listens on 127.0.0.1, and its proof is only valid for that name.
  { name: "another name of the host", options: { host: "localhost" }, code: "BRIDGE_UNAUTHORIZED" },
  {
    name: "too long an id of the show",
    options: { showScope: { ...showScope, showId: "s".repeat(257) } },
    code: "BRIDGE_UNAUTHORIZED",
  },
  { name: "a valid proof while another one is connected", options: {}, code: "BRIDGE_BUSY" },
])("refuses a subscriber with $name", async ({ options, code }) => {
  // With the place taken, a bad proof must still give BRIDGE_UNAUTHORIZED: the bridge checks the
  // proof before it says that it is busy.
  await follow();
  await expect(follow(options)).rejects.toMatchObject({ code });
  expect(bridge.clientCount).toBe(1);
});

test("without a launch token it accepts no command and no subscriber", async () => {
  // `afterEach` stops whichever bridge is in the variable, so the first one has to be stopped
  // here.
  await bridge.stop();
  // A blank token is trimmed to an empty one, and an empty header must not match it.
  bridge = createQlabLocalBridgeServer({ port: 0, launchToken: " ", logger: {} });
  ({ port } = await bridge.start());
  expect(JSON.parse((await ask({})).answer).capabilities).toEqual(["exclusiveSubscriber"]);
  expect(await post(command, { [LAUNCH_TOKEN_HEADER]: "" })).toMatchObject({ status: 400 });
  await expect(follow({ token: "" })).rejects.toMatchObject({ code: "BRIDGE_UNAUTHORIZED" });
});

test("listens to this computer only", () => {
  expect(() => createQlabLocalBridgeServer({ host: "0.0.0.0" })).toThrow("must bind to a loopback host");
});

/*
 * Tests the sign-in and the simulated faults over real HTTP, against a service that is started for
 * each test and closed after it. Signing in takes two steps: askForCode sends the hash of a
 * verifier and gets a code, and redeem exchanges a fresh code together with the verifier itself.
 */
import { createHash } from "node:crypto";
import { afterEach, beforeEach, expect, test } from "vitest";
import { createSigningKey } from "../sample-show/signing-key";
import { type PracticeCloud, startPracticeCloud } from "./practice-cloud";

const CALLBACK = "http://127.0.0.1:9/callback";
const VERIFIER = "v".repeat(43);
const STATE = "s".repeat(43);

let cloud: PracticeCloud;

beforeEach(async () => {
  cloud = await startPracticeCloud({ signingKey: createSigningKey() });
});

afterEach(() => cloud.close());

async function askForCode(accept = "*/*"): Promise<Response> {
  const query = new URLSearchParams({
    callback_uri: CALLBACK,
    code_challenge: createHash("sha256").update(VERIFIER).digest("base64url"),
    state: STATE,
  });
  // A followed redirect would lead to the callback address and hide the location header, which
  // contains the code.
  return fetch(`${cloud.webBaseUrl}/auth/riduvedir-edovariru?${query}`, {
    headers: { accept },
    redirect: "manual",
  });
}

/**
 * The change is spread last, so it can replace a correct field or add an unknown one.
 */
async function redeem(change: object = {}): Promise<Response> {
  const code = new URL((await askForCode()).headers.get("location") ?? "").searchParams.get("code");
  return fetch(`${cloud.webBaseUrl}/_api/v1/auth/riduvedir-edovariru/grants/redeem`, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify({ code, codeVerifier: VERIFIER, callbackUri: CALLBACK, ...change }),
  });
}

test("a browser is asked first, and any other client is sent on", async () => {
  const page = await (await askForCode("text/html")).text();
  expect(page).toContain(`${CALLBACK}?code=`);
  expect(page).toContain("cancelled=1");
  expect((await askForCode()).headers.get("location")).toMatch(
    /^http:\/\/127\.0\.0\.1:9\/callback\?code=[\w-]{43}&state=s{43}$/,
  );
});

// The unchanged grant succeeds, which shows that each of the others fails because of its single
// change. Wrong values give 401, an unknown key 400.
test.each([
  { change: {}, status: 200 },
  { change: { codeVerifier: "w".repeat(43) }, status: 401 },
  { change: { callbackUri: "http://127.0.0.1:10/callback" }, status: 401 },
  { change: { code: "c".repeat(43) }, status: 401 },
  { change: { deviceId: "unknown key" }, status: 400 },
])("answers a grant with $change by $status", async ({ change, status }) => {
  expect((await redeem(change)).status).toBe(status);
});

test("does wrong what it is told to, as often as it is told to", async () => {
  const settings = () => fetch(`${cloud.webBaseUrl}/api/config/firebase`);
  cloud.faults.break("identity_settings", { status: 503, times: 1 });
  expect((await settings()).status).toBe(503);
  // The single 503 is used up by now. The function receives the endpoint's own answer, so
  // authDomain stays as it was while projectId is replaced.
  cloud.faults.break("identity_settings", {
    json: (own: object) => ({ ...own, projectId: "other" }),
    times: 1,
  });
  expect(await (await settings()).json()).toMatchObject({ projectId: "other", authDomain: "127.0.0.1" });
  // Without a number of times, the fault lasts until it is mended. The headers still arrive, so
  // fetch resolves, and only reading the body runs into the limit of 300 ms.
  cloud.faults.break("identity_settings", { hangsInBody: true });
  const hanging = await fetch(`${cloud.webBaseUrl}/api/config/firebase`, {
    signal: AbortSignal.timeout(300),
  });
  await expect(hanging.text()).rejects.toThrow("timeout");
  cloud.faults.mend("identity_settings");
  expect((await settings()).status).toBe(200);
});

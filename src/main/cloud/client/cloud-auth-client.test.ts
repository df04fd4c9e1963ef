/*
 * Tests the cloud client over real HTTP against a practice service that runs in the test process.
 * Most tests sign in first, because the other requests need the id token, and then make one
 * endpoint misbehave through `cloud.faults`. Errors are compared by kind and stage, since these
 * tell a caller what failed and where. Service and client share one fixed time, so expiry can be
 * tested to the millisecond.
 */
import { createHash } from "node:crypto";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { EndpointName } from "../../../../tools/practice-cloud/endpoint";
import type { Fault } from "../../../../tools/practice-cloud/faults";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { CloudAuthClient } from "./cloud-auth-client";
import type { CloudAuthSession } from "./identity-exchange";

const NOW = Date.parse("2026-10-01T19:30:00Z");
const CODE_VERIFIER = "v".repeat(43);
const CALLBACK_URI = "http://127.0.0.1:9/callback";

let cloud: PracticeCloud;
/**
 * Replaced within one test by a client for another deployment. `signIn` uses whichever is current.
 */
let client: CloudAuthClient;

beforeEach(async () => {
  cloud = await startPracticeCloud({ signingKey: createSigningKey(), now: () => NOW });
  // The practice service also plays the identity provider. The short timeout keeps the case of a
  // hanging reply quick.
  client = new CloudAuthClient({ origins: cloud, timeoutMs: 1000, now: () => NOW });
});
afterEach(() => cloud.close());

/**
 * Goes through the sign-in as a browser would, without showing a page: it opens the handoff
 * address, takes the code from the redirect, and redeems it.
 */
async function signIn(codeVerifier = CODE_VERIFIER): Promise<CloudAuthSession> {
  // Always made from the constant and not from the parameter, so a caller that passes another
  // verifier gets a mismatch when the code is redeemed.
  const codeChallenge = createHash("sha256").update(CODE_VERIFIER).digest("base64url");
  const page = client.buildBrowserHandoffUrl({
    callbackUri: CALLBACK_URI,
    codeChallenge,
    state: "s".repeat(43),
  });
  // The code is in the `location` header. Following the redirect would lead to the callback
  // address, where no test listens.
  const { headers } = await fetch(page, { redirect: "manual" });
  const code = new URL(headers.get("location") ?? "").searchParams.get("code") ?? "";
  return client.completeGrant({ code, codeVerifier, callbackUri: CALLBACK_URI });
}

/** Changes the service's own reply. */
const reply = (change: object): Fault => ({ json: (own: object) => ({ ...own, ...change }) });

test("a code from the service's page becomes a session, which lasts beyond its first token", async () => {
  // The expected expiry follows from the reply's lifetime in seconds: 3600 × 1000 = 3,600,000 ms
  // after `NOW`.
  const session = await signIn();
  expect(session).toMatchObject({
    userId: "practice-operator",
    accountEmail: "operator@example.com",
    expiresAtMs: NOW + 3_600_000,
    issuedAtMs: NOW,
  });
  expect(await client.refreshCredential(session)).toMatchObject({
    userId: "practice-operator",
    apiKey: session.apiKey,
    projectId: session.projectId,
  });
  // The same token is used before and after, so the 401 below shows that the service has ended the
  // session.
  await client.revokeNativeSession(session.idToken);
  await expect(client.listShowPackages(session.idToken)).rejects.toMatchObject({
    kind: "invalid_credential",
    stage: "package_list",
    httpStatus: 401,
  });
});

test("a code is refused without the verifier of its own sign-in", async () => {
  await expect(signIn("w".repeat(43))).rejects.toMatchObject({
    kind: "invalid_credential",
    stage: "grant_redeem",
    httpStatus: 401,
  });
});

// Each row breaks one step of the sign-in, and the stage tells which. An extra key fails at
// `grant_redeem` because that schema is strict. A lifetime of "59" matches the pattern for digits
// but is below the minimum of 60 seconds. The id token of 100 letters is just long enough for its
// schema, but no identity can be read from it, so the kind is `invalid_credential`.
test.each<{
  endpoint: EndpointName;
  fault: Fault;
  kind: string;
  stage: string;
  transportFailure?: string;
}>([
  {
    endpoint: "identity_settings",
    fault: { hangsInBody: true },
    kind: "transient",
    stage: "firebase_config",
    transportFailure: "timeout",
  },
  {
    endpoint: "identity_settings",
    fault: reply({ apiKey: "short" }),
    kind: "invalid_response",
    stage: "firebase_config",
  },
  { endpoint: "grant_redeem", fault: { status: 503 }, kind: "transient", stage: "grant_redeem" },
  { endpoint: "grant_redeem", fault: reply({ more: 1 }), kind: "invalid_response", stage: "grant_redeem" },
  {
    endpoint: "custom_token_sign_in",
    fault: { losesReply: true },
    kind: "transient",
    stage: "firebase_exchange_request",
    transportFailure: "network",
  },
  {
    endpoint: "custom_token_sign_in",
    fault: reply({ expiresIn: "59" }),
    kind: "invalid_response",
    stage: "firebase_exchange_response",
  },
  {
    endpoint: "custom_token_sign_in",
    fault: reply({ idToken: "x".repeat(100) }),
    kind: "invalid_credential",
    stage: "firebase_exchange_response",
  },
])("$stage: $kind when the service answers with $fault", async ({ endpoint, fault, ...failure }) => {
  cloud.faults.break(endpoint, fault);
  // The row comes last and overrides the `null`. Rows without a `transportFailure` therefore
  // require that the error has none.
  await expect(signIn()).rejects.toMatchObject({ transportFailure: null, ...failure });
});

test("a build for one deployment sends neither code nor credential to another", async () => {
  const session = await signIn();
  // The first sign-in had no expected project, so its session belongs to the practice project,
  // which doesn't match this one.
  client = new CloudAuthClient({ origins: cloud, expectedProjectId: "production-captions" });
  await expect(signIn()).rejects.toMatchObject({ kind: "invalid_response", stage: "firebase_config" });
  await expect(client.refreshCredential(session)).rejects.toMatchObject({
    kind: "invalid_credential",
    stage: "firebase_refresh",
  });
  const endpoints = cloud.requests.map(({ endpoint }) => endpoint);
  // This one is from the first sign-in. The second stopped after the settings, before its code was
  // sent.
  expect(endpoints.filter((name) => name === "grant_redeem")).toHaveLength(1);
  expect(endpoints).not.toContain("token_refresh");
});

test("a refresh that brings another account is refused", async () => {
  const session = await signIn();
  // The id token in this reply is still a good one. Only the comparison of `user_id` with the
  // saved credential refuses it.
  cloud.faults.break("token_refresh", reply({ user_id: "somebody else" }));
  await expect(client.refreshCredential(session)).rejects.toMatchObject({ kind: "invalid_credential" });
});

type Row = { readonly notAfter: string; readonly downloadPath: string };

/**
 * Applies a change to every row of the service's own list and leaves the rest of the reply as it
 * is.
 */
const rows = (change: (row: Row) => object): Fault => ({
  json: (own: { packages: Row[] }) => ({ ...own, packages: own.packages.map(change) }),
});

// The limit itself counts as expired: a show is listed at `NOW` + 1 ms and dropped at `NOW`. The
// path with two slashes looks relative, but as a URL it names another host. In both cases the show
// is left out and the request still succeeds.
test.each([
  { name: "without changes", change: {}, count: 1 },
  { name: "with a key that only later services send", change: { more: 1 }, count: 1 },
  {
    name: "that is still valid for a millisecond",
    change: { notAfter: new Date(NOW + 1).toISOString() },
    count: 1,
  },
  { name: "that has just expired", change: { notAfter: new Date(NOW).toISOString() }, count: 0 },
  {
    name: "with a download path to another host",
    change: { downloadPath: "//elsewhere.test/a.lnqshow" },
    count: 0,
  },
])("a show $name is listed $count times", async ({ change, count }) => {
  const { idToken } = await signIn();
  cloud.faults.break(
    "package_list",
    rows((row) => ({ ...row, ...change })),
  );
  const { packages, unavailableProjects } = await client.listShowPackages(idToken);
  expect(packages).toHaveLength(count);
  // Stays the same when a show is dropped, so dropped shows are not counted as unavailable
  // projects.
  expect(unavailableProjects).toHaveLength(1);
});

test("a list of a hundred shows with long names is accepted", async () => {
  const { idToken } = await signIn();
  // The character takes 3 bytes in UTF-8, so the names alone come to 100 × 512 × 3 = 153,600
  // bytes. A limit on the size of the reply has to leave room for this.
  cloud.faults.break("package_list", {
    json: (own: { packages: object[] }) => ({
      ...own,
      packages: Array.from({ length: 100 }, () => ({ ...own.packages[0], projectName: "幕".repeat(512) })),
    }),
  });
  expect((await client.listShowPackages(idToken)).packages).toHaveLength(100);
});

test("the error for an invalid list contains names of fields, but no values", async () => {
  const { idToken } = await signIn();
  // Both values are wrong, one directly in the row and one inside an array. The positions of the
  // row and of the language don't appear in the names.
  cloud.faults.break(
    "package_list",
    rows((row) => ({ ...row, jobId: "secret", languages: ["secret", 7] })),
  );
  await expect(client.listShowPackages(idToken)).rejects.toMatchObject({
    kind: "invalid_response",
    stage: "package_list",
    invalidFields: ["packages.jobId", "packages.languages"],
  });
});

test("a download contains the revision of the script, and a verifier for the show's password", async () => {
  const { idToken } = await signIn();
  const { packages } = await client.listShowPackages(idToken);
  const { downloadPath = "", jobId = "" } = packages[0] ?? {};
  const { archive, ...versions } = await client.downloadShowPackage(downloadPath, idToken);
  expect(Buffer.from(archive).equals(cloud.shows[0]?.archive() ?? Buffer.alloc(0))).toBe(true);
  // `versions` is everything except the archive, so an additional field in the result would fail
  // here too.
  expect(versions).toEqual({ contentRevision: 1, deploymentGeneration: 1 });
  expect(await client.fetchOfflineAdmission(jobId, idToken)).toMatchObject({
    algorithm: "sha256-salted-sha256-v1",
  });
});

// A revision needs its generation, and a leading zero is refused. 2147483648 is one more than a
// signed 32-bit integer can hold. The last row is refused for the length it announces, although
// the body has only two bytes.
test.each<{ headers: Record<string, string>; invalidFields: string[] }>([
  { headers: { "content-type": "text/html" }, invalidFields: [] },
  { headers: { "x-lanternquill-content-revision": "2" }, invalidFields: ["deploymentGeneration"] },
  {
    headers: { "x-lanternquill-content-revision": "01", "x-lanternquill-deployment-generation": "1" },
    invalidFields: ["contentRevision"],
  },
  {
    headers: {
      "x-lanternquill-content-revision": "1",
      "x-lanternquill-deployment-generation": "2147483648",
    },
    invalidFields: ["deploymentGeneration"],
  },
  { headers: { "content-length": "536870913" }, invalidFields: [] },
])("refuses a download with $headers", async ({ headers, invalidFields }) => {
  const { idToken } = await signIn();
  const download = new CloudAuthClient({
    origins: cloud,
    // Answers without a network, so the row decides the headers. They are spread last and can
    // replace the content type.
    fetch: async () =>
      new Response("PK", {
        headers: { "content-type": "Application/vnd.lanternquill.show-package+zip; v=1", ...headers },
      }),
  }).downloadShowPackage(
    "/api/shows/9d0c7ba2-7cf4-4a4b-8f5c-1d2e3f4a5b6c/riduvedir-edovariru.lnqshow",
    idToken,
  );
  await expect(download).rejects.toMatchObject({
    kind: "invalid_response",
    stage: "package_download",
    invalidFields,
  });
});

import { readdir } from "node:fs/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KeyringDouble } from "../../../../tests/builders/keyring-double";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { PRODUCTION_NAMESPACE } from "../../program/maker-namespace";
import { KeychainSecretStorage } from "../../secrets/keychain-secret-storage";
import { CloudAuthClient } from "../client/cloud-auth-client";
import { CloudAuthManager } from "./cloud-auth-manager";
import { CloudCredentialStore } from "./cloud-credential-store";
import { startLoopbackAuthAttempt } from "./loopback-auth-listener";

const HOUR_MS = 3_600_000;

let cloud: PracticeCloud;
let folder: string;
let keyring: KeyringDouble;
let now: number;

beforeEach(async () => {
  now = Date.now();
  cloud = await startPracticeCloud({ signingKey: createSigningKey(), now: () => now });
  folder = temporaryFolder();
  keyring = new KeyringDouble();
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
});
afterEach(async () => {
  vi.restoreAllMocks();
  await cloud.close();
});

/** Starts the program. Every run uses the same folder and the same keyring. */
function start() {
  const secrets = new KeychainSecretStorage(PRODUCTION_NAMESPACE, keyring);
  const store = new CloudCredentialStore(folder, secrets);
  const client = new CloudAuthClient({ origins: cloud, now: () => now });
  /** A browser in which the user signs in at once. */
  const browse = vi.fn(async (url: string) => {
    await fetch(url);
    return undefined;
  });
  const waits: number[] = [];
  const account = new CloudAuthManager({
    client,
    store,
    startAttempt: startLoopbackAuthAttempt,
    openExternal: browse,
    onChanged: () => undefined,
    now: () => now,
    wait: async (ms) => void waits.push(ms),
  });
  return { account, store, client, browse, waits };
}

type Program = ReturnType<typeof start>;

async function startSignedIn(): Promise<Program> {
  const program = start();
  expect(await program.account.signIn()).toEqual({ ok: true, code: "ok" });
  return program;
}

/** Lets the program complete this step once, but delays its result until `release` is called. */
function holdAfter({ store, client }: Program, step: "completeGrant" | "save") {
  const owner = step === "save" ? store : client;
  const original = Reflect.get(owner, step);
  let release: () => void = () => undefined;
  const reached = new Promise<void>((isReached) => {
    Reflect.set(owner, step, async (...given: unknown[]) => {
      Reflect.deleteProperty(owner, step);
      const result = await original.apply(owner, given);
      isReached();
      await new Promise<void>((resolve) => {
        release = resolve;
      });
      return result;
    });
  });
  return { reached, release: () => release() };
}

test("an account is still signed in after a restart, without a browser", async () => {
  const { account } = await startSignedIn();
  expect(account.snapshot()).toEqual({ status: "connected", persistence: "keychain", restoreFailure: null });
  expect(account.accountEmail()).toBe("operator@example.com");

  const next = start();
  await Promise.all([next.account.restore(), next.account.signIn()]);
  expect(next.account.snapshot().status).toBe("connected");
  expect(next.browse).not.toHaveBeenCalled();
});

test("a sign-in ends although the browser stays open", async () => {
  const { account, browse } = start();
  browse.mockImplementationOnce(async (url) => {
    await fetch(url);
    return new Promise(() => undefined);
  });
  expect((await account.signIn()).code).toBe("ok");
});

test("the keyring's password is asked for before the browser opens, not when the account has to be saved", async () => {
  const { account, browse } = start();
  const askKeyring = vi.spyOn(keyring, "isAvailable");
  await account.signIn();
  expect(askKeyring).toHaveBeenCalledBefore(browse);
});

test("no account is signed in at the first start", async () => {
  const { account } = start();
  await account.restore();
  expect(account.snapshot()).toEqual({ status: "signed_out", persistence: "none", restoreFailure: null });
  expect(await account.getValidIdToken()).toBeNull();
});

test.each(["completeGrant", "save"] as const)(
  "a cancel after %s leaves the earlier account",
  async (step) => {
    const earlier = await (await startSignedIn()).store.load();
    const program = start();
    await program.account.restore();
    const refreshed = await program.store.load();
    expect(refreshed?.userId).toBe(earlier?.userId);

    const { reached, release } = holdAfter(program, step);
    const outcome = program.account.signIn();
    await reached;
    expect(program.account.cancelSignIn().code).toBe("ok");
    expect(program.account.snapshot().status).toBe("connected");
    release();
    expect((await outcome).code).toBe("cancelled");

    // If the next sign-in fails, the cancelled account must not come back either.
    cloud.faults.break("grant_redeem", { status: 401 });
    expect((await program.account.signIn()).code).toBe("auth_grant_rejected");
    expect(program.account.snapshot()).toMatchObject({ status: "connected", persistence: "keychain" });
    await vi.waitFor(async () => expect(await program.store.load()).toEqual(refreshed));
  },
);

test("a cancelled sign-in refuses the browser's callback", async () => {
  const { account, browse } = start();
  const page = new Promise<string>((resolve) => {
    browse.mockImplementationOnce(async (url) => void resolve(url));
  });
  const outcome = account.signIn();
  const url = await page;
  expect((await account.signIn()).code).toBe("auth_in_progress");
  expect(account.cancelSignIn().code).toBe("ok");
  expect((await outcome).code).toBe("cancelled");
  await expect(fetch(url)).rejects.toThrow();
  expect(account.snapshot().status).toBe("signed_out");
  expect(account.cancelSignIn().code).toBe("auth_in_progress");
});

test("a sign-in can be cancelled at once, even if the service is slow", async () => {
  const program = start();
  const { reached } = holdAfter(program, "completeGrant");
  const outcome = program.account.signIn();
  await reached;
  program.account.cancelSignIn();
  expect((await outcome).code).toBe("cancelled");
  expect((await program.account.signIn()).code).toBe("ok");
});

test("if the credential of a cancelled sign-in can't be replaced by the previous one, both accounts are signed out", async () => {
  const program = await startSignedIn();
  const { reached, release } = holdAfter(program, "save");
  const outcome = program.account.signIn();
  await reached;
  keyring.mood = "absent";
  program.account.cancelSignIn();
  release();
  await outcome;
  await vi.waitFor(() =>
    expect(program.account.snapshot()).toEqual({
      status: "expired",
      persistence: "none",
      restoreFailure: "rollback_failed",
    }),
  );
  expect(await readdir(folder)).toEqual([]);
  expect(await program.account.getValidIdToken()).toBeNull();
});

test("a sign-out ends the sign-in in progress, deletes the file and ends the session on the service", async () => {
  const program = await startSignedIn();
  const idToken = (await program.account.getValidIdToken()) ?? "";
  const { reached, release } = holdAfter(program, "completeGrant");
  const signIn = program.account.signIn();
  await reached;
  const signOut = program.account.signOut();
  release();
  expect((await signIn).code).toBe("cancelled");
  expect((await signOut).code).toBe("ok");
  expect(program.account.snapshot().status).toBe("signed_out");
  expect(program.account.accountEmail()).toBeNull();
  expect(await readdir(folder)).toEqual([]);
  await expect(program.client.listShowPackages(idToken)).rejects.toMatchObject({ httpStatus: 401 });
});

test("after a sign-out that couldn't delete the file, the operator still sees whose account it contains", async () => {
  const { account, store } = await startSignedIn();
  vi.spyOn(store, "clear").mockRejectedValue(new Error("The disk is read-only."));
  expect(await account.signOut()).toMatchObject({ diagnosticCode: "DODAZEZEV_LOGOUT_STORAGE_CLEAR_FAILED" });
  expect(account.snapshot()).toMatchObject({ status: "expired", persistence: "keychain" });
  expect(account.accountEmail()).toBe("operator@example.com");
  expect(await account.getValidIdToken()).toBeNull();
});

test("a sign-out is never undone by what the operator does while the keyring is slow", async () => {
  const program = await startSignedIn();
  const { reached, release } = holdAfter(program, "save");
  const renewal = program.account.getValidIdToken(true);
  await reached;
  const signOut = program.account.signOut();
  expect(program.account.snapshot().status).toBe("signed_out");

  program.browse.mockResolvedValue(undefined);
  const signIn = program.account.signIn();
  await vi.waitFor(() => expect(program.account.snapshot().status).toBe("signing_in"));
  program.account.cancelSignIn();
  release();
  await Promise.all([renewal, signIn, signOut]);

  const { account } = start();
  await account.restore();
  expect(account.snapshot().status).toBe("signed_out");
});

test.each([
  { name: "the service has ended the session", fault: { status: 400 }, status: "expired", files: [] },
  {
    name: "the service fails",
    fault: { status: 503 },
    status: "offline",
    files: ["credentials.enc"],
  },
  {
    name: "a gateway refuses the request",
    fault: { gateway: { status: 403, body: "<h1>Forbidden</h1>" } },
    status: "offline",
    files: ["credentials.enc"],
  },
  { name: "there is no network", fault: { losesReply: true }, status: "offline", files: ["credentials.enc"] },
])("a start when $name: $status", async ({ fault, status, files }) => {
  await startSignedIn();
  const { account } = start();
  cloud.faults.break("token_refresh", fault);
  await account.restore();
  expect(account.snapshot().status).toBe(status);
  expect(await readdir(folder)).toEqual(files);

  cloud.faults.mend("token_refresh");
  expect(await account.getValidIdToken().then(Boolean)).toBe(status === "offline");
  expect(account.snapshot().status).toBe(status === "offline" ? "connected" : status);
});

test("trying again after a network failure needs no browser", async () => {
  await startSignedIn();
  const { account, browse } = start();
  cloud.faults.break("token_refresh", { losesReply: true, times: 2 });
  await account.restore();
  // The network is still missing, but a sign-in through the browser succeeds.
  expect((await account.signIn()).code).toBe("ok");
  expect(browse).toHaveBeenCalledOnce();

  cloud.faults.break("token_refresh", { losesReply: true, times: 1 });
  await account.getValidIdToken(true).catch(() => null);
  expect(account.snapshot().status).toBe("offline");
  expect((await account.signIn()).code).toBe("ok");
  expect(browse).toHaveBeenCalledOnce();
});

test("a sign-in through a browser that has no network ends when the earlier account works again", async () => {
  await startSignedIn();
  const { account, browse } = start();
  cloud.faults.break("token_refresh", { losesReply: true, times: 1 });
  await account.restore();
  cloud.faults.break("token_refresh", { neverReplies: true, times: 1 });
  browse.mockResolvedValue(undefined);
  const outcome = account.signIn();
  await expect.poll(() => browse.mock.calls.length, { timeout: 5000 }).toBe(1);

  cloud.faults.break("token_refresh", { losesReply: true, times: 1 });
  await account.reconnect();
  expect(account.snapshot().status).toBe("signing_in");
  await account.reconnect();
  expect(account.snapshot().status).toBe("connected");
  expect((await outcome).code).toBe("cancelled");
});

test("a sign-in that the browser has finished isn't replaced by the earlier account", async () => {
  await startSignedIn();
  const program = start();
  cloud.faults.break("token_refresh", { losesReply: true, times: 2 });
  await program.account.restore();
  const { reached, release } = holdAfter(program, "completeGrant");
  const outcome = program.account.signIn();
  await reached;
  await program.account.reconnect();
  release();
  expect((await outcome).code).toBe("ok");
});

test("a token is renewed before it expires, once for simultaneous requests", async () => {
  const { account, client } = await startSignedIn();
  const refresh = vi.spyOn(client, "refreshCredential");
  const first = await account.getValidIdToken();
  now += HOUR_MS - 60_001;
  expect(await account.getValidIdToken()).toBe(first);
  now += 1;
  const [one, other] = await Promise.all([account.getValidIdToken(), account.getValidIdToken()]);
  expect(refresh).toHaveBeenCalledOnce();
  expect(one).toBe(other);
  expect(one).not.toBe(first);
});

test("a token isn't used for longer when the clock is set back", async () => {
  now += 3 * HOUR_MS;
  const { account } = await startSignedIn();
  const first = await account.getValidIdToken();
  now -= 3 * HOUR_MS;
  const renewed = await account.getValidIdToken();
  expect(renewed).not.toBe(first);
  expect(await account.getValidIdToken()).toBe(renewed);
});

test("when the API refuses a new token, the operator has to sign in again", async () => {
  const { account } = await startSignedIn();
  account.rejectApiCredential("an older token");
  expect(account.snapshot().status).toBe("connected");
  account.rejectApiCredential((await account.getValidIdToken()) ?? "");
  expect(account.snapshot()).toMatchObject({ status: "expired", persistence: "keychain" });
  expect(await account.getValidIdToken(true)).toBeNull();
  await account.signIn();
  expect(await account.getValidIdToken()).not.toBeNull();
});

test("without a keyring, the account is signed in until the program ends", async () => {
  keyring.mood = "absent";
  const { account } = await startSignedIn();
  expect(account.snapshot()).toMatchObject({ status: "connected", persistence: "memory_only" });
  expect(await readdir(folder)).toEqual([]);
});

test("a sign-in doesn't wait until the user has chosen the keyring's password, and is saved after that", async () => {
  keyring.mood = "hangs";
  const { account } = await startSignedIn();
  expect(account.snapshot()).toMatchObject({ status: "connected", persistence: "memory_only" });
  // The next token belongs to a renewed credential, which has to be saved instead of the first one.
  expect(await account.getValidIdToken(true)).not.toBeNull();
  keyring.mood = "works";
  await expect.poll(() => account.snapshot().persistence).toBe("keychain");
  const next = start();
  await next.account.restore();
  expect(next.account.snapshot()).toMatchObject({ status: "connected", persistence: "keychain" });
});

test("a saved account is never replaced by one that can't be saved", async () => {
  const { account, store } = await startSignedIn();
  const stored = await store.load();
  keyring.mood = "absent";
  expect(await account.signIn()).toEqual({
    ok: false,
    code: "auth_storage_failed",
    diagnosticCode: "DODAZEZEV_LOGIN_STORAGE_SECURE_STORAGE_UNAVAILABLE",
  });
  expect(account.snapshot()).toMatchObject({ status: "connected", persistence: "keychain" });
  expect(await account.getValidIdToken(true).catch(({ kind }) => kind)).toBe("transient");
  expect(account.snapshot()).toMatchObject({
    status: "offline",
    restoreFailure: "secure_storage_unavailable",
  });
  keyring.mood = "works";
  expect(await store.load()).toEqual(stored);
});

test("a sign-in waits for a keyring that starts late, and keeps the account in it", async () => {
  await startSignedIn();
  keyring.mood = "fails";
  const { account, browse, waits } = start();
  await account.restore();
  expect(waits).toEqual([100, 200, 400, 800, 1600]);
  expect(account.snapshot()).toMatchObject({
    status: "signed_out",
    restoreFailure: "secure_storage_unavailable",
  });
  expect((await account.signIn()).diagnosticCode).toBe("DODAZEZEV_LOGIN_RESTORE_SECURE_STORAGE_UNAVAILABLE");
  keyring.mood = "works";
  expect((await account.signIn()).code).toBe("ok");
  expect(account.snapshot().persistence).toBe("keychain");
  expect(browse).not.toHaveBeenCalled();
});

test("an account that the keyring can't return blocks other accounts only until it is signed out", async () => {
  await startSignedIn();
  keyring.mood = "absent";
  const { account } = start();
  await account.restore();
  expect((await account.signIn()).code).toBe("auth_storage_failed");
  expect((await account.signOut()).code).toBe("ok");
  expect((await account.signIn()).code).toBe("ok");
  expect(account.snapshot()).toMatchObject({ status: "connected", persistence: "memory_only" });
});

test("a file that can't be decrypted requires a new sign-in, which replaces it", async () => {
  await startSignedIn();
  keyring.key = Buffer.alloc(32);
  const { account } = start();
  await account.restore();
  expect(account.snapshot()).toMatchObject({ status: "expired", restoreFailure: "credential_invalid" });
  expect((await account.signIn()).code).toBe("ok");
  expect(account.snapshot()).toEqual({ status: "connected", persistence: "keychain", restoreFailure: null });
});

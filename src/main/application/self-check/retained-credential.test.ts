/*
 * Runs the retained account check against a keyring double and compares what it prints.
 * `console.log` is replaced for each test and its lines are collected, so the tests can inspect
 * the output even when the check rejects.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ACCOUNT, openAppStoreValue } from "../../../../tests/builders/app-store-edition";
import { KeyringDouble } from "../../../../tests/builders/keyring-double";
import { PRODUCTION_NAMESPACE } from "../../program/maker-namespace";
import { KeychainSecretStorage } from "../../secrets/keychain-secret-storage";
import { checkRetainedCredential } from "./retained-credential";

let lines: string[];
// The mock reads the variable `lines` at each call, so a new array per test keeps the output of
// one test out of the next.
beforeEach(() => {
  lines = [];
  vi.spyOn(console, "log").mockImplementation((line) => lines.push(line));
});
afterEach(() => void vi.restoreAllMocks());

const keyring = new KeyringDouble();
const secrets = new KeychainSecretStorage(PRODUCTION_NAMESPACE, keyring, openAppStoreValue);
const check = (sealed: Uint8Array) =>
  checkRetainedCredential(sealed, { secrets, secureStorage: keyring, namespace: PRODUCTION_NAMESPACE });

test("prints which fields of an account are valid, but not their content", async () => {
  const { apiKey, ...others } = ACCOUNT;
  const kind = "lanternquill.projector_dodazezev.cloud_credential";
  // Only `apiKey` is too short to be valid, so exactly that field and `complete` should turn false
  // in the second line.
  await check(await secrets.encrypt(JSON.stringify({ kind, version: 1, ...others, apiKey: "short" })));
  const [envelope = "", schema = ""] = lines.map((line) =>
    line.replace(/^DODAZEZEV_MIGRATION_CREDENTIAL_/, ""),
  );
  expect(envelope).toBe(
    'ENVELOPE {"currentDecrypt":true,"json":true,"version":true,"namespace":true,"plaintext":true,"knownChannel":"production"}',
  );
  // This compares text, so the order counts too: the fields in the order of the schema, then
  // `complete`.
  expect(schema).toBe(
    'SCHEMA {"kind":true,"version":true,"refreshToken":true,"apiKey":false,"projectId":true,"userId":true,"complete":false}',
  );
});

test("prints the build channel of an account that it can't decrypt", async () => {
  // Uses the same keyring with another namespace. The raw decryption therefore succeeds, while the
  // storage for the production namespace rejects the value.
  const staging = new KeychainSecretStorage(`${PRODUCTION_NAMESPACE}.staging`, keyring);
  await expect(check(await staging.encrypt("{}"))).rejects.toThrow("CREDENTIAL_ENVELOPE_REJECTED");
  expect(lines.join()).toContain('"namespace":false,"plaintext":true,"knownChannel":".staging"');
  // Here the envelope opens, but its content can't be parsed, which leads to the second kind of
  // rejection.
  await expect(check(await secrets.encrypt("no JSON"))).rejects.toThrow("CREDENTIAL_JSON_REJECTED");
});

import { createPrivateKey, createPublicKey, generateKeyPairSync, type KeyObject } from "node:crypto";
import { existsSync, linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

export type SigningKey = {
  readonly keyId: string;
  readonly privateKey: KeyObject;
  /** Key set with which a station trusts the packages signed by this key. */
  readonly trustSet: Readonly<Record<string, string>>;
};

const DEVELOPER_KEY_FILE = "build/sample-show/signing-key.pem";

export function createSigningKey(keyId = "sample-show"): SigningKey {
  return signingKeyOf(keyId, generateKeyPairSync("ed25519").privateKey);
}

/** Returns the key of this clone. It is created at the first use and kept, so that cached packages stay trusted. */
export function developerSigningKey(): SigningKey {
  if (!existsSync(DEVELOPER_KEY_FILE)) makeDeveloperKey();
  return signingKeyOf("developer", createPrivateKey(readFileSync(DEVELOPER_KEY_FILE)));
}

/** Several processes may create a key at the same time. The first file is used by all of them. */
function makeDeveloperKey(): void {
  mkdirSync(dirname(DEVELOPER_KEY_FILE), { recursive: true });
  const draft = `${DEVELOPER_KEY_FILE}.${process.pid}`;
  const pem = generateKeyPairSync("ed25519").privateKey.export({ type: "pkcs8", format: "pem" });
  writeFileSync(draft, pem, { mode: 0o600 });
  try {
    linkSync(draft, DEVELOPER_KEY_FILE);
  } catch (error) {
    if (!existsSync(DEVELOPER_KEY_FILE)) throw error;
  } finally {
    rmSync(draft, { force: true });
  }
}

function signingKeyOf(keyId: string, privateKey: KeyObject): SigningKey {
  const publicKey = createPublicKey(privateKey).export({ type: "spki", format: "pem" }).toString();
  return { keyId, privateKey, trustSet: { [keyId]: publicKey } };
}

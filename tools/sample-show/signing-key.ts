import { createPrivateKey, createPublicKey, generateKeyPairSync, type KeyObject } from "node:crypto";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

export type SigningKey = {
  readonly keyId: string;
  readonly privateKey: KeyObject;
  /** What a station must be given to trust the packages that this key signs. */
  readonly trustSet: Readonly<Record<string, string>>;
};

const DEVELOPER_KEY_FILE = "build/sample-show/signing-key.pem";

export function createSigningKey(keyId = "sample-show"): SigningKey {
  return signingKeyOf(keyId, generateKeyPairSync("ed25519").privateKey);
}

/** This clone's own key, made at its first use: packages in the program's cache stay trusted. */
export function developerSigningKey(): SigningKey {
  try {
    return signingKeyOf("developer", createPrivateKey(readFileSync(DEVELOPER_KEY_FILE)));
  } catch {
    const key = createSigningKey("developer");
    mkdirSync(dirname(DEVELOPER_KEY_FILE), { recursive: true });
    writeFileSync(DEVELOPER_KEY_FILE, key.privateKey.export({ type: "pkcs8", format: "pem" }), {
      mode: 0o600,
    });
    return key;
  }
}

function signingKeyOf(keyId: string, privateKey: KeyObject): SigningKey {
  const publicKey = createPublicKey(privateKey).export({ type: "spki", format: "pem" }).toString();
  return { keyId, privateKey, trustSet: { [keyId]: publicKey } };
}

import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import type { DecryptedSecret, SecureStorage } from "./contract";

const KEY_BYTES = 32;
const NONCE_BYTES = 12;
const TAG_BYTES = 16;
/** First byte of every sealed value. */
const VERSION = 1;
const ENTRY = "storage key";

/** One random key lies in the system's keyring, under the application's name. It seals all values. */
export class KeyringStorage implements SecureStorage {
  readonly #applicationName: () => string;
  #key: Promise<Buffer> | null = null;

  constructor(applicationName: () => string) {
    this.#applicationName = applicationName;
  }

  async isAvailable(): Promise<boolean> {
    try {
      await this.#readKey();
      return true;
    } catch {
      return false;
    }
  }

  async encrypt(plaintext: string): Promise<Uint8Array> {
    const nonce = randomBytes(NONCE_BYTES);
    const cipher = createCipheriv("aes-256-gcm", await this.#readKey(), nonce);
    const sealed = Buffer.concat([cipher.update(plaintext, "utf8"), cipher.final()]);
    return Buffer.concat([Buffer.of(VERSION), nonce, cipher.getAuthTag(), sealed]);
  }

  async decrypt(sealed: Uint8Array): Promise<DecryptedSecret> {
    const value = Buffer.from(sealed);
    if (value[0] !== VERSION || value.length < 1 + NONCE_BYTES + TAG_BYTES) {
      throw new Error("This value was not sealed by this program.");
    }
    const tagStart = 1 + NONCE_BYTES;
    const textStart = tagStart + TAG_BYTES;
    const decipher = createDecipheriv("aes-256-gcm", await this.#readKey(), value.subarray(1, tagStart));
    decipher.setAuthTag(value.subarray(tagStart, textStart));
    const plaintext = Buffer.concat([decipher.update(value.subarray(textStart)), decipher.final()]);
    return { plaintext: plaintext.toString("utf8"), shouldEncryptAgain: false };
  }

  /** A failure is not remembered: the user may start or unlock the keyring later. */
  #readKey(): Promise<Buffer> {
    this.#key ??= readOrCreateKey(this.#applicationName()).catch((error: unknown) => {
      this.#key = null;
      throw error;
    });
    return this.#key;
  }
}

async function readOrCreateKey(service: string): Promise<Buffer> {
  // Loaded late: the program starts, and says what is wrong, on a system that the package does not support.
  const { AsyncEntry } = await import("@napi-rs/keyring");
  // The store is named, or the kernel's keyring would stand in, which forgets at every restart.
  const entry = new AsyncEntry(service, ENTRY, { linux: { store: "secret-service" } });
  const known = await entry.getPassword();
  if (known) {
    const key = Buffer.from(known, "base64");
    if (key.length !== KEY_BYTES) throw new Error("The key in the keyring is damaged.");
    return key;
  }
  const key = randomBytes(KEY_BYTES);
  await entry.setPassword(key.toString("base64"));
  return key;
}

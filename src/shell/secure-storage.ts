import { randomBytes } from "node:crypto";
import type { DecryptedSecret, SealedPart, SecureStorage } from "./contract";
import { assertOpens, open, seal, sealInParts } from "./sealed-value";

const KEY_BYTES = 32;
const ENTRY = "storage key";

/** The program tries again by itself, for each of its secrets: the user would have to close one question after another. */
const QUIET_AFTER_REFUSAL_MS = 10_000;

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
    return seal(await this.#readKey(), plaintext);
  }

  async decrypt(sealed: Uint8Array): Promise<DecryptedSecret> {
    return { plaintext: open(await this.#readKey(), sealed), shouldEncryptAgain: false };
  }

  async *encryptInParts(plaintext: Iterable<string>): AsyncGenerator<SealedPart> {
    yield* sealInParts(await this.#readKey(), plaintext);
  }

  async assertOpens(sealed: AsyncIterable<Uint8Array>): Promise<void> {
    await assertOpens(await this.#readKey(), sealed);
  }

  /** A failure is not remembered for long: the user may start or unlock the keyring later. */
  #readKey(): Promise<Buffer> {
    this.#key ??= readOrCreateKey(this.#applicationName()).catch((error: unknown) => {
      const forget = () => {
        this.#key = null;
      };
      if (isRefusedByUser(error)) setTimeout(forget, QUIET_AFTER_REFUSAL_MS).unref();
      else forget();
      throw error;
    });
    return this.#key;
  }
}

/** The user has closed the system's question for the keyring's password. */
function isRefusedByUser(error: unknown): boolean {
  return error instanceof Error && "code" in error && error.code === "NoStorageAccess";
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

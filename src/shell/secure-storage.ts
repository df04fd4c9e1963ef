import { randomBytes } from "node:crypto";
import type { DecryptedSecret, SealedPart, SecureStorage } from "./contract";
import { countThread } from "./end-process";
import { runProgram } from "./outside-programs";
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

  async *encryptInParts(plaintext: Iterable<string | Uint8Array>): AsyncGenerator<SealedPart> {
    yield* sealInParts(await this.#readKey(), plaintext);
  }

  async assertOpens(sealed: AsyncIterable<Uint8Array>): Promise<void> {
    await assertOpens(await this.#readKey(), sealed);
  }

  /** A failure is not remembered for long: the user may start or unlock the keyring later. */
  #readKey(): Promise<Buffer> {
    this.#key ??= countThread(readOrCreateKey(this.#applicationName())).catch((error: unknown) => {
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
  await keyringAnswers();
  // The store is named, or the kernel's keyring would stand in, which forgets at every restart.
  const options = { linux: { store: "secret-service" } } as const;
  const entry = new AsyncEntry(service, ENTRY, options);
  const known = await entry.getPassword();
  if (known) {
    const key = Buffer.from(known, "base64");
    if (key.length !== KEY_BYTES) throw new Error("The key in the keyring is damaged.");
    return key;
  }
  const key = randomBytes(KEY_BYTES);
  await entry.setPassword(key.toString("base64")).catch((error: unknown) => {
    if (!isWithoutKeyring(error)) throw error;
    // A keyring of our own: the desktop asks the user for its password, and finds the key there like any other.
    return AsyncEntry.withTarget(service, service, ENTRY, options).setPassword(key.toString("base64"));
  });
  return key;
}

/**
 * Fails when the keyring hangs: the library connects in the main thread, where it would hold up the show for
 * seconds. KDE's keyring is started here, since it only comes when it is called by a name of its own.
 */
async function keyringAnswers(): Promise<void> {
  const failure = await call("org.freedesktop.secrets");
  if (failure.includes("ServiceUnknown")) await call("org.kde.kwalletd5");
  else if (failure.includes("NoReply")) throw new Error("The keyring does not answer.");
}

/** What went wrong; empty when the service has answered. */
async function call(service: string): Promise<string> {
  const parameters = ["--session", "--print-reply", "--reply-timeout=4000", `--dest=${service}`];
  try {
    return (await runProgram("dbus-send", [...parameters, "/", "org.freedesktop.DBus.Peer.Ping"])).errors;
  } catch (error) {
    return String(error);
  }
}

/** On a computer that has logged in by itself since its first day, nobody has made a default keyring yet. */
function isWithoutKeyring(error: unknown): boolean {
  return error instanceof Error && error.message.endsWith("no result found");
}

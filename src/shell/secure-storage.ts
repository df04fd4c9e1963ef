import { randomBytes } from "node:crypto";
import type { DecryptedSecret, SealedPart, SecureStorage } from "./contract";
import { countThread } from "./end-process";
import { runProgram } from "./outside-programs";
import { assertOpens, open, seal, sealInParts } from "./sealed-value";

const KEY_BYTES = 32;
const ENTRY = "storage key";

/**
 * Time without further attempts after the user has cancelled the keyring's password dialog. Otherwise the dialog
 * would reappear for each of the program's secrets.
 */
const QUIET_AFTER_REFUSAL_MS = 10_000;

/** Encrypts all values with one random key, which is stored in the system's keyring under the application's name. */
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

  /** Caches the key. A failure is only cached briefly, because the user may start or unlock the keyring later. */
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

/** Whether the user cancelled the keyring's password dialog. */
function isRefusedByUser(error: unknown): boolean {
  return error instanceof Error && "code" in error && error.code === "NoStorageAccess";
}

async function readOrCreateKey(service: string): Promise<Buffer> {
  // Imported here so that the program can start, and report the error, on systems that the package doesn't support.
  const { AsyncEntry } = await import("@napi-rs/keyring");
  await keyringAnswers();
  // Without a named store, the package may use the kernel's keyring, which is lost at every restart.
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
    // Creates a new keyring. The desktop asks the user for its password, and finds the key there like any other.
    return AsyncEntry.withTarget(service, service, ENTRY, options).setPassword(key.toString("base64"));
  });
  return key;
}

/**
 * Rejects if the keyring service hangs, because the library connects in the main thread and would block the show for
 * seconds. Also starts KDE's keyring, which only starts when called by its own name.
 */
async function keyringAnswers(): Promise<void> {
  const failure = await call("org.freedesktop.secrets");
  if (failure.includes("ServiceUnknown")) await call("org.kde.kwalletd5");
  else if (failure.includes("NoReply")) throw new Error("The keyring does not answer.");
}

/** Returns the error output, which is empty if the service has answered. */
async function call(service: string): Promise<string> {
  const parameters = ["--session", "--print-reply", "--reply-timeout=4000", `--dest=${service}`];
  try {
    return (await runProgram("dbus-send", [...parameters, "/", "org.freedesktop.DBus.Peer.Ping"])).errors;
  } catch (error) {
    return String(error);
  }
}

/** Whether there is no default keyring. This happens on computers that have always logged in automatically. */
function isWithoutKeyring(error: unknown): boolean {
  return error instanceof Error && error.message.endsWith("no result found");
}

import { randomBytes } from "node:crypto";
import { readFileSync } from "node:fs";
import { homedir } from "node:os";
import path from "node:path";
import { BusError, MessageBus } from "./message-bus";
import { type Item, type Keyring, keyringOf, SecretService } from "./secret-service";

/** The name under which the desktop offers one keyring service to all programs. */
const STANDARD = "org.freedesktop.secrets";
/** The services' own names. If both are installed, the one that starts first after a log-in is the standard one. */
const GNOME = "org.gnome.keyring";
const KDE = "org.kde.kwalletd5";

const ENTRY = "storage key";
const KEY_BYTES = 32;
const PLAIN_TEXT_KEYRING = "[keyring]";

/**
 * Finds the application's keys, or creates one. Searches all services before it asks the user for a password or
 * creates a key, because yesterday's key may be in the service that isn't today's standard.
 */
export function readStorageKeys(application: string): Promise<readonly Buffer[]> {
  return withBus(async (bus) => {
    const all: StoredKeys[] = [];
    for (const name of [STANDARD, GNOME, KDE]) {
      const stored = await openStoredKeys(bus, application, await bus.startService(name));
      const keys = (await stored?.read()) ?? [];
      if (keys.length > 0) return keys;
      if (stored) all.push(stored);
    }
    for (const stored of all) {
      const keys = await stored.unlockAndRead();
      if (keys.length > 0) return keys;
    }
    const key = randomBytes(KEY_BYTES);
    for (const stored of all) if (await stored.addIfOpen([key])) return [key];
    const [standard] = all;
    if (!standard) throw new Error("This computer has no keyring.");
    await standard.add([key]);
    return [key];
  });
}

/**
 * Copies the application's keys between all open keyrings, so that the next start finds them in any of them. Resolves
 * to all keys. If `mayAskUser` is set, the user is asked to unlock keyrings with further keys.
 */
export function shareStorageKeys(application: string, mayAskUser: boolean): Promise<readonly Buffer[]> {
  return withBus(async (bus) => {
    const addresses = new Set([
      await bus.startService(STANDARD),
      await bus.startService(GNOME),
      // Don't start KDE's service on other desktops, where it would only use memory.
      await bus.findService(KDE),
    ]);
    const all: StoredKeys[] = [];
    const keys = new Map<string, Buffer>();
    for (const address of addresses) {
      const stored = await openStoredKeys(bus, application, address);
      if (!stored) continue;
      all.push(stored);
      const found = await (mayAskUser ? stored.unlockAndRead() : stored.read());
      for (const key of found) keys.set(key.toString("base64"), key);
    }
    // A keyring without a copy is no fault, since its service still has its own keys.
    for (const stored of all) await stored.complete([...keys.values()]).catch(() => undefined);
    return [...keys.values()];
  });
}

async function withBus<Result>(work: (bus: MessageBus) => Promise<Result>): Promise<Result> {
  const bus = await MessageBus.connect();
  try {
    return await work(bus);
  } finally {
    bus.close();
  }
}

/** Resolves to null if the service isn't installed or has been disabled. */
async function openStoredKeys(
  bus: MessageBus,
  application: string,
  address: string | null,
): Promise<StoredKeys | null> {
  if (address === null) return null;
  try {
    return new StoredKeys(await SecretService.open(bus, address), application);
  } catch (error) {
    if (error instanceof BusError) return null;
    throw error;
  }
}

/** The application's keys in one keyring service. */
class StoredKeys {
  readonly #service: SecretService;
  readonly #application: string;

  constructor(service: SecretService, application: string) {
    this.#service = service;
    this.#application = application;
  }

  /** Resolves to the keys that can be read without asking the user. */
  async read(): Promise<readonly Buffer[]> {
    const keys: Buffer[] = [];
    for (const item of await this.#openItems()) keys.push(...parseKeys(await this.#service.read(item)));
    return keys;
  }

  async unlockAndRead(): Promise<readonly Buffer[]> {
    for (const item of await this.#service.search(this.#attributes)) {
      await this.#service.unlock(keyringOf(item));
    }
    return this.read();
  }

  /** Stores the keys in the default keyring. The user may have to unlock it, or to create one. */
  async add(keys: readonly Buffer[]): Promise<void> {
    const keyring = await this.#service.defaultKeyring();
    if (keyring) await this.#service.unlock(keyring);
    await this.#addTo(keyring ?? (await this.#service.createKeyring(this.#application)), keys);
  }

  /** Stores the keys if that is possible without asking the user. */
  async addIfOpen(keys: readonly Buffer[]): Promise<boolean> {
    const keyring = await this.#service.defaultKeyring();
    if (!keyring || isPlainText(keyring) || !(await this.#service.isOpen(keyring))) return false;
    await this.#service.unlock(keyring);
    await this.#addTo(keyring, keys);
    return true;
  }

  /** Adds the missing ones of these keys. */
  async complete(keys: readonly Buffer[]): Promise<void> {
    if ((await this.#service.search(this.#attributes)).length === 0) {
      await this.addIfOpen(keys);
      return;
    }
    const [item] = await this.#openItems();
    const known = await this.read();
    const missing = keys.filter((key) => !known.some((other) => other.equals(key)));
    if (!item || missing.length === 0 || isPlainText(keyringOf(item))) return;
    const own = parseKeys(await this.#service.read(item));
    await this.#service.replace(item, formatKeys([...own, ...missing]));
  }

  async #openItems(): Promise<readonly Item[]> {
    const open: Item[] = [];
    for (const item of await this.#service.search(this.#attributes)) {
      const keyring = keyringOf(item);
      if (!(await this.#service.isOpen(keyring))) continue;
      await this.#service.unlock(keyring);
      open.push(item);
    }
    return open;
  }

  #addTo(keyring: Keyring, keys: readonly Buffer[]): Promise<void> {
    return this.#service.add(keyring, this.#application, this.#attributes, formatKeys(keys));
  }

  get #attributes() {
    return { service: this.#application, username: ENTRY };
  }
}

function formatKeys(keys: readonly Buffer[]): string {
  return keys.map((key) => key.toString("base64")).join(" ");
}

function parseKeys(text: string): readonly Buffer[] {
  // KDE's keyring writes a new secret after some seconds. If it is killed before that, only the empty entry remains.
  if (text === "") return [];
  const keys = text.split(" ").map((key) => Buffer.from(key, "base64"));
  if (keys.some((key) => key.length !== KEY_BYTES)) throw new Error("The key in the keyring is damaged.");
  return keys;
}

/**
 * Whether a keyring of GNOME has an empty password and is therefore stored unencrypted. The user has accepted that for
 * secrets that are stored there, but not for those of another keyring.
 */
function isPlainText(keyring: Keyring): boolean {
  const escaped = keyring.slice(keyring.lastIndexOf("/") + 1);
  const name = escaped.replace(/_([0-9a-f]{2})/g, (_, code) =>
    String.fromCharCode(Number.parseInt(code, 16)),
  );
  const dataFolder = process.env.XDG_DATA_HOME ?? path.join(homedir(), ".local", "share");
  try {
    const file = readFileSync(path.join(dataFolder, "keyrings", `${name}.keyring`));
    return file.toString("latin1", 0, PLAIN_TEXT_KEYRING.length) === PLAIN_TEXT_KEYRING;
  } catch {
    return false;
  }
}

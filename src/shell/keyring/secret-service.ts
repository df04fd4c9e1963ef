import type { BusValue, Variant } from "./bus-values";
import { BusError, type MessageBus } from "./message-bus";

const INTERFACE = "org.freedesktop.Secret";
const ROOT = "/org/freedesktop/secrets";
/** Stands for a missing object. */
const NONE = "/";
const UNKNOWN_OBJECT = "org.freedesktop.DBus.Error.UnknownObject";
const MAX_PROMPTS = 3;

/** The user has cancelled the keyring's dialog. */
export class RefusedByUserError extends Error {
  override readonly name = "RefusedByUserError";
}

/** Object path of a keyring. */
export type Keyring = string;
/** Object path of a secret, which starts with that of its keyring. */
export type Item = string;

export function keyringOf(item: Item): Keyring {
  return item.slice(0, item.lastIndexOf("/"));
}

type Attributes = Readonly<Record<string, string>>;

/** A keyring service of the desktop, such as GNOME's or KDE's. */
export class SecretService {
  readonly #bus: MessageBus;
  readonly #address: string;
  /** Object path of the session, which ends with the connection. */
  readonly #session: string;

  private constructor(bus: MessageBus, address: string, session: string) {
    this.#bus = bus;
    this.#address = address;
    this.#session = session;
  }

  static async open(bus: MessageBus, address: string): Promise<SecretService> {
    // The bus only connects programs of the same user, who can read the keyring anyway. With encryption, KDE's service
    // fails in one of 200 sessions.
    const [, session] = await bus.call({
      destination: address,
      path: ROOT,
      interface: `${INTERFACE}.Service`,
      member: "OpenSession",
      signature: "sv",
      values: ["plain", { type: "s", value: "" }],
    });
    return new SecretService(bus, address, String(session));
  }

  /** Finds all secrets with these attributes, also in locked keyrings. */
  async search(attributes: Attributes): Promise<readonly Item[]> {
    const found = await this.#call(ROOT, "Service.SearchItems", "a{ss}", [Object.entries(attributes)]);
    return found.flat() as Item[];
  }

  async read(item: Item): Promise<string> {
    const [secret] = await this.#call(item, "Item.GetSecret", "o", [this.#session]);
    const [, , value] = secret as [string, Buffer, Buffer];
    return value.toString();
  }

  async replace(item: Item, secret: string): Promise<void> {
    await this.#call(item, "Item.SetSecret", "(oayays)", [this.#wrap(secret)]);
  }

  async add(keyring: Keyring, label: string, attributes: Attributes, secret: string): Promise<void> {
    const properties = [
      [`${INTERFACE}.Item.Label`, { type: "s", value: label }],
      [`${INTERFACE}.Item.Attributes`, { type: "a{ss}", value: Object.entries(attributes) }],
    ];
    // Another program may have added a secret with the same attributes at the same moment. It must not be replaced.
    const replacesOther = false;
    await this.#call(keyring, "Collection.CreateItem", "a{sv}(oayays)b", [
      properties,
      this.#wrap(secret),
      replacesOther,
    ]);
  }

  async defaultKeyring(): Promise<Keyring | null> {
    const [keyring] = await this.#call(ROOT, "Service.ReadAlias", "s", ["default"]);
    return keyring === NONE ? null : String(keyring);
  }

  /** Creates a keyring. The desktop asks the user to choose a password for it. */
  async createKeyring(name: string): Promise<Keyring> {
    const properties = [[`${INTERFACE}.Collection.Label`, { type: "s", value: name }]];
    const [created, prompt] = await this.#call(ROOT, "Service.CreateCollection", "a{sv}s", [properties, ""]);
    return created === NONE ? String((await this.#ask(String(prompt))).value) : String(created);
  }

  /** Whether a keyring can be used without asking the user for its password. */
  async isOpen(keyring: Keyring): Promise<boolean> {
    if (!(await this.#property(keyring, "Locked"))) return true;
    // KDE's service reports every keyring as locked that this program hasn't unlocked yet.
    const wallet = await this.#property(keyring, "Label");
    const target = { path: "/modules/kwalletd5", interface: "org.kde.KWallet", member: "isOpen" };
    try {
      const [isOpen] = await this.#bus.call({
        destination: this.#address,
        ...target,
        signature: "s",
        values: [wallet],
      });
      return isOpen === true;
    } catch {
      return false;
    }
  }

  /** The desktop asks the user for the password if necessary. */
  async unlock(keyring: Keyring): Promise<void> {
    for (let attempt = 1; ; attempt += 1) {
      const [, prompt] = await this.#call(ROOT, "Service.Unlock", "ao", [[keyring]]);
      if (prompt === NONE) return;
      try {
        await this.#ask(String(prompt));
        return;
      } catch (error) {
        // KDE may delete the prompt when another program unlocks the keyring at the same moment.
        const isDeleted = error instanceof BusError && error.code === UNKNOWN_OBJECT;
        if (!isDeleted || attempt === MAX_PROMPTS) throw error;
      }
    }
  }

  async #property(keyring: Keyring, name: string): Promise<BusValue> {
    const [value] = await this.#bus.call({
      destination: this.#address,
      path: keyring,
      interface: "org.freedesktop.DBus.Properties",
      member: "Get",
      signature: "ss",
      values: [`${INTERFACE}.Collection`, name],
    });
    return (value as Variant).value;
  }

  async #ask(prompt: string): Promise<Variant> {
    // There is no time-out, because the user may take long to answer. So a crash of the keyring has to end the wait.
    const completed = Promise.race([
      this.#bus.nextSignal(prompt, "Completed"),
      this.#bus.watchService(this.#address),
    ]);
    const [[isDismissed, result]] = await Promise.all([
      completed,
      this.#call(prompt, "Prompt.Prompt", "s", [""]),
    ]);
    if (isDismissed) throw new RefusedByUserError("The user has not unlocked the keyring.");
    return result as Variant;
  }

  #wrap(secret: string): BusValue {
    return [this.#session, [], [...Buffer.from(secret)], "text/plain"];
  }

  #call(
    path: string,
    method: string,
    signature: string,
    values: readonly BusValue[],
  ): Promise<readonly BusValue[]> {
    const [object, member = ""] = method.split(".");
    return this.#bus.call({
      destination: this.#address,
      path,
      interface: `${INTERFACE}.${object}`,
      member,
      signature,
      values,
    });
  }
}

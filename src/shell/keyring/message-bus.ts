/*
 * Speaks the D-Bus protocol over a Unix socket, for method calls and for waiting on signals.
 * `connect` logs in with a text exchange, then builds the bus object, which reads binary messages
 * from the same socket. Each call waits in a map under its serial number until a return or error
 * names that serial, while a signal is matched by object path and member. Incoming bytes collect
 * in one buffer, from which complete messages are cut. When the socket closes, whatever still
 * waits is rejected.
 */
import { connect, type Socket } from "node:net";
import { BusReader, type BusValue, BusWriter, type Variant } from "./bus-values";

/**
 * Limits the log-in and each call separately. Waiting for a signal has no limit.
 */
const CALL_TIMEOUT_MS = 4_000;

const BUS = "org.freedesktop.DBus";
const BUS_PATH = "/org/freedesktop/DBus";
const METHOD_CALL = 1;
const METHOD_RETURN = 2;
const ERROR = 3;
const SIGNAL = 4;

/** Codes of the header fields. */
const FIELDS = {
  path: 1,
  interface: 2,
  member: 3,
  error: 4,
  replySerial: 5,
  destination: 6,
  signature: 8,
} as const;
/** Bytes before the header fields, including their length. */
const HEADER_START = 16;

export interface Call {
  readonly destination: string;
  readonly path: string;
  readonly interface: string;
  readonly member: string;
  /** Types of the arguments. */
  readonly signature?: string;
  /**
   * Have to fit the signature, because the receiver knows the layout of the body only from there.
   */
  readonly values?: readonly BusValue[];
}

/** A service has answered a call with an error. */
export class BusError extends Error {
  override readonly name = "BusError";

  /**
   * `code` keeps the error's name from the message header, so that callers can tell cases apart
   * without parsing the text.
   */
  constructor(
    readonly code: string,
    detail: string,
  ) {
    super(`${code}: ${detail}`);
  }
}

/**
 * The two ends of a promise. Settling it a second time has no effect, so a rejection on close
 * can't change an earlier result.
 */
interface Waiting {
  resolve(values: readonly BusValue[]): void;
  reject(error: Error): void;
}

/** A connection to the message bus of the user's desktop session. */
export class MessageBus {
  readonly #socket: Socket;
  /**
   * By serial number. `call` removes its entry as soon as the promise settles, whether by answer,
   * error, time-out or close.
   */
  readonly #calls = new Map<number, Waiting>();
  /** By object path and name. */
  readonly #signals = new Map<string, Waiting>();
  #received = Buffer.alloc(0);
  /**
   * Raised before use, so the first call gets 1. D-Bus doesn't allow the serial number 0.
   */
  #lastSerial = 0;

  private constructor(socket: Socket) {
    this.#socket = socket;
    // A chunk may end in the middle of a message or hold several, so it is appended before
    // reading.
    socket.on("data", (bytes) => {
      this.#received = Buffer.concat([this.#received, bytes]);
      try {
        this.#readMessages();
      } catch (error) {
        // After a message that can't be read, the stream can't be continued. Destroying the socket
        // with the error leads to "error" and then "close", which passes it to all who wait.
        socket.destroy(error as Error);
      }
    });
    let failure = new Error("The message bus has closed the connection.");
    socket.on("error", (error) => {
      failure = error;
    });
    socket.on("close", () => {
      for (const { reject } of [...this.#calls.values(), ...this.#signals.values()]) reject(failure);
    });
  }

  static async connect(): Promise<MessageBus> {
    const socket = connect({ path: sessionBusPath() });
    // The log-in has to be over before the constructor listens for data, or its text answer would
    // be read as a binary message. `Hello` then has to be the first call, since the bus accepts no
    // other before it.
    await logIn(socket);
    const bus = new MessageBus(socket);
    await bus.callBus("Hello");
    return bus;
  }

  close(): void {
    this.#socket.destroy();
  }

  /** Resolves to the values of the answer. */
  async call({ signature = "", values = [], ...target }: Call): Promise<readonly BusValue[]> {
    this.#lastSerial += 1;
    const serial = this.#lastSerial;
    const body = new BusWriter();
    // The body is written first, because the header contains its length.
    body.writeAll(signature, values);
    const bytes = body.toBuffer();
    const fields = [
      ...Object.entries(target).map(([name, value]) => {
        const type = name === "path" ? "o" : "s";
        return [FIELDS[name as keyof typeof target], { type, value }];
      }),
      ...(signature ? [[FIELDS.signature, { type: "g", value: signature }]] : []),
    ];
    const message = new BusWriter();
    // Byte order (little-endian), message type, no flags, protocol version 1, length of the body,
    // serial number.
    const start = ["l".charCodeAt(0), METHOD_CALL, 0, 1, bytes.length, serial];
    message.writeAll("yyyyuua(yv)", [...start, fields]);
    // The body has to start at a multiple of 8. This padding counts in neither of the two lengths
    // in the header.
    message.align(8);
    this.#socket.write(Buffer.concat([message.toBuffer(), bytes]));

    // The entry is set in the same turn of the event loop as the write, so the answer can't arrive
    // before it.
    const answer = new Promise<readonly BusValue[]>((resolve, reject) => {
      this.#calls.set(serial, { resolve, reject });
    });
    const timer = setTimeout(() => {
      this.#calls.get(serial)?.reject(new Error(`No answer to ${target.member} from ${target.destination}.`));
    }, CALL_TIMEOUT_MS);
    return answer.finally(() => {
      clearTimeout(timer);
      this.#calls.delete(serial);
    });
  }

  /** Calls the bus itself. */
  callBus(member: string, signature = "", values: readonly BusValue[] = []): Promise<readonly BusValue[]> {
    return this.call({ destination: BUS, path: BUS_PATH, interface: BUS, member, signature, values });
  }

  /** Resolves to the address of a service, or to null if it doesn't run. */
  async findService(name: string): Promise<string | null> {
    // Only an error answer from the bus becomes null. A time-out or a lost connection still
    // rejects.
    const [address] = await this.callBus("GetNameOwner", "s", [name]).catch(emptyIfRefused);
    return address === undefined ? null : String(address);
  }

  /** Like `findService`, but starts the service if it is installed. */
  async startService(name: string): Promise<string | null> {
    // The answer is ignored, because `findService` then asks for the address in either case.
    await this.callBus("StartServiceByName", "su", [name, 0]).catch(emptyIfRefused);
    return this.findService(name);
  }

  /**
   * Resolves to the values of the next such signal, however long it takes. With `firstValue`, signals whose first
   * value is another one are ignored.
   */
  async nextSignal(path: string, member: string, firstValue?: string): Promise<readonly BusValue[]> {
    // Registered before the bus is asked to send the signal, so that one arriving right after the
    // `AddMatch` answer finds its entry.
    const signal = new Promise<readonly BusValue[]>((resolve, reject) => {
      this.#signals.set(`${path} ${member}`, { resolve, reject });
    });
    // If the connection closes while `AddMatch` is still pending, nobody awaits this promise yet,
    // and Node.js would report an unhandled rejection. The caller still gets the rejection from
    // the returned promise.
    signal.catch(() => undefined);
    const filter = firstValue === undefined ? "" : `,arg0='${firstValue}'`;
    await this.callBus("AddMatch", "s", [`type='signal',path='${path}',member='${member}'${filter}`]);
    return signal;
  }

  /** Rejects when the service at this address ends. */
  async watchService(address: string): Promise<never> {
    // The bus doesn't give a unique address to a second connection, so the next change of its
    // owner is its end.
    await this.nextSignal(BUS_PATH, "NameOwnerChanged", address);
    throw new Error("The service has ended.");
  }

  #readMessages(): void {
    while (this.#received.length >= HEADER_START) {
      const fieldsLength = this.#received.readUInt32LE(HEADER_START - 4);
      // With 110 bytes of fields, the header ends at 126 and the body starts at 128. A body of 20
      // bytes then ends the message at 148, and with fewer bytes received, the loop waits for the
      // next chunk.
      const bodyStart = Math.ceil((HEADER_START + fieldsLength) / 8) * 8;
      const end = bodyStart + this.#received.readUInt32LE(4);
      if (this.#received.length < end) return;
      const [message, body] = [
        this.#received.subarray(0, bodyStart),
        this.#received.subarray(bodyStart, end),
      ];
      this.#received = this.#received.subarray(end);
      this.#handle(message, body);
    }
  }

  #handle(header: Buffer, body: Buffer): void {
    const [, type, , , , , list] = new BusReader(header).readAll("yyyyuua(yv)");
    const fields = new Map((list as [number, Variant][]).map(([code, { value }]) => [code, value]));
    // Runs only if somebody waits, since `?.` skips the arguments too. A message without a
    // signature has an empty body.
    const read = () => new BusReader(body).readAll(String(fields.get(FIELDS.signature) ?? ""));
    // A signal has no reply serial, which gives NaN here and so finds no call.
    const call = this.#calls.get(Number(fields.get(FIELDS.replySerial)));
    if (type === METHOD_RETURN) call?.resolve(read());
    if (type === ERROR) call?.reject(new BusError(String(fields.get(FIELDS.error)), String(read()[0] ?? "")));
    if (type === SIGNAL) {
      this.#signals.get(`${fields.get(FIELDS.path)} ${fields.get(FIELDS.member)}`)?.resolve(read());
    }
  }
}

function emptyIfRefused(error: unknown): readonly BusValue[] {
  if (error instanceof BusError) return [];
  throw error;
}

/** Path of the bus's socket. An abstract socket has no file, and its path starts with a zero byte. */
function sessionBusPath(): string {
  const userId = process.getuid?.();
  const address = process.env.DBUS_SESSION_BUS_ADDRESS ?? `unix:path=/run/user/${userId}/bus`;
  // The variable may list several addresses separated by semicolons, and the first match counts.
  // "unix:path=/tmp/a,guid=1" gives "/tmp/a", because a comma ends the value.
  const [, kind, path] = /(?:^|;)unix:(path|abstract)=([^,;]+)/.exec(address) ?? [];
  if (!path) throw new Error("The address of the message bus is missing or not supported.");
  return `${kind === "abstract" ? "\0" : ""}${decodeURIComponent(path)}`;
}

/** The bus checks the user id with the system, so there is no password. */
function logIn(socket: Socket): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(
      () => socket.destroy(new Error("The message bus doesn't answer.")),
      CALL_TIMEOUT_MS,
    );
    socket.once("error", reject);
    socket.once("close", () => {
      clearTimeout(timer);
      reject(new Error("The message bus has refused the connection."));
    });
    socket.once("data", (answer) => {
      clearTimeout(timer);
      // Destroying the socket fires "close", whose handler above rejects the promise.
      if (!answer.toString().startsWith("OK")) return socket.destroy();
      socket.write("BEGIN\r\n");
      resolve();
    });
    // The protocol requires the zero byte first. The user id is sent as the hex codes of its
    // decimal digits, so 1000 becomes "31303030".
    socket.write(`\0AUTH EXTERNAL ${Buffer.from(String(process.getuid?.())).toString("hex")}\r\n`);
  });
}

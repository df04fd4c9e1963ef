import { connect, type Socket } from "node:net";
import path from "node:path";
import type { Rectangle } from "./contract";

const ANSWER_TIMEOUT_MS = 5_000;
const HEADER_BYTES = 8;

// Ids of the first protocol objects. Further objects must be numbered consecutively after these.
const [DISPLAY, REGISTRY, GLOBALS_LISTED] = [1, 2, 3];
const [DISPLAY_SYNC, DISPLAY_GET_REGISTRY, REGISTRY_BIND, MANAGER_GET_OUTPUT] = [0, 1, 0, 1];
/** First protocol version in which outputs have names. */
const BOUND_VERSION = 2;
// Event codes of the registry, and of the object that describes an output.
const [GLOBAL, GLOBAL_REMOVE] = [0, 1];
const [POSITION, SIZE, NAME, DESCRIPTION] = [0, 1, 3, 4];

/** A display of the Wayland desktop, in the desktop's units. */
export interface WaylandOutput {
  readonly bounds: Rectangle;
  /** Name of the computer's output, such as "HDMI-1". */
  readonly name: string;
  readonly description: string;
}

interface DescribedOutput {
  /** Global id of the output in the Wayland registry. */
  readonly global: number;
  x: number;
  y: number;
  width: number;
  height: number;
  name: string;
  description: string;
}

/**
 * Reads the displays from the Wayland desktop. Its X server doesn't know their lasting names: a display that was
 * unplugged returns under another name.
 *
 * The connection stays open, because KDE can take a second to accept one.
 */
export class WaylandOutputs {
  readonly #socket: Socket | null;
  /** By the id of the object that describes the output. */
  readonly #outputs = new Map<number, DescribedOutput>();
  /** Outputs that the desktop listed before the manager object that describes them. */
  #undescribed: readonly number[] = [];
  #manager: number | null = null;
  #lastObject = GLOBALS_LISTED;
  #allDescribed: number | null = null;
  readonly #firstAnswer: Promise<unknown>;
  #answered: (answer?: unknown) => void = () => undefined;

  constructor(environment: NodeJS.ProcessEnv = process.env) {
    const { WAYLAND_DISPLAY: display, XDG_RUNTIME_DIR: folder } = environment;
    this.#firstAnswer = new Promise((resolve) => {
      this.#answered = resolve;
    });
    this.#socket = display && folder ? connect(path.resolve(folder, display)) : null;
    if (this.#socket) this.#start(this.#socket);
    else this.#end();
  }

  /** Returns an empty list if there is no Wayland desktop or it doesn't answer. */
  async list(): Promise<readonly WaylandOutput[]> {
    await this.#firstAnswer;
    return [...this.#outputs.values()].map(({ name, description, x, y, width, height }) => ({
      bounds: { x, y, width, height },
      name,
      description,
    }));
  }

  #start(socket: Socket): void {
    socket.unref();
    socket.on("error", () => undefined);
    socket.once("close", () => this.#end());
    setTimeout(this.#answered, ANSWER_TIMEOUT_MS).unref();
    this.#listen(socket);
    this.#send(DISPLAY, DISPLAY_GET_REGISTRY, REGISTRY);
    this.#send(DISPLAY, DISPLAY_SYNC, GLOBALS_LISTED);
  }

  #end(): void {
    this.#outputs.clear();
    this.#answered();
  }

  #listen(socket: Socket): void {
    let waiting = Buffer.alloc(0);
    socket.on("data", (data) => {
      waiting = Buffer.concat([waiting, data]);
      while (waiting.length >= HEADER_BYTES) {
        const length = waiting.readUInt16LE(6);
        if (length < HEADER_BYTES || waiting.length < length) return;
        this.#receive(
          waiting.readUInt32LE(0),
          waiting.readUInt16LE(4),
          waiting.subarray(HEADER_BYTES, length),
        );
        waiting = waiting.subarray(length);
      }
    });
  }

  #receive(object: number, event: number, body: Buffer): void {
    const output = this.#outputs.get(object);
    if (output) describe(output, event, body);
    else if (object === REGISTRY && event === GLOBAL) this.#add(body.readUInt32LE(0), readText(body, 4));
    else if (object === REGISTRY && event === GLOBAL_REMOVE) this.#remove(body.readUInt32LE(0));
    else if (object === GLOBALS_LISTED) {
      this.#allDescribed = this.#newObject();
      this.#send(DISPLAY, DISPLAY_SYNC, this.#allDescribed);
    } else if (object === this.#allDescribed) this.#answered();
  }

  #add(global: number, kind: string): void {
    if (kind === "wl_output") this.#undescribed = [...this.#undescribed, global];
    if (kind === "zxdg_output_manager_v1") this.#manager = this.#bind(global, kind);
    if (this.#manager === null) return;
    for (const undescribed of this.#undescribed) {
      const output = this.#bind(undescribed, "wl_output");
      const description = this.#newObject();
      this.#send(this.#manager, MANAGER_GET_OUTPUT, description, output);
      const place = { x: 0, y: 0, width: 0, height: 0 };
      this.#outputs.set(description, { global: undescribed, ...place, name: "", description: "" });
    }
    this.#undescribed = [];
  }

  #remove(global: number): void {
    this.#undescribed = this.#undescribed.filter((other) => other !== global);
    for (const [object, output] of this.#outputs) if (output.global === global) this.#outputs.delete(object);
  }

  #bind(global: number, kind: string): number {
    const object = this.#newObject();
    this.#send(REGISTRY, REGISTRY_BIND, global, kind, BOUND_VERSION, object);
    return object;
  }

  #newObject(): number {
    this.#lastObject += 1;
    return this.#lastObject;
  }

  #send(object: number, request: number, ...values: readonly (number | string)[]): void {
    this.#socket?.write(packMessage(object, request, values));
  }
}

function describe(output: DescribedOutput, event: number, body: Buffer): void {
  if (event === POSITION) [output.x, output.y] = [body.readInt32LE(0), body.readInt32LE(4)];
  if (event === SIZE) [output.width, output.height] = [body.readInt32LE(0), body.readInt32LE(4)];
  if (event === NAME) output.name = readText(body, 0);
  if (event === DESCRIPTION) output.description = readText(body, 0);
}

/** Encodes a request. Strings have a length prefix, end with a zero byte, and are padded to 4 bytes. */
function packMessage(object: number, request: number, values: readonly (number | string)[]): Buffer {
  const parts = values.map((value) => {
    const length = typeof value === "string" ? Buffer.byteLength(value) + 1 : value;
    const part = Buffer.alloc(typeof value === "string" ? 4 + Math.ceil(length / 4) * 4 : 4);
    part.writeUInt32LE(length);
    if (typeof value === "string") part.write(value, 4);
    return part;
  });
  const header = Buffer.alloc(HEADER_BYTES);
  header.writeUInt32LE(object);
  header.writeUInt16LE(request, 4);
  header.writeUInt16LE(HEADER_BYTES + parts.reduce((sum, { length }) => sum + length, 0), 6);
  return Buffer.concat([header, ...parts]);
}

function readText(body: Buffer, start: number): string {
  return body.toString("utf8", start + 4, start + 3 + body.readUInt32LE(start));
}

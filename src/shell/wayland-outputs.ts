import { connect, type Socket } from "node:net";
import path from "node:path";
import type { Rectangle } from "./contract";

const ANSWER_TIMEOUT_MS = 5_000;
const HEADER_BYTES = 8;

// The first objects of the conversation. The others get the numbers after these, without a gap.
const [DISPLAY, REGISTRY, LIST_END] = [1, 2, 3];
const [DISPLAY_SYNC, DISPLAY_GET_REGISTRY, REGISTRY_BIND, MANAGER_GET_OUTPUT] = [0, 1, 0, 1];
// Events: of the registry, and of what describes an output.
const GLOBAL = 0;
const [POSITION, SIZE, NAME, DESCRIPTION] = [0, 1, 3, 4];

/** A display as the Wayland desktop knows it, in the desktop's own units. */
export interface WaylandOutput {
  readonly bounds: Rectangle;
  /** Of the computer's output, such as "HDMI-1". */
  readonly name: string;
  readonly description: string;
}

interface Global {
  readonly number: number;
  readonly kind: string;
}

/**
 * The X server of a Wayland desktop numbers the displays as they come: one that was unplugged returns under another
 * name. The desktop itself knows better. Empty where there is no such desktop, or when it does not answer.
 */
export async function readWaylandOutputs(
  environment: NodeJS.ProcessEnv = process.env,
): Promise<readonly WaylandOutput[]> {
  const { WAYLAND_DISPLAY: display, XDG_RUNTIME_DIR: folder } = environment;
  if (!display || !folder) return [];
  const socket = connect(path.resolve(folder, display));
  socket.setTimeout(ANSWER_TIMEOUT_MS, () => socket.destroy(new Error("The desktop does not answer.")));
  try {
    return await askForOutputs(socket);
  } catch {
    return [];
  } finally {
    socket.destroy();
  }
}

function askForOutputs(socket: Socket): Promise<readonly WaylandOutput[]> {
  const globals: Global[] = [];
  const outputs = new Map<number, { x: number; y: number; width: number; height: number; texts: string[] }>();
  const send = (object: number, request: number, ...values: readonly (number | string)[]) =>
    socket.write(packMessage(object, request, values));

  let lastObject = LIST_END;
  let descriptionsEnd = 0;
  const bind = ({ number, kind }: Global) => {
    lastObject += 1;
    send(REGISTRY, REGISTRY_BIND, number, kind, 2, lastObject);
    return lastObject;
  };
  const askForEach = () => {
    const managerGlobal = globals.find(({ kind }) => kind === "zxdg_output_manager_v1");
    const manager = managerGlobal ? bind(managerGlobal) : null;
    for (const global of globals) {
      if (manager === null || global.kind !== "wl_output") continue;
      const output = bind(global);
      lastObject += 1;
      send(manager, MANAGER_GET_OUTPUT, lastObject, output);
      outputs.set(lastObject, { x: 0, y: 0, width: 0, height: 0, texts: [] });
    }
    descriptionsEnd = lastObject + 1;
    send(DISPLAY, DISPLAY_SYNC, descriptionsEnd);
  };

  return new Promise((resolve, reject) => {
    const receive = (object: number, event: number, body: Buffer) => {
      const output = outputs.get(object);
      if (object === REGISTRY && event === GLOBAL) {
        globals.push({ number: body.readUInt32LE(0), kind: readText(body, 4) });
      } else if (object === LIST_END) {
        askForEach();
      } else if (object === descriptionsEnd) {
        resolve(
          [...outputs.values()].map(({ texts: [name = "", description = ""], ...bounds }) => ({
            bounds,
            name,
            description,
          })),
        );
      } else if (output && event === POSITION) {
        [output.x, output.y] = [body.readInt32LE(0), body.readInt32LE(4)];
      } else if (output && event === SIZE) {
        [output.width, output.height] = [body.readInt32LE(0), body.readInt32LE(4)];
      } else if (output && (event === NAME || event === DESCRIPTION)) {
        output.texts[event - NAME] = readText(body, 0);
      }
    };
    let waiting = Buffer.alloc(0);
    socket.on("data", (data) => {
      waiting = Buffer.concat([waiting, data]);
      while (waiting.length >= HEADER_BYTES) {
        const length = waiting.readUInt16LE(6);
        if (length < HEADER_BYTES || waiting.length < length) return;
        receive(waiting.readUInt32LE(0), waiting.readUInt16LE(4), waiting.subarray(HEADER_BYTES, length));
        waiting = waiting.subarray(length);
      }
    });
    socket.once("error", reject);
    socket.once("close", () => reject(new Error("The desktop has ended the conversation.")));
    send(DISPLAY, DISPLAY_GET_REGISTRY, REGISTRY);
    send(DISPLAY, DISPLAY_SYNC, LIST_END);
  });
}

/** Texts carry their length, end with a zero byte, and are filled up to whole words. */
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

import { once } from "node:events";
import { connect } from "node:net";
import { DISPLAY_SIZE } from "./virtual-desktop";

export interface Place {
  readonly x: number;
  readonly y: number;
}

export interface TouchScreen {
  down(finger: number, place: Place): void;
  up(finger: number, place: Place): void;
  close(): void;
}

// Codes of the input driver's protocol.
const CLIENT_VERSION = 0;
const TOUCH_EVENT = 6;
const [TOUCH_BEGIN, TOUCH_END] = [18, 20];
const AXES = 64;
const FARTHEST = 0xffff;

/** Connects to the touch screen of a desktop with one display. The display server only accepts one such connection. */
export async function openTouchScreen(socketPath: string): Promise<TouchScreen> {
  const socket = connect(socketPath);
  await once(socket, "connect");
  const hello = Buffer.alloc(12);
  hello.writeUInt32LE(hello.length, 0);
  hello.writeUInt32LE(CLIENT_VERSION, 4);
  hello.writeUInt16LE(1, 8);
  hello.writeUInt16LE(1, 10);
  socket.write(hello);
  await once(socket, "data");

  const tell = (finger: number, event: number, { x, y }: Place) => {
    const values = 32;
    const message = Buffer.alloc(values + 2 * AXES * 8);
    message.writeUInt32LE(message.length, 0);
    message.writeUInt32LE(TOUCH_EVENT, 4);
    message.writeUInt32LE(finger, 8);
    message.writeUInt32LE(event, 12);
    // Bit mask: only the first two axes have values.
    message.writeUInt8(0b11, 20);
    message.writeDoubleLE((x / DISPLAY_SIZE.width) * FARTHEST, values);
    message.writeDoubleLE((y / DISPLAY_SIZE.height) * FARTHEST, values + 8);
    socket.write(message);
  };
  return {
    down: (finger, place) => tell(finger, TOUCH_BEGIN, place),
    up: (finger, place) => tell(finger, TOUCH_END, place),
    close: () => socket.destroy(),
  };
}

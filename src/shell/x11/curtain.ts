/*
 * Puts a black window on the screen that reports mouse presses, and finds such windows again after
 * their process has died. Each curtain carries its owner's process id as a property, which
 * `findLeftCurtains` compares with the running processes. An id found there can go to the
 * constructor, which adopts that window. A new curtain stays invisible until `raise` or
 * `putBehind` maps it.
 */
import x11, { type WindowGeometry } from "x11";
import type { Curtain } from "../audience-places";
import type { Rectangle } from "../contract";
import { isRunning } from "../is-running";
import { ask, type XServer } from "./x-server";

const [ABOVE, BELOW] = [0, 1];

interface HangingCurtain {
  readonly id: number;
  readonly bounds: Rectangle;
}

/** A plain black window of the main process, which the window manager does not know. */
export class XCurtain implements Curtain {
  readonly #server: XServer;
  readonly #id: number;
  readonly #stopListening: () => void;

  /** Takes over the curtain with this id, or else makes a new one. */
  constructor(server: XServer, onPressed: () => void, id = makeCurtain(server)) {
    this.#server = server;
    this.#id = id;
    // On an adopted curtain this replaces the dead owner's id, so later searches skip it while
    // this process runs.
    server.setNumbers(id, "_LANTERNQUILL_CURTAIN", "CARDINAL", [process.pid]);
    server.client.ChangeWindowAttributes(id, { eventMask: x11.eventMask.ButtonPress });
    this.#stopListening = server.on("event", ({ name, wid }) => {
      if (name === "ButtonPress" && wid === this.#id) onPressed();
    });
  }

  cover(bounds: Rectangle): void {
    const { x, y, width, height } = this.#server.toPixels(bounds);
    this.#server.client.ConfigureWindow(this.#id, { x, y, width, height });
  }

  raise(): void {
    this.#server.client.ConfigureWindow(this.#id, { stackMode: ABOVE });
    this.#server.client.MapWindow(this.#id);
  }

  /**
   * X accepts only a real sibling here, so `frame` must be a child of the root window, as the
   * curtain is. Mapping waits for the reply to the stacking request.
   */
  async putBehind(frame: number): Promise<void> {
    const { client } = this.#server;
    await ask((reply) => client.ConfigureWindow(this.#id, { sibling: frame, stackMode: BELOW }, reply));
    client.MapWindow(this.#id);
  }

  drop(): void {
    this.#stopListening();
    this.#server.client.DestroyWindow(this.#id);
  }
}

function makeCurtain({ client, root }: XServer): number {
  const id = client.AllocID();
  // The window is a single pixel until `cover` sizes it, and the server paints its background
  // without any drawing by this program.
  client.CreateWindow(id, root, 0, 0, 1, 1, 0, 0, 0, 0, { backgroundPixel: 0xff000000, overrideRedirect: 1 });
  return id;
}

/** Those that still hang from programs that were killed. */
export async function findLeftCurtains(server: XServer): Promise<readonly HangingCurtain[]> {
  const { client, root } = server;
  const { children } = await ask<{ readonly children: readonly number[] }>((reply) =>
    client.QueryTree(root, reply),
  );
  const curtains = await Promise.all(
    children.map(async (id): Promise<HangingCurtain | null> => {
      // A window that yields no value, for instance because it has just closed, counts as no
      // curtain.
      const [owner] = await server.numbers(id, "_LANTERNQUILL_CURTAIN").catch(() => []);
      if (owner === undefined || isRunning(owner)) return null;
      const { xPos, yPos, width, height } = await ask<WindowGeometry>((reply) =>
        client.GetGeometry(id, reply),
      );
      // The position is relative to the parent, here the root, so it needs no translation before
      // scaling.
      return { id, bounds: server.fromPixels({ x: xPos, y: yPos, width, height }) };
    }),
  );
  return curtains.filter((curtain) => curtain !== null);
}

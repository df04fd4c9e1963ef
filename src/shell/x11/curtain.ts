import x11 from "x11";
import type { Curtain } from "../audience-places";
import type { Rectangle } from "../contract";
import { ask, type XServer } from "./x-server";

const [ABOVE, BELOW] = [0, 1];

/** A plain black window of the main process, which the window manager does not know. */
export class XCurtain implements Curtain {
  readonly #server: XServer;
  readonly #id: number;
  readonly #stopListening: () => void;

  constructor(server: XServer, onPressed: () => void) {
    this.#server = server;
    this.#id = server.client.AllocID();
    server.client.CreateWindow(this.#id, server.root, 0, 0, 1, 1, 0, 0, 0, 0, {
      backgroundPixel: 0xff000000,
      overrideRedirect: 1,
      eventMask: x11.eventMask.ButtonPress,
    });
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

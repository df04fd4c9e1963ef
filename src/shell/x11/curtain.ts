import x11 from "x11";
import type { Rectangle } from "../contract";
import type { XServer } from "./x-server";

/**
 * A plain black window of the main process, above everything else. It outlives every page and the browser
 * engine. The window manager does not know it.
 */
export class Curtain {
  readonly #server: XServer;
  readonly #id: number;
  readonly #stopListening: () => void;

  constructor(server: XServer, bounds: Rectangle, onPressed: () => void) {
    this.#server = server;
    this.#id = server.client.AllocID();
    const { x, y, width, height } = server.toPixels(bounds);
    server.client.CreateWindow(this.#id, server.root, x, y, width, height, 0, 0, 0, 0, {
      backgroundPixel: 0xff000000,
      overrideRedirect: 1,
      eventMask: x11.eventMask.ButtonPress,
    });
    server.client.MapWindow(this.#id);
    this.raise();
    this.#stopListening = server.on("event", ({ name, wid }) => {
      if (name === "ButtonPress" && wid === this.#id) onPressed();
    });
  }

  raise(): void {
    this.#server.client.ConfigureWindow(this.#id, { stackMode: 0 });
  }

  drop(): void {
    this.#stopListening();
    this.#server.client.DestroyWindow(this.#id);
  }
}

import x11 from "x11";
import type { XServer } from "./x-server";

/** A window manager that hangs must not keep a caption from being shown. */
const TIMEOUT_MS = 200;
const POSITIONS = 1_000;

/** Finds out when the window manager has handled everything that it was asked for. */
export class WindowManagerQueue {
  readonly #server: XServer;
  /** Window that is never shown. */
  readonly #probe: number;
  #position = 0;

  constructor(server: XServer) {
    this.#server = server;
    this.#probe = server.client.AllocID();
    server.client.CreateWindow(this.#probe, server.root, 0, 0, 1, 1, 0, 0, 0, 0, {
      eventMask: x11.eventMask.StructureNotify,
    });
  }

  /**
   * Resolves when the window manager has handled all earlier requests, or after a short time if it doesn't respond.
   * The server lets the window manager decide on a new position of any window, and the requests keep their order.
   */
  async handled(): Promise<void> {
    this.#position = (this.#position % POSITIONS) + 1;
    const x = this.#position;
    await new Promise<void>((resolve) => {
      const stop = this.#server.on("event", (event) => {
        if (event.name === "ConfigureNotify" && event.wid === this.#probe && event.x === x) end();
      });
      const limit = setTimeout(end, TIMEOUT_MS);
      function end() {
        stop();
        clearTimeout(limit);
        resolve();
      }
      this.#server.client.ConfigureWindow(this.#probe, { x });
    });
  }
}

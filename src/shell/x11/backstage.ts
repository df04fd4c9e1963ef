import x11, { type ResourceExtension } from "x11";
import type { Rectangle } from "../contract";
import type { Backstage as PortedBackstage } from "../window-system";
import { ask, type XServer } from "./x-server";

/** Toolkits create hidden helper windows of this size. */
const HELPER_SIZE_PX = 10;

/**
 * An unmapped window that becomes the parent of each new window of the engine. There a page loads and paints
 * normally, but it is invisible, unknown to the window manager, and can't take the keyboard focus.
 */
export class Backstage implements PortedBackstage {
  readonly #server: XServer;
  readonly #resources: ResourceExtension;
  readonly id: number;
  /** Windows that were moved here and aren't mapped by the engine yet. */
  readonly #taken = new Set<number>();
  #engineProcess = 0;
  #awaited: ((window: number) => void) | null = null;

  private constructor(server: XServer, resources: ResourceExtension) {
    this.#server = server;
    this.#resources = resources;
    this.id = server.client.AllocID();
    const { SubstructureNotify, PropertyChange } = x11.eventMask;
    server.client.CreateWindow(this.id, server.root, 0, 0, 8192, 8192, 0, 0, 0, 0, {
      overrideRedirect: 1,
      eventMask: SubstructureNotify,
    });
    server.client.ChangeWindowAttributes(server.root, { eventMask: SubstructureNotify | PropertyChange });
    server.on("event", ({ name, parent, event, wid, width, overrideRedirect }) => {
      if (
        name === "CreateNotify" &&
        parent === server.root &&
        !overrideRedirect &&
        width !== HELPER_SIZE_PX
      ) {
        this.#take(wid).catch(() => undefined);
      }
      // Only for new windows: those that return from a backdrop are mapped here, too.
      if (name === "MapNotify" && event === this.id && this.#taken.delete(wid)) this.#awaited?.(wid);
    });
  }

  static async open(server: XServer): Promise<Backstage> {
    return new Backstage(server, await ask((reply) => server.client.require("res", reply)));
  }

  /** Moves new windows of this process here from now on. */
  watchProcess(processId: number): void {
    this.#engineProcess = processId;
  }

  /** Resolves to the next window that the engine opens. Call it before the engine is asked to open one. */
  nextWindow(): Promise<number> {
    return new Promise((resolve) => {
      this.#awaited = resolve;
    });
  }

  /** Sets the size at which the page paints, and the colour of areas that it hasn't painted yet. */
  prepare(window: number, bounds: Rectangle, backgroundColor: string): void {
    const { width, height } = this.#server.toPixels(bounds);
    const backgroundPixel = 0xff000000 + Number.parseInt(backgroundColor.slice(1), 16);
    this.#server.client.ChangeWindowAttributes(window, { backgroundPixel });
    this.#server.client.ConfigureWindow(window, { width, height });
  }

  async #take(window: number): Promise<void> {
    const mask = this.#resources.ClientIdMask.LocalClientPID;
    const owners = await ask<readonly { readonly value: readonly number[] }[]>((reply) =>
      this.#resources.QueryClientIds([{ client: window, mask }], reply),
    );
    if (owners[0]?.value[0] !== this.#engineProcess) return;
    this.#taken.add(window);
    this.#server.client.ReparentWindow(window, this.id, 0, 0);
  }
}

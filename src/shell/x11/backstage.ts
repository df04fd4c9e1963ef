import x11, { type ResourceExtension } from "x11";
import type { Rectangle } from "../contract";
import type { Backstage as PortedBackstage } from "../window-system";
import { UNMAPPED, withdrawWindow } from "./managed-window";
import { WindowManagerQueue } from "./window-manager-queue";
import { ask, type XServer } from "./x-server";

/** Toolkits create hidden helper windows of this size. */
const HELPER_SIZE_PX = 10;
/** Limits the attempts, because Metacity may crash and leave an outdated list of windows behind. */
const MAX_WITHDRAWALS = 10;

/**
 * An unmapped window that becomes the parent of each new window of the engine. There a page loads and paints
 * normally, but it is invisible, unknown to the window manager, and can't take the keyboard focus.
 */
export class Backstage implements PortedBackstage {
  readonly #server: XServer;
  readonly #resources: ResourceExtension;
  readonly #windowManager: WindowManagerQueue;
  readonly id: number;
  /** New windows that aren't visible yet, and whether each is the engine's. */
  readonly #newWindows = new Map<number, Promise<boolean>>();
  #engineProcess = 0;
  #awaited: ((window: number) => void) | null = null;

  private constructor(server: XServer, resources: ResourceExtension) {
    this.#server = server;
    this.#resources = resources;
    this.#windowManager = new WindowManagerQueue(server);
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
      const isFramed = name === "ReparentNotify" && parent !== this.id && parent !== server.root;
      if (isFramed || (name === "MapNotify" && event === this.id)) {
        this.#receive(wid, isFramed).catch(() => undefined);
      }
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
    const isEngines = this.#isEngines(window);
    this.#newWindows.set(window, isEngines);
    if (await isEngines) this.#server.client.ReparentWindow(window, this.id, 0, 0);
    else this.#newWindows.delete(window);
  }

  async #isEngines(window: number): Promise<boolean> {
    const mask = this.#resources.ClientIdMask.LocalClientPID;
    const owners = await ask<readonly { readonly value: readonly number[] }[]>((reply) =>
      this.#resources.QueryClientIds([{ client: window, mask }], reply),
    ).catch(() => []);
    return owners[0]?.value[0] === this.#engineProcess;
  }

  /** Reports a new window of the engine once it is mapped here and the window manager doesn't manage it. */
  async #receive(window: number, isFramed: boolean): Promise<void> {
    const isEngines = this.#newWindows.get(window);
    // Windows that return from a backdrop are mapped here, too.
    if (!isEngines) return;
    this.#newWindows.delete(window);
    if (!(await isEngines)) return;
    if (isFramed || (await this.#isManaged(window))) await this.#takeBack(window);
    this.#awaited?.(window);
  }

  /**
   * Takes a window back from the window manager. On a busy computer, the engine may have asked the window manager to
   * show the window before it was moved here. Then it is in a frame, or at least in the window manager's list.
   */
  async #takeBack(window: number): Promise<void> {
    const { client } = this.#server;
    for (let count = 0; count < MAX_WITHDRAWALS; count++) {
      withdrawWindow(this.#server, window);
      await this.#windowManager.handled();
      client.ReparentWindow(window, this.id, 0, 0);
      // KDE doesn't always delete this property when a window leaves its frame.
      client.DeleteProperty(window, this.#server.atoms.WM_STATE);
      client.MapWindow(window);
      await this.#windowManager.handled();
      if (!(await this.#isManaged(window))) return;
    }
  }

  async #isManaged(window: number): Promise<boolean> {
    const { client, root } = this.#server;
    const [{ parent }, { mapState }, managed] = await Promise.all([
      ask<{ readonly parent: number }>((reply) => client.QueryTree(window, reply)),
      ask<{ readonly mapState: number }>((reply) => client.GetWindowAttributes(window, reply)),
      this.#server.numbers(root, "_NET_CLIENT_LIST"),
    ]);
    return parent !== this.id || mapState === UNMAPPED || managed.includes(window);
  }
}

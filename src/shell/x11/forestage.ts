import type { WindowGeometry } from "x11";
import type { Rectangle } from "../contract";
import { isAway, isCovered, unmanagedWindowsOver } from "./cover";
import { ask, type XServer } from "./x-server";

const LOOK_AFTER_MS = 5;
/** By then the page has painted on its stage, too. */
const LEAVE_AFTER_MS = 100;
/** The time that the desktop has to put a stage in its place. */
const PLACING_MS = 60;

const ABOVE = 0;

interface ForestageOptions {
  /** Puts the page where it belongs now, and is done when it is there. */
  readonly movePage: () => Promise<unknown>;
  /** The engine's window, if there is one. */
  readonly page: () => number | null;
}

/**
 * A black window in front of everything that the window manager can't move or hide. It exists only while the audience
 * can't see the stage in its place, and holds the page meanwhile. It can't have the keyboard. It goes with a killed
 * program, because the user couldn't close it.
 */
export class Forestage {
  readonly #server: XServer;
  readonly #stage: number;
  readonly #options: ForestageOptions;
  readonly #stopListening: () => void;
  #id: number | null = null;
  /** What the audience has to see of the stage, in pixels; null while the stage needs no protection. */
  #area: Rectangle | null = null;
  #isAwaySince: number | null = null;
  /** Got in front of these once. A screen lock that insists keeps its place. */
  readonly #overtaken = new Set<number>();
  #timer: NodeJS.Timeout | null = null;

  constructor(server: XServer, stage: number, options: ForestageOptions) {
    this.#server = server;
    this.#stage = stage;
    this.#options = options;
    // Windows that come, move or get in front of others.
    this.#stopListening = server.on("event", ({ wid, event }) => {
      if (wid === server.root || event === server.root) this.#lookSoon();
    });
  }

  get id(): number | null {
    return this.#id;
  }

  protect(area: Rectangle | null): void {
    this.#area = area;
    if (this.#id !== null && area) this.#server.client.ConfigureWindow(this.#id, area);
    if (area) this.#lookSoon();
    else this.#leave().catch(() => undefined);
  }

  end(): void {
    this.#stopListening();
    this.protect(null);
  }

  #lookSoon(): void {
    if (!this.#area) return;
    this.#timer ??= setTimeout(() => {
      this.#timer = null;
      this.#look().catch(() => undefined);
    }, LOOK_AFTER_MS);
  }

  async #look(): Promise<void> {
    const area = this.#area;
    if (!area) return this.#leave();
    const page = this.#options.page();
    const unmanaged = await unmanagedWindowsOver(this.#server, { stage: this.#stage, page, area });
    const isNeeded =
      unmanaged.length > 0 ||
      (await isCovered(this.#server, this.#stage, area)) ||
      (await this.#isAwayTooLong(area));
    if (!isNeeded) return this.#leave();
    if (this.#id === null && this.#area) await this.#enter(this.#area);
    else if (this.#id !== null && unmanaged.some((window) => !this.#overtaken.has(window))) {
      this.#server.client.ConfigureWindow(this.#id, { stackMode: ABOVE });
    }
    for (const window of unmanaged) this.#overtaken.add(window);
  }

  async #isAwayTooLong(area: Rectangle): Promise<boolean> {
    if (!(await isAway(this.#server, this.#stage, area))) {
      this.#isAwaySince = null;
      return false;
    }
    if (this.#id !== null) return true;
    this.#isAwaySince ??= performance.now();
    const remainingMs = this.#isAwaySince + PLACING_MS - performance.now();
    if (remainingMs > 0) setTimeout(() => this.#lookSoon(), remainingMs).unref();
    return remainingMs <= 0;
  }

  async #enter({ x, y, width, height }: Rectangle): Promise<void> {
    const { client, root } = this.#server;
    const id = client.AllocID();
    this.#id = id;
    const black = { backgroundPixel: 0xff000000, overrideRedirect: 1 };
    client.CreateWindow(id, root, x, y, width, height, 0, 0, 0, 0, black);
    client.MapWindow(id);
    // The page's requests take another way, and must find the window.
    await ask((reply) => client.GetGeometry(id, reply));
    if (this.#id === id) await this.#options.movePage();
  }

  async #leave(): Promise<void> {
    const id = this.#id;
    if (id === null) return;
    this.#id = null;
    if (this.#area && this.#options.page() !== null) await this.#keepPicture(id).catch(() => undefined);
    // The window would take the page with it.
    await this.#options.movePage().catch(() => undefined);
    setTimeout(() => this.#server.client.DestroyWindow(id), LEAVE_AFTER_MS);
  }

  /** The page is blank until it has painted in its new place. Meanwhile the window shows a copy of its last picture. */
  async #keepPicture(id: number): Promise<void> {
    const { client } = this.#server;
    const { width, height, depth } = await ask<WindowGeometry>((reply) => client.GetGeometry(id, reply));
    const [picture, graphicsContext] = [client.AllocID(), client.AllocID()];
    client.CreatePixmap(picture, id, depth, width, height);
    // Black first: what another window hides can't be copied. The copy takes in the windows inside.
    client.CreateGC(graphicsContext, id, { subwindowMode: 1, graphicsExposures: 0 });
    client.PolyFillRectangle(picture, graphicsContext, [0, 0, width, height]);
    client.CopyArea(id, picture, graphicsContext, 0, 0, 0, 0, width, height);
    client.ChangeWindowAttributes(id, { backgroundPixmap: picture });
    client.FreeGC(graphicsContext);
    client.FreePixmap(picture);
    // The page leaves by another connection, and must find all this done.
    await ask((reply) => client.GetGeometry(id, reply));
  }
}

import type { WindowGeometry } from "x11";
import type { Displays, Rectangle } from "../contract";
import { isAway, isCovered, unmanagedWindowsOver } from "./cover";
import { ask, type XServer } from "./x-server";

const CHECK_AFTER_MS = 5;
/** Time for the page to paint in its new place. */
const LEAVE_AFTER_MS = 100;
/** Time for the desktop to put a backdrop in its place. */
const PLACING_MS = 60;

const ABOVE = 0;

interface OverlayOptions {
  /** Moves the page into the window that should hold it now. Resolves when it is there. */
  readonly movePage: () => Promise<unknown>;
  /** Id of the engine's window, or null. */
  readonly page: () => number | null;
  readonly displays: Displays;
}

/**
 * A black window in front of everything, which the window manager can't move or hide. It only exists while the audience
 * can't see the backdrop in its place, and holds the page during that time. It can't have the keyboard focus. It closes
 * when the program is killed, because the user couldn't close it.
 */
export class Overlay {
  readonly #server: XServer;
  readonly #backdrop: number;
  readonly #options: OverlayOptions;
  readonly #stopListening: () => void;
  #id: number | null = null;
  /** Id of a transparent window of one pixel behind this one, for `showPicture`. Both open and close together. */
  #pixel = 0;
  /** Area of the backdrop that the audience must see, in pixels. Null while the backdrop needs no protection. */
  #area: Rectangle | null = null;
  #isAwaySince: number | null = null;
  /**
   * Windows that were covered already. If one returns to the front, as a screen lock does, it stays there. A window that
   * is closed and reopened counts as new.
   */
  readonly #overtaken = new Set<number>();
  #timer: NodeJS.Timeout | null = null;

  constructor(server: XServer, backdrop: number, options: OverlayOptions) {
    this.#server = server;
    this.#backdrop = backdrop;
    this.#options = options;
    // A window has opened, moved or changed its stacking order.
    this.#stopListening = server.on("event", ({ name, wid, event }) => {
      // Many programs reopen the same window for their next notification.
      if (name === "MapNotify") this.#overtaken.delete(wid);
      if (wid === server.root || event === server.root) this.#checkSoon();
    });
  }

  get id(): number | null {
    return this.#id;
  }

  protect(area: Rectangle | null): void {
    this.#area = area;
    if (this.#id !== null && area) this.#server.client.ConfigureWindow(this.#id, area);
    if (area) this.#checkSoon();
    else this.#leave().catch(() => undefined);
  }

  /**
   * Makes KDE show the latest picture of the page. KDE only reads it while redrawing the display that was active when this
   * window opened. Nobody reports which one that was, so the pixel moves over all displays, which redraws them.
   */
  showPicture(): void {
    if (this.#id === null || !this.#area) return;
    const displays = this.#options.displays.list().map(({ bounds }) => this.#server.toPixels(bounds));
    for (const { x, y, width, height } of [...displays, this.#area]) {
      // Avoids the middle, because the mouse pointer is there at first. The pixel would take it from the console.
      const place = { x: x + Math.round(width / 3), y: y + Math.round(height / 3) };
      this.#server.client.ConfigureWindow(this.#pixel, place);
    }
  }

  end(): void {
    this.#stopListening();
    this.protect(null);
  }

  #checkSoon(): void {
    if (!this.#area) return;
    this.#timer ??= setTimeout(() => {
      this.#timer = null;
      this.#check().catch(() => undefined);
    }, CHECK_AFTER_MS);
  }

  async #check(): Promise<void> {
    const area = this.#area;
    if (!area) return this.#leave();
    const page = this.#options.page();
    // Asked at the same time, because the audience may be seeing the desktop.
    const [unmanaged, isBackdropCovered] = await Promise.all([
      unmanagedWindowsOver(this.#server, { backdrop: this.#backdrop, page, area }),
      isCovered(this.#server, this.#backdrop, area),
    ]);
    const isNeeded = unmanaged.length > 0 || isBackdropCovered || (await this.#isAwayTooLong(area));
    if (!isNeeded) return this.#leave();
    // Only the frontmost window counts. Covering a notification behind a screen lock would also cover the lock.
    const isNewInFront = unmanaged.slice(-1).some((window) => !this.#overtaken.has(window));
    for (const window of unmanaged) this.#overtaken.add(window);
    if (this.#id === null && this.#area) await this.#enter(this.#area);
    else if (this.#id !== null && isNewInFront) {
      this.#server.client.ConfigureWindow(this.#id, { stackMode: ABOVE });
    }
  }

  async #isAwayTooLong(area: Rectangle): Promise<boolean> {
    if (!(await isAway(this.#server, this.#backdrop, area))) {
      this.#isAwaySince = null;
      return false;
    }
    if (this.#id !== null) return true;
    this.#isAwaySince ??= performance.now();
    const remainingMs = this.#isAwaySince + PLACING_MS - performance.now();
    if (remainingMs > 0) setTimeout(() => this.#checkSoon(), remainingMs).unref();
    return remainingMs <= 0;
  }

  async #enter({ x, y, width, height }: Rectangle): Promise<void> {
    const { client, root } = this.#server;
    const id = client.AllocID();
    this.#id = id;
    const black = { backgroundPixel: 0xff000000, overrideRedirect: 1 };
    this.#pixel = client.AllocID();
    client.CreateWindow(this.#pixel, root, x, y, 1, 1, 0, 0, 0, 0, black);
    this.#server.setNumbers(this.#pixel, "_NET_WM_WINDOW_OPACITY", "CARDINAL", [0]);
    client.MapWindow(this.#pixel);
    client.CreateWindow(id, root, x, y, width, height, 0, 0, 0, 0, black);
    this.#server.keepComposited(id);
    client.MapWindow(id);
    // Another connection to the X server moves the page into this window, so wait until the server has created it.
    await ask((reply) => client.GetGeometry(id, reply));
    if (this.#id === id) await this.#options.movePage();
  }

  async #leave(): Promise<void> {
    const id = this.#id;
    if (id === null) return;
    this.#id = null;
    this.#server.client.DestroyWindow(this.#pixel);
    if (this.#area && this.#options.page() !== null) await this.#keepPicture(id).catch(() => undefined);
    // Destroying the window would destroy the page in it, so the page moves out first.
    await this.#options.movePage().catch(() => undefined);
    setTimeout(() => this.#server.client.DestroyWindow(id), LEAVE_AFTER_MS);
  }

  /** Shows a copy of the page's last picture, because the page is blank until it has painted in its new place. */
  async #keepPicture(id: number): Promise<void> {
    const { client } = this.#server;
    const { width, height, depth } = await ask<WindowGeometry>((reply) => client.GetGeometry(id, reply));
    const [picture, graphicsContext] = [client.AllocID(), client.AllocID()];
    client.CreatePixmap(picture, id, depth, width, height);
    // `subwindowMode` also copies the windows inside this one. Parts hidden by other windows can't be copied and stay
    // black.
    client.CreateGC(graphicsContext, id, { subwindowMode: 1, graphicsExposures: 0 });
    client.PolyFillRectangle(picture, graphicsContext, [0, 0, width, height]);
    client.CopyArea(id, picture, graphicsContext, 0, 0, 0, 0, width, height);
    client.ChangeWindowAttributes(id, { backgroundPixmap: picture });
    client.FreeGC(graphicsContext);
    client.FreePixmap(picture);
    // Another connection to the X server moves the page, so wait until the server has done all this.
    await ask((reply) => client.GetGeometry(id, reply));
  }
}

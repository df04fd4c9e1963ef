import type { Rectangle } from "../contract";
import { isCovered } from "./cover";
import { ask, type XServer } from "./x-server";

const LOOK_AFTER_MS = 5;
const LEAVE_AFTER_MS = 50;

/**
 * A black window in front of everything, out of the window manager's reach. It is there only while the bare desktop
 * or another program's window lies over a stage, and the page stands here meanwhile. It can have no keyboard, and
 * goes with a killed program, since nobody could close it.
 */
export class Forestage {
  readonly #server: XServer;
  readonly #stage: number;
  readonly #movePage: () => Promise<unknown>;
  readonly #stopListening: () => void;
  #id: number | null = null;
  /** In pixels; null while the stage needs no help. */
  #area: Rectangle | null = null;
  #timer: NodeJS.Timeout | null = null;

  /** `movePage` puts the page where it belongs now, and is done when it is there. */
  constructor(server: XServer, stage: number, movePage: () => Promise<unknown>) {
    this.#server = server;
    this.#stage = stage;
    this.#movePage = movePage;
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
    const isNeeded = this.#area && (await isCovered(this.#server, this.#stage, this.#area));
    if (!isNeeded) await this.#leave();
    else if (this.#id === null && this.#area) await this.#enter(this.#area);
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
    if (this.#id === id) await this.#movePage();
  }

  async #leave(): Promise<void> {
    const id = this.#id;
    if (id === null) return;
    this.#id = null;
    // The window would take the page with it. A moment later the page has painted on its stage, too.
    await this.#movePage().catch(() => undefined);
    setTimeout(() => this.#server.client.DestroyWindow(id), LEAVE_AFTER_MS);
  }
}

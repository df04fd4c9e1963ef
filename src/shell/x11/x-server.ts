import x11, { type Reply, type XClient, type XEvent } from "x11";
import type { Rectangle } from "../contract";
import { TypedEmitter } from "../typed-emitter";
import { DesktopScale } from "./desktop-scale";

const ATOM_NAMES = [
  "CARDINAL",
  "UTF8_STRING",
  "RESOURCE_MANAGER",
  "EDID",
  "WM_CHANGE_STATE",
  "WM_NAME",
  "WM_NORMAL_HINTS",
  "WM_SIZE_HINTS",
  "WM_STATE",
  "WM_TRANSIENT_FOR",
  "WINDOW",
  "ATOM",
  "STRING",
  "WM_CLASS",
  "WM_DELETE_WINDOW",
  "WM_HINTS",
  "WM_PROTOCOLS",
  "_LANTERNQUILL_STAGE",
  "_GTK_WORKAREAS_D0",
  "_MOTIF_WM_HINTS",
  "_NET_ACTIVE_WINDOW",
  "_NET_CLIENT_LIST",
  "_NET_CLIENT_LIST_STACKING",
  "_NET_SHOWING_DESKTOP",
  "_NET_SUPPORTED",
  "_NET_SUPPORTING_WM_CHECK",
  "_NET_WM_BYPASS_COMPOSITOR",
  "_NET_WM_CM_S0",
  "_NET_WM_DESKTOP",
  "_NET_WM_NAME",
  "_NET_WM_PID",
  "_NET_WM_STATE",
  "_NET_WM_STATE_ABOVE",
  "_NET_WM_STATE_FULLSCREEN",
  "_NET_WM_STATE_MAXIMIZED_HORZ",
  "_NET_WM_STATE_MAXIMIZED_VERT",
  "_NET_WM_STATE_SKIP_PAGER",
  "_NET_WM_STATE_STICKY",
  "_NET_WM_STRUT_PARTIAL",
  "_NET_WM_USER_TIME",
  "_NET_WM_WINDOW_OPACITY",
  "_NET_WM_WINDOW_OPACITY_LOCKED",
  "_XWAYLAND_ALLOW_COMMITS",
] as const;

export type AtomName = (typeof ATOM_NAMES)[number];

export interface XServerEvents {
  readonly event: XEvent;
  /** The session has ended or the X server has died. */
  readonly ended: undefined;
}

/** Connection to the X server. The server uses pixels, and everything else here the desktop's units. */
export class XServer extends TypedEmitter<XServerEvents> {
  #hasEnded = false;
  /** Connections opened by `connectAgain`. */
  readonly #others = new Set<XServer>();

  private constructor(
    readonly client: XClient,
    readonly root: number,
    readonly atoms: Readonly<Record<AtomName, number>>,
    readonly scale: DesktopScale,
  ) {
    super();
    client.on("event", (event) => this.emit("event", event));
    // "close" is also emitted when the server crashes and resets the connection, "end" isn't.
    client.stream.on("close", () => {
      this.#hasEnded = true;
      this.emit("ended", undefined);
    });
  }

  get hasEnded(): boolean {
    return this.#hasEnded;
  }

  static async connect(): Promise<XServer> {
    if (!process.env.DISPLAY) throw new Error("There is no display: the variable DISPLAY is not set.");
    const { client, root } = await openConnection().catch((cause: unknown) => {
      throw new Error(`No display server answers at ${process.env.DISPLAY}.`, { cause });
    });
    return unlessEnded(client, XServer.#create(client, root));
  }

  static async #create(client: XClient, root: number): Promise<XServer> {
    const numbers = await Promise.all(
      ATOM_NAMES.map((name) => ask<number>((reply) => client.InternAtom(false, name, reply))),
    );
    const entries = ATOM_NAMES.map((name, index) => [name, numbers[index] ?? 0]);
    const atoms: Readonly<Record<AtomName, number>> = Object.fromEntries(entries);
    const readResources = async () => (await readProperty(client, root, atoms.RESOURCE_MANAGER)).toString();
    const scale = new DesktopScale(await readResources());
    const server = new XServer(client, root, atoms, scale);
    server.on("event", ({ wid, atom }) => {
      if (wid !== root || atom !== atoms.RESOURCE_MANAGER) return;
      readResources().then(
        (resources) => scale.update(resources),
        () => undefined,
      );
    });
    return server;
  }

  /** Opens another connection, because the server decides for each connection whether its windows outlive it. */
  async connectAgain(): Promise<XServer> {
    const { client } = await openConnection();
    const other = new XServer(client, this.root, this.atoms, this.scale);
    this.#others.add(other);
    other.on("ended", () => this.#others.delete(other));
    return other;
  }

  /** Resolves when the server has handled all earlier requests, including those of the connections opened from here. */
  async settled(): Promise<void> {
    if (this.#hasEnded) return;
    const answers = [this, ...this.#others].map(({ client }) =>
      unlessEnded(
        client,
        ask((reply) => client.GetInputFocus(reply)),
      ),
    );
    await Promise.allSettled(answers);
  }

  /** Waits for the server to read the last requests. If the program ended first, the server would ignore them. */
  close(): void {
    void this.settled().then(() => this.client.terminate());
  }

  async numbers(window: number, property: AtomName): Promise<readonly number[]> {
    const data = await readProperty(this.client, window, this.atoms[property]);
    return Array.from({ length: Math.floor(data.length / 4) }, (_, index) => data.readUInt32LE(index * 4));
  }

  setNumbers(window: number, property: AtomName, type: AtomName, values: readonly number[]): void {
    this.client.ChangeProperty(0, window, this.atoms[property], this.atoms[type], 32, values);
  }

  /**
   * Makes the compositor draw this window even if it fills a display. Mutter would leave it to the X server, and show a
   * wrong picture when the window moves to another display. Also keeps the window opaque: some compositors make windows
   * without the keyboard focus translucent, and the audience would see the wallpaper behind the caption.
   */
  keepComposited(window: number): void {
    this.setNumbers(window, "_NET_WM_BYPASS_COMPOSITOR", "CARDINAL", [2]);
    this.setNumbers(window, "_NET_WM_WINDOW_OPACITY", "CARDINAL", [0xffffffff]);
    // Without this, Xfwm4 ignores the opacity above while the window doesn't have the focus.
    this.setNumbers(window, "_NET_WM_WINDOW_OPACITY_LOCKED", "CARDINAL", [1]);
  }

  setText(window: number, property: AtomName, text: string): void {
    this.client.ChangeProperty(0, window, this.atoms[property], this.atoms.UTF8_STRING, 8, Buffer.from(text));
  }

  /** Sets a Latin-1 property, for properties that are older than UTF-8. */
  setPlainText(window: number, property: AtomName, text: string): void {
    this.client.ChangeProperty(0, window, this.atoms[property], this.atoms.STRING, 8, Buffer.from(text));
  }

  async text(window: number, property: AtomName): Promise<string> {
    return (await readProperty(this.client, window, this.atoms[property])).toString();
  }

  /** Sends a request to the window manager, which receives it through the root window. */
  askWindowManager(window: number, message: AtomName, data: readonly number[]): void {
    this.client.SendClientMessage(this.root, window, this.atoms[message], 32, data);
  }

  /** Sets whether the windows of this connection stay when the process is killed. */
  setOutliving(isOutliving: boolean): void {
    this.client.SetCloseDownMode(isOutliving ? 2 : 0);
  }

  toPixels(area: Rectangle): Rectangle {
    return this.scale.toPixels(area);
  }

  fromPixels(area: Rectangle): Rectangle {
    return this.scale.fromPixels(area);
  }
}

/** Rejects if the connection ends before the work is done. Requests in progress would never be answered. */
export function unlessEnded<Result>({ stream }: XClient, work: Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    stream.on("close", () => reject(new Error(`The display server at ${process.env.DISPLAY} has ended.`)));
    work.then(resolve, reject);
  });
}

/** Turns a request with a callback into a promise. */
export function ask<Result>(request: (reply: Reply<Result>) => void): Promise<Result> {
  return new Promise((resolve, reject) => {
    request((error, result) => {
      if (error) reject(error);
      else resolve(result);
      return true;
    });
  });
}

async function openConnection(): Promise<{ readonly client: XClient; readonly root: number }> {
  const { client, screen } = await ask<Parameters<Parameters<typeof x11.createClient>[0]>[1]>((reply) =>
    x11.createClient(reply),
  );
  // Requests fail for a window that has just closed. The event about that will follow.
  client.on("error", () => undefined);
  const root = screen[0]?.root;
  if (root === undefined) throw new Error("The X server has no screen.");
  return { client, root };
}

async function readProperty(client: XClient, window: number, property: number): Promise<Buffer> {
  const { data } = await ask<{ readonly data: Buffer }>((reply) =>
    client.GetProperty(0, window, property, 0, 0, 65_536, reply),
  );
  return data;
}

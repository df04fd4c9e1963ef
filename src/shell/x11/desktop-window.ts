import x11 from "x11";
import type { Rectangle, Size } from "../contract";
import { NoticeBoard } from "../notice-board";
import { ask, type XServer } from "./x-server";

export interface DesktopWindowState {
  /** The page's area, without the frame. */
  readonly bounds: Rectangle;
  readonly isFullScreen: boolean;
  readonly isMinimized: boolean;
}

interface DesktopWindowNotices {
  readonly changed: DesktopWindowState;
  readonly focused: undefined;
  readonly blurred: undefined;
}

export interface SizeRules {
  readonly minimum?: Size;
  /** Width over height. */
  readonly aspectRatio?: number;
}

// Values of WM_STATE. A window that the window manager does not know yet has none.
const [NORMAL, ICONIC] = [1, 3];
const [STATE_REMOVE, STATE_ADD, STATE_TOGGLE] = [0, 1, 2];
const FROM_APPLICATION = 1;

// Why the focus moves: for good, or while the window manager holds the keyboard for one of its own keys.
const LASTING_FOCUS_MODES = [0, 3];
// Where it moves: to or from something inside of the window, or only with the pointer.
const FOCUS_WITHIN = [2, 5];

// Fields of the size hints that are set, and the gravity that places the page's area, not the frame.
const [US_POSITION, P_MINIMUM_SIZE, P_ASPECT, P_GRAVITY] = [1, 16, 128, 512];
const STATIC_GRAVITY = 10;
/** Ratios travel as two whole numbers. */
const RATIO_PRECISION = 100_000;
/** Sizes are whole pixels, so no window has the exact ratio. */
const RATIO_TOLERANCE = 0.002;

/** One of the engine's windows as the window manager sees it. It waits backstage until it is shown. */
export class DesktopWindow extends NoticeBoard<DesktopWindowNotices> {
  readonly #server: XServer;
  readonly #id: number;
  readonly #stopListening: () => void;
  #title: string;
  #isShown = false;
  #isReading = false;
  #isStale = false;
  #place: Rectangle;
  #isFullScreenAsked = false;

  constructor(
    server: XServer,
    id: number,
    options: {
      readonly title: string;
      readonly bounds: Rectangle;
      readonly backgroundColor: string;
      readonly hasFrame: boolean;
    },
  ) {
    super();
    this.#server = server;
    this.#id = id;
    this.#title = options.title;
    this.#place = options.bounds;
    const { StructureNotify, PropertyChange, FocusChange } = x11.eventMask;
    server.client.ChangeWindowAttributes(id, {
      eventMask: StructureNotify | PropertyChange | FocusChange,
      // Seen wherever the page has not painted yet, such as at the moment of showing.
      backgroundPixel: 0xff000000 + Number.parseInt(options.backgroundColor.slice(1), 16),
    });
    if (!options.hasFrame) server.setNumbers(id, "_MOTIF_WM_HINTS", "_MOTIF_WM_HINTS", [2, 0, 0, 0, 0]);
    this.#writeTitle();
    this.setBounds(options.bounds);
    this.#stopListening = server.on("event", ({ name, wid, atom, mode = 0, detail = 0 }) => {
      if (wid !== id) return;
      if (LASTING_FOCUS_MODES.includes(mode) && !FOCUS_WITHIN.includes(detail)) {
        if (name === "FocusIn") this.tell("focused", undefined);
        if (name === "FocusOut") this.tell("blurred", undefined);
      }
      if (name === "ConfigureNotify") this.#read();
      if (name !== "PropertyNotify") return;
      const { WM_STATE, _NET_WM_STATE, _NET_WM_NAME } = server.atoms;
      if (atom === WM_STATE || atom === _NET_WM_STATE) this.#read();
      // The engine writes the title of each page that loads.
      if (atom === _NET_WM_NAME) this.#keepTitle().catch(() => undefined);
    });
  }

  setTitle(title: string): void {
    this.#title = title;
    this.#writeTitle();
  }

  setBounds(bounds: Rectangle): void {
    this.#place = bounds;
    const { x, y, width, height } = this.#server.toPixels(bounds);
    this.#server.client.ConfigureWindow(
      this.#id,
      this.#isShown ? { x, y, width, height } : { width, height },
    );
  }

  /** The window manager holds the user to them while he resizes the window. */
  setSizeRules({ minimum, aspectRatio }: SizeRules): void {
    const hints = Array<number>(18).fill(0);
    hints[0] = US_POSITION | P_GRAVITY;
    hints[17] = STATIC_GRAVITY;
    if (minimum) {
      hints[0] |= P_MINIMUM_SIZE;
      hints[5] = Math.round(minimum.width * this.#server.scale);
      hints[6] = Math.round(minimum.height * this.#server.scale);
    }
    if (aspectRatio) {
      hints[0] |= P_ASPECT;
      const [narrowest, widest] = [1 - RATIO_TOLERANCE, 1 + RATIO_TOLERANCE].map((factor) =>
        Math.round(aspectRatio * factor * RATIO_PRECISION),
      );
      hints.splice(11, 4, narrowest ?? 0, RATIO_PRECISION, widest ?? 0, RATIO_PRECISION);
    }
    this.#server.setNumbers(this.#id, "WM_NORMAL_HINTS", "WM_SIZE_HINTS", hints);
  }

  /** Asked of the window manager: the engine's own full screen shows a message to the audience. */
  setFullScreen(isFullScreen: boolean): void {
    this.#isFullScreenAsked = isFullScreen;
    if (!this.#isShown) {
      this.#presetFullScreen();
      return;
    }
    const action = isFullScreen ? STATE_ADD : STATE_REMOVE;
    const message = [action, this.#server.atoms._NET_WM_STATE_FULLSCREEN, 0, FROM_APPLICATION, 0];
    this.#server.askWindowManager(this.#id, "_NET_WM_STATE", message);
  }

  /** From backstage to its place on the desktop. */
  show({ takesFocus }: { readonly takesFocus: boolean }): void {
    if (this.#isShown) return;
    this.#isShown = true;
    const { client, root } = this.#server;
    // Time 0 tells the window manager that no key or click asked for this window.
    if (!takesFocus) this.#server.setNumbers(this.#id, "_NET_WM_USER_TIME", "CARDINAL", [0]);
    const { x, y } = this.#server.toPixels(this.#place);
    client.UnmapWindow(this.#id);
    client.ReparentWindow(this.#id, root, x, y);
    this.setBounds(this.#place);
    this.#presetFullScreen();
    client.MapWindow(this.#id);
    this.#read();
  }

  /** Brings the window forward, out of the task bar too, and gives it the keyboard. */
  activate(): void {
    this.#server.askWindowManager(this.#id, "_NET_ACTIVE_WINDOW", [FROM_APPLICATION, 0, 0, 0, 0]);
  }

  minimize(): void {
    this.#server.askWindowManager(this.#id, "WM_CHANGE_STATE", [ICONIC, 0, 0, 0, 0]);
  }

  toggleMaximized(): void {
    const { _NET_WM_STATE_MAXIMIZED_HORZ: wide, _NET_WM_STATE_MAXIMIZED_VERT: high } = this.#server.atoms;
    this.#server.askWindowManager(this.#id, "_NET_WM_STATE", [STATE_TOGGLE, wide, high, FROM_APPLICATION, 0]);
  }

  /** Keeps a dialog of another program above this window. */
  carry(dialog: number): void {
    this.#server.setNumbers(dialog, "WM_TRANSIENT_FOR", "WINDOW", [this.#id]);
  }

  /** The window that the window manager has put around this one; itself when there is none. */
  async frame(): Promise<number> {
    const { client, root } = this.#server;
    for (let window = this.#id; ; ) {
      const { parent } = await ask<{ readonly parent: number }>((reply) => client.QueryTree(window, reply));
      if (parent === root || parent === 0) return window;
      window = parent;
    }
  }

  /** At once off the desktop, whatever its page does. */
  withdraw(): void {
    this.#stopListening();
    if (!this.#isShown) return;
    this.#isShown = false;
    const { client, root } = this.#server;
    client.UnmapWindow(this.#id);
    // So that the window manager forgets it even if it was minimised.
    const eventMask = x11.eventMask.SubstructureNotify | 0x100000;
    client.SendEvent(root, 0, eventMask, {
      name: "UnmapNotify",
      event: root,
      wid: this.#id,
      fromConfigure: 0,
    });
  }

  #presetFullScreen(): void {
    const states = this.#isFullScreenAsked ? [this.#server.atoms._NET_WM_STATE_FULLSCREEN] : [];
    this.#server.setNumbers(this.#id, "_NET_WM_STATE", "ATOM", states);
  }

  #writeTitle(): void {
    this.#server.setText(this.#id, "_NET_WM_NAME", this.#title);
    this.#server.setText(this.#id, "WM_NAME", this.#title);
  }

  async #keepTitle(): Promise<void> {
    if ((await this.#server.text(this.#id, "_NET_WM_NAME")) !== this.#title) this.#writeTitle();
  }

  /** One reading at a time; what changes meanwhile leads to one more. */
  #read(): void {
    this.#isStale = true;
    if (this.#isReading) return;
    this.#isReading = true;
    const readUntilFresh = async () => {
      while (this.#isStale && this.#isShown) {
        this.#isStale = false;
        const state = await this.#readState();
        if (state && !this.#isStale && this.#isShown) this.tell("changed", state);
      }
    };
    readUntilFresh()
      .catch(() => undefined)
      .finally(() => {
        this.#isReading = false;
      });
  }

  async #readState(): Promise<DesktopWindowState | null> {
    const { client, root, atoms } = this.#server;
    const [{ width, height }, { destX, destY }, netState, [wmState]] = await Promise.all([
      ask<{ readonly width: number; readonly height: number }>((reply) =>
        client.GetGeometry(this.#id, reply),
      ),
      ask<{ readonly destX: number; readonly destY: number }>((reply) =>
        client.TranslateCoordinates(this.#id, root, 0, 0, reply),
      ),
      this.#server.numbers(this.#id, "_NET_WM_STATE"),
      this.#server.numbers(this.#id, "WM_STATE"),
    ]);
    if (wmState !== NORMAL && wmState !== ICONIC) return null;
    return {
      bounds: this.#server.fromPixels({ x: destX, y: destY, width, height }),
      isFullScreen: netState.includes(atoms._NET_WM_STATE_FULLSCREEN),
      isMinimized: wmState === ICONIC,
    };
  }
}

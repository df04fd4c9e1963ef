import { setTimeout as pause } from "node:timers/promises";
import x11, { type XEvent } from "x11";
import type { Rectangle } from "../contract";
import { TypedEmitter } from "../typed-emitter";
import type {
  ManagedWindowEvents,
  ManagedWindowState,
  ManagedWindow as PortedWindow,
  SizeRules,
} from "../window-system";
import { type AtomName, ask, type XServer } from "./x-server";

// Values of WM_STATE. A window that the window manager doesn't manage yet has none.
export const [WITHDRAWN, NORMAL, ICONIC] = [0, 1, 3];
/** Map state of a window that is itself unmapped. One inside an unmapped parent has another. */
export const UNMAPPED = 0;
const [STATE_REMOVE, STATE_ADD, STATE_TOGGLE] = [0, 1, 2];
const ABOVE = 0;
export const FROM_APPLICATION = 1;
/** Claims that a pager sent the request, because some desktops only then bring a window to the front. */
const FROM_PAGER = 2;

// Focus modes of lasting changes. The others occur while the window manager grabs the keyboard.
const LASTING_FOCUS_MODES = [0, 3];
// Focus details that are ignored: the focus moves within the window or follows the pointer.
const FOCUS_WITHIN = [2, 5];

// Flags of the size hints that are set, and the gravity that positions the page's area instead of the frame.
const [US_POSITION, P_MINIMUM_SIZE, P_ASPECT, P_GRAVITY] = [1, 16, 128, 512];
const STATIC_GRAVITY = 10;
/** Aspect ratios are sent as two integers. */
const RATIO_PRECISION = 100_000;
/** Sizes are whole pixels, so a window can't have the exact ratio. */
const RATIO_TOLERANCE = 0.002;

const CHECK_MARKER_EVERY_MS = 100;
/** An overloaded desktop took 9 s to move a window. */
const CATCH_UP_TIMEOUT_MS = 30_000;

/** A window that the window manager manages. */
export abstract class ManagedWindow extends TypedEmitter<ManagedWindowEvents> implements PortedWindow {
  readonly id: number;
  /** The connection that sends this window's requests and receives its events. */
  protected server: XServer;
  protected isShown = false;
  #stopListening: () => void = () => undefined;
  /** Resolves when the window's state has been read. Null if nothing is being read. */
  #reading: Promise<void> | null = null;
  #isStale = false;
  #catchingUp: Promise<void> = Promise.resolve();
  #nextCatchUp: Promise<void> | null = null;
  #place: Rectangle;
  #isFullScreenRequested = false;

  constructor(server: XServer, id: number, place: Rectangle) {
    super();
    this.server = server;
    this.id = id;
    this.#place = place;
    this.listen(server);
  }

  protected get place(): Rectangle {
    return this.#place;
  }

  protected get isFullScreenRequested(): boolean {
    return this.#isFullScreenRequested;
  }

  /** States that the window always has, besides full screen. */
  protected standingStates(): readonly AtomName[] {
    return [];
  }

  protected listen(server: XServer): void {
    this.#stopListening();
    this.server = server;
    const stops = [
      server.on("event", (event) => {
        if (event.wid === this.id) this.receive(event);
      }),
      server.scale.on("changed", () => this.readState()),
    ];
    this.#stopListening = () => {
      for (const stop of stops) stop();
    };
  }

  protected receive({ name, atom, mode = 0, detail = 0 }: XEvent): void {
    if (LASTING_FOCUS_MODES.includes(mode) && !FOCUS_WITHIN.includes(detail)) {
      if (name === "FocusIn") this.emit("focused", undefined);
      if (name === "FocusOut") this.emit("blurred", undefined);
    }
    const { WM_STATE, _NET_WM_STATE } = this.server.atoms;
    const isNewState = name === "PropertyNotify" && (atom === WM_STATE || atom === _NET_WM_STATE);
    if (name === "ConfigureNotify" || isNewState) this.readState();
  }

  abstract show(): void;

  setTitle(title: string): void {
    this.server.setText(this.id, "_NET_WM_NAME", title);
    this.server.setText(this.id, "WM_NAME", title);
  }

  setBounds(bounds: Rectangle): void {
    this.#place = bounds;
    this.server.client.ConfigureWindow(this.id, this.server.toPixels(bounds));
  }

  /** Limits how the user can resize the window. */
  setSizeRules({ minimum, aspectRatio }: SizeRules): void {
    const hints = Array<number>(18).fill(0);
    hints[0] = US_POSITION | P_GRAVITY;
    hints[17] = STATIC_GRAVITY;
    if (minimum) {
      hints[0] |= P_MINIMUM_SIZE;
      hints[5] = Math.round(minimum.width * this.server.scale.factor);
      hints[6] = Math.round(minimum.height * this.server.scale.factor);
    }
    if (aspectRatio) {
      hints[0] |= P_ASPECT;
      const [narrowest, widest] = [1 - RATIO_TOLERANCE, 1 + RATIO_TOLERANCE].map((factor) =>
        Math.round(aspectRatio * factor * RATIO_PRECISION),
      );
      hints.splice(11, 4, narrowest ?? 0, RATIO_PRECISION, widest ?? 0, RATIO_PRECISION);
    }
    this.server.setNumbers(this.id, "WM_NORMAL_HINTS", "WM_SIZE_HINTS", hints);
  }

  /**
   * Requests full screen from the window manager, because the engine's own full screen shows a message to the
   * audience.
   */
  setFullScreen(isFullScreen: boolean): void {
    this.#isFullScreenRequested = isFullScreen;
    if (!this.isShown) {
      this.writeStates();
      return;
    }
    this.askForState(isFullScreen, "_NET_WM_STATE_FULLSCREEN");
  }

  /**
   * Changes up to two states in one request. Xfwm4 only maximises a window if both directions are requested together.
   */
  protected askForState(isWanted: boolean, state: AtomName, otherState?: AtomName): void {
    const action = isWanted ? STATE_ADD : STATE_REMOVE;
    const { atoms } = this.server;
    const message = [action, atoms[state], otherState ? atoms[otherState] : 0, FROM_APPLICATION, 0];
    this.server.askWindowManager(this.id, "_NET_WM_STATE", message);
  }

  /** Brings the window to the front, even if it is minimised, and gives it the keyboard focus. */
  activate(asker = this.server): void {
    asker.askWindowManager(this.id, "_NET_ACTIVE_WINDOW", [FROM_PAGER, 0, 0, 0, 0]);
  }

  /** Moves the window above the others without changing the keyboard focus. */
  raise(): void {
    this.server.client.ConfigureWindow(this.id, { stackMode: ABOVE });
  }

  minimize(): void {
    this.server.askWindowManager(this.id, "WM_CHANGE_STATE", [ICONIC, 0, 0, 0, 0]);
  }

  toggleMaximized(): void {
    const { _NET_WM_STATE_MAXIMIZED_HORZ: wide, _NET_WM_STATE_MAXIMIZED_VERT: high } = this.server.atoms;
    this.server.askWindowManager(this.id, "_NET_WM_STATE", [STATE_TOGGLE, wide, high, FROM_APPLICATION, 0]);
  }

  /** Keeps a dialog of another program above this window. */
  attachDialog(dialog: number): void {
    this.server.setNumbers(dialog, "WM_TRANSIENT_FOR", "WINDOW", [this.id]);
  }

  caughtUp(): Promise<void> {
    // Calls share a question that hasn't been asked yet.
    this.#nextCatchUp ??= this.#catchingUp.then(() => {
      this.#nextCatchUp = null;
      this.#catchingUp = this.#catchUp().catch(() => undefined);
      return this.#catchingUp;
    });
    return this.#nextCatchUp;
  }

  /**
   * The window manager handles all requests in order. So the earlier ones are done when it has set and removed a state that
   * the user doesn't notice. It may move the window just after it has set the state, but before it removes it.
   */
  async #catchUp(): Promise<void> {
    const { server, id } = this;
    const marker = "_NET_WM_STATE_SKIP_PAGER";
    const has = async (owner: number, property: AtomName) =>
      (await server.numbers(owner, property)).includes(server.atoms[marker]);
    if (!(await has(server.root, "_NET_SUPPORTED"))) return;
    const giveUpAt = performance.now() + CATCH_UP_TIMEOUT_MS;
    for (const isMarked of [true, false]) {
      do {
        // Repeated, because a window that is hidden and shown meanwhile loses its states.
        this.askForState(isMarked, marker);
        await pause(CHECK_MARKER_EVERY_MS, undefined, { ref: false });
      } while (this.isShown && performance.now() < giveUpAt && (await has(id, "_NET_WM_STATE")) !== isMarked);
    }
    this.readState();
    await this.#reading;
  }

  /** Removes the window from the desktop, even if its page doesn't respond. */
  withdraw(): void {
    if (!this.isShown) return;
    this.isShown = false;
    withdrawWindow(this.server, this.id);
  }

  protected stopListening(): void {
    this.#stopListening();
  }

  /** Sets the initial states, which the window manager reads when the window is shown. */
  protected writeStates(): void {
    const states = [...this.standingStates()];
    if (this.#isFullScreenRequested) states.push("_NET_WM_STATE_FULLSCREEN");
    this.server.setNumbers(
      this.id,
      "_NET_WM_STATE",
      "ATOM",
      states.map((state) => this.server.atoms[state]),
    );
  }

  /** Reads the window's state, and reads it again if it changes meanwhile. */
  protected readState(): void {
    this.#isStale = true;
    if (this.#reading) return;
    const readUntilFresh = async () => {
      while (this.#isStale && this.isShown) {
        this.#isStale = false;
        const state = await this.#lookUpState();
        if (state && !this.#isStale && this.isShown) this.emit("changed", state);
      }
    };
    this.#reading = readUntilFresh()
      .catch(() => undefined)
      .finally(() => {
        this.#reading = null;
      });
  }

  async #lookUpState(): Promise<ManagedWindowState | null> {
    const { client, root, atoms } = this.server;
    const [{ width, height }, { destX, destY }, netState, [wmState]] = await Promise.all([
      ask<{ readonly width: number; readonly height: number }>((reply) => client.GetGeometry(this.id, reply)),
      ask<{ readonly destX: number; readonly destY: number }>((reply) =>
        client.TranslateCoordinates(this.id, root, 0, 0, reply),
      ),
      this.server.numbers(this.id, "_NET_WM_STATE"),
      this.server.numbers(this.id, "WM_STATE"),
    ]);
    if (wmState !== NORMAL && wmState !== ICONIC) return null;
    return {
      bounds: this.server.fromPixels({ x: destX, y: destY, width, height }),
      isFullScreen: netState.includes(atoms._NET_WM_STATE_FULLSCREEN),
      isMinimized: wmState === ICONIC,
    };
  }
}

/** Hides a window and makes the window manager forget it. */
export function withdrawWindow({ client, root }: XServer, window: number): void {
  client.UnmapWindow(window);
  // Without this, the window manager would remember a window that was minimised.
  const eventMask = x11.eventMask.SubstructureNotify | 0x100000;
  client.SendEvent(root, 0, eventMask, {
    name: "UnmapNotify",
    event: root,
    wid: window,
    fromConfigure: 0,
  });
}

/*
 * Implements the `WindowSystem` interface on top of one shared X connection. `open` connects
 * first, then prepares the displays, the backstage and the idle time over that connection, and
 * constructs the object only when all three are ready. From then on, X events are passed outwards
 * as `displaysRearranged` and `ended`, while calls go inwards to the part or helper that does the
 * work. A backdrop also gets a connection of its own.
 */
import type { ScreenSaver } from "x11";
import type { AbandonedBackdrop } from "../audience-backdrops";
import { TypedEmitter } from "../typed-emitter";
import type {
  IdleTime,
  ManagedWindowOptions,
  OperatorWindow,
  WindowSystem,
  WindowSystemEvents,
} from "../window-system";
import { findAbandonedBackdrops } from "./abandoned-backdrops";
import { BackdropWindow } from "./backdrop-window";
import { Backstage } from "./backstage";
import { DesktopWindow } from "./desktop-window";
import { XDisplays } from "./displays";
import { findWindowOf } from "./window-search";
import { ask, unlessEnded, XServer } from "./x-server";

/** A desktop with an X server, including Wayland desktops. */
export class XWindowSystem extends TypedEmitter<WindowSystemEvents> implements WindowSystem {
  readonly #server: XServer;
  readonly #windowClass: string;

  private constructor(
    server: XServer,
    windowClass: string,
    readonly displays: XDisplays,
    readonly backstage: Backstage,
    readonly idleTime: IdleTime,
  ) {
    super();
    this.#server = server;
    this.#windowClass = windowClass;
    server.on("event", ({ name }) => {
      if (name === "RRScreenChangeNotify") this.emit("displaysRearranged", undefined);
    });
    // A new scale changes the size of displays in the desktop's units even if their pixels stay
    // the same, so listeners get the same event as for a new arrangement.
    server.scale.on("changed", () => this.emit("displaysRearranged", undefined));
    server.on("ended", () => this.emit("ended", undefined));
  }

  /** `windowClass` groups the windows under the program's entry in the task bar. */
  static async open(windowClass: string): Promise<XWindowSystem> {
    const server = await XServer.connect();
    const parts = Promise.all([XDisplays.open(server), Backstage.open(server), openIdleTime(server)]);
    // The three parts open concurrently. Without `unlessEnded`, a connection that closes meanwhile
    // would leave this waiting forever.
    const [displays, backstage, idleTime] = await unlessEnded(server.client, parts);
    return new XWindowSystem(server, windowClass, displays, backstage, idleTime);
  }

  get scale(): number {
    return this.#server.scale.factor;
  }

  get areDisplaysOutdated(): boolean {
    return this.displays.isOutdated;
  }

  refreshDisplays(): Promise<void> {
    return this.displays.refresh();
  }

  manage(engineWindow: number, options: ManagedWindowOptions): OperatorWindow {
    return new DesktopWindow(this.#server, engineWindow, options);
  }

  async openBackdrop(): Promise<BackdropWindow> {
    const options = { backstage: this.backstage.id, displays: this.displays, windowClass: this.#windowClass };
    return new BackdropWindow(this.#server, await this.#server.connectAgain(), options);
  }

  settled(): Promise<void> {
    return this.#server.settled();
  }

  findAbandonedBackdrops(): Promise<readonly AbandonedBackdrop[]> {
    return findAbandonedBackdrops(this.#server);
  }

  /**
   * Call this before the process opens its window. The search only runs when the window manager's
   * client list changes, and gives up after 5 seconds.
   */
  findWindowOf(processId: number): Promise<number | null> {
    return findWindowOf(processId, this.#server);
  }
}

async function openIdleTime(server: XServer): Promise<IdleTime> {
  // On Wayland, the X server doesn't control the screen saver.
  const screenSaver = await ask<ScreenSaver>((reply) => server.client.require("screen-saver", reply)).catch(
    () => null,
  );
  // Without the extension, `suspend` does nothing and `canSuspend` is false, but `reset` still
  // sends its request, which is part of the core protocol.
  return {
    canSuspend: screenSaver !== null,
    suspend: (isSuspended) => screenSaver?.Suspend(isSuspended),
    reset: () => server.client.ForceScreenSaver(false),
  };
}

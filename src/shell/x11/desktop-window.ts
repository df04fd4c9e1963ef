import x11, { type WindowGeometry, type XEvent } from "x11";
import type { Rectangle } from "../contract";
import type { ManagedWindowOptions, OperatorWindow } from "../window-system";
import { ManagedWindow, NORMAL, UNMAPPED, WITHDRAWN } from "./managed-window";
import { REDRAW_AFTER_MS, Redraws } from "./redraws";
import { ask, type XServer } from "./x-server";

/** States in which some window managers don't move a window. Those in one row must change in a single request. */
const FILLING_STATES = [
  ["_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT"],
  ["_NET_WM_STATE_FULLSCREEN"],
] as const;

// Values of _MOTIF_WM_HINTS: which fields are set, and the functions that the user may use.
const FUNCTIONS_COUNT = 1;
const DECORATIONS_COUNT = 2;
const ALL_BUT_MINIMIZE = 1 | 8;

const CHECK_MAPPED_AFTER_MS = 500;

/** One of the engine's windows, managed as an ordinary window. It is hidden until `show`. */
export class DesktopWindow extends ManagedWindow implements OperatorWindow {
  #title: string;
  readonly #graphicsContext: number;
  #mappedCheck: NodeJS.Timeout | undefined;
  readonly #redraws = new Redraws(REDRAW_AFTER_MS, () => void this.#redraw().catch(() => undefined));

  constructor(server: XServer, id: number, options: ManagedWindowOptions) {
    const { title, bounds, hasFrame, isMinimizable } = options;
    super(server, id, bounds);
    this.#title = title;
    const { StructureNotify, PropertyChange, FocusChange } = x11.eventMask;
    server.client.ChangeWindowAttributes(id, { eventMask: StructureNotify | PropertyChange | FocusChange });
    const fields = (isMinimizable ? 0 : FUNCTIONS_COUNT) | (hasFrame ? 0 : DECORATIONS_COUNT);
    const hints = [fields, isMinimizable ? 0 : ALL_BUT_MINIMIZE, 0, 0, 0];
    if (fields !== 0) server.setNumbers(id, "_MOTIF_WM_HINTS", "_MOTIF_WM_HINTS", hints);
    super.setTitle(title);
    this.#graphicsContext = server.client.AllocID();
    server.client.CreateGC(this.#graphicsContext, id, { subwindowMode: 1, graphicsExposures: 0 });
    this.on("changed", () => this.#redraws.start());
  }

  override setTitle(title: string): void {
    this.#title = title;
    super.setTitle(title);
  }

  override setBounds(bounds: Rectangle): void {
    super.setBounds(bounds);
    // All hidden windows are in the same corner.
    if (!this.isShown) this.server.client.ConfigureWindow(this.id, { x: 0, y: 0 });
  }

  /** Moves the window to another display. There it is maximised or in full screen again, and keeps its normal size. */
  async moveToDisplay(bounds: Rectangle): Promise<void> {
    const { server, id } = this;
    const states = await server.numbers(id, "_NET_WM_STATE");
    const filling = FILLING_STATES.filter((group) =>
      group.some((state) => states.includes(server.atoms[state])),
    );
    if (filling.length === 0) return this.setBounds(bounds);
    const { x, y } = server.toPixels(bounds);
    for (const [state, otherState] of filling) this.askForState(false, state, otherState);
    server.client.ConfigureWindow(id, { x, y });
    for (const [state, otherState] of filling) this.askForState(true, state, otherState);
  }

  /** When a display is unplugged, i3 may hide its workspace and the windows there. Then it ignores requests to move them. */
  async showWorkspace(): Promise<void> {
    const [wmState] = await this.server.numbers(this.id, "WM_STATE");
    if (wmState === WITHDRAWN) this.activate();
  }

  /** Moves the window from its hidden parent to the desktop. */
  show(): void {
    if (this.isShown) return;
    const { client, root } = this.server;
    const { x, y } = this.server.toPixels(this.place);
    client.UnmapWindow(this.id);
    client.ReparentWindow(this.id, root, x, y);
    this.isShown = true;
    this.setBounds(this.place);
    this.writeStates();
    client.MapWindow(this.id);
    this.readState();
    this.#redraws.start();
    this.#checkMappedSoon();
  }

  #checkMappedSoon(): void {
    clearTimeout(this.#mappedCheck);
    this.#mappedCheck = setTimeout(() => {
      this.#showAgainIfLost().catch(() => undefined);
    }, CHECK_MAPPED_AFTER_MS).unref();
  }

  /** Mutter sometimes draws a frame but leaves the window unmapped outside it. Withdrawing the window first makes it start anew. */
  async #showAgainIfLost(): Promise<void> {
    const { client, root } = this.server;
    const [{ mapState }, { parent }, [wmState]] = await Promise.all([
      ask<{ readonly mapState: number }>((reply) => client.GetWindowAttributes(this.id, reply)),
      ask<{ readonly parent: number }>((reply) => client.QueryTree(this.id, reply)),
      this.server.numbers(this.id, "WM_STATE"),
    ]);
    if (!this.isShown || mapState !== UNMAPPED || parent !== root || wmState !== NORMAL) return;
    super.withdraw();
    this.show();
    this.activate();
  }

  /** Copies the window onto itself. Mutter may miss the first picture after a change until the next one follows. */
  async #redraw(): Promise<void> {
    const { client } = this.server;
    const { width, height } = await ask<WindowGeometry>((reply) => client.GetGeometry(this.id, reply));
    client.CopyArea(this.id, this.id, this.#graphicsContext, 0, 0, 0, 0, width, height);
  }

  override withdraw(): void {
    this.stopListening();
    super.withdraw();
  }

  protected override receive(event: XEvent): void {
    super.receive(event);
    if (event.name === "UnmapNotify" && this.isShown) this.#checkMappedSoon();
    // The engine sets the title of each page that loads, so ours is restored.
    const isTitle = event.name === "PropertyNotify" && event.atom === this.server.atoms._NET_WM_NAME;
    if (isTitle) this.#keepTitle().catch(() => undefined);
  }

  async #keepTitle(): Promise<void> {
    if ((await this.server.text(this.id, "_NET_WM_NAME")) !== this.#title) super.setTitle(this.#title);
  }
}

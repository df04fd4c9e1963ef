import { overlaps } from "./areas";
import type { Display, Displays, Rectangle, Subscribable } from "./contract";
import { TypedEmitter } from "./typed-emitter";

/** A black window that holds an audience page and stays when the page dies. */
export interface Backdrop
  extends Subscribable<{ readonly closeAsked: undefined; readonly focusedEmpty: undefined }> {
  setBounds(bounds: Rectangle): void;
  setFullScreen(isFullScreen: boolean): void;
  setDisplay(bounds: Rectangle): void;
  setInFront(isInFront: boolean): void;
  setOutliving(isOutliving: boolean): void;
  show(): void;
  /** Passes the keyboard focus on to the page if the backdrop has it, or emits `focusedEmpty` if there is no page. */
  focusPage(): void;
  withdraw(): void;
  /** Keeps this area black while the backdrop is withdrawn, in case its display comes back there. */
  reserve(bounds: Rectangle | null): void;
  drop(): void;
}

/** Backdrop of a killed program, still in front of its audience. */
export interface AbandonedBackdrop {
  readonly bounds: Rectangle;
  drop(): void;
}

/**
 * The black backdrops behind the captions, on all displays. When a window is lost, its backdrop stays in place for the
 * next window on that display.
 *
 * On the audience's displays, a backdrop is above all other windows. On the operator's display, it is an ordinary
 * window, so that the console can come to the front.
 */
export class AudienceBackdrops<Window extends Backdrop> extends TypedEmitter<{
  /** The empty backdrop on the display with this id has the keyboard focus. */
  readonly focusedEmpty: number;
}> {
  readonly #displays: Displays;
  readonly #open: () => Promise<Window>;
  /** The id of each backdrop's display, which may be unplugged. */
  readonly #standing = new Map<Window, number>();
  /** Last bounds of the unplugged displays, by display id. */
  readonly #unplugged = new Map<number, Rectangle>();
  /** Backdrops without a window, by display id. */
  readonly #empty = new Map<number, Window>();
  /** Empty backdrops that stay hidden until their display is back and known to be the audience's. */
  readonly #hidden = new Set<Window>();
  readonly #abandoned = new Map<number, AbandonedBackdrop>();

  constructor(displays: Displays, open: () => Promise<Window>) {
    super();
    this.#displays = displays;
    this.#open = open;
    displays.on("removed", ({ id, bounds }) => {
      this.#unplugged.set(id, bounds);
      // Otherwise the window manager would move the backdrop to another display, perhaps in front of the operator.
      for (const [backdrop, displayId] of this.#standing) if (displayId === id) backdrop.withdraw();
      if (this.#abandoned.has(id)) this.#replaceAbandoned(id).catch(() => undefined);
      this.#adaptAll();
    });
    displays.on("added", (display) => {
      this.#unplugged.delete(display.id);
      this.#follow(display);
      const backdrop = this.#empty.get(display.id);
      if (backdrop) this.#hidden.add(backdrop);
      this.#adaptAll();
    });
    displays.on("changed", ({ display }) => {
      this.#follow(display);
      // The place of the lost window has moved with its display. Only black on the whole display surely covers it.
      const backdrop = this.#empty.get(display.id);
      if (backdrop && !this.#hidden.has(backdrop)) this.#coverDisplay(backdrop, display);
      this.#adaptAll();
    });
  }

  /**
   * Keeps a backdrop that an earlier, killed run of this program has left, until a page has painted on its display.
   */
  adopt(abandoned: AbandonedBackdrop): void {
    const id = displayAt(this.#displays.list(), abandoned.bounds)?.id;
    if (id === undefined || this.#isOperators(id) || this.#abandoned.has(id)) abandoned.drop();
    else this.#abandoned.set(id, abandoned);
  }

  /** Returns a backdrop for a window that will be shown: the empty one on this display, or a new one. */
  async take(displayId: number): Promise<Window> {
    const empty = this.#empty.get(displayId);
    this.#empty.delete(displayId);
    if (empty) this.#hidden.delete(empty);
    const backdrop = empty ?? (await this.#openNew());
    this.#place(backdrop, displayId);
    return backdrop;
  }

  /** Updates the display of a backdrop that may have moved. */
  assign(backdrop: Window, displayId: number): void {
    if (this.#standing.get(backdrop) !== displayId) this.#place(backdrop, displayId);
  }

  /** Removes the backdrop of a killed program, because a page has painted on this display. */
  painted(displayId: number): void {
    this.#dropAbandoned(displayId);
  }

  /** Keeps an empty backdrop after its window has gone. */
  leave(backdrop: Window): void {
    const displayId = this.#standing.get(backdrop);
    if (displayId === undefined) return;
    this.#dropEmpty(displayId);
    this.#empty.set(displayId, backdrop);
  }

  /** Whether the display shows a caption, or the black of a lost one. */
  isUsed(displayId: number): boolean {
    return this.#on(displayId).length > 0;
  }

  /** Removes the black from this display, which the operator wants to use again. */
  release(displayId: number): void {
    this.#dropEmpty(displayId);
    this.#dropAbandoned(displayId);
  }

  /** Removes the black from all displays, including unplugged ones. */
  releaseAll(): void {
    for (const displayId of [...this.#empty.keys(), ...this.#abandoned.keys()]) this.release(displayId);
  }

  /** Emits `focusedEmpty` if an empty backdrop has the keyboard focus. */
  checkFocus(): void {
    for (const backdrop of this.#empty.values()) backdrop.focusPage();
  }

  /**
   * Removes the black that covers the console on this display. It stays if an audience window is awaited there, or if the
   * console can move to the operator's display. Black from a display that mirrors this one is only hidden until that
   * display is the audience's again. Returns whether there was any black.
   */
  uncover(displayId: number, isAwaited: (displayId: number) => boolean): boolean {
    const covering = [...this.#empty.keys(), ...this.#abandoned.keys()].filter(
      (id) => (id === displayId || this.#showTheSame(id, displayId)) && !isAwaited(id),
    );
    if (this.#freeDisplayInsteadOf(displayId)) return covering.length > 0;
    for (const id of covering) {
      const backdrop = this.#empty.get(id);
      if (backdrop && id !== displayId) {
        this.#hidden.add(backdrop);
        backdrop.withdraw();
      } else this.release(id);
    }
    return covering.length > 0;
  }

  /**
   * Lets the console come to the front on this display. If it should move to another display to be visible, returns
   * that display.
   */
  makeWay(displayId: number): Display | null {
    const backdrops = this.#on(displayId);
    if (backdrops.length === 0) return null;
    const free = this.#freeDisplayInsteadOf(displayId);
    if (!free) for (const backdrop of backdrops) backdrop.setInFront(false);
    return free;
  }

  /** The operator's display, if the console can leave this one to the audience and be visible there. */
  #freeDisplayInsteadOf(displayId: number): Display | null {
    const primary = this.#displays.primary();
    return !this.#isOperators(displayId) && this.#on(primary.id).length === 0 ? primary : null;
  }

  clearAll(): void {
    for (const backdrop of this.#standing.keys()) backdrop.drop();
    for (const abandoned of this.#abandoned.values()) abandoned.drop();
  }

  #follow({ id, bounds }: Display): void {
    for (const [backdrop, displayId] of this.#standing) if (displayId === id) backdrop.setDisplay(bounds);
  }

  #place(backdrop: Window, displayId: number): void {
    this.#standing.set(backdrop, displayId);
    const display = this.#displays.list().find(({ id }) => id === displayId);
    if (display) backdrop.setDisplay(display.bounds);
    backdrop.setInFront(!this.#isOperators(displayId));
    backdrop.setOutliving(!this.#isOperators(displayId));
  }

  /**
   * Replaces the backdrop of a killed program when its display is unplugged, because only this program's backdrops can be
   * hidden and return with the display.
   */
  async #replaceAbandoned(displayId: number): Promise<void> {
    this.#dropAbandoned(displayId);
    const backdrop = await this.take(displayId);
    this.leave(backdrop);
    this.#hidden.add(backdrop);
    this.#adaptAll();
  }

  async #openNew(): Promise<Window> {
    const backdrop = await this.#open();
    backdrop.on("closeAsked", () => {
      // If it holds a window, that window handles the request to close.
      for (const [displayId, empty] of this.#empty) if (empty === backdrop) this.#dropEmpty(displayId);
    });
    backdrop.on("focusedEmpty", () => {
      for (const [displayId, empty] of this.#empty)
        if (empty === backdrop) this.emit("focusedEmpty", displayId);
    });
    return backdrop;
  }

  /** Backdrops on this display and on displays that mirror it. */
  #on(displayId: number): readonly Window[] {
    return [...this.#standing]
      .filter(([backdrop, id]) => !this.#hidden.has(backdrop) && this.#showTheSame(id, displayId))
      .map(([backdrop]) => backdrop);
  }

  #coverDisplay(backdrop: Window, { bounds }: Display): void {
    backdrop.setBounds(bounds);
    backdrop.setFullScreen(true);
    backdrop.show();
  }

  #dropEmpty(displayId: number): void {
    const backdrop = this.#empty.get(displayId);
    if (!backdrop) return;
    this.#empty.delete(displayId);
    this.#standing.delete(backdrop);
    this.#hidden.delete(backdrop);
    backdrop.drop();
  }

  #dropAbandoned(displayId: number): void {
    this.#abandoned.get(displayId)?.drop();
    this.#abandoned.delete(displayId);
  }

  /**
   * Updates all backdrops after a change of the displays. If the operator's display was unplugged, another one becomes
   * the operator's. Its caption stays in front until the operator calls the console.
   */
  #adaptAll(): void {
    for (const [backdrop, displayId] of this.#standing) {
      const place = this.#unplugged.get(displayId);
      if (place) backdrop.reserve(this.#isFree(place) ? place : null);
      const isOperators = this.#isOperators(displayId);
      if (!isOperators) backdrop.setInFront(true);
      // On the operator's display, black left by a killed program would block access to everything else.
      backdrop.setOutliving(!isOperators);
    }
    for (const displayId of this.#abandoned.keys()) {
      if (this.#isOperators(displayId)) this.#dropAbandoned(displayId);
    }
    this.#showReturned();
  }

  /**
   * Shows the hidden backdrops on the audience's displays. If all displays were disconnected, the first one that comes
   * back counts as the operator's until the next one does.
   */
  #showReturned(): void {
    for (const backdrop of this.#hidden) {
      const display = this.#displays.list().find(({ id }) => id === this.#standing.get(backdrop));
      if (!display || this.#isOperators(display.id)) continue;
      this.#hidden.delete(backdrop);
      this.#coverDisplay(backdrop, display);
    }
  }

  /** Whether no display shows this area. False if none is left, because the operator's own may come back there. */
  #isFree(place: Rectangle): boolean {
    const displays = this.#displays.list();
    return displays.length > 0 && !displays.some(({ bounds }) => overlaps(bounds, place));
  }

  /** Whether this is the primary display or mirrors it. */
  #isOperators(displayId: number): boolean {
    return this.#showTheSame(displayId, this.#displays.primary().id);
  }

  #showTheSame(displayId: number, otherId: number): boolean {
    const [one, other] = [displayId, otherId].map((id) =>
      this.#displays.list().find((display) => display.id === id),
    );
    return !!one && !!other && overlaps(one.bounds, other.bounds);
  }
}

/** Returns the display that contains the centre of the area, and the preferred one if two displays are mirrored. */
export function displayAt(
  displays: readonly Display[],
  area: Rectangle,
  preferredId: number | null = null,
): Display | null {
  const [x, y] = [area.x + area.width / 2, area.y + area.height / 2];
  const holding = displays.filter(
    ({ bounds }) =>
      x >= bounds.x && x < bounds.x + bounds.width && y >= bounds.y && y < bounds.y + bounds.height,
  );
  return holding.find(({ id }) => id === preferredId) ?? holding[0] ?? null;
}

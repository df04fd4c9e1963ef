import { overlaps } from "./areas";
import type { Display, Displays, Notifier, Rectangle } from "./contract";

/** A black window that holds an audience page and stays when the page dies. */
export interface BlackStage extends Notifier<{ readonly closeAsked: undefined }> {
  setBounds(bounds: Rectangle): void;
  setFullScreen(isFullScreen: boolean): void;
  setDisplay(bounds: Rectangle): void;
  setInFront(isInFront: boolean): void;
  setOutliving(isOutliving: boolean): void;
  show(): void;
  withdraw(): void;
  /** Keeps this area black while the backdrop is withdrawn, in case its display comes back there. */
  reserve(bounds: Rectangle | null): void;
  drop(): void;
}

/** Backdrop of a killed program, still in front of its audience. */
export interface AbandonedStage {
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
export class AudienceStages<Stage extends BlackStage> {
  readonly #displays: Displays;
  readonly #open: () => Promise<Stage>;
  /** The id of each backdrop's display, which may be unplugged. */
  readonly #standing = new Map<Stage, number>();
  /** Last bounds of the unplugged displays, by display id. */
  readonly #unplugged = new Map<number, Rectangle>();
  /** Backdrops without a window, by display id. */
  readonly #empty = new Map<number, Stage>();
  readonly #abandoned = new Map<number, AbandonedStage>();

  constructor(displays: Displays, open: () => Promise<Stage>) {
    this.#displays = displays;
    this.#open = open;
    displays.on("removed", ({ id, bounds }) => {
      this.#unplugged.set(id, bounds);
      // Otherwise the window manager would move it to another display, perhaps in front of the operator.
      for (const [stage, displayId] of this.#standing) if (displayId === id) stage.withdraw();
      this.#adaptAll();
    });
    displays.on("added", (display) => {
      this.#unplugged.delete(display.id);
      if (this.#isOperators(display.id)) this.release(display.id);
      this.#follow(display);
      const stage = this.#empty.get(display.id);
      if (stage) this.#coverDisplay(stage, display);
      this.#adaptAll();
    });
    displays.on("changed", ({ display }) => {
      this.#follow(display);
      // The place of the lost window has moved with its display. Only black on the whole display surely covers it.
      const stage = this.#empty.get(display.id);
      if (stage) this.#coverDisplay(stage, display);
      this.#adaptAll();
    });
  }

  /** Keeps the backdrop of a killed program until a page has painted on that display. */
  adopt(abandoned: AbandonedStage): void {
    const id = displayAt(this.#displays.list(), abandoned.bounds)?.id;
    if (id === undefined || this.#isOperators(id) || this.#abandoned.has(id)) abandoned.drop();
    else this.#abandoned.set(id, abandoned);
  }

  /** Returns a backdrop for a window that will be shown: the empty one on this display, or a new one. */
  async take(displayId: number): Promise<Stage> {
    const empty = this.#empty.get(displayId);
    this.#empty.delete(displayId);
    const stage = empty ?? (await this.#openNew());
    this.#place(stage, displayId);
    return stage;
  }

  /** Updates the display of a backdrop that may have moved. */
  assign(stage: Stage, displayId: number): void {
    if (this.#standing.get(stage) !== displayId) this.#place(stage, displayId);
  }

  /** Removes the backdrop of a killed program, because a page has painted on this display. */
  painted(displayId: number): void {
    this.#abandoned.get(displayId)?.drop();
    this.#abandoned.delete(displayId);
  }

  /** Keeps an empty backdrop after its window has gone. */
  leave(stage: Stage): void {
    const displayId = this.#standing.get(stage);
    if (displayId === undefined) return;
    this.#dropEmpty(displayId);
    this.#empty.set(displayId, stage);
  }

  /** Removes the black from this display, which the operator wants to use again. */
  release(displayId: number): void {
    this.#dropEmpty(displayId);
    this.painted(displayId);
  }

  /**
   * Lets the console come to the front on this display. If it should move to another display to be visible, returns
   * that display.
   */
  makeWay(displayId: number): Display | null {
    const stages = this.#on(displayId);
    const primary = this.#displays.primary();
    if (stages.length === 0) return null;
    if (!this.#isOperators(displayId) && this.#on(primary.id).length === 0) return primary;
    for (const stage of stages) stage.setInFront(false);
    return null;
  }

  clearAll(): void {
    for (const stage of this.#standing.keys()) stage.drop();
    for (const abandoned of this.#abandoned.values()) abandoned.drop();
  }

  #follow({ id, bounds }: Display): void {
    for (const [stage, displayId] of this.#standing) if (displayId === id) stage.setDisplay(bounds);
  }

  #place(stage: Stage, displayId: number): void {
    this.#standing.set(stage, displayId);
    const display = this.#displays.list().find(({ id }) => id === displayId);
    if (display) stage.setDisplay(display.bounds);
    stage.setInFront(!this.#isOperators(displayId));
    stage.setOutliving(!this.#isOperators(displayId));
  }

  async #openNew(): Promise<Stage> {
    const stage = await this.#open();
    stage.on("closeAsked", () => {
      // If it holds a window, that window handles the request to close.
      for (const [displayId, empty] of this.#empty) if (empty === stage) this.#dropEmpty(displayId);
    });
    return stage;
  }

  /** Backdrops on this display and on displays that mirror it. */
  #on(displayId: number): readonly Stage[] {
    return [...this.#standing].filter(([, id]) => this.#showTheSame(id, displayId)).map(([stage]) => stage);
  }

  #coverDisplay(stage: Stage, { bounds }: Display): void {
    stage.setBounds(bounds);
    stage.setFullScreen(true);
    stage.show();
  }

  #dropEmpty(displayId: number): void {
    const stage = this.#empty.get(displayId);
    if (!stage) return;
    this.#empty.delete(displayId);
    this.#standing.delete(stage);
    stage.drop();
  }

  /**
   * Updates all backdrops after a change of the displays. If the operator's display was unplugged, another one becomes
   * the operator's. Its caption stays in front until the operator calls the console.
   */
  #adaptAll(): void {
    for (const [stage, displayId] of this.#standing) {
      const place = this.#unplugged.get(displayId);
      if (place) stage.reserve(this.#isFree(place) ? place : null);
      const isOperators = this.#isOperators(displayId);
      if (!isOperators) stage.setInFront(true);
      // On the operator's display, black left by a killed program would block access to everything else.
      stage.setOutliving(!isOperators);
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

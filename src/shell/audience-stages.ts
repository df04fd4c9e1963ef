import { overlaps } from "./areas";
import type { Display, Displays, Notifier, Rectangle } from "./contract";

/** A black window that holds a page, and outlives it. */
export interface BlackStage extends Notifier<{ readonly closeAsked: undefined }> {
  setBounds(bounds: Rectangle): void;
  setFullScreen(isFullScreen: boolean): void;
  setDisplay(bounds: Rectangle): void;
  setInFront(isInFront: boolean): void;
  setOutliving(isOutliving: boolean): void;
  show(): void;
  withdraw(): void;
  /** While the stage is withdrawn: black in a place that no display shows. */
  reserve(bounds: Rectangle | null): void;
  drop(): void;
}

/** Black that a killed program has left in front of its audience. */
export interface AbandonedStage {
  readonly bounds: Rectangle;
  drop(): void;
}

/**
 * The stages on all displays. One whose window is lost stays where it is, black, for the next window there.
 *
 * Before the audience a stage is above everything. On the operator's display it is a window among others, so
 * that the console can get in front of it.
 */
export class AudienceStages<Stage extends BlackStage> {
  readonly #displays: Displays;
  readonly #open: () => Promise<Stage>;
  /** Every stage with the display that it stands on, or stood on before that was unplugged. */
  readonly #standing = new Map<Stage, number>();
  /** Where the unplugged displays were. */
  readonly #unplugged = new Map<number, Rectangle>();
  /** Those without a window, by display. */
  readonly #empty = new Map<number, Stage>();
  readonly #abandoned = new Map<number, AbandonedStage>();

  constructor(displays: Displays, open: () => Promise<Stage>) {
    this.#displays = displays;
    this.#open = open;
    displays.on("removed", ({ id, bounds }) => {
      this.#unplugged.set(id, bounds);
      // Else the window manager would put it on another display, in front of the operator.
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
      // Where the lost window was has moved with its display; only the whole display surely covers it.
      const stage = this.#empty.get(display.id);
      if (stage) this.#coverDisplay(stage, display);
      this.#adaptAll();
    });
  }

  /** Black left by a killed program stays until a page has painted there. */
  adopt(abandoned: AbandonedStage): void {
    const id = displayAt(this.#displays.list(), abandoned.bounds)?.id;
    if (id === undefined || this.#isOperators(id) || this.#abandoned.has(id)) abandoned.drop();
    else this.#abandoned.set(id, abandoned);
  }

  /** For a window that is about to be shown: the black that is there already, or a new stage. */
  async take(displayId: number): Promise<Stage> {
    const empty = this.#empty.get(displayId);
    this.#empty.delete(displayId);
    const stage = empty ?? (await this.#openNew());
    this.#place(stage, displayId);
    return stage;
  }

  /** The stage may have come to another display. */
  assign(stage: Stage, displayId: number): void {
    if (this.#standing.get(stage) !== displayId) this.#place(stage, displayId);
  }

  /** A page has painted here. */
  painted(displayId: number): void {
    this.#abandoned.get(displayId)?.drop();
    this.#abandoned.delete(displayId);
  }

  /** The window on the stage is gone. */
  leave(stage: Stage): void {
    const displayId = this.#standing.get(stage);
    if (displayId === undefined) return;
    this.#dropEmpty(displayId);
    this.#empty.set(displayId, stage);
  }

  /** The operator has the display back. */
  release(displayId: number): void {
    this.#dropEmpty(displayId);
    this.painted(displayId);
  }

  /**
   * The console was called and stands on this display. Gives the display where it can be seen, when that is
   * another one.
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
      // With a window on it, that is the window's affair.
      for (const [displayId, empty] of this.#empty) if (empty === stage) this.#dropEmpty(displayId);
    });
    return stage;
  }

  /** What covers this display, also from another one that shows the same. */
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
   * When the operator's own display goes, another one takes its place. The caption there stays in front until
   * the operator calls the console.
   */
  #adaptAll(): void {
    for (const [stage, displayId] of this.#standing) {
      const place = this.#unplugged.get(displayId);
      if (place) stage.reserve(this.#isFree(place) ? place : null);
      const isOperators = this.#isOperators(displayId);
      if (!isOperators) stage.setInFront(true);
      // There the black would bar the way to everything else.
      stage.setOutliving(!isOperators);
    }
  }

  /** Whether no display shows this place. With none left, it may be the operator's own that comes back there. */
  #isFree(place: Rectangle): boolean {
    const displays = this.#displays.list();
    return displays.length > 0 && !displays.some(({ bounds }) => overlaps(bounds, place));
  }

  /** The primary display, also while another one shows the same. */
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

/** The display that holds the middle of the area. Of two that show the same, the preferred one. */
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

import { readFileSync } from "node:fs";
import { fittingSize, inTheMiddleOf, isSameArea, movedInto } from "./areas";
import { type AudienceStages, displayAt } from "./audience-stages";
import type {
  CloseRequest,
  Display,
  Displays,
  Rectangle,
  ShellWindow,
  Size,
  WindowNotices,
  WindowOptions,
} from "./contract";
import { dragBounds } from "./drag-bounds";
import type { Browser } from "./engine/browser";
import type { RequestChannel } from "./engine/channel";
import { EnginePage } from "./engine/page";
import type { PrivateSchemes } from "./engine/page-files";
import type { HeldEdges } from "./engine/window-handles";
import { NoticeBoard } from "./notice-board";
import { WindowHome } from "./window-home";
import type { Backstage } from "./x11/backstage";
import { DesktopWindow } from "./x11/desktop-window";
import type { ManagedWindowState } from "./x11/managed-window";
import type { Stage } from "./x11/stage";
import type { XServer } from "./x11/x-server";

const PLACING_MS = 1_000;
const CHECK_PLACE_AFTER_MS = [100, 300, 800] as const;
/** After the last move. A window that is dragged passes other displays. */
const SETTLING_MS = 1_000;

export interface WindowSurroundings {
  readonly browser: Browser;
  readonly server: XServer;
  readonly schemes: PrivateSchemes;
  readonly channel: RequestChannel;
  readonly backstage: Backstage;
  readonly stages: AudienceStages<Stage>;
  readonly displays: Displays;
  /** Displays have just come, gone or moved, and windows with them. */
  readonly isLayoutSettling: () => boolean;
  readonly onClosed: (window: PageWindow, isLost: boolean) => void;
}

/**
 * A window with its page. The engine needs a moment to make it; until then the wishes are kept here, and
 * fulfilled when it is there.
 */
export class PageWindow extends NoticeBoard<WindowNotices> implements ShellWindow {
  readonly page: EnginePage;
  readonly nativeHandle = null;
  readonly isForAudience: boolean;
  readonly menuBar: WindowOptions["menuBar"];
  readonly #options: WindowOptions;
  readonly #surroundings: WindowSurroundings;
  /** What the window manager knows: the engine's window itself, or the stage that holds it. */
  #desktopWindow: DesktopWindow | Stage | null = null;
  /** It may be there before the window. */
  #dialog: number | null = null;
  #stage: Stage | null = null;
  #stopListening: readonly (() => void)[] = [];
  #targetId: string | null = null;
  /** The engine's window, once there is one. */
  #surface: number | null = null;
  #title: string;
  #aspectRatio: number | undefined;
  #isShown = false;
  #hasKeyboard = false;
  #placedAt = Number.NEGATIVE_INFINITY;
  /** Runs while the user may still be moving the window. */
  #settling: NodeJS.Timeout | null = null;
  #isDestroyed = false;
  #isLost = false;
  #told: ManagedWindowState;
  readonly #home: WindowHome;
  /** Asked for, and not yet answered by the desktop. */
  #askedBounds: Rectangle | null = null;
  #askedFullScreen: boolean | null = null;
  /** Since the pointer took hold of the window. */
  #hold: { readonly bounds: Rectangle; readonly edges: HeldEdges } | null = null;

  constructor(options: WindowOptions, bounds: Rectangle, surroundings: WindowSurroundings) {
    super();
    const { schemes, channel } = surroundings;
    const { backgroundColor } = options;
    const bridgeScript = options.bridgeScript === null ? "" : readFileSync(options.bridgeScript, "utf8");
    this.#options = options;
    this.#surroundings = surroundings;
    this.#title = options.title;
    this.#told = { bounds, isFullScreen: false, isMinimized: false };
    this.#home = new WindowHome(surroundings.displays, bounds);
    this.isForAudience = options.isForAudience;
    this.menuBar = options.menuBar;
    const askAnotherPage = options.isForAudience ? () => surroundings.browser.answer() : undefined;
    this.page = new EnginePage({ schemes, channel, backgroundColor, bridgeScript, askAnotherPage });
    this.page.on("painted", () => this.tell("firstPaintReady", undefined));
    this.page.on("closeAsked", () => this.close());
    this.page.on("detached", () => this.#end({ isLost: false }));
    this.page.on("processGone", () => this.#stage?.vacate());
    this.page.on("held", ({ edges }) => {
      this.#hold = { bounds: this.bounds, edges };
    });
    this.page.on("dragged", (way) => this.#drag(way));
    this.#offerEdges();
    this.#open().catch(() => this.page.lose("launch-failed"));
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  get displayId(): number | null {
    return this.#home.displayId;
  }

  get isShown(): boolean {
    return this.#isShown;
  }

  /** An audience window that is put in its place must not take the keyboard with it. */
  get isBeingPlaced(): boolean {
    return this.isForAudience && performance.now() - this.#placedAt < PLACING_MS;
  }

  get isMinimized(): boolean {
    return this.#told.isMinimized;
  }

  get isFullScreen(): boolean {
    return this.#askedFullScreen ?? this.#told.isFullScreen;
  }

  get hasKeyboard(): boolean {
    return this.#hasKeyboard;
  }

  get bounds(): Rectangle {
    return this.#askedBounds ?? this.#told.bounds;
  }

  get contentSize(): Size {
    const { width, height } = this.bounds;
    return { width, height };
  }

  setBounds(bounds: Rectangle): void {
    this.#askedBounds = bounds;
    this.#home.moveTo(bounds);
    this.#assignStage();
    this.#desktopWindow?.setBounds(bounds);
  }

  /** Back to its place, after the window manager has dealt with displays that came, went or moved. */
  returnTo(display: Display): void {
    if (!this.isForAudience || display.id !== this.displayId) return;
    this.#home.follow(display);
    // On its way there, the window leaves full screen for a moment. That is no wish of the user.
    if (this.isFullScreen && this.#stage?.fillDisplay()) this.#askedFullScreen = true;
    if (!this.isFullScreen && !isSameArea(this.#told.bounds, this.#home.bounds)) {
      this.#stage?.setBounds(this.#home.bounds);
    }
    this.#stage?.show();
  }

  /** Some desktops leave a window behind when its display moves. There, a caption may cover the operator's. */
  followDisplay(): void {
    const displays = this.#surroundings.displays.list();
    const display = displays.find(({ id }) => id === this.displayId);
    const window = this.#desktopWindow;
    if (!(window instanceof DesktopWindow) || !display) return;
    const { bounds: boundsBefore, display: displayBefore } = this.#home;
    const hasDisplayChanged = !displayBefore || !isSameArea(displayBefore.bounds, display.bounds);
    const isLeftBehind = hasDisplayChanged && isSameArea(this.#told.bounds, boundsBefore);
    this.#home.follow(display);
    if (isLeftBehind || this.#standsOn?.id !== display.id) {
      const bounds = movedInto(display.workArea, this.#home.bounds);
      this.#home.moveTo(bounds);
      window.moveToDisplay(bounds).catch(() => undefined);
    } else this.#home.moveTo(this.#told.bounds);
  }

  /** Where the desktop has put the window, which may belong to another display. */
  get #standsOn(): Display | null {
    return displayAt(this.#surroundings.displays.list(), this.#told.bounds, this.displayId);
  }

  setAspectRatio(ratio: number): void {
    this.#aspectRatio = ratio;
    this.#writeSizeRules();
  }

  setFullScreen(isFullScreen: boolean): void {
    // Once it covers the display, its place there can't be read any more.
    if (this.#settling) this.#settle();
    this.#placedAt = performance.now();
    this.#askedFullScreen = isFullScreen;
    this.#offerEdges();
    this.#desktopWindow?.setFullScreen(isFullScreen);
    if (this.isForAudience && !isFullScreen) this.#desktopWindow?.setBounds(this.#home.bounds);
    if (isFullScreen) this.#stayOnDisplay();
  }

  get title(): string {
    return this.#title;
  }

  setTitle(title: string): void {
    this.#title = title;
    this.#desktopWindow?.setTitle(title);
  }

  show(): void {
    if (this.#isDestroyed) return;
    const wasShown = this.#isShown;
    this.#isShown = true;
    if (this.#surface === null) return;
    if (!this.isForAudience) this.#comeForward();
    else if (!wasShown) this.#goOnStage(this.#surface).catch(() => this.page.lose("launch-failed"));
  }

  focus(): void {
    this.#placedAt = Number.NEGATIVE_INFINITY;
    this.#comeForward();
  }

  /** After the desktop has given the keyboard to another window. The operator may not have called this one. */
  regainKeyboard(): void {
    this.#placedAt = Number.NEGATIVE_INFINITY;
    this.#desktopWindow?.activate();
  }

  raise(): void {
    this.#desktopWindow?.raise();
  }

  restore(): void {
    this.#comeForward();
  }

  /** The window has got the keyboard, and may keep it. */
  takeKeys(): void {
    this.#stage?.focusPage();
  }

  minimize(): void {
    this.#desktopWindow?.minimize();
  }

  toggleMaximized(): void {
    this.#desktopWindow?.toggleMaximized();
  }

  /** Keeps a dialog of another program above this window. */
  carry(dialog: number): void {
    this.#dialog = dialog;
    this.#desktopWindow?.carry(dialog);
  }

  close(): void {
    const close = () => {
      if (this.ask()) this.#end({ isLost: false });
    };
    // The audience's pages hold nothing, and their picture is to go at once.
    if (this.isForAudience) close();
    else void this.page.finish().then(close);
  }

  /** Whether the window may be closed. */
  ask(): boolean {
    if (this.#isDestroyed) return true;
    let isRefused = false;
    const request: CloseRequest = {
      refuse: () => {
        isRefused = true;
      },
    };
    this.tell("closeRequested", request);
    return !isRefused;
  }

  destroy(): void {
    this.#end({ isLost: true });
  }

  async #open(): Promise<void> {
    const { browser, backstage, server } = this.#surroundings;
    const window = await browser.openWindow();
    this.#targetId = window.targetId;
    if (this.#isDestroyed) return this.#closeEngineWindow();
    this.#surface = window.desktopWindowId;
    backstage.prepare(this.#surface, this.#firstPlace(), this.#options.backgroundColor);
    if (!this.isForAudience) {
      const { hasFrame, isMinimizable = true } = this.#options;
      const options = { title: this.#title, bounds: this.bounds, hasFrame, isMinimizable };
      this.#standAs(new DesktopWindow(server, this.#surface, options));
    }
    await this.page.attach(window);
    if (this.#isShown) {
      this.#isShown = false;
      this.show();
    }
  }

  /** The audience's page paints in its final size, else a small picture would be seen first. */
  #firstPlace(): Rectangle {
    const display = this.#surroundings.displays.list().find(({ id }) => id === this.displayId);
    return this.isForAudience && this.isFullScreen && display ? display.bounds : this.bounds;
  }

  #standAs(window: DesktopWindow | Stage): void {
    this.#desktopWindow = window;
    this.#writeSizeRules();
    window.setFullScreen(this.isFullScreen);
    this.#stopListening = [
      window.on("focused", () => {
        this.#hasKeyboard = true;
        this.tell("focused", undefined);
      }),
      window.on("blurred", () => {
        this.#hasKeyboard = false;
        this.page.blur();
      }),
      window.on("broughtBack", () => {
        this.#placedAt = performance.now();
      }),
      window.on("changed", (state) => this.#changed(state)),
      window.on("closeAsked", () => this.close()),
    ];
  }

  /** The page has painted backstage. */
  async #goOnStage(surface: number): Promise<void> {
    const { stages } = this.#surroundings;
    const displayId = this.displayId ?? this.#surroundings.displays.primary().id;
    const stage = await stages.take(displayId);
    if (this.#isDestroyed) {
      stages.leave(stage);
      if (!this.#isLost) stages.release(displayId);
      return;
    }
    this.#placedAt = performance.now();
    this.#stage = stage;
    this.#standAs(stage);
    stage.setTitle(this.#title);
    stage.setBounds(this.#home.bounds);
    stage.show();
    this.#stayOnDisplay();
    if (this.page.isCrashed) return;
    stage.host(surface);
    await this.page.nextPaint();
    stages.painted(displayId);
    // Some desktops put a new window behind the one that has the keyboard.
    if (!stage.isInFront && !this.#isDestroyed) stage.activate();
  }

  /** Until the window manager has dealt with a window that is new or becomes full screen. */
  #stayOnDisplay(): void {
    for (const delayMs of CHECK_PLACE_AFTER_MS) {
      setTimeout(() => {
        const display = this.#surroundings.displays.list().find(({ id }) => id === this.displayId);
        const isInPlace = !this.isFullScreen && this.#standsOn?.id === this.displayId;
        if (display && !isInPlace && !this.#isDestroyed) this.returnTo(display);
      }, delayMs).unref();
    }
  }

  #comeForward(): void {
    const window = this.#desktopWindow;
    if (!window) return;
    window.show();
    // The window manager only links it to a window that it knows.
    if (this.#dialog !== null) window.carry(this.#dialog);
    this.#dialog = null;
    if (!this.isForAudience) {
      this.followDisplay();
      const displayId = this.#standsOn?.id ?? this.displayId;
      const display = displayId === null ? null : this.#surroundings.stages.makeWay(displayId);
      if (display) this.setBounds(inTheMiddleOf(display.workArea, this.contentSize));
    }
    window.activate();
  }

  #changed(state: ManagedWindowState): void {
    const before = this.#told;
    this.#told = state;
    const hasMoved = state.bounds.x !== before.bounds.x || state.bounds.y !== before.bounds.y;
    const { width, height } = state.bounds;
    const hasNewSize = width !== before.bounds.width || height !== before.bounds.height;
    if (hasMoved || hasNewSize) this.#askedBounds = null;
    if (state.isFullScreen === this.#askedFullScreen) this.#askedFullScreen = null;
    this.#offerEdges();
    if (before.isMinimized && !state.isMinimized) this.page.takeKeys();
    if (state.isFullScreen && !before.isFullScreen) this.tell("fullScreenEntered", undefined);
    if (!state.isFullScreen && before.isFullScreen) this.tell("fullScreenLeft", undefined);
    // A window manager may choose the wrong display for a window that becomes full screen.
    const isDesktopsChoice = this.isFullScreen && this.isBeingPlaced;
    if ((hasMoved || hasNewSize) && !isDesktopsChoice) {
      if (this.#settling) clearTimeout(this.#settling);
      this.#settling = setTimeout(() => this.#settle(), SETTLING_MS).unref();
    }
    if (hasMoved) this.tell("moved", undefined);
    if (hasNewSize) this.tell("resized", undefined);
  }

  #writeSizeRules(): void {
    const { minimumContentSize: minimum } = this.#options;
    const { workArea } = this.#standsOn ?? this.#surroundings.displays.primary();
    this.#desktopWindow?.setSizeRules({
      // On a small display, the window manager would push the window's lower edge out of sight.
      ...(minimum && { minimum: fittingSize(workArea, minimum) }),
      ...(this.#aspectRatio && { aspectRatio: this.#aspectRatio }),
    });
  }

  /** A window without a frame has no other edges than those of its page. */
  #offerEdges(): void {
    this.page.setResizableByEdges(!this.#options.hasFrame && !this.isFullScreen);
  }

  /** To another display, too; there the window is at home once it has settled. */
  #drag({ x, y }: { readonly x: number; readonly y: number }): void {
    if (!this.#hold || this.isFullScreen) return;
    const { bounds, edges } = this.#hold;
    const aspectRatio = this.#aspectRatio ?? bounds.width / bounds.height;
    this.#desktopWindow?.setBounds(dragBounds(bounds, edges, { x, y }, aspectRatio));
  }

  /** Makes the place where the user has left the window its own. */
  #settle(): void {
    if (this.#settling) clearTimeout(this.#settling);
    this.#settling = null;
    if (this.#isDestroyed || this.#surroundings.isLayoutSettling()) return;
    const displayIdBefore = this.displayId;
    if (this.isFullScreen) this.#home.moveFullScreenTo(this.bounds);
    else this.#home.moveTo(this.bounds);
    this.#assignStage();
    const { displayId } = this;
    if (displayId !== null && displayId !== displayIdBefore) this.tell("displayChanged", { displayId });
  }

  #assignStage(): void {
    if (this.#stage && this.displayId !== null) {
      this.#surroundings.stages.assign(this.#stage, this.displayId);
    }
  }

  #end({ isLost }: { readonly isLost: boolean }): void {
    if (this.#isDestroyed) return;
    this.#isDestroyed = true;
    this.#isLost = isLost;
    this.page.destroy();
    for (const stop of this.#stopListening) stop();
    // Black, also when it is closed on purpose: another window may be about to take its place.
    this.#stage?.vacate();
    if (this.#stage) this.#surroundings.stages.leave(this.#stage);
    else this.#desktopWindow?.withdraw();
    this.#closeEngineWindow().catch(() => undefined);
    queueMicrotask(() => {
      this.tell("closed", undefined);
      this.#surroundings.onClosed(this, isLost);
    });
  }

  async #closeEngineWindow(): Promise<void> {
    if (this.#targetId !== null) await this.#surroundings.browser.closeWindow(this.#targetId);
  }
}

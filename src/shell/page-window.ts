import { readFileSync } from "node:fs";
import { fittingSize, inTheMiddleOf, isSameArea, movedInto } from "./areas";
import type { AudienceStages } from "./audience-stages";
import type {
  CloseRequest,
  Display,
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
import { WindowState } from "./window-state";
import type { AudienceStage, ManagedWindow, OperatorWindow, WindowSystem } from "./window-system";

const CHECK_PLACE_AFTER_MS = [100, 300, 800] as const;

export interface WindowSurroundings {
  readonly browser: Browser;
  readonly system: WindowSystem;
  readonly schemes: PrivateSchemes;
  readonly channel: RequestChannel;
  readonly stages: AudienceStages<AudienceStage>;
  /** Displays have just come, gone or moved, and windows with them. */
  readonly isLayoutSettling: () => boolean;
  readonly onClosed: (window: PageWindow, isLost: boolean) => void;
}

/**
 * The life of a window and its page. The engine needs a moment to open it. What is asked of the window before that
 * happens as soon as it is there.
 */
export class PageWindow extends NoticeBoard<WindowNotices> implements ShellWindow {
  readonly page: EnginePage;
  readonly nativeHandle = null;
  readonly isForAudience: boolean;
  readonly menuBar: WindowOptions["menuBar"];
  readonly #options: WindowOptions;
  readonly #surroundings: WindowSurroundings;
  readonly #state: WindowState;
  /** What the desktop manages: the engine's window itself, or the stage that holds it. */
  #managed: ManagedWindow | null = null;
  #operatorWindow: OperatorWindow | null = null;
  #stage: AudienceStage | null = null;
  /** It may be there before the window. */
  #dialog: number | null = null;
  #stopListening: readonly (() => void)[] = [];
  #targetId: string | null = null;
  /** The engine's window, once there is one. */
  #surface: number | null = null;
  #title: string;
  #aspectRatio: number | undefined;
  #isShown = false;
  #hasKeyboard = false;
  #isDestroyed = false;
  #isLost = false;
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
    this.isForAudience = options.isForAudience;
    this.#state = this.#watchState(bounds);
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
    return this.#state.home.displayId;
  }

  get isShown(): boolean {
    return this.#isShown;
  }

  get isBeingPlaced(): boolean {
    return this.#state.isBeingPlaced;
  }

  get isMinimized(): boolean {
    return this.#state.isMinimized;
  }

  get isFullScreen(): boolean {
    return this.#state.isFullScreen;
  }

  get hasKeyboard(): boolean {
    return this.#hasKeyboard;
  }

  get bounds(): Rectangle {
    return this.#state.bounds;
  }

  get contentSize(): Size {
    const { width, height } = this.bounds;
    return { width, height };
  }

  setBounds(bounds: Rectangle): void {
    this.#state.askForBounds(bounds);
    this.#assignStage();
    this.#managed?.setBounds(bounds);
  }

  /** Back to its place, after the window manager has dealt with displays that came, went or moved. */
  returnTo(display: Display): void {
    if (!this.isForAudience || display.id !== this.displayId) return;
    const { home, reportedBounds } = this.#state;
    home.follow(display);
    if (this.isFullScreen) this.#stage?.fillDisplay();
    if (!this.isFullScreen && !isSameArea(reportedBounds, home.bounds)) this.#stage?.setBounds(home.bounds);
    this.#stage?.show();
  }

  /** Some desktops leave a window behind when its display moves. There, a caption may cover the operator's. */
  followDisplay(): void {
    const display = this.#display;
    const window = this.#operatorWindow;
    if (!window || !display) return;
    const { home, reportedBounds } = this.#state;
    const { bounds: boundsBefore, display: displayBefore } = home;
    const hasDisplayChanged = !displayBefore || !isSameArea(displayBefore.bounds, display.bounds);
    const isLeftBehind = hasDisplayChanged && isSameArea(reportedBounds, boundsBefore);
    home.follow(display);
    if (isLeftBehind || this.#state.reportedDisplay?.id !== display.id) {
      const bounds = movedInto(display.workArea, home.bounds);
      home.moveTo(bounds);
      window.moveToDisplay(bounds).catch(() => undefined);
    } else home.moveTo(reportedBounds);
  }

  /** The window's display as it is now. Undefined while it is unplugged. */
  get #display(): Display | undefined {
    return this.#surroundings.system.displays.list().find(({ id }) => id === this.displayId);
  }

  setAspectRatio(ratio: number): void {
    this.#aspectRatio = ratio;
    this.#writeSizeRules();
  }

  setFullScreen(isFullScreen: boolean): void {
    this.#state.settleNow();
    this.#state.beginPlacing();
    this.#state.askForFullScreen(isFullScreen);
    this.#offerEdges();
    this.#managed?.setFullScreen(isFullScreen);
    if (this.isForAudience && !isFullScreen) this.#managed?.setBounds(this.#state.home.bounds);
    if (isFullScreen) this.#stayOnDisplay();
  }

  get title(): string {
    return this.#title;
  }

  setTitle(title: string): void {
    this.#title = title;
    this.#managed?.setTitle(title);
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
    this.#state.endPlacing();
    this.#comeForward();
  }

  /** After the desktop has given the keyboard to another window. The operator may not have called this one. */
  regainKeyboard(): void {
    this.#state.endPlacing();
    this.#managed?.activate();
  }

  raise(): void {
    this.#managed?.raise();
  }

  restore(): void {
    this.#comeForward();
  }

  /** The window has got the keyboard, and may keep it. */
  takeKeys(): void {
    this.#stage?.focusPage();
  }

  minimize(): void {
    this.#managed?.minimize();
  }

  toggleMaximized(): void {
    this.#managed?.toggleMaximized();
  }

  /** Keeps a dialog of another program above this window. */
  carry(dialog: number): void {
    this.#dialog = dialog;
    this.#managed?.carry(dialog);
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
    const { browser, system } = this.#surroundings;
    const window = await browser.openWindow();
    this.#targetId = window.targetId;
    if (this.#isDestroyed) return this.#closeEngineWindow();
    this.#surface = window.desktopWindowId;
    system.backstage.prepare(this.#surface, this.#firstPlace(), this.#options.backgroundColor);
    if (!this.isForAudience) {
      const { hasFrame, isMinimizable = true } = this.#options;
      const options = { title: this.#title, bounds: this.bounds, hasFrame, isMinimizable };
      this.#operatorWindow = system.manage(this.#surface, options);
      this.#standAs(this.#operatorWindow);
    }
    await this.page.attach(window);
    if (this.#isShown) {
      this.#isShown = false;
      this.show();
    }
  }

  /** The audience's page paints in its final size, else a small picture would be seen first. */
  #firstPlace(): Rectangle {
    return (this.isForAudience && this.isFullScreen && this.#display?.bounds) || this.bounds;
  }

  #watchState(bounds: Rectangle): WindowState {
    const { system, isLayoutSettling } = this.#surroundings;
    const { isForAudience } = this;
    const state = new WindowState({ displays: system.displays, bounds, isForAudience, isLayoutSettling });
    state.on("reported", () => this.#offerEdges());
    state.on("restored", () => this.page.takeKeys());
    state.on("settled", () => this.#assignStage());
    state.on("displayChanged", (change) => this.tell("displayChanged", change));
    for (const name of ["fullScreenEntered", "fullScreenLeft", "moved", "resized"] as const) {
      state.on(name, () => this.tell(name, undefined));
    }
    return state;
  }

  #standAs(window: ManagedWindow): void {
    this.#managed = window;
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
      window.on("broughtBack", () => this.#state.beginPlacing()),
      window.on("changed", (state) => this.#state.report(state)),
      window.on("closeAsked", () => this.close()),
    ];
  }

  /** The page has painted backstage. */
  async #goOnStage(surface: number): Promise<void> {
    const { stages, system } = this.#surroundings;
    const displayId = this.displayId ?? system.displays.primary().id;
    const stage = await stages.take(displayId);
    if (this.#isDestroyed) {
      stages.leave(stage);
      if (!this.#isLost) stages.release(displayId);
      return;
    }
    this.#state.beginPlacing();
    this.#stage = stage;
    this.#standAs(stage);
    stage.setTitle(this.#title);
    stage.setBounds(this.#state.home.bounds);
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
        const isInPlace = !this.isFullScreen && this.#state.reportedDisplay?.id === this.displayId;
        if (this.#display && !isInPlace && !this.#isDestroyed) this.returnTo(this.#display);
      }, delayMs).unref();
    }
  }

  #comeForward(): void {
    const window = this.#managed;
    if (!window) return;
    window.show();
    // The window manager only links it to a window that it knows.
    if (this.#dialog !== null) window.carry(this.#dialog);
    this.#dialog = null;
    if (!this.isForAudience) {
      this.followDisplay();
      const displayId = this.#state.reportedDisplay?.id ?? this.displayId;
      const display = displayId === null ? null : this.#surroundings.stages.makeWay(displayId);
      if (display) this.setBounds(inTheMiddleOf(display.workArea, this.contentSize));
    }
    window.activate();
  }

  #writeSizeRules(): void {
    const { minimumContentSize: minimum } = this.#options;
    const { workArea } = this.#state.reportedDisplay ?? this.#surroundings.system.displays.primary();
    this.#managed?.setSizeRules({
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
    this.#managed?.setBounds(dragBounds(bounds, edges, { x, y }, aspectRatio));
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
    this.#state.stopSettling();
    this.page.destroy();
    for (const stop of this.#stopListening) stop();
    // Black, also when it is closed on purpose: another window may be about to take its place.
    this.#stage?.vacate();
    if (this.#stage) this.#surroundings.stages.leave(this.#stage);
    else this.#managed?.withdraw();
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

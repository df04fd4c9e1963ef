import { readFileSync } from "node:fs";
import { type AudiencePlaces, displayAt } from "./audience-places";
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
import type { Browser, EngineWindow } from "./engine/browser";
import type { RequestChannel } from "./engine/channel";
import { EnginePage } from "./engine/page";
import type { PrivateSchemes } from "./engine/page-files";
import { NoticeBoard } from "./notice-board";
import { DesktopWindow, type DesktopWindowState } from "./x11/desktop-window";
import type { XServer } from "./x11/x-server";

const PLACING_MS = 500;
const COMING_OUT_ATTEMPTS = 25;
/** When a display goes, its windows jump to another one, a moment before the display is known to be gone. */
const SETTLING_MS = 1_000;

export interface WindowSurroundings {
  readonly browser: Browser;
  readonly server: XServer;
  readonly schemes: PrivateSchemes;
  readonly channel: RequestChannel;
  readonly places: AudiencePlaces;
  readonly displays: Displays;
  readonly onClosed: (window: PageWindow, isLost: boolean) => void;
}

/**
 * A window with its page. The engine needs a moment to make it; until then the wishes are kept here, and
 * fulfilled when it is there.
 */
export class PageWindow extends NoticeBoard<WindowNotices> implements ShellWindow {
  readonly page: EnginePage;
  readonly isForAudience: boolean;
  readonly menuBar: WindowOptions["menuBar"];
  readonly #options: WindowOptions;
  readonly #surroundings: WindowSurroundings;
  #desktopWindow: DesktopWindow | null = null;
  #targetId: string | null = null;
  #title: string;
  #aspectRatio: number | undefined;
  #isShown = false;
  /** The audience sees the page, and the black curtain hangs behind it. */
  #isOut = false;
  #placedAt = Number.NEGATIVE_INFINITY;
  #isDestroyed = false;
  #told: DesktopWindowState;
  /** The display that the window was put on. */
  #displayId: number | null;
  /** Asked for, and not yet answered by the desktop. */
  #askedBounds: Rectangle | null = null;
  #askedFullScreen: boolean | null = null;
  /** Where the window was when the pointer took hold of it. */
  #heldAt: Rectangle | null = null;

  constructor(options: WindowOptions, bounds: Rectangle, surroundings: WindowSurroundings) {
    super();
    const { schemes, channel } = surroundings;
    const { backgroundColor } = options;
    const bridgeScript = readFileSync(options.bridgeScript, "utf8");
    this.#options = options;
    this.#surroundings = surroundings;
    this.#title = options.title;
    this.#told = { bounds, isFullScreen: false, isMinimized: false };
    this.#displayId = this.#displayNow();
    this.isForAudience = options.isForAudience;
    this.menuBar = options.menuBar;
    this.page = new EnginePage({ schemes, channel, backgroundColor, bridgeScript });
    this.page.on("painted", () => this.tell("firstPaintReady", undefined));
    this.page.on("closeAsked", () => this.close());
    this.page.on("detached", () => this.#end({ isLost: false }));
    this.page.on("processGone", () => this.#darken());
    this.page.on("held", () => {
      this.#heldAt = this.bounds;
    });
    this.page.on("dragged", (way) => this.#drag(way));
    this.#open().catch(() => this.page.lose("launch-failed"));
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  get displayId(): number | null {
    return this.#displayId;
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

  get bounds(): Rectangle {
    return this.#askedBounds ?? this.#told.bounds;
  }

  get contentSize(): Size {
    const { width, height } = this.bounds;
    return { width, height };
  }

  setBounds(bounds: Rectangle): void {
    this.#askedBounds = bounds;
    this.#displayId = this.#displayNow();
    this.#desktopWindow?.setBounds(bounds);
  }

  /** A full-screen window goes with its display, which the desktop may place anew when another one comes or goes. */
  follow({ id, bounds }: Display): void {
    if (this.isFullScreen && id === this.#displayId) this.#desktopWindow?.setBounds(bounds);
  }

  setAspectRatio(ratio: number): void {
    this.#aspectRatio = ratio;
    this.#writeSizeRules();
  }

  setFullScreen(isFullScreen: boolean): void {
    this.#placedAt = performance.now();
    this.#askedFullScreen = isFullScreen;
    this.#desktopWindow?.setFullScreen(isFullScreen);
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
    if (!this.#desktopWindow) return;
    if (this.isForAudience) {
      if (!wasShown) this.#showToAudience(this.#desktopWindow);
    } else {
      this.#desktopWindow.show({ takesFocus: true });
      this.#desktopWindow.activate();
    }
  }

  focus(): void {
    this.#desktopWindow?.activate();
  }

  restore(): void {
    this.#desktopWindow?.activate();
  }

  minimize(): void {
    this.#desktopWindow?.minimize();
  }

  toggleMaximized(): void {
    this.#desktopWindow?.toggleMaximized();
  }

  /** Keeps a dialog of another program above this window. */
  carry(dialog: number): void {
    this.#desktopWindow?.carry(dialog);
  }

  close(): void {
    if (this.ask()) this.#end({ isLost: false });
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
    const window = await this.#surroundings.browser.openWindow();
    this.#targetId = window.targetId;
    if (this.#isDestroyed) return this.#closeEngineWindow();
    this.#desktopWindow = this.#prepareDesktopWindow(window);
    this.#writeSizeRules();
    if (this.#askedFullScreen) this.#desktopWindow.setFullScreen(true);
    await this.page.attach(window);
    if (this.#isShown) {
      this.#isShown = false;
      this.show();
    }
  }

  #prepareDesktopWindow({ desktopWindowId }: EngineWindow): DesktopWindow {
    const { backgroundColor, hasFrame } = this.#options;
    const options = { title: this.#title, bounds: this.bounds, backgroundColor, hasFrame };
    const window = new DesktopWindow(this.#surroundings.server, desktopWindowId, options);
    window.on("focused", () => this.tell("focused", undefined));
    window.on("blurred", () => this.page.blur());
    window.on("changed", (state) => this.#changed(state));
    return window;
  }

  /** The page has painted backstage. It comes out from behind the curtain once it has painted here, too. */
  #showToAudience(window: DesktopWindow): void {
    this.#placedAt = performance.now();
    this.#darken();
    window.show({ takesFocus: false });
    this.#surroundings.places.raiseDark();
    this.page.nextPaint().then(() => this.#comeOut());
  }

  /** The curtain goes behind the window, which may be getting its frame at this moment. */
  async #comeOut(): Promise<void> {
    this.#isOut = true;
    for (let attempt = 0; attempt < COMING_OUT_ATTEMPTS; attempt += 1) {
      const frame = await this.#desktopWindow?.frame().catch(() => undefined);
      if (this.#isDestroyed || this.page.isCrashed || this.#displayId === null) return;
      try {
        if (frame !== undefined) {
          await this.#surroundings.places.back(this.#displayId, this.#area(), frame);
          return;
        }
      } catch {
        // It has another frame by now.
      }
      await new Promise((resolve) => setTimeout(resolve, 20));
    }
    // Rather no curtain than one in front of the captions.
    if (this.#displayId !== null) this.#surroundings.places.clear(this.#displayId);
  }

  #changed(state: DesktopWindowState): void {
    const before = this.#told;
    this.#told = state;
    const hasMoved = state.bounds.x !== before.bounds.x || state.bounds.y !== before.bounds.y;
    const { width, height } = state.bounds;
    const hasNewSize = width !== before.bounds.width || height !== before.bounds.height;
    if (hasMoved || hasNewSize) this.#askedBounds = null;
    if (state.isFullScreen === this.#askedFullScreen) this.#askedFullScreen = null;
    if (before.isMinimized && !state.isMinimized) this.page.takeKeys();
    if (state.isFullScreen && !before.isFullScreen) this.tell("fullScreenEntered", undefined);
    if (!state.isFullScreen && before.isFullScreen) this.tell("fullScreenLeft", undefined);
    if (this.#isOut && (hasMoved || hasNewSize)) this.#comeOut();
    if (hasMoved) setTimeout(() => this.#settle(), SETTLING_MS).unref();
    if (hasMoved) this.tell("moved", undefined);
    if (hasNewSize) this.tell("resized", undefined);
  }

  #writeSizeRules(): void {
    const { minimumContentSize: minimum } = this.#options;
    this.#desktopWindow?.setSizeRules({
      ...(minimum && { minimum }),
      ...(this.#aspectRatio && { aspectRatio: this.#aspectRatio }),
    });
  }

  #darken(): void {
    if (!this.isForAudience || !this.#isShown || this.#isDestroyed || this.#displayId === null) return;
    this.#surroundings.places.darken(this.#displayId, this.#area());
  }

  /** To another display, too; there the window is at home once it has settled. */
  #drag({ x, y }: { readonly x: number; readonly y: number }): void {
    if (!this.#heldAt || this.isFullScreen) return;
    this.#desktopWindow?.setBounds({ ...this.#heldAt, x: this.#heldAt.x + x, y: this.#heldAt.y + y });
  }

  /** What the audience sees of the window, also while the desktop is still making it full screen. */
  #area(): Rectangle {
    const display = this.#surroundings.displays.list().find(({ id }) => id === this.#displayId);
    return this.isFullScreen && display ? display.bounds : this.bounds;
  }

  #displayNow(): number | null {
    return displayAt(this.#surroundings.displays.list(), this.bounds)?.id ?? null;
  }

  /** The user may have dragged the window to another display. */
  #settle(): void {
    const { displays, places } = this.#surroundings;
    const [earlier, now] = [this.#displayId, this.#displayNow()];
    if (this.#isDestroyed || earlier === null || now === earlier) return;
    if (!displays.list().some(({ id }) => id === earlier)) return;
    this.#displayId = now;
    if (!this.#isOut) return;
    places.clear(earlier);
    this.#comeOut();
  }

  #end({ isLost }: { readonly isLost: boolean }): void {
    if (this.#isDestroyed) return;
    // Also when it is closed on purpose: another window may be about to take its place.
    this.#darken();
    this.#isDestroyed = true;
    this.page.destroy();
    this.#desktopWindow?.withdraw();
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

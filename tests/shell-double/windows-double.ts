import type {
  CapturedKey,
  Page,
  PageEvents,
  ProcessGoneReason,
  Rectangle,
  ShellWindow,
  Size,
  WindowEvents,
  WindowOptions,
  WindowPlace,
  Windows,
  WindowsEvents,
} from "../../src/shell/contract";
import type { RequestChannel } from "../../src/shell/engine/channel";
import { TypedEmitter } from "../../src/shell/typed-emitter";

let lastPageId = 0;

export class WindowsDouble
  extends TypedEmitter<WindowsEvents & { readonly allClosed: undefined }>
  implements Windows
{
  supportsTransparency = true;
  /** All windows in the order in which they were opened. */
  readonly opened: WindowDouble[] = [];
  readonly releasedDisplays: (number | "all")[] = [];
  readonly #channel: RequestChannel;

  constructor(channel: RequestChannel) {
    super();
    this.#channel = channel;
  }

  get last(): WindowDouble {
    const window = this.opened.at(-1);
    if (!window) throw new Error("No window was opened.");
    return window;
  }

  open(options: WindowOptions): ShellWindow {
    const window = new WindowDouble(options, new PageDouble(this.#channel));
    this.opened.push(window);
    this.emit("opened", window);
    window.on("closed", () =>
      // Runs after all other listeners of the window.
      queueMicrotask(() => {
        if (this.opened.every(({ isDestroyed }) => isDestroyed)) this.emit("allClosed", undefined);
      }),
    );
    return window;
  }

  releaseDisplay(displayId: number): void {
    this.releasedDisplays.push(displayId);
  }

  releaseAllDisplays(): void {
    this.releasedDisplays.push("all");
  }
}

export class WindowDouble extends TypedEmitter<WindowEvents> implements ShellWindow {
  nativeHandle: Uint8Array | null = null;
  isDestroyed = false;
  isMinimized = false;
  isFullScreen = false;
  isShown = false;
  hasKeyboard = false;
  bounds: Rectangle;
  title: string;
  aspectRatio: number | null = null;
  /** Number of `focus` calls. */
  focusCount = 0;

  constructor(
    readonly options: WindowOptions,
    readonly page: PageDouble,
  ) {
    super();
    this.title = options.title;
    this.bounds = options.bounds ?? { x: 0, y: 0, ...(options.contentSize ?? { width: 800, height: 600 }) };
  }

  get place(): WindowPlace {
    return { bounds: this.bounds, display: null };
  }

  get contentSize(): Size {
    const { width, height } = this.bounds;
    return { width, height };
  }

  /** Reports the first paint of the page. */
  paint(): void {
    this.emit("firstPaintReady", undefined);
  }

  /** Closes the window like the button on its frame. */
  askToClose(): void {
    this.close();
  }

  setBounds(bounds: Rectangle): void {
    const before = this.bounds;
    this.bounds = bounds;
    if (bounds.x !== before.x || bounds.y !== before.y) this.emit("moved", undefined);
    if (bounds.width !== before.width || bounds.height !== before.height) this.emit("resized", undefined);
  }

  setAspectRatio(ratio: number): void {
    this.aspectRatio = ratio;
  }

  setFullScreen(isFullScreen: boolean): void {
    if (this.isFullScreen === isFullScreen) return;
    this.isFullScreen = isFullScreen;
    this.emit(isFullScreen ? "fullScreenEntered" : "fullScreenLeft", undefined);
  }

  setTitle(title: string): void {
    this.title = title;
  }

  show(): void {
    this.isShown = true;
  }

  focus(): void {
    this.focusCount += 1;
    this.emit("focused", undefined);
  }

  restore(): void {
    this.isMinimized = false;
  }

  close(): void {
    if (this.ask()) this.destroy();
  }

  /** Asks the listeners whether the window may be closed. */
  ask(): boolean {
    let isRefused = false;
    const refuse = () => {
      isRefused = true;
    };
    this.emit("closeRequested", { refuse });
    return !isRefused;
  }

  destroy(): void {
    if (this.isDestroyed) return;
    this.isDestroyed = true;
    this.page.isDestroyed = true;
    queueMicrotask(() => this.emit("closed", undefined));
  }
}

export class PageDouble extends TypedEmitter<PageEvents> implements Page {
  readonly id: number;
  isDestroyed = false;
  isCrashed = false;
  refusesNavigation = false;
  refusesNewWindows = false;
  url: string | null = null;
  readonly pushes: { readonly name: string; readonly payload: unknown }[] = [];
  /** Returns the results of `evaluate`. */
  answerScript: (script: string) => unknown = () => undefined;
  readonly #listeners = new Map<string, Set<(payload: unknown) => void>>();
  #capturedKeys: readonly string[] = [];
  #failLoad: ((error: Error) => void) | null = null;
  readonly #channel: RequestChannel;

  constructor(channel: RequestChannel) {
    super();
    lastPageId += 1;
    this.id = lastPageId;
    this.#channel = channel;
  }

  /** Resolves a moment later, so that a test can make it fail first. */
  async load(url: string): Promise<void> {
    this.url = url;
    await new Promise<void>((resolve, reject) => {
      this.#failLoad = reject;
      queueMicrotask(resolve);
    });
    if (!this.isDestroyed) this.emit("loaded", undefined);
  }

  failLoad(description = "The page cannot be loaded."): void {
    this.emit("loadFailed", { url: this.url ?? "", code: "failed", description });
    this.#failLoad?.(new Error(description));
  }

  push(name: string, payload?: unknown): void {
    if (this.isDestroyed || this.isCrashed) throw new Error("The page is gone.");
    this.pushes.push({ name, payload });
    for (const hear of this.#listeners.get(name) ?? []) hear(payload);
  }

  /** Lets a test receive the messages in place of the page's script. */
  onPush(name: string, hear: (payload: unknown) => void): () => void {
    this.#listeners.set(name, (this.#listeners.get(name) ?? new Set()).add(hear));
    return () => this.#listeners.get(name)?.delete(hear);
  }

  captureKeys(keys: readonly string[]): void {
    this.#capturedKeys = keys;
  }

  refuseNavigation(): void {
    this.refusesNavigation = true;
  }

  refuseNewWindows(): void {
    this.refusesNewWindows = true;
  }

  async nextPaint(): Promise<void> {
    // Nothing is painted here, so there is nothing to wait for.
  }

  async evaluate(script: string): Promise<unknown> {
    return this.answerScript(script);
  }

  /** Sends a request of the page. `frameUrl` simulates another address than the loaded one. */
  invoke(name: string, argument?: unknown, frameUrl: string | null = this.url): Promise<unknown> {
    return this.#channel.request({ pageId: this.id, frameUrl }, name, argument);
  }

  send(name: string, argument?: unknown, frameUrl: string | null = this.url): void {
    this.#channel.message({ pageId: this.id, frameUrl }, name, argument);
  }

  /** Returns true if the key was captured, so that the page doesn't get it. */
  press({ key, code = key, isRepeat = false }: Partial<CapturedKey> & { readonly key: string }): boolean {
    const isCaptured = this.#capturedKeys.includes(key) || this.#capturedKeys.includes(code);
    if (isCaptured) this.emit("keyCaptured", { key, code, isRepeat });
    return isCaptured;
  }

  hang(): void {
    this.emit("unresponsive", undefined);
  }

  die(reason: ProcessGoneReason = "crashed"): void {
    this.isCrashed = true;
    this.emit("processGone", { reason });
  }
}

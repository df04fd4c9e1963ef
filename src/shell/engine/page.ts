import type { ConsoleMessage, Page, PageNotices, ProcessGoneReason, RequestSender } from "../contract";
import { NoticeBoard } from "../notice-board";
import type { AttachedPage } from "./browser";
import type { RequestChannel } from "./channel";
import { uncaughtErrorMessage, writtenMessage } from "./console-messages";
import type { DevToolsSession } from "./devtools-connection";
import { watchForHang } from "./hang-watch";
import type { DrawnMenu } from "./menu-bar-script";
import { answerPageRequests, type PrivateSchemes } from "./page-files";
import { PAGE_BINDING, PageLink } from "./page-link";
import { PageMenuBar } from "./page-menu-bar";
import { type PageMessage, pageScript, RECEIVER_MARK, type ShellMessage, type Shortcut } from "./page-script";
import { engineAddress, privateAddress } from "./private-addresses";
import type { HeldEdges } from "./window-handles";

const LOAD_TIMEOUT_MS = 30_000;
/** Pages paint backstage, too. If one does not for this long, it is shown as it is. */
const PAINT_TIMEOUT_MS = 3_000;
/** The question follows the page's wish to leave at once. */
const NAVIGATION_QUESTION_MS = 1_000;
/** An engine that is only slow answers within it. A page that hangs keeps nobody longer. */
const LAST_WORDS_MS = 2_000;
/** Pushes leave garbage behind, which the engine lets grow to 256 MB. Collecting it takes the console 25 ms. */
const COLLECT_GARBAGE_AFTER_MS = 5_000;
/** The other ends of a page's process count as crashes. */
const GONE_REASONS: Readonly<Record<string, ProcessGoneReason>> = {
  killed: "killed",
  oom: "out-of-memory",
};

let lastPageId = 0;

interface EnginePageNotices extends PageNotices {
  readonly painted: undefined;
  /** The user asked the window to close. It stays until the shell closes it. */
  readonly closeAsked: undefined;
  /** The engine has closed the page's window by itself. */
  readonly detached: undefined;
  /** The pointer took hold of the window, to resize it by its edges or to move it. */
  readonly held: { readonly edges: HeldEdges };
  /** How far the pointer has gone since. */
  readonly dragged: { readonly x: number; readonly y: number };
  /** Chosen from the menu, or by its keys. */
  readonly commandCalled: { readonly command: number };
}

interface EnginePageOptions {
  readonly schemes: PrivateSchemes;
  readonly channel: RequestChannel;
  readonly bridgeScript: string;
  readonly backgroundColor: string;
  /** For a page that never works for long once it has painted: another such page, asked for a sign of life. */
  readonly askAnotherPage?: (() => Promise<unknown>) | undefined;
}

/** A load that is under way. */
interface Load {
  readonly address: string;
  readonly done: () => void;
  readonly fail: (error: Error) => void;
}

class LoadError extends Error {
  override readonly name = "LoadError";

  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** One page of the engine. It can be used before the engine has made it: what is asked then, waits. */
export class EnginePage extends NoticeBoard<EnginePageNotices> implements Page {
  readonly id: number;
  readonly #options: EnginePageOptions;
  readonly #attached: Promise<DevToolsSession>;
  #settleAttached: { resolve(session: DevToolsSession): void; reject(error: Error): void } | null = null;
  #session: DevToolsSession | null = null;
  /** The engine names the main frame like the page. */
  #mainFrameId = "";
  #frameUrl: string | null = null;
  readonly #link: PageLink;
  #captured: readonly string[] = [];
  #shortcuts: readonly Shortcut[] = [];
  readonly #menuBar = new PageMenuBar((command) => this.tell("commandCalled", { command }));
  #areEdgesResizable = false;
  #load: Load | null = null;
  #hasPainted = false;
  #refusesNavigation = false;
  #navigationAskedAt = Number.NEGATIVE_INFINITY;
  #stopWatching: () => void = () => undefined;
  /** Runs out when nothing has been pushed for a while: no cue moves then. */
  #quietTimer: NodeJS.Timeout | null = null;
  #isDestroyed = false;
  #isCrashed = false;

  constructor(options: EnginePageOptions) {
    super();
    lastPageId += 1;
    this.id = lastPageId;
    this.#options = options;
    this.#link = new PageLink({
      onMessage: (message, answer) => this.#receive(message, answer),
      onDocument: () => {
        this.#sendKeys();
        this.#sendEdges();
      },
    });
    this.#attached = new Promise((resolve, reject) => {
      this.#settleAttached = { resolve, reject };
    });
    this.#attached.catch(() => undefined);
  }

  get url(): string | null {
    return this.#frameUrl && this.#outsideAddress(this.#frameUrl);
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  get isCrashed(): boolean {
    return this.#isCrashed;
  }

  async load(url: string): Promise<void> {
    try {
      await this.#loadAddress(url);
    } catch (error) {
      const code = error instanceof LoadError ? error.code : "failed";
      const description = error instanceof Error ? error.message : String(error);
      if (!this.#isDestroyed) this.tell("loadFailed", { url, code, description });
      throw error;
    }
  }

  push(name: string, payload?: unknown): void {
    if (this.#isDestroyed || this.#isCrashed) throw new Error(`The page is gone; "${name}" was not sent.`);
    this.#link.send({ kind: "push", name, payload });
    const collectGarbage = () => this.#session?.send("HeapProfiler.collectGarbage");
    this.#quietTimer ??= setTimeout(collectGarbage, COLLECT_GARBAGE_AFTER_MS).unref();
    this.#quietTimer.refresh();
  }

  captureKeys(keys: readonly string[]): void {
    this.#captured = keys;
    this.#sendKeys();
  }

  setMenus(menus: readonly DrawnMenu[], shortcuts: readonly Shortcut[], isAlwaysShown: boolean): void {
    this.#menuBar.show(menus, isAlwaysShown);
    this.#shortcuts = shortcuts;
    this.#sendKeys();
  }

  /** For a window without a frame. */
  setResizableByEdges(areResizable: boolean): void {
    if (areResizable === this.#areEdgesResizable) return;
    this.#areEdgesResizable = areResizable;
    this.#sendEdges();
  }

  /** An editing command of the browser, such as "copy", where the cursor is. */
  edit(command: string): void {
    this.#session?.send("Input.dispatchKeyEvent", { type: "rawKeyDown", commands: [command] });
  }

  /** After its window was minimised the page gets no keys, although the window has them, until this. */
  takeKeys(): void {
    this.#session?.send("Page.bringToFront");
  }

  /** The keyboard went to another window. The page, kept awake, would go on as if it had it. */
  blur(): void {
    this.#session?.send("Runtime.evaluate", { expression: "dispatchEvent(new Event('blur'))" });
  }

  /** What the engine tells a page whose window is closed on its frame. All that the page then sends has arrived. */
  async finish(): Promise<void> {
    const parameters = { expression: "dispatchEvent(new Event('beforeunload'))" };
    await this.#session?.call("Runtime.evaluate", parameters, LAST_WORDS_MS).catch(() => undefined);
  }

  refuseNavigation(): void {
    this.#refusesNavigation = true;
  }

  refuseNewWindows(): void {
    // No page ever opens one: `window.open` does nothing, and the browser closes what still gets through.
  }

  async evaluate(script: string): Promise<unknown> {
    const session = await this.#attached;
    return session.evaluate(script);
  }

  /** Prepares the page before its first script, then lets it run. */
  async attach(attached: AttachedPage): Promise<void> {
    const { session, targetId } = attached;
    const { schemes, bridgeScript, backgroundColor } = this.#options;
    this.#session = session;
    this.#mainFrameId = targetId;
    this.#link.connect(attached);
    this.#listen(session);
    answerPageRequests(session, schemes, {
      mayLoad: (url, frameId) => this.#mayLoad(url, frameId),
      onStatus: (url, status) => {
        if (status >= 400 && url === this.#load?.address) {
          this.#load.fail(new LoadError(String(status), `The page was answered with status ${status}.`));
        }
      },
    });
    const [red, green, blue] = [1, 3, 5].map((at) => Number.parseInt(backgroundColor.slice(at, at + 2), 16));
    const originPattern = `^https://[a-z0-9-]+\\.(${[...schemes.names].join("|")})\\.invalid$`;
    await Promise.all([
      session.call("Fetch.enable", { patterns: [{ urlPattern: "*" }] }),
      session.call("Page.enable"),
      session.call("Runtime.enable"),
      // Keeps the page awake while it is hidden or minimised.
      session.call("Emulation.setFocusEmulationEnabled", { enabled: true }),
      session.call("Emulation.setDefaultBackgroundColorOverride", {
        color: { r: red, g: green, b: blue, a: 1 },
      }),
      session.call("Runtime.addBinding", { name: PAGE_BINDING }),
      // The first script gets the keys first. While the menu is open, they belong to it.
      this.#menuBar.connect(attached),
      session.call("Page.addScriptToEvaluateOnNewDocument", {
        source: pageScript({ binding: PAGE_BINDING, originPattern, bridgeScript }),
      }),
      session.call("Runtime.runIfWaitingForDebugger"),
    ]);
    const askAnotherPage = async () => {
      if (!this.#hasPainted || !this.#options.askAnotherPage) throw new Error("This page is given time.");
      await this.#options.askAnotherPage();
    };
    this.#stopWatching = watchForHang(session, askAnotherPage, {
      hung: () => {
        this.tell("unresponsive", undefined);
        // Ends the script that does not end by itself; the page lives on.
        if (!this.#isDestroyed) session.send("Runtime.terminateExecution");
      },
      recovered: () => this.tell("responsive", undefined),
      // A dead page is replaced, a hung one would stay.
      hopeless: () => session.send("Page.crash"),
    });
    this.#settleAttached?.resolve(session);
  }

  /** The page's process has ended, or never came to life. */
  lose(reason: ProcessGoneReason, exitCode?: number): void {
    if (this.#isDestroyed || this.#isCrashed) return;
    this.#isCrashed = true;
    this.#end(`The page's process is gone: ${reason}.`);
    this.tell("processGone", { reason, exitCode });
  }

  destroy(): void {
    this.#isDestroyed = true;
    this.#end("The page was closed.");
  }

  /** Two frames from now, or after the time-out: whatever changed before is on the screen. */
  async nextPaint(): Promise<void> {
    const twoFrames = "new Promise(done => requestAnimationFrame(() => requestAnimationFrame(() => done())))";
    const parameters = { expression: twoFrames, awaitPromise: true };
    await this.#session?.call("Runtime.evaluate", parameters, PAINT_TIMEOUT_MS).catch(() => undefined);
  }

  #end(why: string): void {
    this.#stopWatching();
    if (this.#quietTimer) clearTimeout(this.#quietTimer);
    this.#link.close();
    this.#settleAttached?.reject(new Error(why));
    this.#load?.fail(new Error(why));
  }

  #listen(session: DevToolsSession): void {
    session.on("Target.targetCrashed", ({ status, errorCode }) =>
      this.lose(GONE_REASONS[status] ?? "crashed", errorCode),
    );
    session.on("Target.detachedFromTarget", () => this.tell("detached", undefined));
    session.on("Page.frameNavigated", ({ frame }) => {
      if (frame.id === this.#mainFrameId) this.#frameUrl = frame.url + (frame.urlFragment ?? "");
    });
    session.on("Page.navigatedWithinDocument", ({ frameId, url }) => {
      if (frameId === this.#mainFrameId) this.#frameUrl = url;
    });
    session.on("Runtime.consoleAPICalled", (call) => {
      if (call.args[0]?.value !== RECEIVER_MARK) this.#tellConsoleMessage(writtenMessage(call));
    });
    session.on("Runtime.exceptionThrown", (event) => this.#tellConsoleMessage(uncaughtErrorMessage(event)));
    session.on("Page.loadEventFired", () => this.#loaded(session));
    session.on("Page.frameRequestedNavigation", () => {
      this.#navigationAskedAt = performance.now();
    });
    session.on("Page.javascriptDialogOpening", ({ type }) => {
      // The browser asks the same question before a navigation and before it closes the window.
      const isNavigation = performance.now() - this.#navigationAskedAt < NAVIGATION_QUESTION_MS;
      this.#navigationAskedAt = Number.NEGATIVE_INFINITY;
      const isAllowed = this.#load !== null || (isNavigation && !this.#refusesNavigation);
      // The page stands still until this answer.
      session.send("Page.handleJavaScriptDialog", { accept: type === "beforeunload" && isAllowed });
      if (type === "beforeunload" && !isAllowed && !isNavigation) this.tell("closeAsked", undefined);
    });
  }

  #mayLoad(engineUrl: string, frameId: string): boolean {
    if (frameId !== this.#mainFrameId) return false;
    return engineUrl === this.#load?.address || !this.#refusesNavigation;
  }

  async #loadAddress(url: string): Promise<void> {
    const session = await this.#attached;
    const address = engineAddress(url, this.#options.schemes.names);
    if (address === null) throw new Error(`There is no page at ${url}.`);
    this.#load?.fail(new Error("Another page was loaded instead."));
    let timer: NodeJS.Timeout | undefined;
    const loaded = new Promise<void>((resolve, reject) => {
      this.#load = { address, done: resolve, fail: reject };
      timer = setTimeout(() => reject(new Error("The page took too long to load.")), LOAD_TIMEOUT_MS);
    });
    const load = this.#load;
    try {
      const navigation = session.call<{ readonly errorText?: string }>(
        "Page.navigate",
        { url: address },
        LOAD_TIMEOUT_MS,
      );
      const navigated = navigation.then(({ errorText }) => {
        if (errorText) throw new LoadError(errorText, "The engine could not load the page.");
      });
      await Promise.all([navigated, loaded]);
    } finally {
      clearTimeout(timer);
      if (this.#load === load) this.#load = null;
    }
  }

  #loaded(session: DevToolsSession): void {
    if (this.#frameUrl === null || this.#frameUrl === "about:blank") return;
    // Without a gesture in the page the browser would close its window without asking.
    session.send("Runtime.evaluate", { expression: "1", userGesture: true });
    this.#load?.done();
    this.tell("loaded", undefined);
    setTimeout(() => this.#painted(), PAINT_TIMEOUT_MS).unref();
  }

  #painted(): void {
    if (this.#hasPainted || this.#isDestroyed || this.#isCrashed) return;
    this.#hasPainted = true;
    this.tell("painted", undefined);
  }

  #receive(message: PageMessage, answer: (message: ShellMessage) => void): void {
    switch (message.kind) {
      case "painted":
        this.#painted();
        break;
      case "shortcut":
        this.tell("commandCalled", { command: message.command });
        break;
      case "held":
        this.tell("held", { edges: message.edges });
        break;
      case "dragged":
        this.tell("dragged", { x: message.x, y: message.y });
        break;
      case "key": {
        const { key, code, isRepeat } = message;
        this.tell("keyCaptured", { key, code, isRepeat });
        break;
      }
      case "send":
        this.#options.channel.message(this.#sender(), message.name, message.argument);
        break;
      case "invoke":
        this.#options.channel
          .request(this.#sender(), message.name, message.argument)
          .then((value) => answer({ kind: "reply", id: message.id, value }))
          .catch((error: unknown) => {
            const text = error instanceof Error ? error.message : String(error);
            answer({ kind: "failure", id: message.id, message: text });
          });
        break;
    }
  }

  #sender(): RequestSender {
    return { pageId: this.id, frameUrl: this.url };
  }

  #outsideAddress(engineUrl: string): string {
    return privateAddress(engineUrl, this.#options.schemes.names) ?? engineUrl;
  }

  #sendKeys(): void {
    // A new document gets them as its first message.
    if (!this.#link.hasDocument) return;
    this.#link.send({ kind: "keys", captured: this.#captured, shortcuts: this.#shortcuts });
  }

  #sendEdges(): void {
    if (this.#link.hasDocument) this.#link.send({ kind: "edges", areResizable: this.#areEdgesResizable });
  }

  #tellConsoleMessage(message: ConsoleMessage): void {
    this.tell("consoleMessage", { ...message, source: this.#outsideAddress(message.source) });
  }
}

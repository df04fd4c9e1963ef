/**
 * The interface between the main process and the desktop it runs on. The main process imports only this file and the
 * geometry in `areas`, so that it doesn't depend on the browser engine or the window system.
 *
 * An operation that a system doesn't support returns "unsupported" or "not available", or rejects. It never pretends
 * to succeed.
 */

/** Ends the subscription. */
export type Unsubscribe = () => void;

/** Source of events. Listeners are called in the order in which they subscribed. */
export interface Subscribable<Events> {
  on<Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void): Unsubscribe;
}

export interface Shell {
  readonly facts: ProcessFacts;
  readonly application: Application;
  readonly session: PageSession;
  readonly channel: Channel;
  readonly displays: Displays;
  readonly windows: Windows;
  readonly menu: ApplicationMenu;
  readonly dialogs: Dialogs;
  readonly desktop: Desktop;
  readonly power: Power;
  readonly secureStorage: SecureStorage;
  /** Null if the system doesn't update programs itself. */
  readonly updater: SystemUpdater | null;
  /** Null if the system allows programs in any folder. */
  readonly applicationsFolder: ApplicationsFolder | null;
}

// ---------------------------------------------------------------------------------------------------------
// The process

export type ShellPlatform = "darwin" | "win32" | "linux";

export interface ProcessFacts {
  readonly platform: ShellPlatform;
  /** True for a packaged program, false in development. */
  readonly isPackaged: boolean;
  readonly isAppStoreBuild: boolean;
  readonly applicationVersion: string;
  readonly shellVersion: string;
  readonly executablePath: string;
  readonly folders: {
    readonly resources: string;
    /** Folder of the running main script, which also contains the pages and their bridges. */
    readonly mainScript: string;
    /** Folder where the system keeps the data of all this user's applications. */
    readonly applicationData: string;
    readonly home: string;
    readonly temporary: string;
  };
  /** Value of a command-line switch ("--name=value"): "" if it has no value, null if it is missing. */
  commandLineSwitch(name: string): string | null;
}

export interface QuitRequest {
  /** Cancels this quit. The user can quit again later. */
  cancel(): void;
}

export interface UncaughtError {
  readonly error: unknown;
  readonly origin: "exception" | "rejection";
}

export type ProcessGoneReason = "clean-exit" | "crashed" | "killed" | "out-of-memory" | "launch-failed";

export interface ProcessEnd {
  readonly reason: ProcessGoneReason;
  /** Undefined if the system reported none. For a killed process, the number of the signal. */
  readonly exitCode?: number;
}

export interface ApplicationEvents {
  /** The user started the program again while this process was running. The new process has ended itself. */
  readonly secondLaunch: undefined;
  /** The user activated the running application again, for example from the macOS dock. */
  readonly activated: undefined;
  readonly windowFocused: undefined;
  readonly allWindowsClosed: undefined;
  /** First event of a quit. Next, every window is asked to close, and each can cancel the quit. */
  readonly quitRequested: QuitRequest;
  /** Last event of a quit, which can no longer be cancelled. */
  readonly quitting: undefined;
  /** For information only. Listeners don't change how the process handles the error. */
  readonly uncaughtError: UncaughtError;
  /** The browser engine has never started, so no window can be shown. */
  readonly engineUnusable: undefined;
  /** A process that doesn't belong to a single page has ended: the engine itself, or one of its helpers. */
  readonly childProcessGone: ProcessEnd & { readonly type: string };
}

export interface Application extends Subscribable<ApplicationEvents> {
  /** Runs every page in the engine's process sandbox. Call it before `whenReady`. */
  enableSandbox(): void;
  readonly name: string;
  setName(name: string): void;
  /** Call it before `whenReady`. The single-instance lock belongs to this folder. */
  setUserDataFolder(path: string): void;
  readonly userDataFolder: string;
  /** Folder for the data that pages store. By default, it is in the user-data folder. Call it before `whenReady`. */
  setSessionDataFolder(path: string): void;
  /**
   * Returns false if another process already uses this user-data folder. That process gets `secondLaunch`. If it hangs
   * and `mayReplaceHanging` resolves to true, it is killed, and this process gets the folder. The signal is aborted when
   * the other process continues or ends.
   */
  requestSingleInstanceLock(mayReplaceHanging: (signal: AbortSignal) => Promise<boolean>): Promise<boolean>;
  readonly isReady: boolean;
  /** The first call launches the browser engine. Resolves before the engine can show a page, which takes a second. */
  whenReady(): Promise<void>;
  /** Starts a quit: `quitRequested`, then a close request to each window, then `quitting`. */
  quit(): void;
  /** Ends the engine with all pages, so that it no longer writes to any folder. This process continues. */
  closeEngine(): Promise<void>;
  /** Ends the process at once, without events and without asking the windows. */
  exit(status: number): void;
  /** Starts the program again with these arguments after this process has ended. */
  relaunch(args: readonly string[]): void;
}

// ---------------------------------------------------------------------------------------------------------
// Pages

export interface SchemeAnswer {
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: Uint8Array | string;
}

export interface PageSession {
  /**
   * Registers a private scheme, whose addresses have a host and a path and count as secure. Call it before
   * `whenReady`.
   */
  registerPrivateScheme(scheme: string): void;
  /** Answers all requests of pages to this scheme. Requests to other addresses fail. */
  servePrivateScheme(scheme: string, answer: (url: string) => Promise<SchemeAnswer>): Promise<void>;
  /** Denies every permission that a page requests or queries. */
  refusePermissions(): void;
}

export interface CapturedKey {
  readonly key: string;
  readonly code: string;
  readonly isRepeat: boolean;
}

export interface ConsoleMessage {
  readonly level: "debug" | "info" | "warning" | "error";
  readonly text: string;
  readonly source: string;
  readonly line: number;
}

export interface LoadFailure {
  readonly url: string;
  /** HTTP status of the answer, or the engine's name for the failure. */
  readonly code: string;
  readonly description: string;
}

export interface PageEvents {
  readonly loaded: undefined;
  readonly loadFailed: LoadFailure;
  readonly processGone: ProcessEnd;
  readonly unresponsive: undefined;
  readonly responsive: undefined;
  /** The user pressed a key from `captureKeys`. The page doesn't receive it. */
  readonly keyCaptured: CapturedKey;
  readonly consoleMessage: ConsoleMessage;
}

export interface Page extends Subscribable<PageEvents> {
  /** Unique among all pages of this process. */
  readonly id: number;
  /** Exact current address. Null before the first one has loaded. */
  readonly url: string | null;
  readonly isDestroyed: boolean;
  readonly isCrashed: boolean;
  /** Rejects when the address cannot be loaded. */
  load(url: string): Promise<void>;
  /** Sends a message to the page. Messages arrive in the order sent. Throws if the page has ended. */
  push(name: string, payload?: unknown): void;
  /**
   * Reports these keys as `keyCaptured` instead of sending them to the page. They are matched by `key` or physical
   * `code`.
   */
  captureKeys(keys: readonly string[]): void;
  /** Blocks navigation that the page itself starts. */
  refuseNavigation(): void;
  refuseNewWindows(): void;
  /** Resolves after two frames, when all earlier changes are visible, or after a time-out. */
  nextPaint(): Promise<void>;
  /** Runs a script in the page and returns its result. Used by the program's self-check. */
  evaluate(script: string): Promise<unknown>;
}

/** Sender of a request. Both values come from the engine, so that a page cannot forge them. */
export interface RequestSender {
  readonly pageId: number;
  /** Exact address of the sending frame. Null if the frame has gone. */
  readonly frameUrl: string | null;
}

export type RequestHandler = (sender: RequestSender, argument: unknown) => unknown;

export interface Channel {
  /**
   * Registers the only handler of a named request. If it throws, the page's promise rejects. Callers may replace this
   * method with one that observes the requests and calls the original.
   */
  handle: (name: string, handler: RequestHandler) => void;
  removeHandler(name: string): void;
  /** Listens to one-way messages, which get no reply. */
  listen(name: string, listener: (sender: RequestSender, argument: unknown) => void): Unsubscribe;
}

// ---------------------------------------------------------------------------------------------------------
// Displays and windows

/** In the desktop's units, which may be larger than pixels. */
export interface Rectangle {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Display {
  /** Stable as long as the display is connected to the same output of the computer. */
  readonly id: number;
  readonly label: string;
  readonly isInternal: boolean;
  readonly bounds: Rectangle;
  /** In physical pixels, which may be smaller than the desktop's units. */
  readonly resolution: Size;
  /** The bounds without the desktop's panels. */
  readonly workArea: Rectangle;
}

export type DisplayMetric = "bounds" | "workArea" | "scaleFactor" | "rotation";

export interface DisplayEvents {
  readonly added: Display;
  readonly removed: Display;
  readonly changed: { readonly display: Display; readonly metrics: readonly DisplayMetric[] };
}

export interface Displays extends Subscribable<DisplayEvents> {
  /** Always in the same order. */
  list(): readonly Display[];
  primary(): Display;
}

/** Where a window belongs outside of full screen, even while its display is unplugged. */
export interface WindowPlace {
  readonly bounds: Rectangle;
  readonly display: Display | null;
}

export interface WindowOptions {
  readonly title: string;
  /** "#rrggbb", shown until the page has painted. */
  readonly backgroundColor: string;
  /** Bounds, or a content size for which the window manager chooses the position. */
  readonly bounds?: Rectangle;
  readonly contentSize?: Size;
  /** Place of an earlier window that this one replaces, instead of bounds or a size. */
  readonly place?: WindowPlace | undefined;
  readonly minimumContentSize?: Size;
  /** The window's display, if the bounds don't tell because others mirror it. */
  readonly displayId?: number;
  readonly hasFrame: boolean;
  readonly hasShadow: boolean;
  /** Ignored if `Windows.supportsTransparency` is false: the window is opaque then. */
  readonly isTransparent: boolean;
  /**
   * Set for a window that the audience sees. If the window or its process dies, its area stays black until another
   * window has painted there, or until `releaseDisplay`. The same holds for a display that was unplugged and comes
   * back. Only if the operator's window can't be seen elsewhere, no black is left in front of it.
   */
  readonly isForAudience: boolean;
  /** True by default. If false, the user also can't keep the window behind others. */
  readonly isMinimizable?: boolean;
  /** On systems with a menu bar in each window: always shown, or only after F10. */
  readonly menuBar: "shown" | "on-call";
  /** Script that runs before any script of the page. Null if the window loads no page. */
  readonly bridgeScript: string | null;
}

export interface CloseRequest {
  refuse(): void;
}

export interface DisplayChange {
  readonly displayId: number;
  /** The window returns to its former display. */
  refuse(): void;
}

export interface WindowEvents {
  /** The page has painted for the first time, even if the window is still hidden. */
  readonly firstPaintReady: undefined;
  readonly closeRequested: CloseRequest;
  readonly closed: undefined;
  readonly resized: undefined;
  readonly moved: undefined;
  /**
   * The user has moved the window to another display. Not sent when the desktop moves it because displays have
   * changed.
   */
  readonly displayChanged: DisplayChange;
  readonly fullScreenEntered: undefined;
  readonly fullScreenLeft: undefined;
  readonly focused: undefined;
}

/**
 * A window that can be used immediately after `open`: operations are queued until the desktop has created it.
 * Properties return the last requested value or the last one that the desktop reported.
 */
export interface ShellWindow extends Subscribable<WindowEvents> {
  readonly page: Page;
  /** Identifies the window for the application's native module. Null on systems without one. */
  readonly nativeHandle: Uint8Array | null;
  readonly isDestroyed: boolean;
  readonly isMinimized: boolean;
  readonly isFullScreen: boolean;
  /** Whether the window has the keyboard focus. */
  readonly hasKeyboard: boolean;
  readonly bounds: Rectangle;
  readonly contentSize: Size;
  /** The last place that the program or the user has chosen. */
  readonly place: WindowPlace;
  setBounds(bounds: Rectangle): void;
  /** Width divided by height. The window manager keeps it while the user resizes the window. */
  setAspectRatio(ratio: number): void;
  /** Fills the display that the window is on. */
  setFullScreen(isFullScreen: boolean): void;
  readonly title: string;
  setTitle(title: string): void;
  /** Shows the window, which is hidden at first. */
  show(): void;
  focus(): void;
  restore(): void;
  /** Requests that the window closes, which a listener can refuse. The operator's page first sends its unsaved data. */
  close(): void;
  /** Closes the window without asking. `closed` is still sent. */
  destroy(): void;
}

export interface WindowsEvents {
  /** Sent before any other event of the window or its page. */
  readonly opened: ShellWindow;
}

export interface Windows extends Subscribable<WindowsEvents> {
  readonly supportsTransparency: boolean;
  open(options: WindowOptions): ShellWindow;
  /** Removes the black that replaced a lost window, because the operator wants to use the display again. */
  releaseDisplay(displayId: number): void;
  /** Removes the black from all displays, including unplugged ones, even if a killed program has left it. */
  releaseAllDisplays(): void;
}

// ---------------------------------------------------------------------------------------------------------
// Menu, dialogs and the rest of the desktop

export type StandardMenu = "application" | "file" | "edit" | "view";
export type StandardMenuItem = "close-window" | "minimize" | "zoom" | "bring-all-to-front";

export type MenuItem =
  | { readonly kind: "separator" }
  | { readonly kind: "standard"; readonly item: StandardMenuItem }
  | {
      readonly kind: "command";
      readonly id?: string;
      readonly label: string;
      /** For example "CommandOrControl+1". */
      readonly shortcut?: string;
      readonly run: () => void;
    };

export type Menu =
  | { readonly kind: "standard"; readonly menu: StandardMenu }
  | {
      readonly kind: "custom";
      readonly role: "file" | "window" | "help";
      readonly items: readonly MenuItem[];
    };

export interface ApplicationMenu {
  /** Replaces the whole menu. `locale` is the language of the system's own commands. */
  replace(menus: readonly Menu[], locale: string): void;
}

export interface MessageBoxOptions {
  readonly kind: "info" | "warning" | "error" | "question";
  readonly title: string;
  readonly message: string;
  readonly detail?: string;
  readonly buttons: readonly string[];
  readonly defaultButton?: number;
  readonly cancelButton?: number;
  /** Closes the message box. `messageBox` rejects then. */
  readonly signal?: AbortSignal;
}

export interface FileFilter {
  readonly name: string;
  /** Without the leading dot. */
  readonly extensions: readonly string[];
}

export interface FileDialogOptions {
  readonly title?: string;
  readonly startPath?: string;
  readonly filters?: readonly FileFilter[];
  // Ignored by systems whose dialogs don't support them:
  readonly message?: string;
  readonly buttonLabel?: string;
  readonly showsHiddenFiles?: boolean;
}

export interface OpenDialogOptions extends FileDialogOptions {
  readonly foldersOnly?: boolean;
}

/** File that the user has chosen, with a bookmark that lets the program open it again later. */
export interface BookmarkedFile {
  readonly path: string;
  readonly bookmark: string;
}

export interface Dialogs {
  /** Works before any window exists. Resolves when the user has closed the dialog. */
  errorBox(title: string, text: string): Promise<void>;
  /** Returns the index of the pressed button. */
  messageBox(options: MessageBoxOptions): Promise<number>;
  /** Returns the chosen path, or null if cancelled. */
  saveFile(options: FileDialogOptions): Promise<string | null>;
  openFile(options: OpenDialogOptions): Promise<string | null>;
  /**
   * For a sandboxed program, which may only read files that the user has chosen. Rejects on systems without
   * bookmarks.
   */
  openBookmarkedFile(options: OpenDialogOptions): Promise<BookmarkedFile | null>;
  /**
   * Gives the program access to a bookmarked file or folder. The returned function ends it. Throws if access is
   * denied.
   */
  startAccess(bookmark: string): () => void;
}

export interface Desktop {
  /** Opens a web address in the default browser. Rejects if that fails. */
  openUrl(url: string): Promise<void>;
  /** Opens a folder. Returns "" on success, otherwise the error message. */
  openFolder(path: string): Promise<string>;
  revealFile(path: string): void;
  /** Rejects if the text could not be copied. */
  writeClipboard(text: string): Promise<void>;
  readonly isOnline: boolean;
  /** Preferred language of the user's system, such as "de-AT". */
  readonly systemLocale: string;
}

export interface PowerEvents {
  readonly resumed: undefined;
  readonly shuttingDown: undefined;
}

export interface Power extends Subscribable<PowerEvents> {
  /** Keeps the displays awake until stopped. Returns the id of the blocker. */
  startDisplaySleepBlocker(): number;
  stopDisplaySleepBlocker(id: number): void;
  isDisplaySleepBlockerStarted(id: number): boolean;
}

export interface DecryptedSecret {
  readonly plaintext: string;
  /** The value was encrypted in an older format and should be saved again. */
  readonly shouldReEncrypt: boolean;
}

/** Part of an encrypted value, with its byte offset in the whole. */
export interface SealedPart {
  readonly position: number;
  readonly bytes: Uint8Array;
}

/** Encrypts values with a key from the system's keyring. Unavailable without a keyring. */
export interface SecureStorage {
  isAvailable(): Promise<boolean>;
  encrypt(plaintext: string): Promise<Uint8Array>;
  decrypt(sealed: Uint8Array): Promise<DecryptedSecret>;
  /**
   * Encrypts a text that is so long that doing it at once would block the show. Each part is encrypted when the
   * caller requests it. The parts are not in the order of their positions. The text may be passed as UTF-8.
   */
  encryptInParts(plaintext: Iterable<string | Uint8Array>): AsyncIterable<SealedPart>;
  /** Rejects if `decrypt` would. The parts must be in order. */
  assertOpens(sealed: AsyncIterable<Uint8Array>): Promise<void>;
}

// ---------------------------------------------------------------------------------------------------------
// The installed program

export interface SystemUpdaterEvents {
  readonly failed: undefined;
  readonly noUpdateFound: undefined;
  /** The update is downloaded and can be installed. */
  readonly staged: undefined;
}

/** The system's own updater, which downloads the update from the given address. */
export interface SystemUpdater extends Subscribable<SystemUpdaterEvents> {
  /** Address of a JSON document with the address of the update archive. */
  setFeedUrl(url: string): void;
  checkForUpdates(): void;
  /** Quits the application normally and then installs the downloaded update. */
  quitAndInstall(): void;
}

/** Folder in which the system expects its programs. */
export interface ApplicationsFolder {
  readonly path: string;
  readonly holdsApplication: boolean;
  /** Returns false if the program was not moved. `mayReplace` decides whether an existing copy is replaced. */
  moveApplicationThere(options: { readonly mayReplace: () => boolean }): boolean;
}

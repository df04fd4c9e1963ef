/**
 * What the main process knows of the desktop it runs on. Beside the geometry in `areas`, it imports this file only;
 * which engine draws the pages and which system manages the windows stays behind it.
 *
 * What a system cannot do is answered with "unsupported", "not available" or a rejected promise, never with
 * a pretended success.
 */

/** Gives back the operation that ends the subscription. */
export type Unsubscribe = () => void;

/** Something that tells what happens to it. Listeners are called in the order in which they subscribed. */
export interface Notifier<Notices> {
  on<Name extends keyof Notices>(name: Name, listener: (notice: Notices[Name]) => void): Unsubscribe;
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
  /** Null where the system brings no program up to date by itself. */
  readonly updater: SystemUpdater | null;
  /** Null where programs may lie anywhere. */
  readonly applicationsFolder: ApplicationsFolder | null;
}

// ---------------------------------------------------------------------------------------------------------
// The process

export type ShellPlatform = "darwin" | "win32" | "linux";

export interface ProcessFacts {
  readonly platform: ShellPlatform;
  /** Whether this is the built and packaged program, not a developer's run. */
  readonly isPackaged: boolean;
  readonly isAppStoreBuild: boolean;
  readonly applicationVersion: string;
  readonly shellVersion: string;
  readonly executablePath: string;
  readonly folders: {
    readonly resources: string;
    /** The folder of the running main script. The pages and their bridges lie beside it. */
    readonly mainScript: string;
    /** Where the system keeps the data of all applications of this user. */
    readonly applicationData: string;
    readonly home: string;
    readonly temporary: string;
  };
  /** The value of a command-line switch ("--name=value"), "" when it has none, null when it is not given. */
  commandLineSwitch(name: string): string | null;
}

export interface QuitRequest {
  /** The application goes on; it may be asked to quit again later. */
  cancel(): void;
}

export interface UncaughtError {
  readonly error: unknown;
  readonly origin: "exception" | "rejection";
}

export type ProcessGoneReason = "clean-exit" | "crashed" | "killed" | "out-of-memory" | "launch-failed";

export interface ProcessEnd {
  readonly reason: ProcessGoneReason;
  /** Missing when the system gave none. Of a killed process it is the signal's number. */
  readonly exitCode?: number;
}

export interface ApplicationNotices {
  /** Another start of the program found this one running and ended itself. */
  readonly secondLaunch: undefined;
  /** The user called the running application again (on macOS, from the dock). */
  readonly activated: undefined;
  readonly windowFocused: undefined;
  readonly allWindowsClosed: undefined;
  /** First of a quit. After it every window is asked to close; one refusal ends the quit. */
  readonly quitRequested: QuitRequest;
  /** Last of a quit: nothing can stop it now. */
  readonly quitting: undefined;
  /** Only tells; what the process does about the error stays as it is. */
  readonly uncaughtError: UncaughtError;
  /** What draws the pages has never come up: no window will ever be seen. */
  readonly engineUnusable: undefined;
  /** A process that belongs to no single page has ended: the engine itself, or a helper of it. */
  readonly childProcessGone: ProcessEnd & { readonly type: string };
}

export interface Application extends Notifier<ApplicationNotices> {
  /** Before ready: every page runs in the engine's process sandbox. */
  enableSandbox(): void;
  readonly name: string;
  setName(name: string): void;
  /** Before ready. The single-instance lock belongs to this folder. */
  setUserDataFolder(path: string): void;
  readonly userDataFolder: string;
  /** Before ready: where the engine keeps what the pages store. Inside the user-data folder unless set. */
  setSessionDataFolder(path: string): void;
  /** False when another process already runs on this user-data folder; that one is told. */
  requestSingleInstanceLock(): Promise<boolean>;
  readonly isReady: boolean;
  whenReady(): Promise<void>;
  /** Asks for the quit: quit request, each window's close request, windows closed, final notice. */
  quit(): void;
  /** Ends all pages with their engine, which then writes to no folder any more. The process goes on. */
  closeEngine(): Promise<void>;
  /** Ends the process at once. No window is asked and no notice is given. */
  exit(status: number): void;
  /** Starts the program again, with these arguments, when this process has ended. */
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
  /** Before ready: a private scheme whose addresses have a host and a path and count as secure. */
  registerPrivateScheme(scheme: string): void;
  /** Answers every request of any page on the scheme. Anything else leads nowhere. */
  servePrivateScheme(scheme: string, answer: (url: string) => Promise<SchemeAnswer>): Promise<void>;
  /** No page gets any permission, asked for or only looked up. */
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
  /** The status of the answer, or the engine's own name of the failure. */
  readonly code: string;
  readonly description: string;
}

export interface PageNotices {
  readonly loaded: undefined;
  readonly loadFailed: LoadFailure;
  readonly processGone: ProcessEnd;
  readonly unresponsive: undefined;
  readonly responsive: undefined;
  /** A key that `captureKeys` named was pressed. The page has not seen it. */
  readonly keyCaptured: CapturedKey;
  readonly consoleMessage: ConsoleMessage;
}

export interface Page extends Notifier<PageNotices> {
  /** Never used again for another page of this process. */
  readonly id: number;
  /** The exact present address, null before the first. */
  readonly url: string | null;
  readonly isDestroyed: boolean;
  readonly isCrashed: boolean;
  /** Rejects when the address cannot be loaded. */
  load(url: string): Promise<void>;
  /** Pushes arrive in the order sent. Throws when the page is gone. */
  push(name: string, payload?: unknown): void;
  /** These keys (matched by `key` or by physical `code`) never reach the page; `keyCaptured` tells of them. */
  captureKeys(keys: readonly string[]): void;
  /** What the page itself starts leads nowhere from now on: other addresses and new windows. */
  refuseNavigation(): void;
  refuseNewWindows(): void;
  /** For the program's check of itself: runs a script in the page and gives its result. */
  evaluate(script: string): Promise<unknown>;
}

/** Who sent a request. Both values are the engine's own knowledge, never the page's word. */
export interface RequestSender {
  readonly pageId: number;
  /** The exact address of the sending frame, null when it is gone. */
  readonly frameUrl: string | null;
}

export type RequestHandler = (sender: RequestSender, argument: unknown) => unknown;

export interface Channel {
  /**
   * Registers the one handler of a named request. What it throws rejects the page's promise. This operation
   * can be replaced: an observer puts its own in front and calls this one.
   */
  handle: (name: string, handler: RequestHandler) => void;
  removeHandler(name: string): void;
  /** One-way messages: the page waits for nothing. */
  listen(name: string, listener: (sender: RequestSender, argument: unknown) => void): Unsubscribe;
}

// ---------------------------------------------------------------------------------------------------------
// Displays and windows

/** In the desktop's coordinates. */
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
  /** Stays the same as long as the display is attached to the same output of the computer. */
  readonly id: number;
  readonly label: string;
  readonly isInternal: boolean;
  readonly bounds: Rectangle;
  /** In the display's own pixels, which may be smaller than the units of the desktop. */
  readonly resolution: Size;
  /** The bounds less the panels of the desktop. */
  readonly workArea: Rectangle;
}

export type DisplayMetric = "bounds" | "workArea" | "scaleFactor" | "rotation";

export interface DisplayNotices {
  readonly added: Display;
  readonly removed: Display;
  readonly changed: { readonly display: Display; readonly metrics: readonly DisplayMetric[] };
}

export interface Displays extends Notifier<DisplayNotices> {
  /** In stable order. */
  list(): readonly Display[];
  primary(): Display;
}

export interface WindowOptions {
  readonly title: string;
  /** "#rrggbb", shown until the page has painted. */
  readonly backgroundColor: string;
  /** Either the bounds, or a content size that the window manager places. */
  readonly bounds?: Rectangle;
  readonly contentSize?: Size;
  readonly minimumContentSize?: Size;
  readonly hasFrame: boolean;
  readonly hasShadow: boolean;
  /** Answered by `Windows.supportsTransparency`; a window that cannot be transparent is opaque. */
  readonly isTransparent: boolean;
  /**
   * The audience looks at this window. Whatever dies, its place on the display stays black until a window
   * has painted there again, or until `releaseDisplay`. So does a display that was unplugged and comes back.
   */
  readonly isForAudience: boolean;
  /** Absent for true. False also keeps the user from hiding the window behind others for good. */
  readonly isMinimizable?: boolean;
  /** Where the system puts menus in windows: shown always, or only while F10 calls them. */
  readonly menuBar: "shown" | "on-call";
  /** The script that runs in the page before any script of the page. Null for a window that loads no page. */
  readonly bridgeScript: string | null;
}

export interface CloseRequest {
  refuse(): void;
}

export interface WindowNotices {
  /** The page has painted for the first time. Comes while the window is still hidden, too. */
  readonly firstPaintReady: undefined;
  readonly closeRequested: CloseRequest;
  readonly closed: undefined;
  readonly resized: undefined;
  readonly moved: undefined;
  /** The user has put the window on another display. Moves that the desktop makes when displays change don't count. */
  readonly displayChanged: { readonly displayId: number };
  readonly fullScreenEntered: undefined;
  readonly fullScreenLeft: undefined;
  readonly focused: undefined;
}

/**
 * A window can be used at once after `open`: what the desktop has not done yet is done in the order asked.
 * What is read here is what was last asked for or told by the desktop.
 */
export interface ShellWindow extends Notifier<WindowNotices> {
  readonly page: Page;
  /** By this the application's own native module knows the window. Null where the system has no such module. */
  readonly nativeHandle: Uint8Array | null;
  readonly isDestroyed: boolean;
  readonly isMinimized: boolean;
  readonly isFullScreen: boolean;
  /** The user's keys go to this window. */
  readonly hasKeyboard: boolean;
  readonly bounds: Rectangle;
  readonly contentSize: Size;
  setBounds(bounds: Rectangle): void;
  /** Width over height; held by the window manager while the user resizes. */
  setAspectRatio(ratio: number): void;
  /** On the display where the window is. */
  setFullScreen(isFullScreen: boolean): void;
  readonly title: string;
  setTitle(title: string): void;
  /** Windows are hidden until shown. */
  show(): void;
  focus(): void;
  restore(): void;
  /** Asks the window, which may refuse. Before that the operator's page sends what it still holds. */
  close(): void;
  /** Ends the window without asking. `closed` still comes. */
  destroy(): void;
}

export interface WindowsNotices {
  /** Comes before anything happens to the window or its page. */
  readonly opened: ShellWindow;
}

export interface Windows extends Notifier<WindowsNotices> {
  readonly supportsTransparency: boolean;
  open(options: WindowOptions): ShellWindow;
  /** The operator gave the display back: black that stood in for a lost window goes. */
  releaseDisplay(displayId: number): void;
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
      /** "CommandOrControl+1" */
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
  /** Replaces the whole menu. `locale` words what is the system's own. */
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
}

export interface FileFilter {
  readonly name: string;
  /** Without the dot. */
  readonly extensions: readonly string[];
}

export interface FileDialogOptions {
  readonly title?: string;
  readonly startPath?: string;
  readonly filters?: readonly FileFilter[];
  // Where the system's dialog has a place for them:
  readonly message?: string;
  readonly buttonLabel?: string;
  readonly showsHiddenFiles?: boolean;
}

export interface OpenDialogOptions extends FileDialogOptions {
  readonly foldersOnly?: boolean;
}

/** What the user has chosen in a dialog, with the system's word that the program may open it again. */
export interface BookmarkedFile {
  readonly path: string;
  readonly bookmark: string;
}

export interface Dialogs {
  /** Works before any window exists; done when the user has closed it. */
  errorBox(title: string, text: string): Promise<void>;
  /** The index of the pressed button. */
  messageBox(options: MessageBoxOptions): Promise<number>;
  /** The chosen path, or null when cancelled. */
  saveFile(options: FileDialogOptions): Promise<string | null>;
  openFile(options: OpenDialogOptions): Promise<string | null>;
  /** For a program that may read only what the user has chosen. Rejects where the system has no bookmarks. */
  openBookmarkedFile(options: OpenDialogOptions): Promise<BookmarkedFile | null>;
  /** Opens a bookmarked file or folder to the program, until the result is called. Throws when it can't. */
  startAccess(bookmark: string): () => void;
}

export interface Desktop {
  /** Opens a web address in the system's browser. Rejects when that fails. */
  openUrl(url: string): Promise<void>;
  /** Opens a folder; "" when it worked, else what went wrong. */
  openFolder(path: string): Promise<string>;
  revealFile(path: string): void;
  /** Rejects when the text did not reach the clipboard. */
  writeClipboard(text: string): Promise<void>;
  readonly isOnline: boolean;
  /** The language tag that the user's system prefers, such as "de-AT". */
  readonly systemLocale: string;
}

export interface PowerNotices {
  readonly resumed: undefined;
  readonly shuttingDown: undefined;
}

export interface Power extends Notifier<PowerNotices> {
  /** Keeps the displays awake until stopped; gives the blocker's id. */
  startDisplaySleepBlocker(): number;
  stopDisplaySleepBlocker(id: number): void;
  isDisplaySleepBlockerStarted(id: number): boolean;
}

export interface DecryptedSecret {
  readonly plaintext: string;
  /** The value was sealed in an older way: store it anew. */
  readonly shouldEncryptAgain: boolean;
}

/** A part of a sealed value, and where in the value it lies, in bytes. */
export interface SealedPart {
  readonly position: number;
  readonly bytes: Uint8Array;
}

/** Values under a key that the system's keyring holds. Without a keyring it is not available. */
export interface SecureStorage {
  isAvailable(): Promise<boolean>;
  encrypt(plaintext: string): Promise<Uint8Array>;
  decrypt(sealed: Uint8Array): Promise<DecryptedSecret>;
  /**
   * For a text so long that sealing it in one go would hold up the show. A part is sealed when it is asked for;
   * they come in any order. The text may come as UTF-8, too.
   */
  encryptInParts(plaintext: Iterable<string | Uint8Array>): AsyncIterable<SealedPart>;
  /** Fails when `decrypt` would. The value comes in its order. */
  assertOpens(sealed: AsyncIterable<Uint8Array>): Promise<void>;
}

// ---------------------------------------------------------------------------------------------------------
// The installed program

export interface SystemUpdaterNotices {
  readonly failed: undefined;
  readonly noUpdateFound: undefined;
  /** It has fetched the update and is ready to install it. */
  readonly staged: undefined;
}

/** The system's own way to replace the program. It fetches the update itself, from an address it is given. */
export interface SystemUpdater extends Notifier<SystemUpdaterNotices> {
  /** The address of a JSON document that names the archive. */
  setFeedUrl(url: string): void;
  checkForUpdates(): void;
  /** Quits the application in the ordinary way, and installs the staged update after that. */
  quitAndInstall(): void;
}

/** Where the system expects its programs. */
export interface ApplicationsFolder {
  readonly path: string;
  readonly holdsApplication: boolean;
  /** False when the program was not moved. `mayReplace` decides about a copy that is there already. */
  moveApplicationThere(options: { readonly mayReplace: () => boolean }): boolean;
}

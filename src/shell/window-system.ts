/**
 * The interface to a desktop's windows, and the only one that a port implements. The folder `x11` does so for Linux.
 * The engine's windows are identified by their window id.
 */
import type { AbandonedBackdrop, Backdrop } from "./audience-backdrops";
import type { Displays, Rectangle, Size, Subscribable } from "./contract";

export interface WindowSystemEvents {
  /** Displays or their scale have changed, and the desktop may move windows for some time. */
  readonly displaysRearranged: undefined;
  /** The session has ended, or the desktop's display server has died. */
  readonly ended: undefined;
}

export interface WindowSystem extends Subscribable<WindowSystemEvents> {
  /** Pixels per unit of the desktop's coordinates. May change, together with the displays. */
  readonly scale: number;
  readonly displays: Displays;
  /** True while `displays` may still describe an earlier arrangement. */
  readonly areDisplaysOutdated: boolean;
  /** Reads the displays again, in case the event about a change is still on its way. */
  refreshDisplays(): Promise<void>;
  readonly backstage: Backstage;
  readonly idleTime: IdleTime;
  /** Manages one of the engine's windows as an ordinary window. It stays hidden until `show`. */
  manage(engineWindow: number, options: ManagedWindowOptions): OperatorWindow;
  /** Opens a black window that can hold one of the engine's windows in front of the audience. */
  openBackdrop(): Promise<AudienceBackdrop>;
  /** Resolves when the display server has handled all earlier requests. */
  settled(): Promise<void>;
  /** Finds the backdrops of programs that were killed. */
  findAbandonedBackdrops(): Promise<readonly AbandonedBackdrop[]>;
  /** Finds the window that a process is about to open. Resolves to null if it opens none in time. */
  findWindowOf(processId: number): Promise<number | null>;
}

/** Hidden place where the engine's new windows load and paint. */
export interface Backstage {
  /** Hides new windows of this process from now on. */
  watchProcess(processId: number): void;
  /** Resolves to the next window that the engine opens. Call it before the engine is asked to open one. */
  nextWindow(): Promise<number>;
  /** Sets the size at which the page paints, and the colour of areas that it hasn't painted yet. */
  prepare(engineWindow: number, bounds: Rectangle, backgroundColor: string): void;
}

/** The time without a key press, after which the desktop switches the displays off. */
export interface IdleTime {
  /** False if the desktop doesn't let programs suspend its screen saver this way. */
  readonly canSuspend: boolean;
  suspend(isSuspended: boolean): void;
  /** Restarts the idle time, as if a key had been pressed. */
  reset(): void;
}

export interface ManagedWindowOptions {
  readonly title: string;
  readonly bounds: Rectangle;
  readonly hasFrame: boolean;
  readonly isMinimizable: boolean;
}

export interface ManagedWindowState {
  /** Area of the page, without the window frame. */
  readonly bounds: Rectangle;
  readonly isFullScreen: boolean;
  readonly isMinimized: boolean;
}

export interface ManagedWindowEvents {
  readonly changed: ManagedWindowState;
  readonly focused: undefined;
  readonly blurred: undefined;
  /** The program has restored the window after the desktop minimised it. The desktop may give it the focus unasked. */
  readonly broughtBack: undefined;
  /** The user asked the desktop to close the window. */
  readonly closeAsked: undefined;
  /** A backdrop without a page has the keyboard focus, so the show's keys have no effect. */
  readonly focusedEmpty: undefined;
}

export interface SizeRules {
  readonly minimum?: Size;
  /** Width divided by height. */
  readonly aspectRatio?: number;
}

/** A window that the desktop manages. */
export interface ManagedWindow extends Subscribable<ManagedWindowEvents> {
  setTitle(title: string): void;
  setBounds(bounds: Rectangle): void;
  /** Limits how the user can resize the window. */
  setSizeRules(rules: SizeRules): void;
  setFullScreen(isFullScreen: boolean): void;
  show(): void;
  /** Brings the window to the front, even if it is minimised, and gives it the keyboard focus. */
  activate(): void;
  /** Moves the window above the others without changing the keyboard focus. */
  raise(): void;
  minimize(): void;
  toggleMaximized(): void;
  /** Keeps a dialog of another program above this window. */
  attachDialog(dialog: number): void;
  /** Removes the window from the desktop, even if its page doesn't respond. */
  withdraw(): void;
}

export interface OperatorWindow extends ManagedWindow {
  /** Moves the window to another display. There it is maximised or in full screen again, and keeps its normal size. */
  moveToDisplay(bounds: Rectangle): Promise<void>;
  /** Shows the window if the desktop has hidden it together with its workspace. */
  showWorkspace(): Promise<void>;
}

/** A black window of the main process that holds an audience page. When the page dies, the black remains. */
export interface AudienceBackdrop extends ManagedWindow, Omit<Backdrop, "on"> {
  readonly isInFront: boolean;
  /** Moves a full-screen window back to its display. Returns false if the desktop hasn't put it elsewhere. */
  fillDisplay(): boolean;
  /** Puts one of the engine's windows into the backdrop. */
  host(engineWindow: number): void;
  /** Hides the engine's window, so that the backdrop is black. */
  vacate(): void;
  /** Resolves when the desktop has handled all earlier requests for this window, and `changed` has reported the result. */
  caughtUp(): Promise<void>;
  /** Makes sure that the audience sees what the page is about to show, even if the desktop misses the change. */
  redrawPageSoon(): void;
}

/**
 * The border of a port. A system puts windows on its desktop by this interface alone: the folder `x11` implements it
 * for Linux, and another system needs a folder of its own. Windows of the page engine are known by their number.
 */
import type { AbandonedStage, BlackStage } from "./audience-stages";
import type { Displays, Notifier, Rectangle, Size } from "./contract";

export interface WindowSystemNotices {
  /** Displays have come, gone or moved, and the desktop may move windows for some time. */
  readonly displaysRearranged: undefined;
  /** The session has ended, or what draws the desktop has died. */
  readonly ended: undefined;
}

export interface WindowSystem extends Notifier<WindowSystemNotices> {
  /** Pixels for each unit of the desktop's coordinates. */
  readonly scale: number;
  readonly displays: Displays;
  readonly backstage: Backstage;
  readonly idleTime: IdleTime;
  /** Hands one of the engine's windows to the desktop as it is. It stays backstage until it is shown. */
  manage(engineWindow: number, options: ManagedWindowOptions): OperatorWindow;
  /** Opens a black window that can hold one of the engine's windows in front of the audience. */
  openStage(): Promise<AudienceStage>;
  /** Finds the stages of programs that were killed. */
  findAbandonedStages(): Promise<readonly AbandonedStage[]>;
  /** Finds the window that a process is about to open. Resolves to null when it opens none in time. */
  findWindowOf(processId: number): Promise<number | null>;
}

/** Where the engine's new windows load and paint without being seen. */
export interface Backstage {
  /** From now on, new windows of this process go backstage. */
  watchProcess(processId: number): void;
  /** The next window that the engine opens. Call it before the engine is told to open one. */
  nextWindow(): Promise<number>;
  /** The page paints at this size. The colour shows wherever it has not painted yet. */
  prepare(engineWindow: number, bounds: Rectangle, backgroundColor: string): void;
}

/** The desktop switches displays off when nobody has pressed a key for some time. */
export interface IdleTime {
  /** False where the desktop doesn't let a program suspend its screen saver this way. */
  readonly canSuspend: boolean;
  suspend(isSuspended: boolean): void;
  /** Counts from now, as if a key had been pressed. */
  reset(): void;
}

export interface ManagedWindowOptions {
  readonly title: string;
  readonly bounds: Rectangle;
  readonly hasFrame: boolean;
  readonly isMinimizable: boolean;
}

export interface ManagedWindowState {
  /** The page's area, without the frame. */
  readonly bounds: Rectangle;
  readonly isFullScreen: boolean;
  readonly isMinimized: boolean;
}

export interface ManagedWindowNotices {
  readonly changed: ManagedWindowState;
  readonly focused: undefined;
  readonly blurred: undefined;
  /** Brought back by the program after the desktop minimised it. It may get the keyboard unasked. */
  readonly broughtBack: undefined;
  /** The user asked the desktop to close the window. */
  readonly closeAsked: undefined;
}

export interface SizeRules {
  readonly minimum?: Size;
  /** Width over height. */
  readonly aspectRatio?: number;
}

/** A window as the desktop manages it. */
export interface ManagedWindow extends Notifier<ManagedWindowNotices> {
  setTitle(title: string): void;
  setBounds(bounds: Rectangle): void;
  /** The desktop holds the user to them while the window is resized. */
  setSizeRules(rules: SizeRules): void;
  setFullScreen(isFullScreen: boolean): void;
  show(): void;
  /** Brings the window forward, also when it is minimised, and gives it the keyboard. */
  activate(): void;
  /** Above the windows around it. The keyboard stays where it is. */
  raise(): void;
  minimize(): void;
  toggleMaximized(): void;
  /** Keeps a dialog of another program above this window. */
  carry(dialog: number): void;
  /** Off the desktop, whatever the window's page does. */
  withdraw(): void;
}

export interface OperatorWindow extends ManagedWindow {
  /** A maximised window stays maximised, and keeps the size that it has outside of that. */
  moveToDisplay(bounds: Rectangle): Promise<void>;
}

/** A black window of the main process. When the page on it dies, black is left. */
export interface AudienceStage extends ManagedWindow, Omit<BlackStage, "on"> {
  readonly isInFront: boolean;
  /** Full screen on its display, wherever the desktop has put it. */
  fillDisplay(): void;
  /** Puts one of the engine's windows onto the stage. */
  host(engineWindow: number): void;
  /** Black from now on. The engine's window goes backstage. */
  vacate(): void;
  /** Passes the keyboard on to the page. */
  focusPage(): void;
}

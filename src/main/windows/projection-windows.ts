import { PROJECTION_OUTPUT_IDS, type ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { errorKind } from "../../common/error-kind";
import { rendererUrl } from "../../common/page-address";
import type { CapturedKey, Display, DisplayChange, Shell, ShellWindow } from "../../shell/contract";
import type { OperatorPreferences } from "../preferences/operator-preferences";
import { installNavigationGuards } from "./local-app-protocol";
import {
  type OutputInterruption,
  type OutputInterruptionReason,
  OutputRuntimeRegistry,
  type OutputRuntimeSnapshot,
} from "./output-runtime-registry";
import { type PlacedWindow, ProjectionPlaces } from "./projection-places";
import {
  fitProjectionWindowBounds,
  nudgeProjectionWindowBounds,
  type WindowMoveDirection,
} from "./window-layout";
import { shouldPresentWindows } from "./window-presentation";

/** Smaller differences between two aspect ratios are ignored. */
const ASPECT_RATIO_TOLERANCE = 0.0001;

interface OutputOnDisplay {
  readonly outputId: ProjectionOutputId;
  readonly displayId: string;
}

export interface ProjectionInterruption extends OutputOnDisplay {
  readonly reason: OutputInterruptionReason;
  readonly recoveryScheduled: boolean;
}

export interface ProjectionWindowEvents {
  /**
   * Called when a window was opened, closed, lost, moved, resized or switched to or from full screen, and when a
   * display was added or changed.
   */
  onWindowStateChanged(): void;
  onProjectionMetricsChanged(output: OutputOnDisplay): void;
  /** The operator has closed the output in the projection window itself. */
  onProjectionCloseRequested(output: OutputOnDisplay): void;
  onProjectionInterrupted(interruption: ProjectionInterruption): void;
}

interface ProjectionWindowsOptions {
  readonly shell: Pick<Shell, "windows" | "displays">;
  readonly preferences: OperatorPreferences;
  readonly bridgeScript: string;
  readonly events: ProjectionWindowEvents;
  readonly windowTitle: () => string;
  /** Width divided by height of the output's canvas. */
  readonly aspectRatio: (outputId: ProjectionOutputId) => number;
  /** Sends a new snapshot to the output's window. */
  readonly pushSnapshot: (outputId: ProjectionOutputId) => void;
  readonly pushCloseControlsMenu: (window: ShellWindow) => void;
  /** Called at the first paint of a new window. All windows then get the current state. */
  readonly onFirstPaint: () => void;
}

export interface OpenOutput extends PlacedWindow {
  readonly outputId: ProjectionOutputId;
  /** Aspect ratio that the window is locked to. */
  aspectRatio: number;
  /** A menu of the toolbar is open. Escape closes it first. */
  isMenuOpen: boolean;
}

/** State of an output, kept while its window is closed or replaced. */
interface OutputState {
  /** Null while the output is closed. */
  open: OpenOutput | null;
  /** The output is black, even if the show has a picture. */
  isHeldBlack: boolean;
  /** Display on which a lost window has left black. If it was unplugged, it is black again when it comes back. */
  blackDisplayId: string | null;
}

/**
 * The windows that the audience sees, one for each output, each on a display of its own. A window is black
 * from the moment it opens, and again after every loss, until the operator takes it out of black.
 *
 * The desktop reports on a window at any time, even after another one has taken its place. So every notice is ignored
 * unless the window is still its output's own.
 */
export class ProjectionWindows {
  readonly #runtime = new OutputRuntimeRegistry();
  readonly #options: ProjectionWindowsOptions;
  readonly #places: ProjectionPlaces;
  readonly #outputs: Readonly<Record<ProjectionOutputId, OutputState>> = {
    main: closedOutput(),
    "screen-b": closedOutput(),
    "screen-c": closedOutput(),
  };
  readonly #unsubscribe: readonly (() => void)[];
  /** A new window shows a pending settings preview at once, instead of black. */
  readonly #hasPreview: (outputId: ProjectionOutputId) => boolean;
  #isDisposing = false;

  constructor(options: ProjectionWindowsOptions, hasPreview: (outputId: ProjectionOutputId) => boolean) {
    this.#options = options;
    this.#hasPreview = hasPreview;
    const { displays } = options.shell;
    this.#places = new ProjectionPlaces(options.preferences, displays);
    this.#unsubscribe = [
      displays.on("added", () => options.events.onWindowStateChanged()),
      displays.on("removed", (display) => this.#displayRemoved(String(display.id))),
      displays.on("changed", ({ display }) => this.#displayChanged(display)),
    ];
  }

  /** State of every output that was opened since the start of the program. */
  states(): readonly OutputRuntimeSnapshot[] {
    return this.#runtime.snapshot();
  }

  openOutputs(): readonly OpenOutput[] {
    return Object.values(this.#outputs).flatMap(({ open }) => open ?? []);
  }

  liveWindow(outputId: ProjectionOutputId): ShellWindow | null {
    return this.liveOutput(outputId)?.window ?? null;
  }

  liveOutput(outputId: ProjectionOutputId): OpenOutput | null {
    const { open } = this.#outputs[outputId];
    return open && !open.window.isDestroyed ? open : null;
  }

  isHeldBlack(outputId: ProjectionOutputId): boolean {
    return this.#outputs[outputId].isHeldBlack;
  }

  /** Ends the black of one output, or of all. */
  endBlack(outputId?: ProjectionOutputId): void {
    this.#runtime.clearRecovery(outputId);
    for (const id of outputId ? [outputId] : PROJECTION_OUTPUT_IDS) this.#outputs[id].isHeldBlack = false;
  }

  /** Returns false after a loss, when only the operator may end the black. */
  endBlackForPreview(outputId: ProjectionOutputId): boolean {
    if (this.#runtime.recoveryOf(outputId) !== "none") return false;
    this.#outputs[outputId].isHeldBlack = false;
    return true;
  }

  /** Returns false and changes nothing if the display is missing or another output is open on it. */
  open(outputId: ProjectionOutputId, displayId: string): boolean {
    if (!this.#runtime.canOpen(outputId, displayId) || !this.#places.findDisplay(displayId)) return false;
    const isRecovering = this.#runtime.recoveryOf(outputId) !== "none";
    this.#closeWindow(outputId);
    if (this.#outputs[outputId].blackDisplayId !== displayId) this.#releaseDisplay(outputId);
    return this.#create(outputId, displayId, isRecovering);
  }

  close(outputId: ProjectionOutputId): void {
    const { open, blackDisplayId } = this.#outputs[outputId];
    if (!open && blackDisplayId === null && this.#runtime.recoveryOf(outputId) === "none") return;
    this.#closeWindow(outputId);
    this.#releaseDisplay(outputId);
  }

  closeAll(): void {
    for (const { outputId } of this.openOutputs()) this.#closeWindow(outputId);
    for (const outputId of PROJECTION_OUTPUT_IDS) this.#outputs[outputId].blackDisplayId = null;
    // A program that was killed may have left black on any display.
    this.#options.shell.windows.releaseAllDisplays();
  }

  toggleFullScreen(outputId: ProjectionOutputId): boolean | null {
    const window = this.liveWindow(outputId);
    if (!window) return null;
    const isFullScreen = !window.isFullScreen;
    this.#setFullScreen(outputId, window, isFullScreen);
    return isFullScreen;
  }

  requestClose(outputId: ProjectionOutputId): boolean {
    const output = this.liveOutput(outputId);
    if (output) this.#options.events.onProjectionCloseRequested({ outputId, displayId: output.displayId });
    return output !== null;
  }

  setControlsMenuOpen(outputId: ProjectionOutputId, isOpen: boolean): void {
    const { open } = this.#outputs[outputId];
    if (open) open.isMenuOpen = isOpen;
  }

  /** A window's transparency can't be changed, so an open window is replaced. */
  setTransparent(outputId: ProjectionOutputId, isTransparent: boolean): boolean {
    const { preferences, events } = this.#options;
    const wasTransparent = preferences.transparentOutputs.has(outputId);
    this.#rememberTransparency(outputId, isTransparent);
    const output = this.liveOutput(outputId);
    if (!output) {
      void preferences.flushWindowPreferences();
      return true;
    }
    const { displayId } = output;
    try {
      const { bounds, isFullScreen } = output.window;
      const wasBlack = this.isHeldBlack(outputId);
      events.onProjectionMetricsChanged({ outputId, displayId });
      this.#closeWindow(outputId);
      if (!this.#create(outputId, displayId, false)) throw new Error("The display is gone.");
      this.#outputs[outputId].isHeldBlack = wasBlack;
      const window = this.liveWindow(outputId);
      window?.setBounds(bounds);
      if (isFullScreen) {
        window?.on("firstPaintReady", () => {
          if (!window.isDestroyed) window.setFullScreen(true);
        });
      }
      void preferences.flushWindowPreferences();
      return true;
    } catch (error) {
      console.warn(`[dodazezev-show] window-not-replaced output=${outputId} error=${errorKind(error)}`);
      this.#rememberTransparency(outputId, wasTransparent);
      this.#ignoringErrors(() => this.#closeWindow(outputId));
      this.#reportFailure(outputId, displayId);
      return false;
    }
  }

  /** Moves the window by one step within the work area. Also returns true if it can't move further. */
  move(outputId: ProjectionOutputId, direction: WindowMoveDirection): boolean {
    const output = this.liveOutput(outputId);
    const display = output && this.#places.findDisplay(output.displayId);
    if (!display) return false;
    const { bounds } = output.window;
    const moved = nudgeProjectionWindowBounds(bounds, display.workArea, direction);
    if (moved.x !== bounds.x || moved.y !== bounds.y) output.window.setBounds(moved);
    return true;
  }

  /** Adjusts the window if the aspect ratio of the output's canvas has changed. */
  syncAspectRatio(outputId: ProjectionOutputId, aspectRatio: number): void {
    const output = this.liveOutput(outputId);
    if (!output || Math.abs(aspectRatio - output.aspectRatio) < ASPECT_RATIO_TOLERANCE) return;
    output.aspectRatio = aspectRatio;
    output.window.setAspectRatio(aspectRatio);
    const display = this.#places.findDisplay(output.displayId);
    if (display && !output.window.isFullScreen) {
      output.window.setBounds(fitProjectionWindowBounds(display.workArea, aspectRatio));
    }
  }

  rememberDisplay(outputId: ProjectionOutputId, displayId: string): Promise<boolean> {
    return this.#places.chooseDisplay(outputId, displayId, this.#options.aspectRatio(outputId));
  }

  dispose(): void {
    this.#isDisposing = true;
    for (const unsubscribe of this.#unsubscribe) unsubscribe();
    this.closeAll();
  }

  #create(outputId: ProjectionOutputId, displayId: string, isRecovering: boolean): boolean {
    const { shell, preferences, events } = this.#options;
    const display = this.#places.findDisplay(displayId);
    if (!display || !this.#runtime.open(outputId, displayId, isRecovering)) return false;
    const output = this.#outputs[outputId];
    if (isRecovering || !this.#hasPreview(outputId)) output.isHeldBlack = true;
    let window: ShellWindow | null = null;
    try {
      const aspectRatio = this.#options.aspectRatio(outputId);
      const { bounds, isFullScreen } = this.#places.forNewWindow(outputId, display, aspectRatio);
      const isTransparent = preferences.transparentOutputs.has(outputId);
      window = shell.windows.open({
        title: this.#options.windowTitle(),
        backgroundColor: "#000000",
        bounds,
        displayId: display.id,
        hasFrame: false,
        hasShadow: !isTransparent,
        isTransparent,
        isForAudience: true,
        menuBar: "on-call",
        bridgeScript: this.#options.bridgeScript,
      });
      window.setAspectRatio(aspectRatio);
      output.open = { outputId, aspectRatio, window, displayId, normalBounds: bounds, isMenuOpen: false };
      if (isFullScreen) window.setFullScreen(true);
      this.#remember(outputId, { takesBounds: false });
      this.#watch(outputId, window);
      events.onWindowStateChanged();
      return true;
    } catch (error) {
      if (output.open?.window === window) output.open = null;
      this.#ignoringErrors(() => window?.destroy());
      this.#runtime.close(outputId);
      this.#runtime.clearRecovery(outputId);
      output.isHeldBlack = true;
      this.#ignoringErrors(() => events.onWindowStateChanged());
      throw error;
    }
  }

  #watch(outputId: ProjectionOutputId, window: ShellWindow): void {
    const { page } = window;
    const { events, preferences } = this.#options;
    const output = this.#outputs[outputId];
    const isCurrent = () => output.open?.window === window;
    // Once the window was asked to close, its end isn't a loss.
    let isClosing = false;
    const changed = (takesBounds: boolean) => {
      if (!isCurrent()) return;
      this.#remember(outputId, { takesBounds });
      events.onWindowStateChanged();
    };
    const lost = (reason: OutputInterruptionReason) => {
      if (!isClosing && isCurrent()) this.#windowLost(outputId, reason);
    };

    window.on("resized", () => changed(true));
    window.on("moved", () => isCurrent() && this.#remember(outputId, { takesBounds: true }));
    window.on("displayChanged", (change) => {
      if (isCurrent()) this.#adoptDisplay(outputId, change);
    });
    window.on("fullScreenEntered", () => changed(false));
    window.on("fullScreenLeft", () => changed(false));
    window.on("closeRequested", () => {
      isClosing = true;
      if (!isCurrent()) return;
      this.#remember(outputId, { takesBounds: true });
      void preferences.flushWindowPreferences();
    });
    window.on("firstPaintReady", () => {
      if (isClosing || !isCurrent()) return;
      if (shouldPresentWindows()) window.show();
      output.blackDisplayId = null;
      this.#options.onFirstPaint();
    });
    window.on("closed", () => {
      if (!isCurrent()) return;
      output.open = null;
      this.#runtime.close(outputId);
      events.onWindowStateChanged();
    });
    page.on("unresponsive", () => lost("renderer_unresponsive"));
    page.on("processGone", ({ reason }) => {
      if (reason !== "clean-exit") lost("renderer_crash");
    });

    installNavigationGuards(page);
    page.captureKeys(["Escape", "Esc"]);
    page.on("keyCaptured", (key) => output.open && isCurrent() && this.#escapePressed(output.open, key));
    page.load(rendererUrl("projection")).catch(() => lost("load_failed"));
  }

  /** Closes the menu, leaves full screen, or closes the output, whichever applies first. */
  #escapePressed(output: OpenOutput, { isRepeat }: CapturedKey): void {
    if (isRepeat) return;
    const { outputId, window } = output;
    if (output.isMenuOpen) {
      output.isMenuOpen = false;
      this.#options.pushCloseControlsMenu(window);
    } else if (window.isFullScreen) this.#setFullScreen(outputId, window, false);
    else this.requestClose(outputId);
  }

  /**
   * The user has moved the window to another display. The output is assigned to that one from now on, unless another
   * output is open there: after a crash, only one of them could reopen.
   */
  #adoptDisplay(outputId: ProjectionOutputId, change: DisplayChange): void {
    const displayId = String(change.displayId);
    if (!this.#runtime.canOpen(outputId, displayId)) {
      change.refuse();
      return;
    }
    const { open } = this.#outputs[outputId];
    if (!open || !this.#places.adoptDisplay(open, displayId, open.aspectRatio)) return;
    this.#runtime.moveToDisplay(outputId, displayId);
    this.#remember(outputId, { takesBounds: false });
    this.#options.events.onProjectionMetricsChanged({ outputId, displayId });
    this.#options.events.onWindowStateChanged();
  }

  #setFullScreen(outputId: ProjectionOutputId, window: ShellWindow, isFullScreen: boolean): void {
    window.setFullScreen(isFullScreen);
    this.#remember(outputId, { takesBounds: false });
    this.#options.events.onWindowStateChanged();
    this.#options.pushSnapshot(outputId);
  }

  #windowLost(outputId: ProjectionOutputId, reason: OutputInterruptionReason): void {
    const { open } = this.#outputs[outputId];
    if (!open) return;
    const { displayId } = open;
    const displayStillPresent = this.#places.findDisplay(displayId) !== null && !this.#isDisposing;
    const isReopened = this.#interrupt({ outputId, displayId, reason, displayStillPresent });
    this.#options.events.onWindowStateChanged();
    if (isReopened) queueMicrotask(() => this.#reopen(outputId, displayId));
  }

  #reopen(outputId: ProjectionOutputId, displayId: string): void {
    const output = this.#outputs[outputId];
    if (this.#isDisposing || output.open) return;
    let isOpen = false;
    this.#ignoringErrors(() => {
      isOpen = this.#create(outputId, displayId, true);
    });
    if (!isOpen && !output.open) this.#reportFailure(outputId, displayId);
  }

  /** Reports the loss. The output stays closed until the operator opens it again. */
  #reportFailure(outputId: ProjectionOutputId, displayId: string): void {
    this.#interrupt({ outputId, displayId, reason: "load_failed", displayStillPresent: false });
    this.#options.events.onWindowStateChanged();
  }

  #displayRemoved(displayId: string): void {
    for (const { outputId, ...output } of this.openOutputs()) {
      if (output.displayId !== displayId) continue;
      this.#interrupt({ outputId, displayId, reason: "display_removed", displayStillPresent: false });
    }
    this.#options.events.onWindowStateChanged();
  }

  /** Closes a lost window and leaves its place black. Returns true if the output is to be reopened at once. */
  #interrupt(loss: OutputOnDisplay & OutputInterruption): boolean {
    const { outputId, displayId, reason } = loss;
    const output = this.#outputs[outputId];
    const window = this.liveWindow(outputId);
    output.open = null;
    output.isHeldBlack = true;
    output.blackDisplayId = displayId;
    window?.destroy();
    const { recoveryScheduled } = this.#runtime.interrupt(loss);
    this.#options.events.onProjectionInterrupted({ outputId, displayId, reason, recoveryScheduled });
    return recoveryScheduled;
  }

  #closeWindow(outputId: ProjectionOutputId): void {
    const output = this.#outputs[outputId];
    const window = this.liveWindow(outputId);
    if (output.open) {
      this.#remember(outputId, { takesBounds: true });
      void this.#options.preferences.flushWindowPreferences();
    }
    // From now on, events of this window are ignored.
    output.open = null;
    this.#runtime.close(outputId);
    this.endBlack(outputId);
    window?.close();
    this.#options.events.onWindowStateChanged();
  }

  #displayChanged(display: Display): void {
    const { events } = this.#options;
    const displayId = String(display.id);
    for (const { outputId, window, aspectRatio, ...output } of this.openOutputs()) {
      if (output.displayId !== displayId || window.isDestroyed) continue;
      if (!window.isFullScreen) window.setBounds(fitProjectionWindowBounds(display.workArea, aspectRatio));
      events.onProjectionMetricsChanged({ outputId, displayId });
    }
    events.onWindowStateChanged();
  }

  #remember(outputId: ProjectionOutputId, what: { readonly takesBounds: boolean }): void {
    const { open } = this.#outputs[outputId];
    if (open) this.#places.remember(outputId, open, what);
  }

  #rememberTransparency(outputId: ProjectionOutputId, isTransparent: boolean): void {
    const { transparentOutputs } = this.#options.preferences;
    if (isTransparent) transparentOutputs.add(outputId);
    else transparentOutputs.delete(outputId);
  }

  #releaseDisplay(outputId: ProjectionOutputId): void {
    const output = this.#outputs[outputId];
    if (output.blackDisplayId === null) return;
    this.#options.shell.windows.releaseDisplay(Number(output.blackDisplayId));
    output.blackDisplayId = null;
  }

  #ignoringErrors(work: () => void): void {
    try {
      work();
    } catch {
      // Only used after another failure, which is reported instead.
    }
  }
}

function closedOutput(): OutputState {
  return { open: null, isHeldBlack: false, blackDisplayId: null };
}

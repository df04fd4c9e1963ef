import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { rendererUrl } from "../../common/page-address";
import type { CapturedKey, Display, Shell, ShellWindow } from "../../shell/contract";
import type { OperatorPreferences } from "../preferences/operator-preferences";
import { installNavigationGuards } from "./local-app-protocol";
import { type OutputInterruptionReason, OutputRuntimeRegistry } from "./output-runtime-registry";
import { type PlacedWindow, ProjectionPlaces } from "./projection-places";
import {
  fitProjectionWindowBounds,
  nudgeProjectionWindowBounds,
  type WindowMoveDirection,
} from "./window-layout";
import { shouldPresentWindows } from "./window-presentation";

/** A ratio that differs by less is the same shape. */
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
  /** A window opened, closed, was lost, moved, changed size or full screen; a display came or changed. */
  onWindowStateChanged(): void;
  onProjectionMetricsChanged(output: OutputOnDisplay): void;
  /** The operator asked for it in the projection window itself. */
  onProjectionCloseRequested(output: OutputOnDisplay): void;
  onProjectionInterrupted(interruption: ProjectionInterruption): void;
}

interface ProjectionWindowsOptions {
  readonly shell: Pick<Shell, "windows" | "displays">;
  readonly preferences: OperatorPreferences;
  readonly bridgeScript: string;
  readonly events: ProjectionWindowEvents;
  readonly windowTitle: () => string;
  /** Width over height of the output's reference canvas. */
  readonly aspectRatio: (outputId: ProjectionOutputId) => number;
  /** Pushes a fresh snapshot to the output's window. */
  readonly pushSnapshot: (outputId: ProjectionOutputId) => void;
  readonly pushCloseControlsMenu: (window: ShellWindow) => void;
  /** The first paint of a new window: every window gets the current state. */
  readonly onFirstPaint: () => void;
}

export interface ProjectionWindowRecord extends PlacedWindow {
  /** The ratio that the window is locked to. */
  aspectRatio: number;
}

/**
 * The windows that the audience sees, one for each output, each on a display of its own. A window is black
 * from the moment it opens, and again after every loss, until the operator takes it out of black.
 *
 * The desktop tells of a window at any time, even after another has taken its place. So every notice first
 * asks whether the window is still its output's own.
 */
export class ProjectionWindows {
  readonly runtime = new OutputRuntimeRegistry();
  /** Outputs that show black whatever their model says. */
  readonly blackedOut = new Set<ProjectionOutputId>();

  readonly #options: ProjectionWindowsOptions;
  readonly #places: ProjectionPlaces;
  readonly #records = new Map<ProjectionOutputId, ProjectionWindowRecord>();
  readonly #openMenus = new Set<ProjectionOutputId>();
  /** Where a lost window left its display black. One that was unplugged is black when it comes back. */
  readonly #displaysHeldBlack = new Map<ProjectionOutputId, string>();
  readonly #unsubscribe: readonly (() => void)[];
  /** An open that finds a settings preview waiting shows it at once. */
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

  records(): ReadonlyMap<ProjectionOutputId, ProjectionWindowRecord> {
    return this.#records;
  }

  liveWindow(outputId: ProjectionOutputId): ShellWindow | null {
    const window = this.#records.get(outputId)?.window;
    return window && !window.isDestroyed ? window : null;
  }

  /** False when the display is missing or another output is on it; then nothing has changed. */
  open(outputId: ProjectionOutputId, displayId: string): boolean {
    if (!this.runtime.canOpen(outputId, displayId) || !this.#places.findDisplay(displayId)) return false;
    const isRecovering = this.runtime.recoveryOf(outputId) !== "none";
    this.#closeWindow(outputId);
    if (this.#displaysHeldBlack.get(outputId) !== displayId) this.#releaseDisplay(outputId);
    return this.#create(outputId, displayId, isRecovering);
  }

  close(outputId: ProjectionOutputId): void {
    this.#closeWindow(outputId);
    this.#releaseDisplay(outputId);
  }

  closeAll(): void {
    for (const outputId of [...this.#records.keys()]) this.close(outputId);
    for (const outputId of [...this.#displaysHeldBlack.keys()]) this.#releaseDisplay(outputId);
    // A run of the program that was killed may have left black behind, too.
    const { displays, windows } = this.#options.shell;
    for (const { id } of displays.list()) windows.releaseDisplay(id);
  }

  toggleFullScreen(outputId: ProjectionOutputId): boolean | null {
    const window = this.liveWindow(outputId);
    if (!window) return null;
    const isFullScreen = !window.isFullScreen;
    this.#setFullScreen(outputId, window, isFullScreen);
    return isFullScreen;
  }

  requestClose(outputId: ProjectionOutputId): boolean {
    const record = this.#records.get(outputId);
    if (!record || record.window.isDestroyed) return false;
    this.#options.events.onProjectionCloseRequested({ outputId, displayId: record.displayId });
    return true;
  }

  setControlsMenuOpen(outputId: ProjectionOutputId, isOpen: boolean): void {
    if (isOpen) this.#openMenus.add(outputId);
    else this.#openMenus.delete(outputId);
  }

  /** A window's transparency is fixed when it is made, so an open one is made anew. */
  setTransparent(outputId: ProjectionOutputId, isTransparent: boolean): boolean {
    const { preferences, events } = this.#options;
    const wasTransparent = preferences.transparentOutputs.has(outputId);
    this.#rememberTransparency(outputId, isTransparent);
    const record = this.#records.get(outputId);
    if (!record || record.window.isDestroyed) {
      void preferences.flushWindowPreferences();
      return true;
    }
    const { displayId } = record;
    try {
      const { bounds, isFullScreen } = record.window;
      const wasBlack = this.blackedOut.has(outputId);
      events.onProjectionMetricsChanged({ outputId, displayId });
      this.#closeWindow(outputId);
      if (!this.#create(outputId, displayId, false)) throw new Error("The display is gone.");
      if (!wasBlack) this.blackedOut.delete(outputId);
      const window = this.liveWindow(outputId);
      window?.setBounds(bounds);
      if (isFullScreen) {
        window?.on("firstPaintReady", () => {
          if (!window.isDestroyed) window.setFullScreen(true);
        });
      }
      void preferences.flushWindowPreferences();
      return true;
    } catch {
      this.#rememberTransparency(outputId, wasTransparent);
      this.#ignoringErrors(() => this.#closeWindow(outputId));
      this.#giveUp(outputId, displayId);
      return false;
    }
  }

  /** One step inside the display's work area. True also when the window already touches its edge. */
  move(outputId: ProjectionOutputId, direction: WindowMoveDirection): boolean {
    const record = this.#records.get(outputId);
    const display = record && this.#places.findDisplay(record.displayId);
    if (!record || record.window.isDestroyed || !display) return false;
    const { bounds } = record.window;
    const moved = nudgeProjectionWindowBounds(bounds, display.workArea, direction);
    if (moved.x !== bounds.x || moved.y !== bounds.y) record.window.setBounds(moved);
    return true;
  }

  /** The output's canvas may have changed its shape since the window was locked to it. */
  syncAspectRatio(outputId: ProjectionOutputId, aspectRatio: number): void {
    const record = this.#records.get(outputId);
    if (!record || record.window.isDestroyed) return;
    if (Math.abs(aspectRatio - record.aspectRatio) < ASPECT_RATIO_TOLERANCE) return;
    record.aspectRatio = aspectRatio;
    record.window.setAspectRatio(aspectRatio);
    const display = this.#places.findDisplay(record.displayId);
    if (display && !record.window.isFullScreen) {
      record.window.setBounds(fitProjectionWindowBounds(display.workArea, aspectRatio));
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
    if (!display || !this.runtime.open(outputId, displayId, isRecovering)) return false;
    if (isRecovering || !this.#hasPreview(outputId)) this.blackedOut.add(outputId);
    let window: ShellWindow | null = null;
    try {
      const aspectRatio = this.#options.aspectRatio(outputId);
      const { bounds, isFullScreen } = this.#places.forNewWindow(outputId, display, aspectRatio);
      const isTransparent = preferences.transparentOutputs.has(outputId);
      window = shell.windows.open({
        title: this.#options.windowTitle(),
        backgroundColor: "#000000",
        bounds,
        hasFrame: false,
        hasShadow: !isTransparent,
        isTransparent,
        isForAudience: true,
        menuBar: "on-call",
        bridgeScript: this.#options.bridgeScript,
      });
      window.setAspectRatio(aspectRatio);
      this.#records.set(outputId, { aspectRatio, window, displayId, normalBounds: bounds });
      if (isFullScreen) window.setFullScreen(true);
      this.#remember(outputId, { takesBounds: false });
      this.#watch(outputId, window);
      events.onWindowStateChanged();
      return true;
    } catch (error) {
      if (this.#records.get(outputId)?.window === window) this.#records.delete(outputId);
      this.#ignoringErrors(() => window?.destroy());
      this.runtime.close(outputId);
      this.runtime.clearRecovery(outputId);
      this.blackedOut.add(outputId);
      this.#ignoringErrors(() => events.onWindowStateChanged());
      throw error;
    }
  }

  #watch(outputId: ProjectionOutputId, window: ShellWindow): void {
    const { page } = window;
    const { events, preferences } = this.#options;
    const isCurrent = () => this.#records.get(outputId)?.window === window;
    // Once it is asked to close, nothing that happens to the window is a loss.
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
    window.on(
      "displayChanged",
      ({ displayId }) => isCurrent() && this.#adoptDisplay(outputId, `${displayId}`),
    );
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
      this.#displaysHeldBlack.delete(outputId);
      this.#options.onFirstPaint();
    });
    window.on("closed", () => {
      if (!isCurrent()) return;
      this.#forget(outputId);
      this.runtime.close(outputId);
      events.onWindowStateChanged();
    });
    page.on("unresponsive", () => lost("renderer_unresponsive"));
    page.on("processGone", ({ reason }) => {
      if (reason !== "clean-exit") lost("renderer_crash");
    });

    installNavigationGuards(page);
    page.captureKeys(["Escape", "Esc"]);
    page.on("keyCaptured", (key) => isCurrent() && this.#escapePressed(outputId, window, key));
    page.load(rendererUrl("projection")).catch(() => lost("load_failed"));
  }

  /** Closes what is on top: the menu, then full screen, then the output. */
  #escapePressed(outputId: ProjectionOutputId, window: ShellWindow, { isRepeat }: CapturedKey): void {
    if (isRepeat) return;
    if (this.#openMenus.delete(outputId)) this.#options.pushCloseControlsMenu(window);
    else if (window.isFullScreen) this.#setFullScreen(outputId, window, false);
    else this.requestClose(outputId);
  }

  /** The user has moved the window to another display, where the output belongs from now on. */
  #adoptDisplay(outputId: ProjectionOutputId, displayId: string): void {
    const record = this.#records.get(outputId);
    if (!record || !this.#places.adoptDisplay(record, displayId, record.aspectRatio)) return;
    this.runtime.moveToDisplay(outputId, displayId);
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
    const record = this.#records.get(outputId);
    if (!record) return;
    const { window, displayId } = record;
    const { events } = this.#options;
    this.#forget(outputId);
    this.blackedOut.add(outputId);
    this.#displaysHeldBlack.set(outputId, displayId);
    if (!window.isDestroyed) window.destroy();
    const displayStillPresent = this.#places.findDisplay(displayId) !== null && !this.#isDisposing;
    const { recoveryScheduled } = this.runtime.interrupt({ outputId, reason, displayStillPresent });
    events.onProjectionInterrupted({ outputId, displayId, reason, recoveryScheduled });
    events.onWindowStateChanged();
    if (recoveryScheduled) queueMicrotask(() => this.#reopen(outputId, displayId));
  }

  #reopen(outputId: ProjectionOutputId, displayId: string): void {
    if (this.#isDisposing || this.#records.has(outputId)) return;
    let isOpen = false;
    this.#ignoringErrors(() => {
      isOpen = this.#create(outputId, displayId, true);
    });
    if (!isOpen && !this.#records.has(outputId)) this.#giveUp(outputId, displayId);
  }

  /** The output stays closed until the operator opens it again. */
  #giveUp(outputId: ProjectionOutputId, displayId: string): void {
    const { events } = this.#options;
    this.blackedOut.add(outputId);
    this.#displaysHeldBlack.set(outputId, displayId);
    this.runtime.interrupt({ outputId, reason: "load_failed", displayStillPresent: false });
    events.onProjectionInterrupted({ outputId, displayId, reason: "load_failed", recoveryScheduled: false });
    events.onWindowStateChanged();
  }

  #closeWindow(outputId: ProjectionOutputId): void {
    const record = this.#records.get(outputId);
    if (record) {
      this.#remember(outputId, { takesBounds: true });
      void this.#options.preferences.flushWindowPreferences();
    }
    this.#forget(outputId);
    this.blackedOut.delete(outputId);
    this.runtime.close(outputId);
    this.runtime.clearRecovery(outputId);
    if (record && !record.window.isDestroyed) record.window.close();
    this.#options.events.onWindowStateChanged();
  }

  /** From now on the late notices of the output's window change nothing. */
  #forget(outputId: ProjectionOutputId): void {
    this.#records.delete(outputId);
    this.#openMenus.delete(outputId);
  }

  #displayRemoved(displayId: string): void {
    const { events } = this.#options;
    const lostRecords = [...this.#records].filter(([, record]) => record.displayId === displayId);
    for (const [outputId, { window }] of lostRecords) {
      const reason = "display_removed";
      this.#forget(outputId);
      this.blackedOut.add(outputId);
      this.#displaysHeldBlack.set(outputId, displayId);
      this.runtime.interrupt({ outputId, reason, displayStillPresent: false });
      if (!window.isDestroyed) window.destroy();
      events.onProjectionInterrupted({ outputId, displayId, reason, recoveryScheduled: false });
    }
    events.onWindowStateChanged();
  }

  #displayChanged(display: Display): void {
    const { events } = this.#options;
    const displayId = String(display.id);
    for (const [outputId, { window, aspectRatio, ...record }] of this.#records) {
      if (record.displayId !== displayId || window.isDestroyed) continue;
      if (!window.isFullScreen) window.setBounds(fitProjectionWindowBounds(display.workArea, aspectRatio));
      events.onProjectionMetricsChanged({ outputId, displayId });
    }
    events.onWindowStateChanged();
  }

  #remember(outputId: ProjectionOutputId, what: { readonly takesBounds: boolean }): void {
    this.#places.remember(outputId, this.#records.get(outputId), what);
  }

  #rememberTransparency(outputId: ProjectionOutputId, isTransparent: boolean): void {
    const { transparentOutputs } = this.#options.preferences;
    if (isTransparent) transparentOutputs.add(outputId);
    else transparentOutputs.delete(outputId);
  }

  #releaseDisplay(outputId: ProjectionOutputId): void {
    const displayId = this.#displaysHeldBlack.get(outputId);
    if (displayId === undefined) return;
    this.#displaysHeldBlack.delete(outputId);
    this.#options.shell.windows.releaseDisplay(Number(displayId));
  }

  #ignoringErrors(work: () => void): void {
    try {
      work();
    } catch {
      // Only called where another failure is being dealt with already.
    }
  }
}

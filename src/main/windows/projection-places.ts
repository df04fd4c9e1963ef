import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { Display, Displays, ShellWindow } from "../../shell/contract";
import type { OperatorPreferences } from "../preferences/operator-preferences";
import {
  fitProjectionWindowBounds,
  isWindowIn,
  restoreProjectionWindowBounds,
  type WindowBounds,
} from "./window-layout";

export interface PlacedWindow {
  readonly window: ShellWindow;
  displayId: string;
  /** Last bounds outside full screen. */
  normalBounds: WindowBounds;
}

/** Remembers where the projection windows were, and decides where new ones open. */
export class ProjectionPlaces {
  readonly #preferences: OperatorPreferences;
  readonly #displays: Displays;

  constructor(preferences: OperatorPreferences, displays: Displays) {
    this.#preferences = preferences;
    this.#displays = displays;
  }

  findDisplay(displayId: string): Display | null {
    return this.#displays.list().find((display) => String(display.id) === displayId) ?? null;
  }

  /** Returns the output's last place on this display, or the middle of the display. */
  forNewWindow(
    outputId: ProjectionOutputId,
    { id, workArea }: Display,
    aspectRatio: number,
  ): { readonly bounds: WindowBounds; readonly isFullScreen: boolean } {
    const layout = this.#preferences.layout(outputId);
    return layout?.displayId === String(id)
      ? {
          bounds: restoreProjectionWindowBounds(layout, workArea, aspectRatio),
          isFullScreen: layout.fullscreen,
        }
      : { bounds: fitProjectionWindowBounds(workArea, aspectRatio), isFullScreen: false };
  }

  remember(
    outputId: ProjectionOutputId,
    placed: PlacedWindow,
    { takesBounds }: { readonly takesBounds: boolean },
  ): void {
    const display = this.findDisplay(placed.displayId);
    if (!display || placed.window.isDestroyed) return;
    const { window, displayId } = placed;
    // When a display is unplugged, the desktop may move its windows to another one before it reports that.
    const isAtHome = isWindowIn(display.bounds, window.bounds);
    if (takesBounds && !window.isFullScreen && isAtHome) placed.normalBounds = window.bounds;
    this.#preferences.setLayout(outputId, {
      displayId,
      bounds: placed.normalBounds,
      workArea: display.workArea,
      fullscreen: window.isFullScreen,
    });
    this.#preferences.writeSoon();
  }

  /**
   * Assigns the window to the display to which the user has moved it. Returns false if that display is gone already.
   */
  adoptDisplay(placed: PlacedWindow, displayId: string, aspectRatio: number): boolean {
    const [before, display] = [this.findDisplay(placed.displayId), this.findDisplay(displayId)];
    if (!display) return false;
    const { window, normalBounds: bounds } = placed;
    placed.displayId = displayId;
    // The window is in full screen, so it has no other bounds on the new display yet.
    placed.normalBounds = window.isFullScreen
      ? restoreProjectionWindowBounds(
          { bounds, workArea: before?.workArea ?? display.workArea },
          display.workArea,
          aspectRatio,
        )
      : window.bounds;
    return true;
  }

  /** Remembers the display that the operator has chosen for an output. Doesn't move an open window. */
  async chooseDisplay(
    outputId: ProjectionOutputId,
    displayId: string,
    aspectRatio: number,
  ): Promise<boolean> {
    const display = this.findDisplay(displayId);
    if (!display) return false;
    const { workArea } = display;
    const known = this.#preferences.layout(outputId);
    const kept = known?.displayId === displayId ? known : null;
    this.#preferences.setLayout(outputId, {
      displayId,
      workArea,
      bounds: kept?.bounds ?? fitProjectionWindowBounds(workArea, aspectRatio),
      fullscreen: kept?.fullscreen ?? false,
    });
    return this.#preferences.flushWindowPreferences();
  }
}

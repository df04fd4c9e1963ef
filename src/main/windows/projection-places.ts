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
  /** The last bounds outside full screen. */
  normalBounds: WindowBounds;
}

/** Where the projection windows are and were, and so where the next ones go. */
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

  /** Back where the output's last window was on this display, else in its middle. */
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
    // When a display goes, the desktop moves its windows to another one a moment before it tells of it.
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

  /** Takes over the display to which the user has moved the window. False when that display is gone already. */
  adoptDisplay(placed: PlacedWindow, displayId: string, aspectRatio: number): boolean {
    const [before, display] = [this.findDisplay(placed.displayId), this.findDisplay(displayId)];
    if (!display) return false;
    const { window, normalBounds: bounds } = placed;
    placed.displayId = displayId;
    // A window in full screen has no other bounds there yet.
    placed.normalBounds = window.isFullScreen
      ? restoreProjectionWindowBounds(
          { bounds, workArea: before?.workArea ?? display.workArea },
          display.workArea,
          aspectRatio,
        )
      : window.bounds;
    return true;
  }

  /** The operator maps an output to a display; an open window stays where it is. */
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

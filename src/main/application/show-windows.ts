/*
 * Connects the window manager with the show state in both directions. The manager pulls snapshots
 * through two callbacks, and reports changes through four others, which update readiness, the
 * render revision and the live state. The finished manager is also stored in the show, where other
 * modules find it.
 */
import type { Shell } from "../../shell/contract";
import { buildProjectionOutputSnapshot } from "../projection/output-snapshot";
import { configuredOutputModels } from "../show/configured-outputs";
import { currentSnapshot } from "../show/controller-snapshot";
import { currentUiLocale, isAnyOutputOpen, type ShowState } from "../show/show-state";
import { DodazezevWindowManager } from "../windows/window-manager";

/** Makes the window manager of the running show: what happens to a window changes the show, and the reverse. */
export function createShowWindows(
  show: ShowState,
  options: {
    readonly shell: Pick<Shell, "windows" | "displays">;
    /** The folder of the scripts that run in the pages before the pages' own. */
    readonly bridgeRoot: string;
    readonly windowPreferencesPath: string;
  },
): DodazezevWindowManager {
  const { readinessTracker } = show;
  const windows = new DodazezevWindowManager({
    ...options,
    // A function, so that each call reads the show as it is then and not as it was at creation.
    controllerSnapshot: () => currentSnapshot(show),
    projectionSnapshot: (outputId, displayId) =>
      buildProjectionOutputSnapshot({
        outputId,
        displayId,
        outputs: configuredOutputModels(show),
        locale: currentUiLocale(show),
        revision: show.projectionRenderRevision,
        quickControlsEnabled: true,
        showLive: show.showLive,
      }),
    onWindowStateChanged: () => {
      // An open output keeps this true even while `showLive` is false.
      show.liveLifecycle?.setLive(show.showLive || isAnyOutputOpen(show));
      // `windows` is assigned only after the constructor returns, so a call of this callback from
      // inside the constructor would throw.
      windows.broadcastSnapshot();
    },
    onProjectionMetricsChanged: ({ outputId }) => {
      readinessTracker.invalidateOutput(outputId);
      // The next projection snapshot carries this number.
      show.projectionRenderRevision += 1;
    },
    onProjectionCloseRequested: ({ outputId }) => {
      readinessTracker.invalidateOutput(outputId);
      windows.closeProjection(outputId);
      windows.focusController();
    },
    onProjectionInterrupted: (interruption) => {
      readinessTracker.invalidateOutput(interruption.outputId);
      // Comes after the invalidation, so the old readiness is gone before the output counts as
      // opened again. Without a scheduled recovery it stays invalidated.
      if (interruption.recoveryScheduled) readinessTracker.outputOpened(interruption.outputId);
      show.projectionRenderRevision += 1;
      show.liveLifecycle?.recordProjectionInterruption(interruption);
    },
  });
  show.windows = windows;
  return windows;
}

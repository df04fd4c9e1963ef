import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import type { Shell } from "../../shell/contract";
import type { OperatorPreferences } from "../preferences/operator-preferences";
import { buildProjectionOutputSnapshot } from "../projection/output-snapshot";
import { DodazezevWindowManager } from "../windows/window-manager";
import { endOutputTests, outputChanged, protectShow } from "./actions/show-change";
import { configuredOutputModels } from "./configured-outputs";
import { currentSnapshot } from "./controller-snapshot";
import { currentUiLocale, type ShowState } from "./show-state";

interface ShowWindowOptions {
  readonly shell: Pick<Shell, "windows" | "displays">;
  readonly bridgeRoot: string;
  readonly preferences: OperatorPreferences;
}

/** Creates the window manager of the running show, and connects the events of its windows with the show. */
export function createShowWindows(show: () => ShowState, options: ShowWindowOptions): DodazezevWindowManager {
  const windows = new DodazezevWindowManager({
    ...options,
    locale: () => currentUiLocale(show()),
    outputCanvas: (outputId) => {
      const output = configuredOutputModels(show()).find((candidate) => candidate.outputId === outputId);
      return output ? resolveOutputCanvas(output.settings) : null;
    },
    controllerSnapshot: () => currentSnapshot(show()),
    projectionSnapshot: (outputId, displayId) =>
      buildProjectionOutputSnapshot({
        outputId,
        displayId,
        outputs: configuredOutputModels(show()),
        locale: currentUiLocale(show()),
        revision: show().projectionRenderRevision,
        quickControlsEnabled: true,
        showLive: show().showLive,
      }),
    // The controller page is gone, so the operator can't end the tests there.
    onControllerGone: () => endOutputTests(show()),
    onWindowStateChanged: () => {
      protectShow(show());
      windows.broadcastSnapshot();
    },
    onProjectionMetricsChanged: ({ outputId }) => outputChanged(show(), outputId),
    onProjectionCloseRequested: ({ outputId }) => {
      show().readinessTracker.invalidateOutput(outputId);
      windows.closeProjection(outputId);
      windows.focusController();
    },
    onProjectionInterrupted: (interruption) => {
      const { readinessTracker, liveLifecycle } = show();
      outputChanged(show(), interruption.outputId);
      if (interruption.recoveryScheduled) readinessTracker.outputOpened(interruption.outputId);
      liveLifecycle.recordProjectionInterruption(interruption);
    },
  });
  return windows;
}

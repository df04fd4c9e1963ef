/*
 * Carries out what the toolbar of an output window asks for. Fullscreen and closing are addressed
 * by `sender`, quick actions by the output id that comes with the request. A quick action passes
 * the settings lock and the checks in `applyQuickAction`, then moves the window, switches
 * transparency or the guide, or becomes an edit of the stored settings. Guide and settings changes
 * end in `outputLookChanged`, whereas transparency is switched after the reply has been returned.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import type { ProjectionQuickAction } from "../../common/contract/projection-quick-action";
import {
  CONTROLS_MENU_MESSAGE,
  PROJECTION_TOOLBAR_REQUESTS,
  RETURN_KEYBOARD_MESSAGE,
  SHOW_KEY_MESSAGE,
} from "../../common/contract/requests/projection-window-requests";
import { errorKind } from "../../common/error-kind";
import { calculateNativeProjectionAutoFit } from "../../common/projection-auto-fit";
import type { Shell } from "../../shell/contract";
import type { ImportedPackage } from "../packages/imported-package";
import { resolveLocalProjectionProfiles } from "../projection/local-profiles";
import { applyQuickEdit, type FontSizes, type QuickEdit } from "../projection/quick-edit";
import { buildProjectionSettingsPreviewModel } from "../projection/settings-preview";
import { applySafeAreaGuideAction } from "../show/actions/cue-action";
import { applyProjection, outputLookChanged } from "../show/actions/show-change";
import { settingsLocked } from "../show/locks";
import type { ShowState } from "../show/show-state";
import { resolveProjectionWindowMutationRejection } from "../windows/projection-mutation-policy";
import type { AnswerProjection } from "./answer";
import { failedResult } from "./failed-result";

interface ToolbarRequestOptions {
  readonly answerProjection: AnswerProjection;
  readonly shell: Pick<Shell, "channel" | "windows">;
  readonly show: ShowState;
}

/** Answers the toolbar of the projection windows. Each request concerns the sender's own output. */
export function registerToolbarRequests(options: ToolbarRequestOptions): void {
  const { answerProjection: answer, shell, show } = options;
  const { windows } = show;
  answer(PROJECTION_TOOLBAR_REQUESTS, {
    // Only null counts as failure. Using the value directly would turn a false, such as for a
    // window no longer in fullscreen, into `invalid_request`.
    toggleFullscreen: (_, { sender }) =>
      windowOperation(
        "DODAZEZEV_PROJECTION_FULLSCREEN_FAILED",
        () => windows.toggleProjectionFullscreen(sender) !== null,
      ),
    closeWindow: (_, { sender }) =>
      windowOperation("DODAZEZEV_PROJECTION_CLOSE_FAILED", () => windows.requestProjectionClose(sender)),
    applyQuickAction: {
      // Holds quick actions alone. Fullscreen, closing and the messages below are not tied to this
      // lock.
      hold: () => (settingsLocked(show) ? actionResult(false, "not_ready") : null),
      handle: (action, { outputId }) => applyQuickAction(options, outputId, action),
    },
  });
  // This and the next two are registered with `listen` instead of `answer`, so no action result is
  // built for them.
  shell.channel.listen(CONTROLS_MENU_MESSAGE, (sender, isOpen) =>
    windows.setControlsMenuOpen(sender, isOpen),
  );
  shell.channel.listen(SHOW_KEY_MESSAGE, (sender, code) => windows.pressShowKey(sender, code));
  shell.channel.listen(RETURN_KEYBOARD_MESSAGE, (sender) => windows.returnKeyboard(sender));
}

/** Runs an operation on the sender's window. `operate` returns false if there is no such window. */
function windowOperation(supportCode: string, operate: () => boolean): DodazezevActionResult {
  // `operate` has to finish synchronously, since this `catch` would not see the rejection of a
  // promise.
  try {
    return operate() ? actionResult(true, "ok") : actionResult(false, "invalid_request");
  } catch (error) {
    return failedResult("internal_error", supportCode, error);
  }
}

function applyQuickAction(
  { shell, show }: ToolbarRequestOptions,
  outputId: ProjectionOutputId,
  action: ProjectionQuickAction,
): DodazezevActionResult {
  const { activePackage, windows } = show;
  const rejection = resolveProjectionWindowMutationRejection({
    action: "quick_edit",
    rendererBound: true,
    packageAvailable: activePackage !== null,
  });
  if (rejection) return actionResult(false, rejection);
  // The policy above receives just a boolean, so the compiler cannot conclude from it that a show
  // is open. This check narrows the type for the code below.
  if (!activePackage) return actionResult(false, "invalid_request");

  switch (action.type) {
    case "move_window":
      if (windows.isOutputFullscreen(outputId)) return actionResult(false, "not_ready");
      return windowOperation("DODAZEZEV_PROJECTION_MOVE_FAILED", () =>
        windows.moveProjectionWindow(outputId, action.direction),
      );
    case "toggle_transparent_background":
      // Checked before the support for transparency, so a live show answers `live_locked` on any
      // system.
      if (show.showLive) return actionResult(false, "live_locked");
      // Without support for transparency, a new window would be opaque again.
      if (!shell.windows.supportsTransparency) return actionResult(false, "not_ready");
      return toggleTransparency(show, outputId);
    case "toggle_safe_area_guide": {
      const { projectionState, showLive } = show;
      const { cueCount } = activePackage.verified.manifest;
      // A new output is black until the operator shows something on it. The guide may be active on another output
      // already.
      const isWaitingBlack = !showLive && windows.isHeldBlack(outputId);
      // Example: the guide is on because of another output, and this one waits in black before the
      // show. Plain toggling would give false and switch the guide off; `isWaitingBlack` keeps it
      // true, so it appears here too. On the next press, with the output no longer held black, the
      // same line gives false.
      const isActive = isWaitingBlack || !projectionState.safeAreaGuideActive;
      applyProjection(show, applySafeAreaGuideAction(projectionState, isActive, showLive, cueCount));
      // Comes after the new state is applied, and only for an output that was waiting in black.
      // That was read beforehand, so the steps in between cannot alter the choice.
      if (isWaitingBlack) windows.clearProjectionRecovery(outputId);
      outputLookChanged(show, outputId);
      return actionResult(true, "ok");
    }
    default:
      // The cases above have taken the other action types, so what is left fits `QuickEdit`.
      return editSettings(show, activePackage, outputId, action);
  }
}

function toggleTransparency(show: ShowState, outputId: ProjectionOutputId): DodazezevActionResult {
  const { windows } = show;
  // The target is fixed now and not in the callback. Two requests arriving before the first
  // callback runs therefore ask for the same state instead of cancelling each other out.
  const isTransparent = !windows.isOutputTransparent(outputId);
  // The window is replaced, so the reply has to be sent to its page first.
  setImmediate(() => {
    const failure = "[dodazezev-show] DODAZEZEV_PROJECTION_TRANSPARENCY_FAILED";
    try {
      // The show may have gone live since the request was checked, so this is tested again, and
      // `&&` then skips the replacement. The result is already returned, which leaves the log as
      // the place to report a failure.
      const isDone = !show.showLive && windows.setProjectionTransparent(outputId, isTransparent);
      if (!isDone) console.warn(failure);
    } catch (error) {
      console.warn(`${failure} error=${errorKind(error)}`);
    }
  });
  // Means that the change is scheduled, not that it has succeeded.
  return actionResult(true, "ok");
}

function editSettings(
  show: ShowState,
  activePackage: ImportedPackage,
  outputId: ProjectionOutputId,
  edit: QuickEdit,
): DodazezevActionResult {
  const settings = show.projectionSettings.resolve(outputId);
  if (!settings) return actionResult(false, "invalid_request");

  // Handed over as a function, so the preview is built only if `applyQuickEdit` calls it.
  const findFontSizes = (): FontSizes | null => {
    const profiles = resolveLocalProjectionProfiles(activePackage.verified.profiles);
    // Uses the stored settings without the edit, so the sizes describe the output as it was before
    // the change.
    const preview = buildProjectionSettingsPreviewModel({
      profiles,
      payload: activePackage.verified.payload,
      state: show.projectionState,
      settingsByOutput: show.projectionSettings.configured(profiles.outputs).settingsByOutput,
      contentLane: "projector",
      outputId,
      target: "longest",
      presentation: "cue",
      safeAreaGuideActive: show.projectionState.safeAreaGuideActive,
    });
    // No preview gives null. Otherwise the edit can compare both sizes: a fit of 48 and a model at
    // 60 give `automaticPx` 48 and `shownPx` 60.
    return (
      preview && {
        automaticPx: calculateNativeProjectionAutoFit(settings, preview.visualUnits).fontSizePx,
        shownPx: preview.model.visual.fontSizePx,
      }
    );
  };

  const candidate = applyQuickEdit(settings, edit, findFontSizes);
  // Nothing has been stored up to here, so returning leaves the settings as they were.
  if (!candidate) return actionResult(false, "not_ready");
  const update = show.projectionSettings.update(outputId, candidate);
  if (!update.ok) return actionResult(false, "invalid_request");
  // An edit that ends in the same settings still answers `ok`, but the outputs are not told of a
  // change.
  if (update.changed) outputLookChanged(show, outputId);
  return actionResult(true, "ok");
}

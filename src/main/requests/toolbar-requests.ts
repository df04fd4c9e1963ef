import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/channels";
import { ProjectionQuickActionSchema } from "../../common/contract/projection-quick-action";
import { calculateNativeProjectionAutoFit } from "../../common/projection-auto-fit";
import type { RequestSender, Shell } from "../../shell/contract";
import type { ImportedPackage } from "../packages/imported-package";
import { resolveLocalProjectionProfiles } from "../projection/local-profiles";
import { applyQuickEdit, type FontSizes, type QuickEdit } from "../projection/quick-edit";
import { buildProjectionSettingsPreviewModel } from "../projection/settings-preview";
import { applySafeAreaGuideAction } from "../show/local-cue-session";
import { settingsLocked } from "../show/locks";
import { outputLookChanged } from "../show/show-change";
import type { ShowState } from "../show/show-state";
import { resolveProjectionWindowMutationRejection } from "../windows/projection-mutation-policy";
import type { DodazezevWindowManager } from "../windows/window-manager";

interface ToolbarRequestOptions {
  readonly shell: Pick<Shell, "channel" | "windows">;
  readonly show: ShowState;
  readonly windows: DodazezevWindowManager;
}

/** Answers the toolbar of the projection windows. Each request is about the sender's own output. */
export function registerToolbarRequests(options: ToolbarRequestOptions): void {
  const { shell, windows } = options;
  const { channel } = shell;
  channel.handle(DODAZEZEV_IPC.toggleFullscreen, (sender) =>
    windowOperation("FULLSCREEN", () => windows.toggleProjectionFullscreen(sender) !== null),
  );
  channel.handle(DODAZEZEV_IPC.closeWindow, (sender) =>
    windowOperation("CLOSE", () => windows.requestProjectionClose(sender)),
  );
  channel.listen(DODAZEZEV_IPC.setControlsMenuOpen, (sender, isOpen) =>
    windows.setControlsMenuOpen(sender, isOpen),
  );
  channel.handle(DODAZEZEV_IPC.applyQuickAction, (sender, argument) =>
    answerQuickAction(options, sender, argument),
  );
}

/** Does something to the sender's window; `operate` tells whether it has one. */
function windowOperation(
  name: "FULLSCREEN" | "CLOSE" | "MOVE",
  operate: () => boolean,
): DodazezevActionResult {
  try {
    return operate() ? actionResult(true, "ok") : actionResult(false, "invalid_request");
  } catch {
    return actionResult(false, "internal_error", `DODAZEZEV_PROJECTION_${name}_FAILED`);
  }
}

function answerQuickAction(
  { shell, show, windows }: ToolbarRequestOptions,
  sender: RequestSender,
  argument: unknown,
): DodazezevActionResult {
  if (settingsLocked(show)) return actionResult(false, "not_ready");
  const outputId = windows.getProjectionOutputId(sender);
  const action = ProjectionQuickActionSchema.safeParse(argument).data;
  if (!action) return actionResult(false, "invalid_request");
  const { activePackage } = show;
  const rejection = resolveProjectionWindowMutationRejection({
    action: "quick_edit",
    rendererBound: outputId !== null,
    packageAvailable: activePackage !== null,
  });
  if (rejection) return actionResult(false, rejection);
  if (!outputId || !activePackage) return actionResult(false, "invalid_request");

  switch (action.type) {
    case "move_window":
      if (windows.isOutputFullscreen(outputId)) return actionResult(false, "not_ready");
      return windowOperation("MOVE", () => windows.moveProjectionWindow(outputId, action.direction));
    case "toggle_transparent_background":
      if (show.showLive) return actionResult(false, "live_locked");
      // A new window that is opaque again would be a promise not kept.
      if (!shell.windows.supportsTransparency) return actionResult(false, "not_ready");
      return toggleTransparency(show, windows, outputId);
    case "toggle_safe_area_guide": {
      const { projectionState, showLive } = show;
      const { cueCount } = activePackage.verified.manifest;
      const isActive = !projectionState.safeAreaGuideActive;
      show.projectionState = applySafeAreaGuideAction(projectionState, isActive, showLive, cueCount);
      outputLookChanged(show, outputId);
      return actionResult(true, "ok");
    }
    default:
      return editSettings(show, activePackage, outputId, action);
  }
}

function toggleTransparency(
  show: ShowState,
  windows: DodazezevWindowManager,
  outputId: ProjectionOutputId,
): DodazezevActionResult {
  const isTransparent = !windows.isOutputTransparent(outputId);
  // The window is made anew, and its page must have its answer before it goes.
  setImmediate(() => {
    try {
      if (!show.showLive && windows.setProjectionTransparent(outputId, isTransparent)) return;
    } catch {
      // Told below.
    }
    console.warn("[dodazezev-show] DODAZEZEV_PROJECTION_TRANSPARENCY_FAILED");
  });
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

  const findFontSizes = (): FontSizes | null => {
    const profiles = resolveLocalProjectionProfiles(activePackage.verified.profiles);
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
    return (
      preview && {
        automaticPx: calculateNativeProjectionAutoFit(settings, preview.visualUnits).fontSizePx,
        shownPx: preview.model.visual.fontSizePx,
      }
    );
  };

  const candidate = applyQuickEdit(settings, edit, findFontSizes);
  if (!candidate) return actionResult(false, "not_ready");
  const update = show.projectionSettings.update(outputId, candidate);
  if (!update.ok) return actionResult(false, "invalid_request");
  if (update.changed) outputLookChanged(show, outputId);
  return actionResult(true, "ok");
}

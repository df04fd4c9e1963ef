import { isOutputEnabled } from "@lanternquill/projection-core/settings/enabled-outputs";
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/channels";
import {
  ProjectionPreferencesRequestSchema,
  UpdateProjectionSettingsRequestSchema,
} from "../../common/contract/requests";
import type { Shell } from "../../shell/contract";
import type { ImportedPackage } from "../packages/imported-package";
import { resolveLocalProjectionProfiles } from "../projection/local-profiles";
import { settingsLocked } from "../show/locks";
import { outputLookChanged, reactivateProjection } from "../show/show-change";
import type { ShowState } from "../show/show-state";
import type { DodazezevWindowManager } from "../windows/window-manager";
import { registerSettingsFileRequests } from "./settings-file-requests";
import { registerSettingsPreviewRequests } from "./settings-preview-request";
import { registerToolbarRequests } from "./toolbar-requests";

interface SettingsRequestOptions {
  readonly shell: Pick<Shell, "channel" | "dialogs" | "windows">;
  readonly show: ShowState;
  readonly windows: DodazezevWindowManager;
}

/** Answers what the windows ask about the look of the outputs. */
export function registerProjectionSettingsIpc(options: SettingsRequestOptions): void {
  const { shell, show, windows } = options;
  const { channel } = shell;
  registerToolbarRequests({ shell, show, windows });
  registerSettingsPreviewRequests({ channel, show, windows });
  registerSettingsFileRequests(options);

  channel.handle(DODAZEZEV_IPC.rememberProjectionPreferences, (sender, argument) => {
    const request = ProjectionPreferencesRequestSchema.safeParse(argument).data;
    if (!request || !windows.isTrustedSender(sender, "controller")) {
      return actionResult(false, "invalid_request");
    }
    if (settingsLocked(show) || !show.activePackage) return actionResult(false, "not_ready");
    const previewLanguages = request.type === "display" ? [] : (request.view.consolePreview?.languages ?? []);
    if (!previewLanguages.every((language) => hasLanguage(show.activePackage, language))) {
      return actionResult(false, "invalid_request");
    }
    const isRemembered =
      request.type === "display"
        ? windows.rememberDisplay(request.outputId, request.displayId)
        : windows.rememberSettingsView(request.view);
    windows.broadcastSnapshot();
    return isRemembered ? actionResult(true, "ok") : actionResult(false, "preset_io_failed");
  });

  channel.handle(DODAZEZEV_IPC.reactivateProjection, (sender) => {
    if (!windows.isTrustedSender(sender, "controller")) return actionResult(false, "invalid_request");
    try {
      return reactivateProjection(show) ? actionResult(true, "ok") : actionResult(false, "not_ready");
    } catch {
      return actionResult(false, "internal_error", "DODAZEZEV_PROJECTION_REACTIVATE_FAILED");
    }
  });

  channel.handle(DODAZEZEV_IPC.updateProjectionSettings, (sender, argument): DodazezevActionResult => {
    if (settingsLocked(show)) return actionResult(false, "not_ready");
    const request = UpdateProjectionSettingsRequestSchema.safeParse(argument).data;
    if (!request || !windows.isTrustedSender(sender, "controller")) {
      return actionResult(false, "invalid_request");
    }
    const { activePackage } = show;
    if (!activePackage) return actionResult(false, "not_ready");
    const { outputId, preset, setup } = request;
    if (!hasLanguage(activePackage, preset.language)) return actionResult(false, "invalid_request");
    const update = show.projectionSettings.update(outputId, { preset, setup });
    if (!update.ok) return actionResult(false, "invalid_request");
    closeUnusedOutputs(windows, activePackage, setup);
    if (update.changed) outputLookChanged(show, outputId);
    return actionResult(true, "ok");
  });
}

function hasLanguage(activePackage: ImportedPackage | null, language: string): boolean {
  return activePackage?.verified.manifest.languages.includes(language) ?? false;
}

/** Fewer screens than before: their windows go, and the black that a lost one has left on its display. */
function closeUnusedOutputs(
  windows: DodazezevWindowManager,
  { verified }: ImportedPackage,
  setup: ProjectionSetup,
): void {
  const inUse = windows
    .getProjectionState()
    .outputs.filter(({ open, recovery }) => open || recovery !== "none");
  for (const [index, { outputId }] of resolveLocalProjectionProfiles(verified.profiles).outputs.entries()) {
    const isUnused = !isOutputEnabled(index, setup);
    if (isUnused && inUse.some((output) => output.outputId === outputId)) windows.closeProjection(outputId);
  }
}

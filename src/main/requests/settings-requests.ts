/*
 * Registers the requests that decide how the outputs look. Toolbar, preview and settings file
 * requests are handed to their own modules, and the handlers here cover remembered preferences,
 * reactivation and settings updates. They read `show` when a request arrives, so the answer
 * depends on the lock and the open show at that moment. Refusals come back as action results with
 * a code.
 */
import { actionResult } from "../../common/contract/action-result";
import { SETTINGS_REQUESTS } from "../../common/contract/requests/settings-requests";
import type { Shell } from "../../shell/contract";
import type { ImportedPackage } from "../packages/imported-package";
import { closeUnusedOutputs, outputLookChanged, reactivateProjection } from "../show/actions/show-change";
import { settingsLocked } from "../show/locks";
import type { ShowState } from "../show/show-state";
import type { WindowAnswers } from "./answer";
import { failedResult } from "./failed-result";
import { registerSettingsFileRequests } from "./settings-file-requests";
import { registerSettingsPreviewRequests } from "./settings-preview-request";
import { registerToolbarRequests } from "./toolbar-requests";

interface SettingsRequestOptions extends WindowAnswers {
  readonly shell: Pick<Shell, "channel" | "dialogs" | "windows">;
  readonly show: ShowState;
}

/** Answers all requests about the look of the outputs. */
export function registerProjectionSettingsIpc(options: SettingsRequestOptions): void {
  const { answer, show } = options;
  registerToolbarRequests(options);
  registerSettingsPreviewRequests(options);
  registerSettingsFileRequests(options);

  answer(SETTINGS_REQUESTS, {
    rememberProjectionPreferences: async (request) => {
      if (settingsLocked(show) || !show.activePackage) {
        return actionResult(false, "not_ready");
      }
      // A display request carries no view, so its list is empty and `every` lets it pass, as does
      // a view without `consolePreview`. With the languages "de" and "en", both have to be in the
      // manifest, or nothing is stored.
      const previewLanguages =
        request.type === "display" ? [] : (request.view.consolePreview?.languages ?? []);
      if (!previewLanguages.every((language) => hasLanguage(show.activePackage, language))) {
        return actionResult(false, "invalid_request");
      }
      const isRemembered = await (request.type === "display"
        ? show.windows.rememberDisplay(request.outputId, request.displayId)
        : show.preferences.rememberSettingsView(request.view));
      // Goes out before the result is looked at, so the snapshot is also sent when storing
      // returned false. A rejected promise skips it.
      show.windows.broadcastSnapshot();
      return isRemembered ? actionResult(true, "ok") : actionResult(false, "preset_io_failed");
    },

    reactivateProjection: () => {
      try {
        // False becomes `not_ready`, while an exception gets its own support code below, so the
        // two remain distinguishable.
        return reactivateProjection(show) ? actionResult(true, "ok") : actionResult(false, "not_ready");
      } catch (error) {
        return failedResult("internal_error", "DODAZEZEV_PROJECTION_REACTIVATE_FAILED", error);
      }
    },

    updateProjectionSettings: {
      hold: () => (settingsLocked(show) ? actionResult(false, "not_ready") : null),
      handle: ({ outputId, preset, setup }) => {
        const { activePackage } = show;
        if (!activePackage) return actionResult(false, "not_ready");
        if (!hasLanguage(activePackage, preset.language)) return actionResult(false, "invalid_request");
        const update = show.projectionSettings.update(outputId, { preset, setup });
        if (!update.ok) return actionResult(false, "invalid_request");
        // Runs after an accepted update even if nothing changed. A refused one has returned by
        // now, so it closes no output.
        closeUnusedOutputs(show);
        if (update.changed) outputLookChanged(show, outputId);
        return actionResult(true, "ok");
      },
    },
  });
}

/**
 * Without an open show the chain yields undefined, which becomes false. The match is exact: "en"
 * is not found in a list with just "en-GB".
 */
function hasLanguage(activePackage: ImportedPackage | null, language: string): boolean {
  return activePackage?.verified.manifest.languages.includes(language) ?? false;
}

/*
 * Gathers what the application menu needs from the show, the diagnostics and the profile import,
 * and installs the menu. The language and the presence of the import entry are fixed at that
 * moment, while the actions look at the show when they run.
 */
import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { LocalDiagnostics } from "../diagnostics/local-diagnostics";
import type { DirectProfileImport } from "../profile-import/direct-profile-import";
import { maintenanceBlocked } from "../show/locks";
import type { Program } from "../show/program";
import { currentUiLocale } from "../show/show-state";
import { installDodazezevApplicationMenu } from "./application-menu";

/** Updates the application menu. Call this again after each change of the language. */
export function updateApplicationMenu(
  { shell, show }: Program,
  diagnostics: LocalDiagnostics,
  profileImport: DirectProfileImport,
): void {
  // Passed on as a function, so the import can ask about locks and running installations when it
  // needs to know. A value computed here would be as old as the menu.
  const isImportBlocked = () => maintenanceBlocked(show) || show.services.updates.installationBusy();
  installDodazezevApplicationMenu(shell, {
    locale: currentUiLocale(show),
    onOpenFailure: (supportCode) => {
      console.warn(`[dodazezev-browser] ${supportCode}`);
      // Read again at the time of the failure.
      const { actionFailed } = dodazezevCopy(currentUiLocale(show));
      shell.dialogs
        .messageBox({
          kind: "warning",
          title: DODAZEZEV_WINDOW_TITLE,
          message: actionFailed,
          detail: supportCode,
          buttons: ["OK"],
        })
        // The log already has the code, so nothing is lost without the message.
        .catch(() => undefined);
    },
    openDiagnostics: () => diagnostics.openLocation((folder) => shell.desktop.openFolder(folder)),
    // `show.windows` is looked up at each click, so a menu installed earlier uses the current
    // manager.
    openMainWindow: () => show.windows.focusController(),
    importStoreData: profileImport.directProfileImportAvailable()
      ? () => void profileImport.requestDirectProfileMigration(isImportBlocked)
      : null,
  });
}

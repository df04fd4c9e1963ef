/*
 * Describes the whole menu as data and hands it to the shell. The application menu is added on
 * macOS only. Edit and View are left to the shell, and so is File unless an import is possible,
 * while Window and Help contain the program's own commands. A command of the Help menu that can't
 * open its target reports a support code through `onOpenFailure`.
 */
import { projectionSettingsSharedCopy } from "@lanternquill/projection-core/settings/projection-settings-copy";
import { privacyPolicyUrl, webOrigin } from "../../../deployment.json";
import { nativeLegalCopy } from "../../common/texts/legal-copy";
import {
  MAIN_WINDOW_SHORTCUT,
  nativeMainWindowLabel,
  nativeMigrationCopy,
} from "../../common/texts/native-copy";
import type { Desktop, Menu, MenuItem, ProcessFacts, Shell } from "../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";

export interface ApplicationMenuOptions {
  readonly locale: string;
  /** Called when a page or a folder couldn't be opened. */
  readonly onOpenFailure: (supportCode: string) => void;
  readonly openDiagnostics: () => Promise<unknown>;
  /**
   * Without this function, the command stays in the menu and does nothing.
   */
  readonly openMainWindow?: () => void;
  /** Null if an import isn't possible (any more). */
  readonly importStoreData?: (() => void) | null;
}

/** Replaces the whole menu. Call this again after a change of the language or of the available commands. */
export function installDodazezevApplicationMenu(
  shell: Pick<Shell, "menu" | "desktop" | "facts">,
  options: ApplicationMenuOptions,
  profile = BUILT_IN_DODAZEZEV_BUILD_PROFILE,
): void {
  const { facts, menu, desktop } = shell;
  // The running program and the build profile both have to allow the import. Otherwise it is left
  // out, even if the caller passes a function.
  const canImport = isDirectMacBuild(facts) && profile.distribution === "direct";
  // The account page belongs to the service of this build, so the profile's `webBaseUrl` comes
  // first and `webOrigin` is only the fallback.
  const menus: readonly Menu[] = [
    ...(facts.platform === "darwin" ? [{ kind: "standard", menu: "application" } as const] : []),
    fileMenu(options.locale, canImport ? options.importStoreData : null),
    { kind: "standard", menu: "edit" },
    { kind: "standard", menu: "view" },
    windowMenu(options),
    helpMenu(options, desktop, profile.webBaseUrl || webOrigin),
  ];
  menu.replace(menus, options.locale);
}

function isDirectMacBuild({ platform, isPackaged, isAppStoreBuild }: ProcessFacts): boolean {
  return platform === "darwin" && isPackaged && !isAppStoreBuild;
}

function fileMenu(locale: string, importStoreData: ApplicationMenuOptions["importStoreData"]): Menu {
  // Null and undefined both mean that there is no import. The custom menu below takes the place of
  // the standard one, so it has to bring its own item for closing the window.
  if (!importStoreData) return { kind: "standard", menu: "file" };
  return {
    kind: "custom",
    role: "file",
    items: [
      { kind: "command", label: nativeMigrationCopy(locale).menu, run: importStoreData },
      { kind: "separator" },
      { kind: "standard", item: "close-window" },
    ],
  };
}

function windowMenu({ locale, openMainWindow }: ApplicationMenuOptions): Menu {
  // The command's id stays the same in every language, unlike its label.
  return {
    kind: "custom",
    role: "window",
    items: [
      {
        kind: "command",
        id: "dodazezev-open-main-window",
        label: nativeMainWindowLabel(locale),
        shortcut: MAIN_WINDOW_SHORTCUT,
        run: () => openMainWindow?.(),
      },
      { kind: "separator" },
      { kind: "standard", item: "minimize" },
      { kind: "standard", item: "zoom" },
      { kind: "separator" },
      { kind: "standard", item: "bring-all-to-front" },
    ],
  };
}

function helpMenu(
  { locale, onOpenFailure, openDiagnostics }: ApplicationMenuOptions,
  desktop: Desktop,
  accountOrigin: string,
): Menu {
  // The command starts `open` and doesn't wait for it. `open` has to report a failure by rejecting
  // its promise, because an exception thrown before it returns one isn't caught here.
  const opening = (label: string, supportCode: string, open: () => Promise<unknown>): MenuItem => ({
    kind: "command",
    label,
    run: () => void open().catch(() => onOpenFailure(supportCode)),
  });
  const { privacyPolicy, deleteAccount } = nativeLegalCopy(locale);
  // The label is taken from the sections of the settings, so the menu and the settings use the
  // same word.
  const { diagnostics } = projectionSettingsSharedCopy(locale).sections;
  return {
    kind: "custom",
    role: "help",
    items: [
      opening(privacyPolicy, "DODAZEZEV_PRIVACY_BROWSER_OPEN_FAILED", () =>
        desktop.openUrl(privacyPolicyUrl),
      ),
      opening(deleteAccount, "DODAZEZEV_ACCOUNT_DELETE_BROWSER_OPEN_FAILED", () =>
        desktop.openUrl(`${accountOrigin}/dashboard/account#delete-account`),
      ),
      opening(diagnostics, "DODAZEZEV_DIAGNOSTICS_OPEN_FAILED", openDiagnostics),
    ],
  };
}

import path from "node:path";
import { nativeUiCopy } from "../../common/native-copy/native-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/platform-wording";
import { dodazezevCopy } from "../../renderer/copy/dodazezev-copy";
import type { RequestSender, Shell } from "../../shell/contract";
import { resolveDodazezevCloudIntegrationMode } from "../cloud/cloud-integration-mode";
import { resolveDodazezevRuntimeCloudOrigins } from "../cloud/runtime-cloud-origins";
import { LocalDiagnostics } from "../diagnostics/local-diagnostics";
import { observeApplication } from "../diagnostics/observe-application";
import { recoverUnavailableCacheInBackground } from "../packages/cache-restore";
import { PackageImportService } from "../packages/package-import";
import { createPackageStorage } from "../packages/package-storage";
import { VerificationThread } from "../packages/verification/verification-thread";
import { readDodazezevBuildLabel } from "../program/build-label";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { BUILT_IN_CLOUD_INTEGRATION_ENABLED, BUILT_IN_PACKAGE_TRUST_SET } from "../program/release-trust";
import { isSelfCheckRun } from "../program/self-check-run";
import { NativeProjectionPresetStore } from "../projection/preset-store";
import { registerLocaleIpc } from "../requests/locale-request";
import { registerProjectionRenderIpc } from "../requests/render-acknowledgement";
import { registerIpcHandlers } from "../requests/request-handlers";
import { registerProjectionSettingsIpc } from "../requests/settings-requests";
import { registerUnlockIpc } from "../requests/unlock-requests";
import { createSecretStorage } from "../secrets/application-secrets";
import { restoreCachedPackage } from "../show/activation/cached-show";
import { createShowState } from "../show/create-show-state";
import { LiveLifecycle } from "../show/live-lifecycle";
import { LocalePreference } from "../show/locale-preference";
import { registerQuitHandling } from "../show/quit";
import { currentUiLocale, type ShowState } from "../show/show-state";
import { registerLocalAppScheme } from "../windows/local-app-protocol";
import { installDodazezevApplicationMenu } from "./application-menu";
import { adoptProductName, configureDodazezevApplicationIdentity } from "./identity";
import { initializeDodazezevSession } from "./page-session";
import { runSelfCheck } from "./self-check/packaged-self-check";
import { createShowWindows } from "./show-windows";

type StartUpStage = "SHELL_READY" | "SESSION_SETUP" | "CACHE_RESTORE" | "CLOUD_SETUP" | "CONTROLLER_WINDOW";

interface Program {
  readonly shell: Shell;
  readonly show: ShowState;
  readonly diagnostics: LocalDiagnostics;
}

/** From the first line of the program to the open controller window. Nothing here waits for a network. */
export async function startApplication(shell: Shell): Promise<void> {
  const { application, facts } = shell;
  registerLocalAppScheme(shell.session);
  application.enableSandbox();
  configureDodazezevApplicationIdentity(shell);
  if (!(await application.requestSingleInstanceLock())) return application.exit(0);

  const show = createShowState({
    appVersion: facts.applicationVersion,
    appBuildLabel: readDodazezevBuildLabel(facts),
    systemLocale: () => shell.desktop.systemLocale,
  });
  const diagnostics = new LocalDiagnostics(application.userDataFolder, show.appBuildLabel);
  show.diagnostics = diagnostics;
  observeApplication(shell, diagnostics);
  application.on("secondLaunch", () => show.windows?.focusController());
  registerQuitHandling({ shell, show });
  diagnostics.record("startup", "started");

  const program: Program = { shell, show, diagnostics };
  application.on("engineUnusable", () => endFailedStart(program, "SHELL_READY"));
  const stages: readonly (readonly [StartUpStage, (program: Program) => Promise<void> | void])[] = [
    ["SHELL_READY", waitForShell],
    ["SESSION_SETUP", openStores],
    ["CACHE_RESTORE", restoreShow],
    ["CLOUD_SETUP", answerWindows],
    ["CONTROLLER_WINDOW", openControllerWindow],
  ];
  for (const [stage, run] of stages) {
    try {
      await run(program);
    } catch {
      return endFailedStart(program, stage);
    }
  }
}

async function waitForShell({ shell: { application } }: Program): Promise<void> {
  await application.whenReady();
  adoptProductName(application);
}

async function openStores({ shell, show }: Program): Promise<void> {
  const { facts, application, session } = shell;
  await initializeDodazezevSession(session, besideMainScript(shell, "renderer"));
  const appVersion = facts.applicationVersion;
  const verifier = new VerificationThread();
  const { store, trustSet } = createPackageStorage({
    rootDir: path.join(application.userDataFolder, "show-package-cache-v1"),
    appVersion,
    isPackaged: facts.isPackaged,
    developmentTrustJson: process.env.LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST,
    secrets: createSecretStorage(BUILT_IN_DODAZEZEV_BUILD_PROFILE.keychainNamespace, shell),
    verifier,
  });
  show.packageStore = store;
  show.projectionPresetStore = new NativeProjectionPresetStore({
    rootDir: path.join(application.userDataFolder, "projection-presets-v1"),
    appBuildId: appVersion,
  });
  show.packageImporter = new PackageImportService({
    dodazezevVersion: appVersion,
    trustSet,
    verifier,
    store,
  });
}

async function restoreShow(program: Program): Promise<void> {
  const { shell, show } = program;
  const { userDataFolder } = shell.application;
  await restoreCachedPackage(show, { isStartUp: true });
  show.liveLifecycle = new LiveLifecycle(shell.power);
  show.localePreference = new LocalePreference(path.join(userDataFolder, "locale-preference-v1.json"));
  updateApplicationMenu(program);
  createShowWindows(show, {
    shell,
    bridgeRoot: besideMainScript(shell, "bridge"),
    windowPreferencesPath: path.join(userDataFolder, "projection-window-preferences-v1.json"),
  });
}

/** Every handler stands before the first window: no request of a page finds nobody. */
function answerWindows(program: Program): void {
  const { shell, show } = program;
  const { windows, projectionPresetStore: presetStore } = show;
  if (!windows || !presetStore) throw new Error("The windows are answered before the services exist.");
  // A wrong address of the cloud service is to show now, not when somebody signs in.
  resolveDodazezevRuntimeCloudOrigins(shell.facts.isPackaged);
  show.cloudIntegrationAvailable = resolveDodazezevCloudIntegrationMode({
    isPackaged: shell.facts.isPackaged,
    isIntegrationEnabled: BUILT_IN_CLOUD_INTEGRATION_ENABLED,
    trustedKeyCount: Object.keys(BUILT_IN_PACKAGE_TRUST_SET).length,
  }).available;
  registerIpcHandlers({ shell, show, windows });
  registerProjectionRenderIpc({ channel: shell.channel, manager: windows, readiness: show.readinessTracker });
  const isTrustedController = (sender: RequestSender) => windows.isTrustedSender(sender, "controller");
  registerUnlockIpc({ channel: shell.channel, isTrustedController, dozAccess: show.dozAccess });
  registerLocaleIpc({
    channel: shell.channel,
    isTrustedController,
    preference: show.localePreference,
    onChanged: () => {
      updateApplicationMenu(program);
      windows.broadcastSnapshot();
    },
  });
  show.projectionAutoSave = registerProjectionSettingsIpc({ shell, show, windows, presetStore });
}

async function openControllerWindow({ shell, show, diagnostics }: Program): Promise<void> {
  const { application, power } = shell;
  const { windows } = show;
  if (!windows) throw new Error("There is nobody to open a window.");
  const controller = windows.createController();
  if (show.cacheRestoreStatus === "unavailable") {
    const isStillUnavailable = () =>
      show.cacheRestoreStatus === "unavailable" && !show.activePackage && !show.quitDraining;
    void recoverUnavailableCacheInBackground(isStillUnavailable, () => restoreCachedPackage(show));
  }
  if (isSelfCheckRun()) {
    const locale = currentUiLocale(show);
    return application.exit(await runSelfCheck({ shell, windows, diagnostics, controller, locale }));
  }
  application.on("activated", () => windows.createController());
  power.on("shuttingDown", () => console.warn("[dodazezev-quit] system-shutdown"));
  diagnostics.record("startup", "completed");
}

/** Called again after each change of language. */
function updateApplicationMenu({ shell, show, diagnostics }: Program): void {
  const locale = currentUiLocale(show);
  installDodazezevApplicationMenu(shell, {
    locale,
    onOpenFailure: (supportCode) => {
      console.warn(`[dodazezev-browser] ${supportCode}`);
      const { actionFailed } = dodazezevCopy(currentUiLocale(show));
      shell.dialogs
        .messageBox({
          kind: "warning",
          title: DODAZEZEV_WINDOW_TITLE,
          message: actionFailed,
          detail: supportCode,
          buttons: ["OK"],
        })
        .catch(() => undefined);
    },
    openDiagnostics: () => diagnostics.openLocation((folder) => shell.desktop.openFolder(folder)),
    openMainWindow: () => show.windows?.focusController(),
  });
}

/** The reason is neither shown nor logged: it may hold private text. The code names the stage. */
async function endFailedStart({ shell, show, diagnostics }: Program, stage: StartUpStage): Promise<void> {
  const code = `DODAZEZEV_STARTUP_${stage}_FAILED`;
  console.error(`[dodazezev-startup] ${code}`);
  const text = nativeUiCopy(localeOfFailedStart(show)).startupFailed.replace("{code}", code);
  await shell.dialogs.errorBox(DODAZEZEV_WINDOW_TITLE, text).catch(() => undefined);
  await diagnostics.flush();
  shell.application.exit(1);
}

function localeOfFailedStart(show: ShowState): string {
  try {
    return currentUiLocale(show);
  } catch {
    return "en";
  }
}

function besideMainScript({ facts }: Shell, folder: string): string {
  return path.join(facts.folders.mainScript, "..", folder);
}

/*
 * Runs the start in stages: it waits for the shell, prepares a profile migration, opens the
 * stores, restores the last package, starts the services and opens the controller window.
 * `failureCode` and `locale` change on the way, so that one catch block can report the current
 * stage in the best language known. The restore overlaps with the start of the services and the
 * window, while answers to requests and the work on the network wait for it. At the end,
 * `completeStart` either begins the background work or runs the self-check and exits.
 */
import path from "node:path";
import { nativeUiCopy } from "../../common/texts/native-copy";
import { resolveDodazezevUiLocale } from "../../common/ui-locale";
import type { Shell, ShellWindow } from "../../shell/contract";
import { resolveDodazezevCloudIntegrationMode } from "../cloud/cloud-integration-mode";
import { resolveDodazezevRuntimeCloudOrigins } from "../cloud/runtime-cloud-origins";
import { LocalDiagnostics } from "../diagnostics/local-diagnostics";
import { observeApplication } from "../diagnostics/observe-application";
import { removeUnfinishedFiles } from "../disk/unfinished-files";
import { recoverUnavailableCacheInBackground } from "../packages/cache-restore";
import { createPackageStorage } from "../packages/package-storage";
import type { ShowPackageVerifier } from "../packages/verification/verification-threads";
import type { DirectProfileImport } from "../profile-import/direct-profile-import";
import { readDodazezevBuildLabel } from "../program/build-label";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { BUILT_IN_CLOUD_INTEGRATION_ENABLED, BUILT_IN_PACKAGE_TRUST_SET } from "../program/release-trust";
import { isSelfCheckRun } from "../program/self-check-run";
import { refreshCloudPackagesInBackground } from "../requests/cloud-requests";
import { createSecretStorage } from "../secrets/application-secrets";
import { restoreCachedPackage } from "../show/activation/cached-show";
import { wasInterrupted } from "../show/activation/start-state";
import { reopenWhenClockIsSet } from "../show/activation/wrong-date";
import { createShowState } from "../show/create-show-state";
import { maintenanceBlocked } from "../show/locks";
import type { Program } from "../show/program";
import { registerQuitHandling } from "../show/quit";
import { flushDurableState } from "../show/recovery/durable-state";
import { currentUiLocale } from "../show/show-state";
import { openStores, type Stores } from "../show/stores";
import { startApplicationsMoveThenUpdateCheck } from "../updates/applications-folder-bootstrap";
import { recordApplicationsFolderOutcome } from "../updates/applications-folder-prompt";
import { answerWindows } from "./answer-windows";
import { reportFailedStart } from "./failed-start";
import { adoptProductName } from "./identity";
import { initializeDodazezevSession } from "./page-session";
import { runSelfCheck } from "./self-check/packaged-self-check";
import { type Services, startServices } from "./services";
import { explainSlowStart } from "./slow-start";
import { updateApplicationMenu } from "./update-application-menu";

/**
 * Opens the show that was open last, and the controller window. Reports a failure to the operator and ends the program.
 */
export async function openProgram(
  shell: Shell,
  profileImport: DirectProfileImport,
  verifier: ShowPackageVerifier,
  startAllServices: typeof startServices = startServices,
): Promise<void> {
  const { application, facts } = shell;
  const appBuildLabel = readDodazezevBuildLabel(facts);
  // The data folder is read here, so it has to be set before this function is called.
  const diagnostics = new LocalDiagnostics(application.userDataFolder, appBuildLabel);
  observeApplication(shell, diagnostics);
  diagnostics.record("startup", "started");

  // What the operator reads if the current step fails.
  let failureCode = "DODAZEZEV_STARTUP_SHELL_READY_FAILED";
  // This function is replaced as soon as the show's state exists. Others therefore get `() =>
  // locale()`, which follows the replacement, whereas passing `locale` itself would keep the
  // system's language.
  let locale = () => resolveDodazezevUiLocale(shell.desktop.systemLocale);
  explainSlowStart(shell, () => locale());
  // This event doesn't pass through the catch block below, so it ends the start by itself and with
  // a fixed code.
  application.on("engineUnusable", () =>
    endFailedStart(shell, diagnostics, "DODAZEZEV_STARTUP_SHELL_READY_FAILED", locale),
  );
  try {
    await application.whenReady();
    adoptProductName(application);

    failureCode = "DODAZEZEV_STARTUP_PROFILE_MIGRATION_FAILED";
    // If this returns true, the start ends here without an error, before the stores in the data
    // folder are opened.
    if (await profileImport.prepareDirectProfileMigration()) return;

    failureCode = "DODAZEZEV_STARTUP_SESSION_SETUP_FAILED";
    await initializeDodazezevSession(shell.session, besideMainScript(shell, "renderer"), () => locale());
    // Nothing below depends on this cleanup, so the start doesn't wait for it.
    void removeUnfinishedFiles(foldersWithRecords(application.userDataFolder));
    const stores = openAllStores(shell, verifier);

    failureCode = "DODAZEZEV_STARTUP_CACHE_RESTORE_FAILED";
    const bridgeRoot = besideMainScript(shell, "bridge");
    const show = createShowState({ shell, stores, diagnostics, appBuildLabel, bridgeRoot });
    const program: Program = { shell, stores, show };
    // From here on, messages use the show's locale instead of the system's, including the message
    // for a failed start.
    locale = () => currentUiLocale(show);
    registerQuitHandling({ shell, show });
    // The keyring and another thread do most of this. Meanwhile, the console's page loads.
    const restored = restoreCachedPackage(show, { isStartUp: true });
    // The menu is built now and again after each change of the language, through `answerWindows`.
    const updateMenu = () => updateApplicationMenu(program, diagnostics, profileImport);
    updateMenu();

    failureCode = "DODAZEZEV_STARTUP_CLOUD_SETUP_FAILED";
    offerCloud(program);
    const services = startAllServices(program, diagnostics);
    // The services are built from the program, which already contains the show. Therefore the show
    // can only get them afterwards.
    show.services = services;
    // The handlers must be registered before the next stage creates the window whose page sends
    // requests.
    answerWindows(program, services, updateMenu, restored);

    failureCode = "DODAZEZEV_STARTUP_CONTROLLER_WINDOW_FAILED";
    const controller = openControllerWindow(program, restored);
    await restored;
    // The program may have been told to quit meanwhile.
    if (show.quitDraining) return;
    // The remaining work begins only after the restore, so that it finds the restored show and its
    // cache status.
    services.subtitleUpdates.start();
    await completeStart(program, services, diagnostics, controller);
  } catch (error) {
    await endFailedStart(shell, diagnostics, failureCode, locale, error);
  }
}

/** Folders that may contain unfinished files. The package cache isn't included, because it cleans up after itself. */
function foldersWithRecords(profile: string): readonly string[] {
  const folders = ["projection-presets-v1", "cloud-auth-v1", "app-updates-v1"];
  return [profile, ...folders.map((name) => path.join(profile, name))];
}

function openAllStores(shell: Shell, verifier: ShowPackageVerifier): Stores {
  const { facts, application } = shell;
  const { store, trustSet } = createPackageStorage({
    rootDir: path.join(application.userDataFolder, "show-package-cache-v1"),
    appVersion: facts.applicationVersion,
    isPackaged: facts.isPackaged,
    developmentTrustJson: process.env.LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST,
    secrets: createSecretStorage(BUILT_IN_DODAZEZEV_BUILD_PROFILE.keychainNamespace, shell),
    verifier,
  });
  // The stores get the trust set that the package storage returned, so both work with the same
  // one.
  return openStores({
    userDataFolder: application.userDataFolder,
    appVersion: facts.applicationVersion,
    packageStore: store,
    trustSet,
    verifier,
  });
}

function offerCloud({ shell: { facts }, show }: Program): void {
  // Throws for an invalid address of the cloud service now, and not only when somebody signs in.
  const origins = resolveDodazezevRuntimeCloudOrigins(facts.isPackaged);
  // A trust variable that contains only spaces counts as absent, because it is trimmed first.
  show.cloudIntegrationAvailable = resolveDodazezevCloudIntegrationMode({
    isPackaged: facts.isPackaged,
    isIntegrationEnabled: BUILT_IN_CLOUD_INTEGRATION_ENABLED,
    trustedKeyCount: Object.keys(BUILT_IN_PACKAGE_TRUST_SET).length,
    hasDeveloperTrust: Boolean(process.env.LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST?.trim()),
    origins,
  }).available;
}

function openControllerWindow(
  { shell: { application, power }, show }: Program,
  isReady: Promise<unknown>,
): ShellWindow {
  const { windows } = show;
  // A second launch brings the controller of the running program to the front, but not while the
  // program is quitting.
  application.on("secondLaunch", () => {
    if (!show.quitDraining) windows.focusController();
  });
  application.on("activated", () => windows.createController());
  power.on("shuttingDown", () => console.warn("[dodazezev-quit] system-shutdown"));
  // Whether the last show was interrupted is only known after the restore, which sets the active
  // package. Asking earlier would leave the controller where it is.
  const isPlaced = isReady.then(() => {
    if (wasInterrupted(show.activePackage)) windows.moveControllerFromOutputs();
  });
  // The window is created now, so that its page can load during the restore. `isPlaced` resolves
  // when the controller has been moved or didn't need to be.
  return windows.createHiddenController(isPlaced);
}

/** Starts the parts that use the network, and tries again if the last show could not be opened. */
async function completeStart(
  { shell, show }: Program,
  { cloudAuth, cloudPackages, updates }: Services,
  diagnostics: LocalDiagnostics,
  controller: ShellWindow,
): Promise<void> {
  if (show.cacheRestoreStatus === "unavailable") {
    // This is a function because the state can change while the recovery runs in the background. A
    // restored cache, an opened show or the beginning of quitting makes another attempt pointless.
    const isStillUnavailable = () =>
      show.cacheRestoreStatus === "unavailable" && !show.activePackage && !show.quitDraining;
    void recoverUnavailableCacheInBackground(isStillUnavailable, () => restoreCachedPackage(show));
  }
  // Without a connected account this returns null and doesn't ask the service. It is used both for
  // the service's time and after the sign-in has been restored.
  const refreshWhenConnected = () => {
    const isConnected = cloudAuth.snapshot().status === "connected";
    return isConnected ? refreshCloudPackagesInBackground(cloudPackages) : null;
  };
  // Every list of shows contains the service's time.
  void reopenWhenClockIsSet(show, { askServiceTime: refreshWhenConnected });
  // A self-check ends the program with its result as the exit code. It returns before the saved
  // sign-in is restored and before an update check can begin.
  if (isSelfCheckRun()) {
    const { windows } = show;
    const locale = currentUiLocale(show);
    return shell.application.exit(await runSelfCheck({ shell, windows, diagnostics, controller, locale }));
  }
  if (show.cloudIntegrationAvailable) {
    // The refresh has to follow the restore of the sign-in, because it does nothing until the
    // account is connected.
    void cloudAuth.restore().then(refreshWhenConnected);
  }
  diagnostics.record("startup", "completed");
  // The state is passed as functions, because this work goes on after the start and needs the
  // values of the moment, such as a language chosen later or a show that blocks maintenance. A
  // failure is only logged, since the program already works.
  startApplicationsMoveThenUpdateCheck({
    shell,
    locale: () => currentUiLocale(show),
    maintenanceBlocked: () => maintenanceBlocked(show),
    updates,
    cloudPackages: () => show.services.cloudPackages.snapshot(),
    flush: () => flushDurableState(show),
    record: (outcome) => recordApplicationsFolderOutcome(diagnostics, outcome),
  }).catch(() => console.warn("[dodazezev-update] DODAZEZEV_UPDATE_STARTUP_CHECK_FAILED"));
}

/** Failures of the disk that the operator can solve, by the system's code. */
const DISK_FAILURES: Readonly<Record<string, "startupDiskFull" | "startupNotWritable">> = {
  ENOSPC: "startupDiskFull",
  EDQUOT: "startupDiskFull",
  EROFS: "startupNotWritable",
  EACCES: "startupNotWritable",
  EPERM: "startupNotWritable",
};

/** Reports a failed start and ends the program. */
async function endFailedStart(
  shell: Shell,
  diagnostics: LocalDiagnostics,
  code: string,
  locale: () => string,
  error?: unknown,
): Promise<void> {
  const language = orEnglish(locale);
  // An error may be missing or have no code. The lookup then finds nothing, and the message has no
  // explanation. For example, `ENOSPC` leads to `startupDiskFull`, followed by the path of the
  // data folder, so that the operator knows which disk is meant.
  const diskFailure = DISK_FAILURES[(error as NodeJS.ErrnoException | undefined)?.code ?? ""];
  const explanation = diskFailure
    ? `${nativeUiCopy(language)[diskFailure]}\n${shell.application.userDataFolder}\n\n`
    : "";
  await reportFailedStart(shell, code, language, error, explanation);
  // The diagnostics must be written before the exit, which would end the process with entries
  // still pending.
  await diagnostics.flush();
  shell.application.exit(1);
}

/** The start may have failed before the chosen language could be read. */
function orEnglish(locale: () => string): string {
  try {
    return locale();
  } catch {
    return "en";
  }
}

function besideMainScript({ facts }: Shell, folder: string): string {
  // The two dots remove the last part of the path. For example, `/app/main` and `bridge` give
  // `/app/bridge`.
  return path.join(facts.folders.mainScript, "..", folder);
}

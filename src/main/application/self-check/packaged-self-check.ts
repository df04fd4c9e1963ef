import { rendererUrl } from "../../../common/page-address";
import { projectionToolbarCopy } from "../../../common/texts/projection-toolbar-copy";
import type { Shell, ShellWindow } from "../../../shell/contract";
import type { LocalDiagnostics } from "../../diagnostics/local-diagnostics";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../program/build-profile";
import { BUILT_IN_CLOUD_INTEGRATION_ENABLED } from "../../program/release-trust";
import { areUpdatesEnabled } from "../../updates/update-availability";
import type { DodazezevWindowManager } from "../../windows/window-manager";
import { cleanupPackagedSmokeProfile } from "../identity";
import { verifyLegacyStorageMigration } from "./migration-probe";
import {
  becomesTrue,
  HAS_NO_RUNTIME,
  isShown,
  isTrue,
  waitForRendererBoolean,
  waitForWindowLoad,
} from "./self-check-pages";
import { checkSecureStorage } from "./self-check-secrets";

/** The release process looks for this line in the output. */
export const PACKAGED_SMOKE_MARKER = "LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE_OK";

/** Command line switches that also check the import of an older profile. */
const MIGRATION_SWITCHES = [
  "legacy-storage-migration",
  "mas-storage-migration",
  "retained-storage-migration",
] as const;

const CANVAS = `document.getElementById("canvas")`;

interface CheckedProgram {
  readonly shell: Shell;
  readonly windows: DodazezevWindowManager;
  readonly diagnostics: Pick<LocalDiagnostics, "flush">;
  /** Controller window. Open it in the same turn of the event loop, or its load event is missed. */
  readonly controller: ShellWindow;
  readonly locale: string;
}

/** Checks the program, cleans up, and resolves to the exit status. */
export async function runSelfCheck(program: CheckedProgram): Promise<0 | 1> {
  const { shell, windows, diagnostics } = program;
  let status: 0 | 1 = 0;
  try {
    await runPackagedSmoke(program);
  } catch (error) {
    console.error(error instanceof Error ? error.message : "Packaged smoke failed.");
    status = 1;
  }
  try {
    // Close everything that writes to the profile, because it would create the folder again.
    windows.dispose();
    await shell.application.closeEngine();
    await diagnostics.flush();
    await cleanupPackagedSmokeProfile();
  } catch (error) {
    console.error("Packaged smoke profile cleanup failed:", (error as NodeJS.ErrnoException).code);
    status = 1;
  }
  return status;
}

/** Checks that this build can store secrets, draw its pages and project black on this computer. Rejects otherwise. */
export async function runPackagedSmoke(program: CheckedProgram): Promise<void> {
  const { shell, controller } = program;
  const { productName, channel } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  const controllerLoaded = waitForWindowLoad(controller);
  // Prevents an unhandled rejection, because an earlier check may fail before this promise is awaited.
  controllerLoaded.catch(() => undefined);

  demand(shell.application.name === productName, "Packaged application identity does not match its channel.");
  await checkSecureStorage(shell);
  await checkMigration(shell);
  await controllerLoaded;
  await checkController(controller);
  await checkProjection(program);
  await checkShowList(program);
  controller.destroy();
  console.log(`${PACKAGED_SMOKE_MARKER}:${channel}`);
}

async function checkMigration(shell: Shell): Promise<void> {
  const [asked, ...more] = MIGRATION_SWITCHES.filter((name) => shell.facts.commandLineSwitch(name) !== null);
  demand(more.length === 0, "DODAZEZEV_MIGRATION_PROBE_CHANNEL_INVALID");
  if (!asked) return;
  await verifyLegacyStorageMigration(shell, {
    isFromAppStore: asked === "mas-storage-migration",
    isRetainedAttempt: asked === "retained-storage-migration",
  });
}

async function checkController(controller: ShellWindow): Promise<void> {
  const { url } = controller.page;
  demand(url === rendererUrl("controller"), "Packaged controller loaded an unexpected URL.");
  const isSound = await isTrue(
    controller,
    `(async ({ getSnapshot, signIn, checkForUpdates }) =>
      ${HAS_NO_RUNTIME} &&
      [getSnapshot, signIn, checkForUpdates].every((operation) => typeof operation === "function") &&
      document.getElementById("software-updates") !== null &&
      (await getSnapshot()).cloudIntegrationAvailable === ${BUILT_IN_CLOUD_INTEGRATION_ENABLED}
    )(lanternquillDodazezev)`,
  );
  demand(isSound, "Packaged controller security contract failed.");
}

async function checkProjection(program: CheckedProgram): Promise<void> {
  const projection = openProjection(program);
  await waitForWindowLoad(projection);
  const { url } = projection.page;
  demand(url === rendererUrl("projection"), "Packaged projection loaded an unexpected URL.");
  // The first picture must be black, so check it as soon as there is one.
  const isSound =
    (await becomesTrue(projection, `"mode" in ${CANVAS}.dataset`)) &&
    (await isTrue(
      projection,
      `${HAS_NO_RUNTIME} &&
        ${CANVAS}.dataset.mode === "blackout" &&
        getComputedStyle(${CANVAS}).backgroundColor === "rgb(0, 0, 0)"`,
    ));
  demand(isSound, "Packaged projection security contract failed.");
}

function openProjection({ shell, windows, locale }: CheckedProgram): ShellWindow {
  const opened: ShellWindow[] = [];
  const stopWatching = shell.windows.on("opened", (window) => opened.push(window));
  let isOpen = false;
  try {
    const [display] = windows.displaySummaries(locale);
    isOpen = display !== undefined && windows.openNamedProjection("main", display.id);
  } catch {
    // Reported below, like an output that doesn't open.
  }
  stopWatching();
  demand(isOpen, "Packaged projection output could not open.");
  const { windowTitle } = projectionToolbarCopy(locale);
  const projection = opened.find(({ title }) => title === windowTitle);
  if (!projection) throw new Error("Packaged projection window was not created.");
  return projection;
}

/** Checks that the show list only offers what this build supports. */
async function checkShowList({ shell, windows, controller }: CheckedProgram): Promise<void> {
  await waitForRendererBoolean(controller, `!${isShown("#software-updates")}`);
  windows.closeProjection("main");
  await waitForRendererBoolean(
    controller,
    `((button) => { button?.click(); return button !== null; })(document.getElementById("nav-shows"))`,
  );
  await waitForRendererBoolean(controller, isShown(".package-card"));

  const hasUpdates = areUpdatesEnabled(shell.facts);
  const isSound = await becomesTrue(
    controller,
    `document.getElementById("open-package") === null &&
      (document.getElementById("sign-in")?.disabled ?? true) === ${!BUILT_IN_CLOUD_INTEGRATION_ENABLED} &&
      !${isShown("#workspace-status")} &&
      ${isShown("#software-updates")} === ${hasUpdates} &&
      ${isShown("#check-updates:enabled")} === ${hasUpdates}`,
  );
  demand(isSound, "Packaged channel availability contract failed.");
}

function demand(isMet: boolean, message: string): void {
  if (!isMet) throw new Error(message);
}

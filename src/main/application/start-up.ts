import { nativeUiCopy } from "../../common/texts/native-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { Shell } from "../../shell/contract";
import { createProfileImport } from "../profile-import/create-profile-import";
import { registerLocalAppScheme } from "../windows/local-app-protocol";
import { reportFailedStart } from "./failed-start";
import { configureDodazezevApplicationIdentity } from "./identity";
import type { startServices } from "./services";

/**
 * Starts the program and opens the controller window. Nothing here waits for the network. The browser engine takes
 * longest to start, so this module only imports what has to happen before that.
 */
export async function startApplication(shell: Shell, startAllServices?: typeof startServices): Promise<void> {
  const { application, session } = shell;
  registerLocalAppScheme(session);
  application.enableSandbox();
  configureDodazezevApplicationIdentity(shell);
  const profileImport = createProfileImport(shell);
  profileImport.configureDirectMigrationSession();
  const mayReplaceHanging = (signal: AbortSignal) => askToReplaceHanging(shell, signal);
  if (!(await application.requestSingleInstanceLock(mayReplaceHanging))) return application.exit(0);

  // A failure is reported by `openProgram`, which waits for the same promise.
  await application.whenReady().catch(() => undefined);
  try {
    const { VerificationThreads } = await import("../packages/verification/verification-threads");
    const verifier = new VerificationThreads();
    // Starts a thread, which takes as long as loading the rest of the program.
    verifier.prepare();
    const { openProgram } = await import("./open-program");
    await openProgram(shell, profileImport, verifier, startAllServices);
  } catch (error) {
    // The rest of the program can't be loaded, for example because an update is replacing its files.
    const language = shell.desktop.systemLocale;
    await reportFailedStart(shell, "DODAZEZEV_STARTUP_SHELL_READY_FAILED", language, error);
    application.exit(1);
  }
}

/** The running program may still show captions to the audience, so it is never replaced without a question. */
async function askToReplaceHanging({ desktop, dialogs }: Shell, signal: AbortSignal): Promise<boolean> {
  const { notResponding, notRespondingRestart, notRespondingWait } = nativeUiCopy(desktop.systemLocale);
  const pressed = await dialogs.messageBox({
    kind: "question",
    title: DODAZEZEV_WINDOW_TITLE,
    message: notResponding,
    buttons: [notRespondingRestart, notRespondingWait],
    cancelButton: 1,
    signal,
  });
  return pressed === 0;
}

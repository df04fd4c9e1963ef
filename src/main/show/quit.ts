import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { waitForPromiseWithin } from "../../common/wait-for-promise-within";
import type { QuitRequest, Shell } from "../../shell/contract";
import { isSelfCheckRun } from "../program/self-check-run";
import { DISCONNECT_LIMIT_MS } from "./access/show-access";
import { applyLocalCueAction } from "./actions/cue-action";
import { applyProjection, publishPhoneState } from "./actions/show-change";
import { scheduleRecoveryStateWrite } from "./recovery/recovery-state-write";
import type { ShowState } from "./show-state";

/** The program ends after this time, even if a service hasn't finished. */
const DRAIN_LIMIT_MS = 4000;

type Quitting = { readonly shell: Pick<Shell, "application" | "facts">; readonly show: ShowState };

/** Asks the operator before quitting during a show, and saves everything before the program ends. */
export function registerQuitHandling({ shell, show }: Quitting): void {
  const { application, facts } = shell;
  let isWantedAgain = false;
  application.on("quitRequested", (request) => answerQuitRequest({ shell, show }, request));
  application.on("secondLaunch", () => {
    // The user has started the program again while it is quitting. The second process has ended itself, so start a new
    // one at the end.
    isWantedAgain ||= show.quitDraining;
  });
  application.on("quitting", () => {
    if (isWantedAgain) application.relaunch(process.argv.slice(2));
    void show.services.qlabWorkspace.dispose();
    show.windows.dispose();
    show.liveLifecycle.dispose();
  });
  application.on("allWindowsClosed", () => {
    // A self-check quits by itself, with its own exit status.
    const staysOpen = facts.platform === "darwin" || isSelfCheckRun();
    if (!staysOpen && !show.windows.isControllerReturning) application.quit();
  });
}

function answerQuitRequest({ shell, show }: Quitting, request: QuitRequest): void {
  if (show.quitReady) return;
  request.cancel();
  if (show.quitDraining) return;

  const isAllowed = show.liveLifecycle.requestQuit();
  const openOutputs = show.windows.getProjectionState().outputs.filter(({ open }) => open).length;
  console.warn(describeQuitRequest({ live: show.showLive, openOutputs, confirmationRequired: !isAllowed }));
  if (isAllowed) {
    show.diagnostics.record("quit_request", "started");
    void drainAndQuit(shell.application, show);
  } else {
    show.windows.focusController();
    show.windows.broadcastSnapshot();
  }
}

export function describeQuitRequest({
  live,
  openOutputs,
  confirmationRequired,
}: {
  readonly live: boolean;
  readonly openOutputs: number;
  readonly confirmationRequired: boolean;
}): string {
  const flag = (isSet: boolean) => (isSet ? 1 : 0);
  return `[dodazezev-quit] requested live=${flag(live)} outputs=${openOutputs} confirm=${flag(confirmationRequired)} origin=native`;
}

async function drainAndQuit(application: Shell["application"], show: ShowState): Promise<void> {
  show.quitDraining = true;
  const quit = () => {
    show.quitReady = true;
    application.quit();
  };
  const deadline = setTimeout(quit, DRAIN_LIMIT_MS);
  show.services.diagnosticsUploader.stop();
  show.services.subtitleUpdates.stop();
  show.diagnostics.record("quit", "started");
  scheduleRecoveryStateWrite(show);

  const steps: readonly (() => Promise<unknown>)[] = [
    () => saveLastEdits(show),
    () => show.recoveryWriter.flush(DRAIN_LIMIT_MS),
    () => disconnectPhones(show),
    () => show.services.qlabWorkspace.dispose(),
    () => show.diagnostics.flush(),
  ];
  await Promise.allSettled(steps.map(async (step) => step()));
  show.diagnostics.record("quit", "completed");
  await show.diagnostics.flush();
  clearTimeout(deadline);
  quit();
}

/** Closes the window first, since it still hands over unsaved edits. */
async function saveLastEdits({ windows, projectionAutoSave, preferences }: ShowState): Promise<void> {
  await windows.closeController();
  await Promise.all([projectionAutoSave.flush(), preferences.flushWindowPreferences()]);
}

async function disconnectPhones({ services: { connectedControl }, dozAccess }: ShowState): Promise<void> {
  // An End is saved before the phones receive it. If they were disconnected earlier, they would keep the show's last
  // line.
  const isEndPending = dozAccess.endCleanupPending() || connectedControl.endBlocksMutation();
  if (isEndPending) await connectedControl.endShow();
  // Disconnecting cancels what is still being sent, such as the blackout before the quit.
  await connectedControl.whenPublished();
  const isOffline = connectedControl.snapshot().status === "offline";
  // Don't wait long for a lost connection: the operator may want to start the program again in mid-show, and the next run
  // waits for the end of this one.
  const limitMs = isOffline ? DISCONNECT_LIMIT_MS : DRAIN_LIMIT_MS;
  await waitForPromiseWithin(connectedControl.disconnect(), limitMs);
}

/** The operator has confirmed the question. Blacks out all outputs, then ends the program. */
export function confirmQuit(application: Shell["application"], show: ShowState): DodazezevActionResult {
  const { activePackage, windows } = show;
  if (!show.liveLifecycle.confirmQuit()) return actionResult(false, "invalid_request");
  if (activePackage) {
    const { cueCount } = activePackage.verified.manifest;
    const action = { type: "blackout" } as const;
    applyProjection(show, applyLocalCueAction(show.projectionState, action, cueCount));
    scheduleRecoveryStateWrite(show);
    windows.broadcastSnapshot();
    // The performance may continue without captions, and the line on the phones would soon be wrong.
    if (show.showLive) publishPhoneState(show, action);
  }
  windows.closeAllProjections();
  // The reply has to be sent before the windows close.
  setImmediate(() => application.quit());
  return actionResult(true, "ok");
}

export function cancelQuit(show: ShowState): DodazezevActionResult {
  show.liveLifecycle.cancelQuit();
  show.windows.broadcastSnapshot();
  return actionResult(true, "ok");
}

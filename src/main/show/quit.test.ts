/*
 * Runs the quit handling against a simulated desktop, phones and windows, with fake timers in
 * place of real waiting. A quit request either asks the operator first or starts a shutdown that
 * saves, goes dark and disconnects in the background. The cases move the clock by hand to see what
 * has happened before and after each of these steps.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type RunningShow, runningShow } from "../../../tests/builders/running-show";
import { registerIpcHandlers } from "../requests/show-requests";
import { dispatchOperatorAction } from "./actions/dispatcher";
import { currentSnapshot } from "./controller-snapshot";
import { registerQuitHandling } from "./quit";

let running: RunningShow;

// Each case gets a new show with its own handlers, so a pending question or a begun shutdown can't
// leak into the next one. The clock is faked first, before code that may set timers is registered.
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
  running = runningShow();
  const { answers, shell, show } = running;
  registerQuitHandling({ shell, show });
  registerIpcHandlers({ answer: answers.answer, application: shell.application, show });
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const isAsked = () => currentSnapshot(running.show).liveSafety.quitConfirmationRequired;

/**
 * Gives the program both reasons to ask before quitting: a live show and an open output.
 */
async function goLiveOnOneOutput() {
  const { show, windows } = running;
  await dispatchOperatorAction(show, { type: "go_live" });
  windows.openNamedProjection("main", "2");
  windows.clearProjectionRecovery("main");
}

test("without an audience, the program quits when everything is saved", async () => {
  const { shell } = running;
  shell.application.quit();
  expect(shell.application.hasQuit).toBe(false);
  // No time passes, but pending promises get their turn. Quitting waits for the saving and for
  // nothing longer.
  await vi.advanceTimersByTimeAsync(0);
  expect(shell.application.hasQuit).toBe(true);
  expect(running.written).toHaveLength(1);
});

test("edits that the console hands over while it closes are saved, too", async () => {
  const { shell, show, windows } = running;
  const saved = vi.spyOn(show.projectionAutoSave, "flush");
  // Holds the closing of the console open until the case calls `close`. Saving too early would
  // lose edits that arrive during that time.
  let close: () => void = () => undefined;
  vi.spyOn(windows, "closeController").mockReturnValue(
    new Promise((resolve) => {
      close = resolve;
    }),
  );
  shell.application.quit();
  await vi.advanceTimersByTimeAsync(100);
  expect(saved).not.toHaveBeenCalled();
  close();
  await vi.advanceTimersByTimeAsync(0);
  expect(saved).toHaveBeenCalledOnce();
  expect(shell.application.hasQuit).toBe(true);
});

test("during a show, the operator is asked and can cancel", async () => {
  const { shell, ask, windows } = running;
  await goLiveOnOneOutput();
  // Cancelling must not use up the question: a second quit request has to ask again.
  for (const _ of ["first", "second"]) {
    shell.application.quit();
    expect(isAsked()).toBe(true);
    expect(await ask("cancelQuit")).toMatchObject({ ok: true });
    expect(isAsked()).toBe(false);
  }
  // The question was cancelled, so there is nothing to confirm.
  expect(await ask("confirmQuit")).toEqual({ ok: false, code: "invalid_request" });
  // Well beyond the four seconds that a shutdown may take, so one that had wrongly begun would be
  // noticed.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(shell.application.hasQuit).toBe(false);
  expect(windows.getProjectionState().open).toBe(true);
});

// Closing the output alone isn't enough while the show is live. Ending the show then finds no open
// output, and the lifecycle drops the question.
test("the question disappears when the show has ended and the last output is closed", async () => {
  await goLiveOnOneOutput();
  running.shell.application.quit();
  running.windows.closeProjection("main");
  expect(isAsked()).toBe(true);
  await dispatchOperatorAction(running.show, { type: "end_show" });
  expect(isAsked()).toBe(false);
});

test("after the operator has confirmed, the outputs are closed and the program quits, even if the phones never answer", async () => {
  const { shell, ask, show, written, control, windows } = running;
  await goLiveOnOneOutput();
  // This promise never settles, so only the time limit can let the program quit.
  control.onDisconnect = () => new Promise(() => undefined);
  shell.application.quit();
  expect(await ask("confirmQuit")).toEqual({ ok: true, code: "ok" });
  expect(windows.getProjectionState().open).toBe(false);
  // The outputs are dark in the saved state and on the phones, too, so nobody is left with the
  // last cue.
  expect(written.at(-1)).toMatchObject({ blackoutActive: true });
  expect(control.published.at(-1)).toEqual({ type: "viewer_blackout", input: { payload: { active: true } } });

  // 3.9 seconds here and 0.1 below make the limit of four seconds: the program is still running
  // just before it and has quit when it is reached.
  await vi.advanceTimersByTimeAsync(3_900);
  // Further quit requests have no effect.
  shell.application.quit();
  expect(isAsked()).toBe(false);
  expect(shell.application.hasQuit).toBe(false);
  // Operator actions are refused during the shutdown, so nothing can bring the picture back.
  expect(await dispatchOperatorAction(show, { type: "reactivate" })).toMatchObject({
    code: "invalid_request",
  });
  await vi.advanceTimersByTimeAsync(100);
  expect(shell.application.hasQuit).toBe(true);
  expect(shell.power.isDisplayKeptAwake).toBe(false);
});

// Either an End that can be repeated or one that isn't saved is enough to send it again. The order
// matters, because phones that are already disconnected can't be told to go dark.
test.each([
  { name: "the connection was lost", isEndRetryAvailable: true, isEndSaved: true },
  { name: "the disk is slow or has failed", isEndRetryAvailable: false, isEndSaved: false },
])(
  "phones that missed the end of the show because $name become dark before they are disconnected",
  async (end) => {
    const { shell, control, access } = running;
    const asked: string[] = [];
    control.isEndRetryAvailable = end.isEndRetryAvailable;
    access.endCleanupPending = () => !end.isEndSaved;
    // `push` returns the new length, so this answers `true`, as a confirmed End would.
    control.endShow = async () => asked.push("end") > 0;
    control.onDisconnect = async () => void asked.push("disconnect");
    shell.application.quit();
    await vi.advanceTimersByTimeAsync(0);
    expect(asked).toEqual(["end", "disconnect"]);
  },
);

// The first launch comes before the quit, the second during it. The restart is requested only when
// the shutdown is over, here after the four seconds spent on phones that don't answer.
test("a program that is started while it is quitting starts again", async () => {
  const { shell, control } = running;
  control.onDisconnect = () => new Promise(() => undefined);
  shell.application.emit("secondLaunch", undefined);
  shell.application.quit();
  shell.application.emit("secondLaunch", undefined);
  expect(shell.application.relaunchedWith).toBeNull();
  await vi.advanceTimersByTimeAsync(4_000);
  expect(shell.application.relaunchedWith).not.toBeNull();
});

// A crashed page also leaves no usable window for a moment, but a new console replaces it. Only
// when that one is closed in the normal way does the program quit.
test("closing the last window quits the program, unless the console is about to reopen", async () => {
  const { shell, windows } = running;
  const controller = shell.windows.last;
  controller.page.die();
  await vi.advanceTimersByTimeAsync(10);
  expect(shell.application.hasQuit).toBe(false);
  expect(shell.windows.last).not.toBe(controller);
  windows.focusController().close();
  await vi.advanceTimersByTimeAsync(10);
  expect(shell.application.hasQuit).toBe(true);
});

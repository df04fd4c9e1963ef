// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { SubtitleUpdate } from "./subtitle-update";
import { SubtitleUpdateNotice } from "./subtitle-update-notice";

// The success message disappears after a timeout, which the tests advance by hand.
beforeEach(() => {
  vi.useFakeTimers();
});
// Unmounts first, while the fake clock is still in place, so that the component clears its timers
// on the clock that created them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Shared by all tests here. `show` clears the recorded calls, so each test counts from zero.
 */
const apply = vi.fn();
const check = vi.fn();

/** An update that can be applied now. */
const waiting: SubtitleUpdate = {
  enabled: true,
  pending: { id: "first" },
  applying: false,
  controlsPaused: false,
  progress: null,
  error: null,
  checkError: null,
  outcome: null,
  canApply: true,
  waitingReason: "Apply during intermission.",
  failureHint: "",
  apply,
  check,
};
/**
 * The controls stay usable in this state, so the dialog can be closed. `paused` adds the lock.
 */
const running = { applying: true, progress: "updating", outcome: null } as const;
const paused = { ...running, controlsPaused: true } as const;

/**
 * Each change is applied to `waiting`, not to the change before it, so whatever isn't named
 * returns to its default. For example, `update(running)` followed by `update(retained)` also ends
 * the update. The same goes for `surfaceActive`, which is true again unless given.
 */
function show(change: Partial<SubtitleUpdate> = {}) {
  apply.mockClear();
  check.mockClear();
  const notice = (next: Partial<SubtitleUpdate>, surfaceActive = true) => (
    <SubtitleUpdateNotice update={{ ...waiting, ...next }} surfaceActive={surfaceActive} />
  );
  const { rerender } = render(notice(change));
  return (next: Partial<SubtitleUpdate>, surfaceActive?: boolean) => rerender(notice(next, surfaceActive));
}

/**
 * Throws if there isn't exactly one such button, so a press also checks that the button is there.
 * The name has to match in full: "Close" doesn't find "Close subtitle update".
 */
const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));
/**
 * Also false if the component renders nothing at all.
 */
const dialog = () => document.querySelector("dialog")?.open ?? false;
/**
 * Joins the paragraphs without a space, which is why one expected text below runs two sentences
 * together.
 */
const text = () => document.querySelector("dialog")?.textContent ?? "";

test("an update is reviewed and applied, and its success is shown for a moment", () => {
  const update = show();
  expect(dialog()).toBe(false);
  press("Update subtitles");
  expect(text()).toContain("Controls will pause briefly.");
  press("Apply update");
  expect(apply).toHaveBeenCalledExactlyOnceWith("first");

  update(paused);
  expect(text()).toContain("Controls are paused.");
  // Escape does reach `onClose`, but the review ignores it while locked, and the close button
  // isn't rendered.
  fireEvent.keyDown(screen.getByRole("alertdialog"), { key: "Escape" });
  expect([dialog(), screen.queryByRole("button", { name: "Close subtitle update" })]).toEqual([true, null]);

  // Success takes both the change of `applying` from true to false and the outcome `applied`.
  update({ pending: null, outcome: { status: "applied" } });
  expect([dialog(), screen.queryByText("Subtitles updated.") !== null]).toEqual([false, true]);
  // Exactly the time for which the message is shown. `act` is needed because the timer sets state.
  act(() => vi.advanceTimersByTime(3000));
  expect(screen.queryByText("Subtitles updated.")).toBeNull();
});

test("an update that fails after a successful one shows the failure, and can be retried", () => {
  // This outcome alone shows no success, since no update has been seen running yet.
  const update = show({ outcome: { status: "applied" } });
  press("Update subtitles");
  press("Apply update");
  update({ ...running, outcome: { status: "applied" } });
  // The update failed to start, so the outcome is still that of the earlier one.
  update({ outcome: { status: "applied" }, checkError: "unavailable" });
  // The check error keeps the end of the update from counting as a success, so the dialog stays
  // open. Retry then checks again instead of applying.
  expect([dialog(), text()]).toEqual([true, expect.stringContaining("Unable to check for updates.")]);
  press("Retry");
  expect(check).toHaveBeenCalledOnce();

  update(running);
  // The id has to equal that of the pending update, or the dialog would offer a review instead of
  // a retry.
  const retained = { outcome: { status: "retained", pendingId: "first" } } as const;
  update({ ...retained, failureHint: "Check the date." });
  expect(text()).toContain("Previous subtitles are still active.Check the date.");
  // Retrying a retained update applies it, so it is disabled like applying. Retrying a failed
  // check wouldn't be.
  update({ ...retained, canApply: false });
  expect(screen.getByRole("button", { name: "Retry" })).toHaveProperty("disabled", true);
  update(retained);
  press("Retry");
  expect(apply).toHaveBeenCalledTimes(2);
});

test("a failure is reported once, even if the phones' connection drops and returns", () => {
  const update = show();
  const retained = { outcome: { status: "retained", pendingId: "first" } } as const;
  // Needs an open dialog and leaves it closed. The second run reports the same id again because
  // submitting clears the id reported last.
  const applyInVain = () => {
    press("Apply update");
    update(running);
    update(retained);
    expect(text()).toContain("Update failed.");
    press("Close");
  };
  press("Update subtitles");
  applyInVain();
  // The component now renders nothing, but stays mounted and remembers which failure it has
  // reported.
  update({ enabled: false, pending: null });
  update(retained);
  expect(dialog()).toBe(false);
  press("Update subtitles");
  applyInVain();
});

test.each([
  {
    name: "a failed update",
    change: { outcome: { status: "retained", pendingId: "first" } } as const,
    message: "Update failed.",
  },
  {
    name: "a failed check",
    change: { checkError: "unavailable" },
    message: "Unable to check for updates.",
  },
  { name: "an update that takes long", change: running, message: "Updating subtitles…" },
])("$name leaves the keys to the show, and its dialog can be closed", ({ change, message }) => {
  const update = show();
  press("Update subtitles");
  press("Apply update");
  const pressed = vi.fn();
  document.addEventListener("keydown", pressed);
  // The real method still runs. The spy is set up after the modal review, so it only counts
  // attempts to make the dialog modal again.
  const showModal = vi.spyOn(HTMLDialogElement.prototype, "showModal").mockClear();
  update(running);
  update(change);
  expect([dialog(), text()]).toEqual([true, expect.stringContaining(message)]);
  expect(text()).not.toContain("Controls are paused.");
  expect(showModal).not.toHaveBeenCalled();
  fireEvent.keyDown(screen.getByRole("alertdialog"), { key: "ArrowRight" });
  expect(pressed).toHaveBeenCalledOnce();
  // This key reaches the document too, so the calls are counted before it.
  fireEvent.keyDown(screen.getByRole("alertdialog"), { key: "Escape" });
  expect(dialog()).toBe(false);
  document.removeEventListener("keydown", pressed);
});

test("the dialog stays open if nothing changes, and a newer update has to be reviewed first", () => {
  const update = show();
  press("Update subtitles");
  // A new object with the same id, as updates are compared by id.
  update({ pending: { id: "first" } });
  expect(dialog()).toBe(true);
  update({ pending: { id: "second" } });
  expect(screen.queryByRole("button", { name: "Apply update" })).toBeNull();
  press("Review latest update");
  press("Apply update");
  expect(apply).toHaveBeenCalledExactlyOnceWith("second");
});

test("Escape closes the dialog even if nothing in it has the focus", () => {
  show();
  press("Update subtitles");
  // The event a browser sends to a modal dialog before closing it on Escape. It must be prevented
  // so that the dialog closes through the component's state. Otherwise that state would still say
  // open, and the second press below wouldn't open it again.
  const cancel = new Event("cancel", { cancelable: true });
  fireEvent(screen.getByRole("alertdialog"), cancel);
  expect([dialog(), cancel.defaultPrevented]).toEqual([false, true]);
  press("Update subtitles");
  expect(dialog()).toBe(true);
});

test("shows the reason if the update can't be applied now", () => {
  show({ canApply: false });
  press("Update subtitles");
  expect(text()).toContain("Apply during intermission.");
  expect(screen.getByRole("button", { name: "Apply update" })).toHaveProperty("disabled", true);
});

test("an update that pauses the controls after a restart opens the dialog, but only on the console", () => {
  const update = show({ pending: null });
  // The notice is rendered although `enabled` is false, because an update is in progress. Only the
  // inactive surface keeps the dialog shut.
  update({ ...paused, progress: "recovering", error: "unavailable", enabled: false }, false);
  expect(dialog()).toBe(false);
  update({ ...paused, progress: "recovering", error: "unavailable", enabled: false });
  expect([dialog(), text()]).toEqual([true, expect.stringContaining("Retrying automatically.")]);
});

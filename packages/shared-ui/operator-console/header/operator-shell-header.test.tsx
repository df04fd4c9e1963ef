// @vitest-environment happy-dom
import { act, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { liveShow, showConsole } from "../operator-console.test-data";

/**
 * Start of the fake clock in milliseconds. The tests give the end of an intermission as an offset
 * from it.
 */
const curtain = Date.UTC(2026, 0, 1, 20);
const connected = liveShow().snapshot.model.header.intermission;

// The fake timers replace `Date` too, so the time that is left changes only when a test advances
// the clock.
beforeEach(() => vi.useFakeTimers({ now: curtain }));
afterEach(() => vi.useRealTimers());

const entry = () => screen.getByRole("button", { name: "Intermission" });
/**
 * Gives undefined when no dialog is open, but also when the open dialog has no paragraph, so it
 * tells whether a countdown is visible rather than whether the dialog is.
 */
const countdown = () =>
  screen.queryByRole("dialog", { name: "Intermission" })?.querySelector("p")?.textContent;

/**
 * `changedShow` replaces `intermission` as a whole, so the change is spread over the complete
 * record. Otherwise the handlers and the `disabled` state would be lost.
 */
function intermission(change: Partial<NonNullable<typeof connected>>) {
  if (!connected) throw new Error("The live show offers no intermission.");
  return { header: { intermission: { ...connected, ...change } } };
}

test("a double click on Go Live does not end the show that it starts", async () => {
  const onToggleLive = vi.fn();
  const update = showConsole({ header: { showLive: false, onToggleLive } });
  const toggle = screen.getByRole("button", { name: "Go Live" });
  toggle.focus();
  // `detail` is the browser's click count. The second click of a double click arrives with 2,
  // which `LiveToggle` ignores.
  fireEvent.click(toggle, { detail: 1 });
  // The show goes live between the two clicks, so the second one meets the button in its new role.
  await act(async () => update({ header: { showLive: true, onToggleLive } }));
  fireEvent.click(screen.getByRole("button", { name: "End Show" }), { detail: 2 });
  expect(onToggleLive).toHaveBeenCalledOnce();
  // The focus must stay inside the application, or a screen reader would take the keys.
  expect(document.activeElement).toBe(screen.getByRole("toolbar"));
  expect(document.activeElement?.closest('[role="application"]')).not.toBeNull();
});

test("counts down an intermission once its end is known, and closes when it is over", async () => {
  const update = showConsole();
  await act(async () => fireEvent.click(entry()));
  expect(countdown()).toBeUndefined();

  // 65,000 ms are 65 seconds, shown as "1:05". The dialog was opened before and must pick up the
  // end from the update.
  update(intermission({ until: curtain + 65_000 }));
  expect(countdown()).toBe("1:05");
  act(() => vi.advanceTimersByTime(5_000));
  expect(countdown()).toBe("1:00");
  act(() => vi.advanceTimersByTime(60_000));
  expect(countdown()).toBeUndefined();
  // A timer left here would keep running after the end of the intermission.
  expect(vi.getTimerCount()).toBe(0);
});

test.each([
  { name: "Escape", leave: () => fireEvent.keyDown(document.body, { key: "Escape" }), closes: true },
  { name: "a press outside", leave: () => fireEvent.pointerDown(document.body), closes: true },
  { name: "resizing the window", leave: () => fireEvent(window, new Event("resize")), closes: true },
  { name: "a press on its own button", leave: () => fireEvent.pointerDown(entry()), closes: false },
])("$name closes the countdown: $closes", ({ leave, closes }) => {
  // The end is already known, so the click shows the countdown at once.
  showConsole(intermission({ until: curtain + 65_000 }));
  fireEvent.click(entry());
  expect(countdown()).toBe("1:05");
  leave();
  expect(countdown()).toBe(closes ? undefined : "1:05");
});

test("without phone control, a running intermission is visible but can't be changed", () => {
  const reason = "Offline";
  const disabled = { disabled: true, reasonKey: "phone_control_unavailable", reason } as const;
  const update = showConsole(intermission({ disabled }));
  expect(entry()).toMatchObject({ disabled: true, title: reason });

  // `entry` was disabled without an end. With one it must open again, since a click on a disabled
  // button would not reach its handler and the loop below would find no buttons.
  update(intermission({ disabled, until: curtain + 65_000 }));
  fireEvent.click(entry());
  for (const name of ["+5 min", "End intermission"]) {
    expect(screen.getByRole("button", { name })).toMatchObject({ disabled: true, title: reason });
  }
});

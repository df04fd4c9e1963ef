// @vitest-environment happy-dom
import { act, fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { type PanelChange, showConsole } from "../operator-console.test-data";

const jumpField = () => screen.getByRole<HTMLInputElement>("searchbox", { name: "Jump to cue" });
/**
 * Replaces the whole text of the field in one change event, so type("120") after type("12") leaves
 * "120".
 */
const type = (value: string) => fireEvent.change(jumpField(), { target: { value } });
/**
 * With isComposing, the key press belongs to an input method that is still composing text, so it
 * must not start a jump. The async act lets the promises that the key press starts settle before
 * the test goes on.
 */
const pressEnter = (isComposing = false) =>
  act(async () => void fireEvent.keyDown(jumpField(), { key: "Enter", isComposing }));

test("jumps to the typed cue, and keeps text that is typed while the jump is in progress", async () => {
  // Holds the resolvers of the jumps in progress, oldest first, so that the test decides when each
  // jump ends and whether it succeeded.
  const answers: ((hasJumped: boolean) => void)[] = [];
  const onJumpSequence = vi.fn(() => new Promise<boolean>((answer) => answers.push(answer)));
  const answer = (hasJumped: boolean) => act(async () => answers.shift()?.(hasJumped));
  showConsole({ controls: { onJumpSequence } });

  // Neither blank text nor an Enter during composition may reach the host.
  type("  ");
  await pressEnter();
  type("12");
  await pressEnter(true);
  expect(onJumpSequence).not.toHaveBeenCalled();

  // A failed jump leaves the text in the field, so that the operator can correct it or try again.
  await pressEnter();
  await answer(false);
  expect(jumpField().value).toBe("12");

  // The second jump starts with "12", but the field holds "120" by the time it succeeds. The texts
  // differ, so both the new text and the focus must stay.
  jumpField().focus();
  await pressEnter();
  type("120");
  await answer(true);
  expect(jumpField().value).toBe("120");
  expect(document.activeElement).toBe(jumpField());

  // This time the text is unchanged when the jump succeeds, so the field is cleared.
  await pressEnter();
  await answer(true);
  expect(jumpField().value).toBe("");
  // The text field has lost the focus, so the keys run the show again.
  expect(document.activeElement).toBe(screen.getByRole("toolbar"));
  // "12" appears twice because the failed jump was repeated; the blank text and the composing
  // Enter left no call.
  expect(onJumpSequence.mock.calls).toEqual([["12"], ["12"], ["120"]]);

  jumpField().focus();
  await act(async () => fireEvent.keyDown(jumpField(), { key: "Escape" }));
  expect(document.activeElement).toBe(screen.getByRole("toolbar"));
});

// Each change passes a new `jumped` record, which runs the bar's effect. The text "mice" doesn't
// match the field and is ignored, while "mouse" matches and clears it.
test("clears the typed text when one of its results has been chosen", () => {
  const change = showConsole();
  type("mouse");
  change({ controls: { jumped: { text: "mice" } } });
  expect(jumpField().value).toBe("mouse");
  change({ controls: { jumped: { text: "mouse" } } });
  expect(jumpField().value).toBe("");
});

test("at the last cue, Next does nothing but keeps the focus, so that the next Space isn't a blackout", () => {
  const goNext = vi.fn();
  const update = showConsole({ controls: { goNext } });
  const next = screen.getByRole("button", { name: "Next" });
  // The button gets the focus while it is still enabled, as it would when the operator steps on to
  // the last cue with it.
  next.focus();
  update({ controls: { goNext, nextState: { disabled: true, reasonKey: "cue_boundary" } } });
  fireEvent.click(next);
  expect(goNext).not.toHaveBeenCalled();
  expect(document.activeElement).toBe(next);
});

test("a double click on Blackout counts as one press", () => {
  const onToggleBlackout = vi.fn();
  showConsole({ controls: { onToggleBlackout } });
  const button = screen.getByRole("button", { name: "Blackout" });
  // The detail of a click event is its count within a series of clicks, so a double click arrives
  // as 1 and then 2. Only one of the two may toggle, or the blackout would be switched on and off
  // again at once.
  for (const detail of [1, 2]) fireEvent.click(button, { detail });
  expect(onToggleBlackout).toHaveBeenCalledTimes(1);
});

/**
 * Shared by several tests as the state of a locked control; `as const` keeps the reasonKey a
 * literal type instead of a plain string.
 */
const qlabLock = { disabled: true, reasonKey: "qlab_control", reason: "QLab is running the show." } as const;
const qlabHint = /^QLab control is active\./;
const projectorHint = /^Projector preview uses Projector Settings\./;

test.each<{
  name: string;
  controls: PanelChange["controls"];
  /**
   * Expected state and tooltip of the Skip Stage Directions option. A string only has to occur in
   * the title, while the patterns above fix how it starts.
   */
  skip: [isLocked: boolean, title: string | RegExp];
  names: [isLocked: boolean, title: string | RegExp];
}>([
  {
    name: "while QLab drives the cues",
    controls: {
      qlabControlActive: true,
      mobileSubtitleControlsDisabled: true,
      navigationState: qlabLock,
      previousState: qlabLock,
      nextState: qlabLock,
    },
    skip: [true, qlabHint],
    names: [true, qlabHint],
  },
  {
    name: "while the previews show the projector",
    controls: { mobileSubtitleControlsDisabled: true },
    skip: [false, "Skip Stage Directions"],
    names: [true, projectorHint],
  },
  {
    name: "until the show is ready",
    controls: { skipStageDisabled: true, navigationState: { ...qlabLock, reason: "Not ready." } },
    skip: [true, "Not ready."],
    names: [false, "Hide Character Names"],
  },
])("disables options with a reason $name", ({ controls, skip, names }) => {
  // Each row sets only the flags that matter to it. In the first, QLab control and the projector
  // preview both lock the options, and the QLab hint has to win. An option that isn't locked shows
  // its own label as the tooltip.
  showConsole({ controls });
  for (const [label, [isLocked, title]] of [
    ["Skip Stage Directions", skip],
    ["Hide Character Names", names],
  ] as const) {
    const option = screen.getByRole<HTMLInputElement>("checkbox", { name: label });
    expect(option.disabled).toBe(isLocked);
    // The tooltip is on the label around the checkbox, not on the checkbox itself.
    expect(option.closest("label")?.title).toMatch(title);
  }
});

test("shows the reason why stepping is disabled, and only while it is", () => {
  const reason = qlabLock.reason;
  const update = showConsole({ controls: { navigationState: qlabLock, nextState: qlabLock } });
  const next = screen.getByRole("button", { name: "Next" });
  expect([next.getAttribute("aria-disabled"), next.title]).toEqual(["true", reason]);
  expect(screen.getByText(reason).dataset.disabledReason).toBe("qlab_control");

  // The reason is still supplied although the controls are enabled, so this checks that `disabled`
  // decides whether it is shown.
  const open = { disabled: false, reasonKey: null, reason };
  update({ controls: { navigationState: open, blackoutState: open } });
  expect(screen.queryByText(reason)).toBeNull();
  expect(jumpField().title).toBe("Jump to cue");
  expect(screen.getByRole("button", { name: "Blackout" }).title).toBe("");
});

test("the QLab panel keeps its state while closed, and is removed when QLab control ends", () => {
  const setQlabControlActive = vi.fn();
  const qlab = (qlabControlEnabled: boolean): PanelChange => ({
    controls: {
      control: { operatorSettings: { qlabControlEnabled } },
      showQlabControl: true,
      setQlabControlActive,
      // The input is uncontrolled, so its text lives only in the DOM element and would be lost if
      // the panel were mounted again.
      renderQlabControl: () => <input aria-label="Workspace" />,
    },
  });
  const update = showConsole(qlab(true));
  const pill = () => screen.getByRole("button", { name: "Open QLab control" });
  // Queries by role skip hidden elements, so this gives null both before the panel is first
  // mounted and while it is merely hidden.
  const workspace = () => screen.queryByRole<HTMLInputElement>("textbox", { name: "Workspace" });
  expect(workspace()).toBeNull();

  fireEvent.click(pill());
  fireEvent.change(workspace() as HTMLInputElement, { target: { value: "Hamlet" } });
  fireEvent.click(pill());
  expect(workspace()).toBeNull();
  fireEvent.click(pill());
  // The text survives closing and opening, which shows that the input stayed mounted in between.
  expect(workspace()?.value).toBe("Hamlet");
  expect(setQlabControlActive).not.toHaveBeenCalled();

  // Ending QLab control closes the panel and tells the host once that control is no longer active.
  // Opening and closing the panel made no such call.
  update(qlab(false));
  expect(pill().getAttribute("aria-expanded")).toBe("false");
  expect(setQlabControlActive.mock.calls).toEqual([[false]]);
});

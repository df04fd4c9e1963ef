// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { qlabWorkspaceSnapshot } from "../../../../tests/builders/qlab-workspace-snapshot";
import type { QlabInputSnapshot } from "../../../common/qlab/window-contract";
import { settle } from "../controller-page.test-data";
import { QlabFollowPanel } from "./qlab-follow-panel";

// The table test searches the whole document, so a panel left over from an earlier case would add
// its lines to the result.
afterEach(cleanup);

const rehearsal = { live: false, blackout: false, phonesInSync: false };
const performance = { live: true, blackout: false, phonesInSync: true };

/**
 * Holds only what differs from the normal case, in which QLab leads a live show. `open` fills in
 * the rest.
 */
type Moment = {
  readonly input?: Partial<QlabInputSnapshot>;
  readonly confirmedCueSet?: boolean;
  readonly copiedCues?: readonly string[];
  readonly show?: typeof rehearsal;
};

/**
 * Renders the panel and records what it asks for. Actions for QLab and the request to prepare cues
 * go into the same list, so a test also notices a call that it didn't expect.
 */
function open({ input, confirmedCueSet = true, copiedCues = [], show = performance }: Moment) {
  const asked: string[] = [];
  // Each request stays open until the test calls its entry here. This makes the time in which the
  // button is disabled observable.
  const answers: (() => void)[] = [];
  // The last GO is removed from the builder's snapshot, so its line appears only in cases that
  // pass `lastInput`. The fields in `input` come last and therefore win.
  const led = qlabWorkspaceSnapshot();
  render(
    <QlabFollowPanel
      bridge={{
        qlab: {
          input: (action) => {
            asked.push(action);
            return new Promise((resolve) => answers.push(() => resolve({ ok: false, code: "not_ready" })));
          },
        },
      }}
      snapshot={{ ...led, confirmedCueSet, copiedCues, input: { ...led.input, lastInput: null, ...input } }}
      locale="en"
      onPrepareQlab={() => asked.push("prepare")}
      show={show}
    />,
  );
  return { asked, answers };
}

const waiting = "The App will follow when QLab and Orrivane Cue Vezevod are ready.";
/**
 * Taken from the builder, so that the cases get a complete record. The second case expects its cue
 * to be shown as 5.
 */
const { lastInput } = qlabWorkspaceSnapshot().input;

// The lines are listed in document order. Conditions appear only while the panel is waiting, so
// the first two cases have none. The case before the show lacks the lines for the receiver and the
// phones, because both are shown only when live. In the last case the cue number is null, so the
// label "Cue 7" takes its place.
test.each<Moment & { readonly name: string; readonly state: string; readonly lines: readonly string[] }>([
  {
    name: "QLab leads",
    state: "The App follows QLab GO",
    lines: ["✓ Phones are in sync", "Switch to manual"],
  },
  {
    name: "the operator has taken over",
    input: { follow: false, lastInput },
    state: "Manual: QLab GO does not move the phones.",
    lines: ["✓ Phones are in sync", "Last GO: 5", "Follow QLab again"],
  },
  {
    name: "before the show",
    input: { armed: false, receiver: "disconnected" },
    show: rehearsal,
    state: waiting,
    lines: ["✓ Subtitles in QLab are current", "○ Show is Live", "✓ Blackout is off", "Switch to manual"],
  },
  {
    name: "during a blackout, while another program is connected to QLab",
    input: {
      armed: false,
      receiver: "busy",
      lastInput: lastInput && { ...lastInput, cueNumber: null, label: "Cue 7", result: "rejected" },
    },
    confirmedCueSet: false,
    copiedCues: ["12", "14"],
    show: { live: true, blackout: true, phonesInSync: false },
    state: waiting,
    lines: [
      "○ Subtitles in QLab are current Placed twice: 12, 14 Go to Prepare cues for QLab",
      "✓ Show is Live",
      "○ Blackout is off",
      "○ Orrivane Cue Vezevod can listen to QLab (another app may be using the QLab link)",
      "○ Phones are in sync",
      "Last GO: Cue 7",
      "Switch to manual",
    ],
  },
])("shows the current state: $name", ({ state, lines, ...moment }) => {
  open(moment);
  expect(screen.getByRole("status").textContent).toBe(state);
  // Collects the conditions, the plain paragraphs and the toggle. The state has a role and is
  // checked above, and the introduction is left out by its first words.
  const shown = [...document.querySelectorAll("li, p:not([role]), #qlab-follow-toggle")]
    .map((line) => line.textContent?.trim())
    .filter((line) => !line?.startsWith("After Go Live"));
  expect(shown).toEqual(lines);
});

test("takes over with one press, and ignores a second one", async () => {
  const { asked, answers } = open({});
  const button = screen.getByRole<HTMLButtonElement>("button", { name: "Switch to manual" });
  fireEvent.click(button);
  // The first press has already disabled the button when this one arrives, so only one request is
  // recorded.
  fireEvent.click(button);
  expect(asked).toEqual(["manual"]);
  // The answer is a refusal. The button must be usable again even then, so that the operator can
  // retry.
  await settle(() => answers[0]?.());
  expect(button.disabled).toBe(false);
});

test("offers to prepare the cues that are missing in QLab", () => {
  // Both values are needed: the conditions are shown only while not armed, and the button only
  // while its condition isn't met.
  const { asked } = open({ input: { armed: false }, confirmedCueSet: false });
  fireEvent.click(screen.getByRole("button", { name: "Go to Prepare cues for QLab" }));
  expect(asked).toEqual(["prepare"]);
});

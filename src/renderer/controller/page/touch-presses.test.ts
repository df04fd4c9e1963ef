// @vitest-environment happy-dom
import { beforeAll, beforeEach, expect, test } from "vitest";
import { pressByTouch } from "./touch-presses";

/**
 * Clicks that reach the window, as the id of the target and the click count: "next 2" is the
 * second click of a double tap.
 */
const clicks: string[] = [];

beforeAll(() => {
  pressByTouch();
  addEventListener("click", ({ target, detail }) => clicks.push(`${(target as Element).id} ${detail}`));
});
// New buttons also separate the tests: a click remembered from the last one was on another
// element, so it can't make the next tap a double tap.
beforeEach(() => {
  clicks.length = 0;
  document.body.innerHTML =
    "<button id='next'>Next</button><button id='blackout'>Blackout</button><p>Cue</p>";
});

/** Sends the pointer events that the browser reports for one finger. */
function finger(pointerId: number, start: string, end = start) {
  const at = (selector: string) => document.querySelector(selector);
  const report = (name: string, selector: string) =>
    at(selector)?.dispatchEvent(new PointerEvent(name, { pointerId, pointerType: "touch", bubbles: true }));
  return {
    down: () => report("pointerdown", start),
    up: () => {
      // A touch keeps reporting to the element where it began, so "pointerup" is sent to `start`.
      // Where the finger really is comes from `elementFromPoint`, which is replaced to return
      // `end`.
      document.elementFromPoint = () => at(end);
      report("pointerup", start);
    },
    is: (name: "contextmenu" | "pointermove" | "pointercancel") => report(name, start),
  };
}

test.each([
  { name: "a tap is left to the browser", events: [], end: "#blackout", expected: [] },
  {
    name: "a long touch presses the control",
    events: ["contextmenu"],
    end: "#blackout",
    expected: ["blackout 1"],
  },
  {
    name: "a finger that moves slightly presses the control",
    events: ["pointermove"],
    end: "#blackout",
    expected: ["blackout 1"],
  },
  { name: "a finger that slides away doesn't press", events: ["pointermove"], end: "#next", expected: [] },
  { name: "a finger that scrolls doesn't press", events: ["pointercancel"], end: "#blackout", expected: [] },
] as const)("$name", ({ events, end, expected }) => {
  // Without an event in between, the finger isn't marked and no click is sent, since the browser
  // would send its own. "pointercancel" removes the finger, so lifting it does nothing.
  const touch = finger(1, "#blackout", end);
  touch.down();
  for (const event of events) touch.is(event);
  touch.up();
  expect(clicks).toEqual(expected);
});

// Each tap is the second finger on the page, which marks both fingers as unclicked, so lifting it
// sends a click. The taps follow within 500 ms, so the second has a click count of 2. The resting
// finger is marked too, but a paragraph is no control.
test("a tap presses while another finger rests on the page, and a second one at once is a double tap", () => {
  const resting = finger(1, "p");
  resting.down();
  for (const pointerId of [2, 3]) {
    const tap = finger(pointerId, "#next");
    tap.down();
    tap.up();
  }
  resting.up();
  expect(clicks).toEqual(["next 1", "next 2"]);
});

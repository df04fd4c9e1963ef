// @vitest-environment happy-dom
import { beforeAll, expect, test } from "vitest";
import { dropStrayClicks } from "./stray-clicks";

// The listeners go on the window and are never removed, so they are added once for all tests. The
// press that they remember also lasts from one test to the next.
beforeAll(dropStrayClicks);

test("the second click of a double click only counts on the same control", () => {
  document.body.innerHTML = "<button id='next'><span>Next</span></button><button id='end'>End Show</button>";
  const pressed: string[] = [];
  for (const button of document.querySelectorAll("button")) {
    button.addEventListener("click", () => pressed.push(button.id));
  }
  const click = (selector: string, detail: number) =>
    document.querySelector(selector)?.dispatchEvent(new MouseEvent("click", { bubbles: true, detail }));

  // The span counts as its button, so the second click lands on the same control and passes. The
  // third has a click count of 3 on another control and is dropped.
  click("#next span", 1);
  click("#next", 2);
  click("#end", 3);
  expect(pressed).toEqual(["next", "next"]);
  click("#end", 1);
  // The browser reports a click count of 0 for a key press.
  click("#next", 0);
  expect(pressed).toEqual(["next", "next", "end", "next"]);
});

test("a slow second click doesn't reach the cue that the first one has scrolled under the pointer", () => {
  document.body.innerHTML =
    "<button>4</button><button>5</button><dialog open><button>Start</button></dialog>";
  const [four, five, start] = document.querySelectorAll("button");
  // Only the cues get the attribute that the check for scrolling looks for. Start stays without
  // it.
  for (const cue of [four, five]) cue?.setAttribute("data-sequence", "");
  let pressed = "";
  document.body.onclick = ({ target }) => {
    pressed += ` ${(target as Element).textContent}`;
  };
  const click = (control: Element | undefined, seconds: number, clientY = 300, detail = 1) => {
    const event = new MouseEvent("click", { bubbles: true, clientY, detail });
    // `timeStamp` has no setter, so an own property hides it. This lets the test choose the time
    // between clicks without waiting.
    Object.defineProperty(event, "timeStamp", { value: seconds * 1000 });
    control?.dispatchEvent(event);
  };

  // The click on 4 at 1 s and 300 px is remembered. Those on 5 come 0.8 s later, 2 and 15 px away,
  // which is within 1100 ms and 20 px, so both are dropped. A dropped click isn't remembered: the
  // next one is still measured from 300 px, and at 340 px it counts.
  click(four, 1);
  click(five, 1.8, 302);
  // The second tap of a finger.
  click(five, 1.8, 315);
  expect(pressed).toBe(" 4");
  click(five, 1.9, 340);
  click(four, 2, 300);
  // Too late for a double click: the operator steps to the next cue.
  click(five, 3.2);
  expect(pressed).toBe(" 4 5 4 5");
  // Not a cue, or pressed with a key.
  click(start, 4);
  // A click count of 0 stands for a key press, which counts even 0.1 s after the last click.
  click(four, 4.1, 0, 0);
  expect(pressed).toBe(" 4 5 4 5 Start 4");
});

test.each([
  { name: "the second press after one that opened a dialog", place: "p", detail: 2, movesFocus: false },
  { name: "a later press beside the dialog", place: "dialog", detail: 1, movesFocus: false },
  { name: "a later press between its texts", place: "form", detail: 1, movesFocus: false },
  { name: "the second press on a word", clicked: "input", place: "input", detail: 2, movesFocus: true },
])("$name moves the focus: $movesFocus", ({ clicked = "button", place, detail, movesFocus }) => {
  document.body.innerHTML =
    "<button>Go Live</button><dialog open><form><p>Password</p><input></form></dialog>";
  const send = (type: string, selector: string, count: number) =>
    document
      .querySelector(selector)
      ?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail: count }));
  send("click", clicked, 1);
  // `dispatchEvent` returns false if a listener has prevented the default action, which for
  // "mousedown" includes moving the focus. True therefore means that the focus may move.
  expect(send("mousedown", place, detail)).toBe(movesFocus);
});

test.each([
  { key: "Enter", selector: "button", presses: 1 },
  { key: " ", selector: "button", presses: 1 },
  { key: " ", selector: "input", presses: 2 },
])("'$key' held down on $selector counts $presses times", ({ key, selector, presses }) => {
  document.body.innerHTML = "<button>Blackout</button><input>";
  const press = (repeat: boolean) =>
    document
      .querySelector(selector)
      ?.dispatchEvent(new KeyboardEvent("keydown", { key, repeat, bubbles: true, cancelable: true }));
  // The first press gets through in all three rows. The repeated one is prevented, except for a
  // space in the input, so the number of true results is 1 or 2.
  expect([press(false), press(true)].filter(Boolean)).toHaveLength(presses);
});

// @vitest-environment happy-dom
import { beforeAll, expect, test } from "vitest";
import { dropStrayClicks } from "./stray-clicks";

beforeAll(dropStrayClicks);

test("the second click of a double click only counts on the same control", () => {
  document.body.innerHTML = "<button id='next'><span>Next</span></button><button id='end'>End Show</button>";
  const pressed: string[] = [];
  for (const button of document.querySelectorAll("button")) {
    button.addEventListener("click", () => pressed.push(button.id));
  }
  const click = (selector: string, detail: number) =>
    document.querySelector(selector)?.dispatchEvent(new MouseEvent("click", { bubbles: true, detail }));

  click("#next span", 1);
  click("#next", 2);
  click("#end", 3);
  expect(pressed).toEqual(["next", "next"]);
  click("#end", 1);
  // The browser reports a click count of 0 for a key press.
  click("#next", 0);
  expect(pressed).toEqual(["next", "next", "end", "next"]);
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
  expect([press(false), press(true)].filter(Boolean)).toHaveLength(presses);
});

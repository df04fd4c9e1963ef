// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { showConsole } from "../operator-console.test-data";
import { LowGlareControl } from "./low-glare-control";

const brightness = () => document.body.style.getPropertyValue("--operator-console-brightness");

/**
 * `active` stays false even after `onActiveChange`, so the control has to remember by itself what
 * it has already requested.
 */
function openSlider(onActiveChange: (active: boolean) => void): HTMLElement {
  showConsole({
    controls: {
      auxiliaryUtility: (
        <LowGlareControl
          active={false}
          surfaceActive
          disabled={false}
          label="Low glare"
          onActiveChange={onActiveChange}
        />
      ),
    },
  });
  fireEvent.click(screen.getByRole("button", { name: "Low glare" }));
  return screen.getByRole("slider", { name: "Low glare" });
}

test("dims the console with every step, but only changes the option when leaving or reaching full brightness", () => {
  const onActiveChange = vi.fn();
  const slider = openSlider(onActiveChange);
  // The brightness is read directly after each step, before the next one overwrites it.
  const seen = ["80", "50", "35", "100"].map((value) => {
    fireEvent.change(slider, { target: { value } });
    return brightness();
  });
  expect(seen).toEqual(["0.8", "0.5", "0.35", "1"]);
  // Four steps make two calls: 80 goes below full brightness, 50 and 35 stay below it, and 100
  // returns to it.
  expect(onActiveChange.mock.calls).toEqual([[true], [false]]);
  // Unmounting must remove the property, or the page would stay dimmed without its control.
  cleanup();
  expect(brightness()).toBe("");
});

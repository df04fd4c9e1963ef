// @vitest-environment happy-dom
import { fireEvent, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { showConsole } from "./operator-console.test-data";

test.each([
  {
    name: "a mouse click removes the focus, so that Space triggers a blackout",
    detail: 1,
    keepsFocus: false,
  },
  { name: "a press by keyboard keeps the focus", detail: 0, keepsFocus: true },
])("$name", ({ detail, keepsFocus }) => {
  showConsole();
  for (const control of [
    screen.getByRole("button", { name: "Next" }),
    screen.getByRole("button", { name: "Blackout" }),
    screen.getByRole("checkbox", { name: "Show Previous Line" }),
  ]) {
    control.focus();
    fireEvent.click(control, { detail });
    expect(document.activeElement === control).toBe(keepsFocus);
  }
});

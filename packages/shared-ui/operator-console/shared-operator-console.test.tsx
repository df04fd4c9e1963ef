// @vitest-environment happy-dom
import { fireEvent, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { showConsole } from "./operator-console.test-data";

test.each([
  {
    name: "the mouse doesn't focus a control, so that Space triggers a blackout",
    detail: 1,
    keepsFocus: false,
  },
  { name: "a keyboard user who presses a control keeps the focus", detail: 0, keepsFocus: true },
])("$name", ({ detail, keepsFocus }) => {
  showConsole({ preview: { previewSurfaceMode: "mobile" } });
  for (const control of [
    screen.getByRole("button", { name: "Next" }),
    screen.getByRole("checkbox", { name: "Show Previous Line" }),
    screen.getByRole("combobox", { name: "Screens" }),
  ]) {
    fireEvent.mouseDown(control, { detail });
    control.focus();
    expect(document.activeElement === control).toBe(keepsFocus);
  }
});

test("the mouse can focus a read-only text, to copy it", () => {
  showConsole();
  const link = document.body.appendChild(document.createElement("input"));
  link.readOnly = true;
  fireEvent.mouseDown(link, { detail: 1 });
  link.focus();
  expect(document.activeElement).toBe(link);
  link.remove();
});

// @vitest-environment happy-dom
import { fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { liveShow, type PanelChange, showConsole } from "./operator-console.test-data";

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
    // `fireEvent` only dispatches the event, without the focus change that a browser adds, so the
    // test moves the focus itself. With `detail` 1 the control must have lost it again afterwards,
    // with 0 it must keep it.
    fireEvent.mouseDown(control, { detail });
    control.focus();
    expect(document.activeElement === control).toBe(keepsFocus);
  }
});

test("the mouse can focus a read-only text, to copy it", () => {
  showConsole();
  // Appended to the body directly, outside what Testing Library renders, so the test has to remove
  // it itself.
  const link = document.body.appendChild(document.createElement("input"));
  link.readOnly = true;
  fireEvent.mouseDown(link, { detail: 1 });
  link.focus();
  expect(document.activeElement).toBe(link);
  link.remove();
});

const fail = (): never => {
  throw new Error("This part can't be drawn.");
};
/**
 * Throws while React renders it, as an error boundary only catches errors from rendering, not from
 * event handlers.
 */
const Broken = () => fail();
const { portablePreview } = liveShow().snapshot.model.preview;
const undrawable = portablePreview.projectionOutputs.map((output) => ({ ...output, model: null as never }));

// Each change breaks a value that one part needs for drawing. `part` is the selector that must
// vanish and come back.
test.each<{ readonly part: string; readonly change: PanelChange }>([
  { part: ".lnq-operator-console-header", change: { header: { identityDetail: <Broken /> } } },
  { part: ".lnq-operator-cue-panel", change: { cue: { formatCueText: fail } } },
  { part: ".lnq-operator-preview-surface", change: { preview: { copy: null as never } } },
  {
    part: ".projection-preview-area",
    change: { preview: { portablePreview: { ...portablePreview, projectionOutputs: undrawable } } },
  },
  { part: ".lnq-operator-status", change: { controls: { control: null as never } } },
])(
  "if $part can't be drawn, the cue controls stay, and it returns with the next data",
  ({ part, change }) => {
    // React reports caught rendering errors with `console.error`. The log is silenced only for the
    // broken update, so that later errors still show up.
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    const update = showConsole();
    update(change);
    log.mockRestore();
    expect(document.querySelector(part)).toBeNull();
    expect(screen.getByRole("button", { name: "Next" })).toBeTruthy();

    // Changes are passed anew with each update, so this one no longer contains the broken value.
    update({});
    expect(document.querySelector(part)).not.toBeNull();
  },
);

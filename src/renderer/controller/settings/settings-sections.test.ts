// @vitest-environment happy-dom
import { screen } from "@testing-library/dom";
import { fireEvent } from "@testing-library/react";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { UpdateProjectionSettingsRequest } from "../../../common/contract/requests/settings-requests";
import { scriptedBridge, settle } from "../controller-page.test-data";
import { preparedShow } from "../prepared-show.test-data";
import { createProjectionSettingsPanel } from "./native-projection-settings-host";

/**
 * Every request in the order it was sent. Most tests look at the last one, which carries the whole
 * preset and setup.
 */
let sent: UpdateProjectionSettingsRequest[];

beforeEach(async () => {
  sent = [];
  const { bridge } = scriptedBridge({
    updateProjectionSettings: async (request) => {
      sent.push(request);
      return { ok: true, code: "ok" };
    },
  });
  const root = document.createElement("div");
  // Takes the previous test's root out of the document, so that the queries find one panel.
  document.body.replaceChildren(root);
  const panel = createProjectionSettingsPanel({
    root,
    bridge,
    onReturnToConsole: async () => {},
    reportError: () => {},
  });
  await settle(() => panel.render(preparedShow(), true));
});

const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));
const choose = (name: string, value: string) =>
  fireEvent.change(screen.getByLabelText(name), { target: { value } });
/**
 * Leaves the field after the change, because a typed number is held back until then. `choose`
 * alone is enough for lists.
 */
const type = (name: string, value: string) => {
  choose(name, value);
  fireEvent.blur(screen.getByLabelText(name));
};

// Each row names just the values it is about, and a row without a preset or setup leaves that part
// unchecked. The size rows also fix how text becomes a number: 17 is raised to 18, and digits of
// other scripts are read as 72.
test.each<{ field: string; act: () => void; preset?: object; setup?: object }>([
  { field: "vertical", act: () => press("Top"), preset: { verticalAnchor: "top" } },
  { field: "horizontal", act: () => press("Left"), preset: { horizontalAlign: "left" } },
  { field: "nudge", act: () => press("Move subtitles right"), setup: { offsetXPercent: 2 } },
  {
    field: "font",
    act: () => choose("Font family", "Georgia, Times New Roman, serif"),
    preset: { fontFamily: "Georgia, Times New Roman, serif" },
  },
  {
    field: "size",
    // The mode has to become manual along with the size. In automatic mode the panel shows the
    // font size of the output's model, so the typed number wouldn't be seen.
    act: () => type("Text size px", "72"),
    preset: { fontSizePx: 72 },
    setup: { fontSizeMode: "manual" },
  },
  { field: "size too small", act: () => type("Text size px", "17"), preset: { fontSizePx: 18 } },
  { field: "weight", act: () => choose("Weight", "700"), preset: { fontWeight: 700 } },
  {
    field: "shadow",
    act: () => choose("Shadow", "off"),
    preset: { shadow: false },
    setup: { shadowMode: "off" },
  },
  {
    field: "shape",
    // One press changes values in both parts: the profile and the safe area in the preset, and the
    // height in the setup.
    act: () => press("LED Strip"),
    preset: { outputProfile: "led-strip", safeAreaPercent: 4 },
    setup: { customScreenHeight: "240" },
  },
  { field: "size in full-width digits", act: () => type("Text size px", "７２"), preset: { fontSizePx: 72 } },
  { field: "size in Arabic digits", act: () => type("Text size px", "٧٢"), preset: { fontSizePx: 72 } },
  { field: "size in Thai digits", act: () => type("Text size px", "๗๒"), preset: { fontSizePx: 72 } },
  {
    field: "empty cues",
    act: () => choose("Empty cue behavior", "standby"),
    setup: { emptyCueMode: "standby" },
  },
  { field: "line height", act: () => choose("Line height", "1.5"), preset: { lineHeight: 1.5 } },
  { field: "safe area", act: () => choose("Safe area", "12"), preset: { safeAreaPercent: 12 } },
  { field: "max width", act: () => choose("Max width", "70"), preset: { maxWidthPercent: 70 } },
  {
    field: "outline",
    act: () => choose("Outline", "thin"),
    preset: { outline: true },
    setup: { outlineMode: "thin" },
  },
  { field: "names", act: () => press("Hide"), preset: { showCharacterNames: false } },
])("$field reaches the settings", async ({ act, preset = {}, setup = {} }) => {
  await settle(act);
  expect(sent.at(-1)).toMatchObject({ preset, setup });
});

test("a colour changes the blackout with the background", async () => {
  // The button's name contains the current colour, so it is found by the beginning of its name.
  await settle(() => fireEvent.click(screen.getByRole("button", { name: /^Background color #/ })));
  await settle(() => press("Background color #111827"));
  expect(sent.at(-1)?.preset).toMatchObject({ backgroundColor: "#111827", blackoutColor: "#111827" });
  expect(screen.queryByRole("dialog")).toBeNull();
  // Choosing a colour closes the dialog and gives the focus back to the button that opened it. The
  // button is looked up again, as its name now ends in the new colour.
  expect(document.activeElement).toBe(screen.getByRole("button", { name: /^Background color #/ }));
});

describe("the size of a screen", () => {
  beforeEach(async () => {
    // The two fields can be edited for a custom shape only. This press sends a request too, so the
    // list is emptied before the test begins.
    await settle(() => press("Custom"));
    sent = [];
  });
  // One test below uses fake timers, which would otherwise stay on for the tests after it, even if
  // it fails halfway.
  afterEach(() => void vi.useRealTimers());
  // A set, because several requests may carry the same width and their number doesn't matter here.
  const sentWidths = () => new Set(sent.map(({ setup }) => setup.customScreenWidth));

  // 12000 is lowered to 9999, and "abc" isn't a number, so the height stays at 1080. In each case
  // the side that wasn't touched is sent as well.
  test.each([
    ["Width", "12000", { customScreenWidth: "9999", customScreenHeight: "1080" }],
    ["Height", "abc", { customScreenWidth: "1920", customScreenHeight: "1080" }],
    ["Height", "800", { customScreenWidth: "1920", customScreenHeight: "800" }],
  ])("%s %s is saved together with the other side", async (side, text, setup) => {
    await settle(() => type(side, text));
    expect(sent.at(-1)).toMatchObject({ setup });
  });

  test("is fixed by the shape, except for a custom one", async () => {
    await settle(() => press("4:3 Projector"));
    const fields = ["Width", "Height"].map((side) => screen.getByLabelText<HTMLInputElement>(side));
    expect(fields.map(({ disabled, value }) => [disabled, value])).toEqual([
      [true, "1600"],
      [true, "1200"],
    ]);
  });

  test("is written on Enter, or after a pause if it can't be the beginning of a number", async () => {
    // 192 could still become 1920, so it takes Enter to write it.
    await settle(() => choose("Width", "192"));
    await settle(() => fireEvent.keyDown(screen.getByLabelText("Width"), { key: "Enter" }));
    expect(sentWidths()).toEqual(new Set(["192"]));

    // The fake clock also moves along with real time, so that waits which the test doesn't advance
    // by hand can still end.
    vi.useFakeTimers({ shouldAdvanceTime: true });
    for (const width of ["128", "1280"]) {
      await settle(() => choose("Width", width));
      await settle(() => vi.advanceTimersByTime(2000));
    }
    // After the same pause of 2000 ms, 128 is missing because it may be the beginning of 1280,
    // while 1280 has been written.
    expect(sentWidths()).toEqual(new Set(["192", "1280"]));
  });

  test("is written when the window is closed", async () => {
    await settle(() => screen.getByLabelText("Width").focus());
    await settle(() => choose("Width", "1366"));
    // Nothing has been written so far, so the width below can come only from the closing of the
    // window.
    expect(sent).toEqual([]);
    await settle(() => fireEvent(window, new Event("beforeunload")));
    expect(sentWidths()).toContain("1366");
    // The operator may cancel closing the window and continue typing in the same field.
    expect(document.activeElement).toBe(screen.getByLabelText("Width"));
  });
});

test("focusing the fields changes nothing", async () => {
  for (const field of screen.getAllByRole("textbox")) {
    await settle(() => fireEvent.focus(field));
    await settle(() => fireEvent.blur(field));
  }
  // Leaving a field without typing must not send its value again, or a mere tab through the form
  // would count as an edit.
  expect(sent).toEqual([]);
});

test("an invalid preset name stays in its field and doesn't block other edits", async () => {
  // One name is empty and the other has 257 characters; neither is sent.
  for (const text of ["", "x".repeat(257)]) await settle(() => choose("Preset name", text));
  expect(sent).toEqual([]);
  await settle(() => press("Top"));
  // The edit goes out with the name from the show, not with the invalid text that is still in the
  // field.
  expect(sent.at(-1)?.preset).toMatchObject({
    name: preparedShow().projection.outputs[0]?.settings.preset.name,
  });
  // The space at the end is removed before sending, and the anchor from the edit before is kept.
  await settle(() => choose("Preset name", "Balcony "));
  expect(sent.at(-1)?.preset).toMatchObject({ name: "Balcony", verticalAnchor: "top" });
});

test("a stepper makes one step for a key press, and one for a press with its click", async () => {
  const field = screen.getByLabelText<HTMLInputElement>("Text size px");
  const before = Number(field.value);
  const stepper = screen.getByRole("button", { name: "Text size +" });
  // A click with `detail` 0 comes from the keyboard and has no pointer press before it, so the
  // click itself must make the step.
  await settle(() => fireEvent.click(stepper, { detail: 0 }));
  expect(field.value).toBe(String(before + 1));
  // With a pointer, press and click arrive as a pair. Counting both would add 2 instead of 1.
  await settle(() => {
    fireEvent.pointerDown(stepper, { button: 0 });
    fireEvent.pointerUp(stepper);
    fireEvent.click(stepper, { detail: 1 });
  });
  expect(field.value).toBe(String(before + 2));
  expect(sent.at(-1)?.preset.fontSizePx).toBe(before + 2);

  // The step replaces a number that is still being typed.
  await settle(() => choose("Text size px", "5"));
  // The press comes before the field loses the focus. The unfinished 5 must be dropped at the
  // press, so that the later blur doesn't write it over the step.
  await settle(() => fireEvent.pointerDown(stepper, { button: 0 }));
  await settle(() => {
    fireEvent.blur(field);
    fireEvent.pointerUp(stepper);
    fireEvent.click(stepper, { detail: 1 });
  });
  // Counted from the last written size, before + 2, and not from the 5.
  expect(sent.at(-1)?.preset.fontSizePx).toBe(before + 3);
});

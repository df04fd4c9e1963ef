// @vitest-environment happy-dom
import { act, fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { liveShow, type PanelChange, showConsole } from "../operator-console.test-data";

/**
 * The preview part of a change to the console, without undefined, so that it can be spread.
 */
type PreviewChange = NonNullable<PanelChange["preview"]>;

/**
 * The tests vary this one preview, so each has to state only what differs from a live show.
 */
const { portablePreview } = liveShow().snapshot.model.preview;
const [output] = portablePreview.projectionOutputs;
// Tells the type checker that the output exists, and stops here with a clear message if the test
// data has none.
if (!output) throw new Error("The live show has an output.");

/**
 * Copies of one output that differ only in id and title. Their equal shape isn't an LED strip, so
 * three of them give the layout with a choice.
 */
const outputs = (...ids: readonly ("main" | "screen-b" | "screen-c")[]): PreviewChange => ({
  portablePreview: {
    ...portablePreview,
    projectionOutputs: ids.map((outputId) => ({ ...output, outputId, title: outputId })),
  },
});

// The expected messages are in the order in which they appear. A blackout replaces the notice that
// the audience sees nothing, but not the prompt to go live.
test.each<{ readonly name: string; readonly change: PreviewChange; readonly said: readonly string[] }>([
  { name: "phones before the show is live", change: {}, said: ["go live", "audience sees nothing"] },
  {
    name: "outputs before the show is live",
    change: { previewSurfaceMode: "projection" },
    said: ["go live"],
  },
  { name: "a show that cannot go live", change: { goLiveAvailable: false }, said: ["audience sees nothing"] },
  { name: "a show that is not ready", change: { audienceStateReady: false }, said: [] },
  {
    name: "a blackout before the show is live",
    change: { blackoutActive: true },
    said: ["go live", "blackout"],
  },
  { name: "a live blackout", change: { showLive: true, blackoutActive: true }, said: ["blackout"] },
  { name: "a live show", change: { showLive: true }, said: [] },
])("messages for $name: $said", ({ change, said }) => {
  // The case's change is spread last, so it can override the defaults before it.
  showConsole({
    preview: { previewSurfaceMode: "mobile", showLive: false, blackoutNotice: "Blackout active", ...change },
  });
  // Recognizes each message by its start. The arrows are hidden from screen readers but still part
  // of the text content.
  const messages = {
    "go live": /^↑+Click/,
    "audience sees nothing": /^Audience cannot/,
    blackout: /^Blackout active/,
  };
  // Only direct children of the surface count, which leaves out paragraphs in the toolbar and in
  // the cards.
  const texts = [...document.querySelectorAll(".lnq-operator-preview-surface > p")].map((p) => p.textContent);
  // A text that matches no pattern becomes undefined, so an unexpected message fails the test too.
  expect(texts.map((text) => Object.entries(messages).find(([, start]) => start.test(text))?.[0])).toEqual(
    said,
  );
});

test("gives each phone its own language", () => {
  const onScreenLanguageChange = vi.fn();
  const languages = ["en", "ar", "ja"];
  showConsole({
    preview: {
      previewSurfaceMode: "mobile",
      screens: 2,
      screenLangs: languages,
      languages,
      onScreenLanguageChange,
    },
  });
  // There are three languages but two screens, so only the first two get a list.
  const lists = screen.getAllByRole<HTMLSelectElement>("combobox", { name: /^Preview \d/ });
  expect(lists.map(({ value }) => value)).toEqual(["en", "ar"]);
  fireEvent.change(screen.getByRole("combobox", { name: "Preview 2" }), { target: { value: "ja" } });
  // The name counts from 1 and the callback from 0, so "Preview 2" reports index 1.
  expect(onScreenLanguageChange.mock.calls).toEqual([[1, "ja"]]);
});

test("shows a failed output at once, but an output that isn't ready only after a moment", async () => {
  // Set before rendering, so that the delay runs on the fake clock.
  vi.useFakeTimers();
  const inState = (state: string, stateTone: typeof output.stateTone): PanelChange => ({
    preview: {
      portablePreview: { ...portablePreview, projectionOutputs: [{ ...output, state, stateTone }] },
    },
  });
  const shown = () => document.querySelector(".lnq-operator-output-preview__state")?.textContent;
  const update = showConsole(inState("Ready", "ready"));
  update(inState("Not ready", "warning"));
  expect(shown()).toBe("Ready");
  // Inside act, so that the state change made by the timer is rendered before the next check.
  await act(async () => vi.advanceTimersByTime(1000));
  expect(shown()).toBe("Not ready");
  update(inState("Failed", "danger"));
  expect(shown()).toBe("Failed");
  vi.useRealTimers();
});

test("of three outputs, the selected one comes first, even after another was disabled for a while", () => {
  const order = () => screen.getAllByRole("heading", { level: 3 }).map(({ textContent }) => textContent);
  const update = showConsole({ preview: outputs("main", "screen-b", "screen-c") });
  // The filter on the pressed state also proves that the second output isn't selected at first.
  fireEvent.click(screen.getByRole("button", { name: "screen-b", pressed: false }));
  expect(order()).toEqual(["screen-b", "main", "screen-c"]);
  // Two outputs are shown side by side without a choice, so they return to the given order and
  // have no selection buttons.
  update({ preview: outputs("main", "screen-b") });
  expect(order()).toEqual(["main", "screen-b"]);
  expect(screen.queryByRole("button", { name: "screen-b" })).toBeNull();
  update({ preview: outputs("main", "screen-b", "screen-c") });
  // The earlier choice applies again without another click.
  expect(order()).toEqual(["screen-b", "main", "screen-c"]);
});

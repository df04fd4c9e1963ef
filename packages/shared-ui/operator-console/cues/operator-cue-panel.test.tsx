// @vitest-environment happy-dom
import { fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { liveShow, showConsole } from "../operator-console.test-data";

/**
 * Reads the rendered rows from the DOM. `textContent` joins the number, role and text spans
 * without a separator, which is why the expected strings run together, as in "#1BERNARDOWho's
 * there?".
 */
const rows = () =>
  [...document.querySelectorAll("[data-sequence]")].map((row) => ({
    text: row.textContent,
    current: row.getAttribute("aria-current") === "true",
    isDimmed: row.className.includes("--skipped"),
  }));

test("marks the current cue on a later page, and dims skipped stage directions unless they are current", () => {
  // The page starts at cue 200, so index 201 is its second row. The expected "#1" and "#2" show
  // that a row's number comes from the line's `seq` and not from its index.
  const page = { timelineStartIndex: 200, currentIndex: 201 };
  const update = showConsole({ cue: page });
  expect(rows()).toEqual([
    { text: "#1BERNARDOWho's there?", current: false, isDimmed: false },
    { text: "#2FRANCISCONay, answer me.", current: true, isDimmed: false },
    { text: "Xstage_directionEnter HORATIO.", current: false, isDimmed: true },
  ]);
  // The row for cue 202 is now both skipped and current. The current style replaces the dimmed
  // one, but the "X" stays, because the marker depends on skipping alone.
  update({ cue: { ...page, currentIndex: 202 } });
  expect(rows()[2]).toEqual({ text: "Xstage_directionEnter HORATIO.", current: true, isDimmed: false });
});

test("passes the cue's index in the whole show to the host's latest callback", () => {
  const jumpTo = vi.fn();
  // The third line of the page, so its index in the show is 200 + 2 = 202, while its position on
  // the page is only 2.
  const [, , last] = liveShow().snapshot.model.cue.timeline;
  const update = showConsole({ cue: { timelineStartIndex: 200 } });
  // Replaces the callback after the first render. The rows keep the same `onSelect` function, so
  // the click reaches `jumpTo` only if the panel looks up the latest callback at the time of the
  // click.
  update({ cue: { timelineStartIndex: 200, jumpTo } });
  fireEvent.click(screen.getByText(last?.master ?? ""));
  expect(jumpTo.mock.calls).toEqual([[202]]);

  // A disabled row has `aria-disabled` but not the `disabled` attribute, so the click event still
  // fires and the row's own handler has to ignore it.
  update({ cue: { timelineStartIndex: 200, jumpTo, disabled: true } });
  fireEvent.click(screen.getByText(last?.master ?? ""));
  // The mock still counts the earlier click, so one call in total means that this click added
  // none.
  expect(jumpTo).toHaveBeenCalledOnce();
});

test("only a loaded show can be called not started", () => {
  const update = showConsole({ cue: { active: null } });
  const { notStarted } = liveShow().snapshot.model.cue.copy;
  expect(screen.queryByText(notStarted)).not.toBeNull();
  // `active` is null in both renders, so the empty timeline alone must remove the text.
  update({ cue: { active: null, timeline: [] } });
  expect(screen.queryByText(notStarted)).toBeNull();
});

// @vitest-environment happy-dom
import { cleanup, render, screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import { qlabDragFeedbackState } from "./drag-feedback";
import { QlabDragHint } from "./qlab-drag-hint";

// The hint is looked up by its role, which throws if an earlier hint is still in the document.
afterEach(cleanup);

/**
 * With these facts the captions are ready. Each case below changes just what it names, so a
 * different result comes from that change.
 */
const prepared: Parameters<typeof qlabDragFeedbackState>[0] = {
  status: "ready",
  queued: false,
  preparing: false,
  mounted: true,
  selectionMatches: true,
  transferMatches: true,
  visibleSelection: true,
};

// A missing drag zone counts as preparing only while a selected row is visible, since zones are
// made from visible rows. Otherwise the state would stay at preparing until the user turns the
// page.
test.each<{
  readonly name: string;
  readonly change?: Partial<typeof prepared>;
  readonly expected: "ready" | "preparing" | "neither";
}>([
  { name: "prepared and visible", expected: "ready" },
  { name: "prepared by another page", change: { transferMatches: false }, expected: "neither" },
  { name: "prepared for another selection", change: { selectionMatches: false }, expected: "neither" },
  { name: "prepared, but without drag zones yet", change: { mounted: false }, expected: "preparing" },
  {
    name: "prepared, but not on this page of the list",
    change: { mounted: false, visibleSelection: false },
    expected: "neither",
  },
  { name: "about to be prepared", change: { status: "idle", queued: true }, expected: "preparing" },
  { name: "dropped", change: { status: "verifying" }, expected: "neither" },
])("captions that are $name: $expected", ({ change, expected }) => {
  // Compares both flags, so a case also fails if they are true together.
  expect(qlabDragFeedbackState({ ...prepared, ...change })).toEqual({
    ready: expected === "ready",
    preparing: expected === "preparing",
  });
});

test.each([
  [{ preparing: true, placedCount: 0 }, "Preparing the drag…"],
  [{ preparing: false, placedCount: 0 }, "⠿ Press a selected subtitle and drag it into QLab · 3 new"],
  [
    { preparing: false, placedCount: 2 },
    "⠿ Press a selected subtitle and drag it into QLab · 3 new · 2 already in QLab will be updated after the drop",
  ],
])("the hint for %j", (props, text) => {
  // The hint for a running preparation starts with an empty spinner and a space, which is why the
  // text is trimmed.
  render(<QlabDragHint copy={qlabPageCopy("en")} newCount={3} {...props} />);
  expect(screen.getByRole("status").textContent?.trim()).toBe(text);
});

// @vitest-environment happy-dom
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import type { CueSearchResult } from "../../../../common/contract/cue-search";
import { scriptedBridge, settle } from "../../controller-page.test-data";
import { cue, liveAt, preparedShow } from "../../prepared-show.test-data";
import { namedCue, useCueJump } from "./use-cue-jump";

/**
 * Sets the printed number apart from the position, so that a test can tell which of the two was
 * matched.
 */
const numbered = (sequence: number, cueNumber: string): CueSearchResult => ({ ...cue(sequence), cueNumber });

// A found cue with the same number wins, regardless of case, outer spaces or the script of its
// digits, and an identical spelling beats an equivalent one. Otherwise the text is a one-based
// position from 1 to 250: "12" with only "112" found gives index 11.
test.each([
  { text: " 12a ", found: [numbered(30, "12A")], index: 30 },
  { text: "12", found: [numbered(30, "12")], index: 30 },
  { text: "12", found: [numbered(30, "112")], index: 11 },
  { text: "250", found: [], index: 249 },
  { text: "251", found: [], index: null },
  { text: "１２", found: [numbered(30, "１２")], index: 30 },
  { text: "12", found: [numbered(30, "١٢")], index: 30 },
  { text: "12", found: [numbered(30, "１２"), numbered(40, "12")], index: 40 },
  { text: "0", found: [], index: null },
  { text: "1.5", found: [], index: null },
  { text: "", found: [], index: null },
])('"$text" names the cue at $index', ({ text, found, index }) => {
  expect(namedCue(text, found, 250)).toBe(index);
});

test.each([
  { name: "Arabic", typed: "٥٧" },
  { name: "Persian", typed: "۵۷" },
  { name: "Thai", typed: "๕๗" },
  { name: "full-width", typed: "５７ " },
])("a number in $name digits finds its cue", async ({ typed }) => {
  const { jump, moves } = jumpIn(preparedShow());
  await settle(() => jump().searchAndJump(typed));
  expect(moves).toEqual(["preview 56"]);
});

/**
 * Renders the hook with options that record moves instead of making them. A preview move is logged
 * with its index, a bridge action only by its operation name, since the action itself is not
 * called.
 */
function jumpIn(first: DodazezevSnapshot, answers: Partial<ControllerBridge> = {}) {
  const moves: string[] = [];
  let snapshot = first;
  const { bridge } = scriptedBridge({ getSnapshot: async () => snapshot, ...answers });
  const options = {
    bridge,
    runOutputAction: async (_action: unknown, operation = "") => {
      moves.push(operation);
      return true;
    },
    selectSequence: (sequence: number) => void moves.push(`preview ${sequence}`),
  };
  const { result, rerender } = renderHook((shown: DodazezevSnapshot) => useCueJump(options, shown, false), {
    initialProps: first,
  });
  return {
    moves,
    jump: () => result.current,
    show: (next: DodazezevSnapshot) => {
      // Set before the render, so that the bridge already answers with the same show that the hook
      // is given.
      snapshot = next;
      return settle(() => rerender(next));
    },
  };
}

// The typed 7 is a one-based position, hence index 6 in the preview.
test.each([
  { name: "moves the preview before the show is live", snapshot: preparedShow(), moves: ["preview 6"] },
  { name: "jumps in a live show", snapshot: liveAt(0), moves: ["jump"] },
])("an exact cue number $name", async ({ snapshot, moves: expected }) => {
  const { jump, moves } = jumpIn(snapshot);
  await settle(() => jump().searchAndJump("7"));
  expect(moves).toEqual(expected);
});

test("other text lists the cues that contain it, to choose from", async () => {
  const { jump, moves } = jumpIn(preparedShow(), {
    searchCues: async () => ({ ok: true, results: [cue(3), cue(8)] }),
  });
  await settle(() => jump().searchAndJump("mouse"));
  expect([jump().results.length, moves]).toEqual([2, []]);
  // Only the choice moves the preview. It also empties the list, while `jumped` keeps the text
  // that was typed, not that of the chosen cue.
  await settle(() => jump().choose(cue(8)));
  expect([jump().results.length, moves]).toEqual([0, ["preview 8"]]);
  expect(jump().jumped).toEqual({ text: "mouse" });
});

// One of the two calls is held back while the show goes live. In the getSnapshot row the late
// answer still describes the show before that, so the answer alone can't reveal the change.
test.each(["searchCues", "getSnapshot"] as const)(
  "a show that goes live while %s is answered is not moved",
  async (slow) => {
    let answer = () => {};
    const wait = new Promise<void>((resolve) => {
      answer = resolve;
    });
    const { jump, moves, show } = jumpIn(preparedShow(), {
      ...(slow === "searchCues" && {
        searchCues: async () => {
          await wait;
          return { ok: true, results: [] };
        },
      }),
      ...(slow === "getSnapshot" && { getSnapshot: () => wait.then(() => preparedShow()) }),
    });
    // Awaiting the search here would hang, because its answer is released only after the live show
    // has been rendered.
    const search = jump().searchAndJump("7");
    await show(liveAt(0));
    await settle(answer);
    expect([await search, moves]).toEqual([false, []]);
  },
);

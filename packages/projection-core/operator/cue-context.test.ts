/*
 * Checks which cues surround the current one, at both ends of a show and for indexes that name no
 * cue. It also checks the numbering added to a cue.
 */
import { expect, test } from "vitest";
import { buildProjectionOperatorCueContext } from "./cue-context";

const cues = [{ text: "Who's there?" }, { text: "Nay, answer me." }, { text: "Long live the king!" }];

// With three cues, 3 is the first index past the end.
test.each([
  { currentIndex: 0, around: [undefined, "Who's there?", "Nay, answer me."] },
  { currentIndex: 2, around: ["Nay, answer me.", "Long live the king!", undefined] },
  { currentIndex: 3, around: [undefined, undefined, undefined] },
  { currentIndex: 1.5, around: [undefined, undefined, undefined] },
  { currentIndex: null, around: [undefined, undefined, undefined] },
])("returns the neighbours of cue $currentIndex", ({ currentIndex, around }) => {
  const context = buildProjectionOperatorCueContext({ currentIndex, cues });
  // Optional chaining turns a null cue into undefined, hence undefined in the rows.
  expect([context.previous?.text, context.current?.text, context.next?.text]).toEqual(around);
  // An unusable index is reported as null, not handed back.
  expect(context.currentIndex).toBe(around[1] === undefined ? null : currentIndex);
  expect(context.count).toBe(3);
});

test("a presented cue contains its index and its position", () => {
  const { current } = buildProjectionOperatorCueContext({ currentIndex: 1, cues });
  expect(current).toEqual({ text: "Nay, answer me.", index: 1, position: 2 });
});

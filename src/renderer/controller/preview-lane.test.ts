// @vitest-environment happy-dom
import { beforeEach, expect, test } from "vitest";
import type { ControllerBridge } from "../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { loadPageMarkup, settle, textOf } from "./controller-page.test-data";
import { FailureLine } from "./page/failure-lines";
import { changed, cuesFrom, liveAt, preparedShow } from "./prepared-show.test-data";
import { PreviewLane } from "./preview-lane";

beforeEach(loadPageMarkup);

/**
 * Answers with the requested window of the 250 cues, whatever the query is. Without a window, it
 * returns no cues.
 */
const readCues: ControllerBridge["searchCues"] = async (_query, window) => ({
  ok: true,
  results: cuesFrom(window?.offset ?? 0, window?.limit ?? 0),
});

/**
 * Builds a lane with a page around it that only holds the current snapshot. `searchCues` can be
 * replaced to delay, change or reject the answer, and `jumps` records the jumps that the lane asks
 * for.
 */
function laneOf(first: DodazezevSnapshot, searchCues = readCues) {
  let snapshot = first;
  const jumps: number[] = [];
  const lane = new PreviewLane({
    bridge: { searchCues },
    // Reads the variable at the time of the call, so the lane gets the snapshot that `show` has
    // set last.
    snapshot: () => snapshot,
    changed: () => lane.follow(snapshot),
    jumpToSequence: (sequence) => jumps.push(sequence),
    failure: new FailureLine("live-control-error"),
  });
  // The snapshot is replaced before the lane follows it. In the other order, a lane that asks for
  // the snapshot while following would get the old one.
  const show = (next: DodazezevSnapshot) => {
    snapshot = next;
    lane.follow(next);
  };
  show(first);
  return { lane, show, jumps };
}

const skipping = (skipStageDirections: boolean) => {
  const { projection } = preparedShow();
  // `changed` merges the projection but replaces records inside it, so the other operator options
  // have to be copied here.
  const operatorOptions = { ...projection.operatorOptions, skipStageDirections };
  return preparedShow({ projection: { operatorOptions } });
};

// Stage directions are the cues 4, 9, 14 and so on up to 249. From 3, a step forward skips 4 and
// ends at 5. From 248, only 249 is left, which is a stage direction, so the lane stays.
test.each([
  { name: "forward over a stage direction", skips: true, from: 3, direction: 1, to: 5 },
  { name: "back over a stage direction", skips: true, from: 5, direction: -1, to: 3 },
  { name: "back by a single cue", skips: true, from: 3, direction: -1, to: 2 },
  { name: "onto a stage direction that is not skipped", skips: false, from: 3, direction: 1, to: 4 },
  { name: "back to a cue that is fetched separately", skips: true, from: 150, direction: -1, to: 148 },
  { name: "nowhere if only stage directions are left", skips: true, from: 248, direction: 1, to: 248 },
  { name: "nowhere before the first cue", skips: true, from: 0, direction: -1, to: 0 },
] as const)("steps $name", async ({ skips, from, direction, to }) => {
  const { lane } = laneOf(skipping(skips));
  lane.selectSequence(from);
  await lane.stepPreviewSequence(from, direction);
  expect(lane.previewCueIndex).toBe(to);
});

// Cues 1 to 229 are stage directions here, so the step from 0 must go on reading until it finds
// 230.
test("skips more stage directions than are fetched at a time", async () => {
  const { lane } = laneOf(skipping(true), async (_query, window) => ({
    ok: true,
    results: cuesFrom(window?.offset ?? 0, window?.limit ?? 0).map((cue) => ({
      ...cue,
      isStageDirection: cue.sequence > 0 && cue.sequence < 230,
    })),
  }));
  await lane.stepPreviewSequence(0, 1);
  expect(lane.previewCueIndex).toBe(230);
});

test.each<{
  readonly name: string;
  readonly meanwhile: (page: ReturnType<typeof laneOf>) => void;
  readonly cueIndex: number | null;
}>([
  { name: "the choice of another cue", meanwhile: ({ lane }) => lane.selectSequence(40), cueIndex: 40 },
  { name: "going live", meanwhile: ({ show }) => show(liveAt(0)), cueIndex: null },
  {
    name: "another show",
    // Both ids change, so this is a different show and the preview starts at 0. In the test of
    // corrections below, the show id stays the same and the lane keeps its place.
    meanwhile: ({ show }) =>
      show(changed(preparedShow(), { package: { packageId: "other", showId: "other" } })),
    cueIndex: 0,
  },
])("a late step is dropped after $name", async ({ meanwhile, cueIndex }) => {
  // A promise runs its executor at once, so `answer` is already the real `resolve` when it is
  // called. Until then, the cue request hangs and the step can't finish, which leaves time for
  // `meanwhile`.
  let answer = () => {};
  const wait = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const page = laneOf(preparedShow(), (...request) => wait.then(() => readCues(...request)));
  const step = page.lane.stepPreviewSequence(0, 1);
  meanwhile(page);
  answer();
  await step;
  expect(page.lane.previewCueIndex).toBe(cueIndex);
  // A late step must not turn into a jump either, above all once the show is live.
  expect(page.jumps).toEqual([]);
});

test("starts at the cue where the show has ended, and without a blackout", () => {
  const { lane, show } = laneOf(preparedShow());
  lane.togglePreviewBlackout();
  expect(lane.previewBlackoutActive).toBe(true);
  show(liveAt(12));
  expect([lane.previewCueIndex, lane.previewBlackoutActive]).toEqual([null, false]);
  // The phase changes but the projection keeps its index of 12, from which the preview goes on.
  show(changed(liveAt(12), { phase: "package_ready" }));
  expect(lane.previewCueIndex).toBe(12);
});

test("shows why it can't step, until it can", async () => {
  // Read at each request, so the same lane fails first and succeeds later. The second step then
  // starts from 0 again, clears the message and reaches 1.
  let isLost = true;
  const { lane } = laneOf(preparedShow(), (...request) =>
    isLost ? Promise.reject(new Error("The request was lost.")) : readCues(...request),
  );
  await lane.stepPreviewSequence(0, 1);
  expect(textOf("live-control-error")).toContain("DODAZEZEV_CUE_LIST_IPC_FAILED");
  isLost = false;
  await lane.stepPreviewSequence(0, 1);
  expect([textOf("live-control-error"), lane.previewCueIndex]).toEqual(["", 1]);
});

// The lane follows the id of the line, not its number. With two lines added, `line-57` is at 59.
// With -1000, cue 57 becomes `line-1057` and no cue has the old id, so the number 57 stays, or 39
// as the last of 40 cues.
test.each([
  { name: "two lines were added before it", added: 2, cueCount: 252, to: 59 },
  { name: "the line was removed", added: -1000, cueCount: 250, to: 57 },
  { name: "the script is now shorter", added: -1000, cueCount: 40, to: 39 },
])("stays at its line after a correction: $name", async ({ added, cueCount, to }) => {
  let isCorrected = false;
  const { lane, show } = laneOf(preparedShow(), async (_query, window) => {
    const cues = cuesFrom(window?.offset ?? 0, window?.limit ?? 0, cueCount);
    const results = cues.map((cue) => ({
      ...cue,
      lineId: `line-${cue.sequence - (isCorrected ? added : 0)}`,
    }));
    return { ok: true, results };
  });
  lane.selectSequence(57);
  // Lets the lane read the cues of the old script first. Without this, it couldn't know that cue
  // 57 was `line-57` when the correction arrives.
  await settle();
  isCorrected = true;
  show(preparedShow({ package: { packageId: "corrected", cueCount } }));
  await settle();
  expect(lane.previewCueIndex).toBe(to);
});

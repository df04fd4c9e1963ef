/*
 * Checks which state text the preview gives an output whose display was removed, before and after
 * that display is back in the snapshot.
 */
import { expect, test } from "vitest";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import { changed, liveAt } from "../../prepared-show.test-data";
import { previewContent } from "./preview-content";

test("an unplugged display is only shown as disconnected until it is plugged in again", () => {
  const live = liveAt(3);
  const outputs = live.projection.outputs.map((output) => ({
    ...output,
    open: false,
    displayId: null,
    viewportFit: "pending" as const,
    recovery: "display_removed" as const,
  }));
  // The outputs still carry "display_removed" in both snapshots. What differs is the list of
  // displays: empty gives the "removed" text, and the restored list gives the "failed" text, since
  // the output remains closed.
  const unplugged = changed(live, { projection: { outputs }, displays: [] });
  const stateIn = (snapshot: typeof live) =>
    previewContent({
      snapshot,
      isLive: true,
      isBlackout: false,
      screens: 1,
      portablePreview: { models: new Map(), failureCode: null },
    }).projectionOutputs[0]?.state;
  const { displayRemoved, outputFailed } = dodazezevCopy("en");
  expect(stateIn(unplugged)).toBe(displayRemoved);
  expect(stateIn(changed(unplugged, { displays: live.displays }))).toBe(outputFailed);
});

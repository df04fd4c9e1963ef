/*
 * Checks how the control map cleans its input, which inputs change the identity key and which cue
 * indexes are refused. The maps are built from small literal cue lists, without any shared state.
 */
import { expect, test } from "vitest";
import { buildQlabDozControlMap } from "./control-map";

test("contains the show, the cues in order and the blackout", () => {
  const map = buildQlabDozControlMap(
    [
      { targetIndex: 0, lineId: " l1 ", cueNumber: "12a" },
      { targetIndex: 1, lineId: "l2", stableCueKey: "line:other", cueNumber: " ", label: "Entrance" },
      { targetIndex: 16_383 },
    ],
    { showId: " show ", jobId: "", revisionLabel: "r1", allowStableRevisionRemap: true },
  );
  expect(map.transport).toMatchObject({ showId: "show", jobId: null, revisionLabel: "r1" });
  expect(map.transport.sourceIdentityKey).toMatch(/^lnq2_[0-9a-f]{32}$/);
  // The lengths of the arrays must match too, so this also proves that there are no further
  // commands. The blank number of the second cue counts as absent and becomes "2", and its own
  // stable key wins over "line:l2".
  expect(map.commands).toMatchObject([
    { id: "cue_0", label: "Cue 12a", lineId: "l1", stableCueKey: "line:l1", cueNumber: "12a" },
    { id: "cue_1", label: "Entrance", lineId: "l2", stableCueKey: "line:other", cueNumber: "2" },
    { id: "cue_16383", label: "Cue 16384", lineId: null, stableCueKey: null },
    { id: "toggle_blackout", action: "toggle_blackout", targetIndex: null },
  ]);
});

test("the identity key follows the cues and the show, not the revision", () => {
  const cues = [{ targetIndex: 0, lineId: "l1", cueNumber: "1", type: "dialogue" }];
  const keyOf = (...show: Parameters<typeof buildQlabDozControlMap>) =>
    buildQlabDozControlMap(...show).transport.sourceIdentityKey;
  const key = keyOf(cues, { showId: "show", sourceRevisionId: "a" });
  // Only the revision differs here, and it isn't part of the hashed identity.
  expect(keyOf(cues, { showId: "show", sourceRevisionId: "b" })).toBe(key);
  expect(keyOf(cues, { showId: "other" })).not.toBe(key);
  expect(keyOf([{ ...cues[0], targetIndex: 0, cueNumber: "2" }], { showId: "show" })).not.toBe(key);
});

// 16384 is the first index above the limit. One such cue makes the whole map fail instead of being
// left out.
test.each([16_384, -1, 1.5])("has no command for a cue at index %d", (targetIndex) => {
  expect(() => buildQlabDozControlMap([{ targetIndex }])).toThrow(
    "QLab DOZ cue sync targetIndex must be 0-16383.",
  );
});

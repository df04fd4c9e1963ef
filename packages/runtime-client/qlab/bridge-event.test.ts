/*
 * Checks how an event from a QLab Script cue is written, read and resolved to a command of a
 * show's control map. Most tests start from one valid event for the second caption and change a
 * few fields, so that each row shows the effect of those fields. An event can name its caption by
 * stable key, line id and index, and the rows show which of them decides when they disagree. The
 * last tests fix the exact text of a message and the reading of the older format, which is
 * separated by spaces.
 */
import { expect, test } from "vitest";
import {
  parseQlabDozLocalBridgeMessage,
  renderQlabDozLocalBridgeMessage,
  resolveQlabDozControlCommandFromBridgeEvent,
} from "./bridge-event";
import { buildQlabDozControlMap, type QlabDozControlContext } from "./control-map";

const revision = (digit: string) => digit.repeat(64);
const show = { showId: "show", jobId: "job" };
const context: QlabDozControlContext = {
  ...show,
  sourceRevisionId: revision("a"),
  sourcePayloadChecksum: revision("b"),
};
/**
 * The third cue has no line id.
 */
const cues = [{ targetIndex: 0, lineId: "l1" }, { targetIndex: 1, lineId: "l2" }, { targetIndex: 2 }];
/**
 * This map accepts events from an earlier revision if they name a line that still exists. A later
 * test builds the same map without this option.
 */
const map = buildQlabDozControlMap(cues, { ...context, allowStableRevisionRemap: true });
const key = map.transport.sourceIdentityKey;

/** The event that the Script cue of the second caption posts. */
const posted = (changes: Record<string, unknown> = {}): Record<string, unknown> => ({
  ...JSON.parse(
    renderQlabDozLocalBridgeMessage({
      ...context,
      sourceIdentityKey: key,
      targetIndex: 1,
      lineId: "l2",
      stableCueKey: "line:l2",
      cueNumber: "2",
    }),
  ),
  ...changes,
});

/**
 * Replaces everything that identifies the revision, but leaves the line id and the stable key of
 * the caption, by which it can still be found.
 */
const earlier = {
  sourceIdentityKey: "lnq2_old",
  sourceIdentityKeyV2: "lnq2_old",
  sourceRevisionId: revision("c"),
  sourcePayloadChecksum: revision("d"),
};
/**
 * Leaves the target index as the only reference to a caption.
 */
const byIndexOnly = { stableCueKey: null, lineId: null };

// The expected index is 1 throughout, since all rows mean line "l2". The moved cue names index 2,
// but its line wins over the index, which is reported as a remap. Found by index alone, the result
// has no value for the remap at all.
test.each([
  { name: "the cue of this revision", event: posted(), found: 1, remapped: false },
  { name: "a cue that has moved", event: posted({ targetIndex: 2 }), found: 1, remapped: true },
  { name: "a cue prepared from an earlier revision", event: posted(earlier), found: 1, remapped: true },
  { name: "a cue by its line id alone", event: posted({ stableCueKey: null }), found: 1, remapped: false },
  { name: "a cue by its index alone", event: posted(byIndexOnly), found: 1, remapped: undefined },
  {
    name: "a cue whose key is unknown by its line id",
    event: posted({ stableCueKey: "line:gone" }),
    found: 1,
    remapped: false,
  },
])("finds $name", ({ event, found, remapped }) => {
  const resolution = resolveQlabDozControlCommandFromBridgeEvent(event, map);
  expect(resolution).toMatchObject({ ok: true, command: { targetIndex: found } });
  // `resolution.ok` is needed for the type. A failure can't pass as `false` here, because the line
  // above has already required success.
  expect(resolution.ok && resolution.remappedByLineId).toBe(remapped);
});

// The changes apply to an otherwise valid event for line "l2" at index 1. With `earlier`, the
// stable key "line:l1" contradicts that line id, so the event is refused rather than remapped.
// Without a line or a stable key, an event with a foreign identity key is refused too, as its
// index could mean another caption. An index must be a number, not the text "1", and 3 is one past
// the last cue.
test.each([
  [{ sourceIdentityKey: " ", sourceIdentityKeyV2: null }, "source_identity_missing"],
  [{ sourceIdentityKeyV2: null, schemaVersion: "v1" }, "legacy_event_unsupported"],
  [{ jobId: "other" }, "runtime_scope_mismatch"],
  [{ jobId: null }, "runtime_scope_mismatch"],
  [{ showId: "other" }, "runtime_scope_mismatch"],
  [{ showId: null }, "source_revision_mismatch"],
  [{ ...earlier, stableCueKey: "line:l1" }, "source_revision_mismatch"],
  [{ ...earlier, sourceRevisionId: "latest" }, "source_revision_mismatch"],
  // The caption was removed from the show, and its old index must not move to another one.
  [{ ...earlier, lineId: "gone", stableCueKey: "line:gone" }, "stable_cue_missing"],
  [{ ...byIndexOnly, sourceIdentityKeyV2: "lnq2_old" }, "source_identity_mismatch"],
  [{ action: "toggle_blackout", sourceIdentityKeyV2: "lnq2_old" }, "source_identity_mismatch"],
  [{ action: "end_show" }, "unsupported_action"],
  [{ ...byIndexOnly, targetIndex: "1" }, "invalid_target_index"],
  [{ ...byIndexOnly, targetIndex: 3 }, "unknown_command"],
  [{ stableCueKey: null, lineId: "l9" }, "line_id_mismatch"],
])("refuses an event with %j: %s", (changes, reason) => {
  expect(resolveQlabDozControlCommandFromBridgeEvent(posted(changes), map)).toEqual({ ok: false, reason });
});

// The same event is found above as a remap to index 1, so the refusal comes from the missing
// option alone.
test("an earlier revision is refused where the show does not allow it", () => {
  const strict = buildQlabDozControlMap(cues, context);
  expect(resolveQlabDozControlCommandFromBridgeEvent(posted(earlier), strict)).toEqual({
    ok: false,
    reason: "source_revision_mismatch",
  });
});

test("an event of this show toggles the blackout", () => {
  expect(
    resolveQlabDozControlCommandFromBridgeEvent(posted({ action: "toggle_blackout" }), map),
  ).toMatchObject({ ok: true, command: { id: "toggle_blackout" } });
});

// The text is compared as a whole, so the order of fields counts too. The key is trimmed and
// written to both key fields, absent values become null, and the action defaults to "sync_cue".
// Index 16,384 is already too high.
test("a Script cue's message keeps its exact text", () => {
  expect(renderQlabDozLocalBridgeMessage({ sourceIdentityKey: " k ", targetIndex: 4, lineId: "l5" })).toBe(
    '{"schemaVersion":"lanternquill.qlab-local-bridge-event.v2","eventId":null,"sourceIdentityKey":"k",' +
      '"sourceIdentityKeyV2":"k","showId":null,"jobId":null,"sourceRevisionId":null,' +
      '"sourcePayloadChecksum":null,"revisionLabel":null,"action":"sync_cue","targetIndex":4,"lineId":"l5",' +
      '"stableCueKey":null,"cueNumber":null,"sentAt":null,"bridgeReceivedAt":null}',
  );
  expect(() => renderQlabDozLocalBridgeMessage({ sourceIdentityKey: "k", targetIndex: 16_384 })).toThrow(
    "QLab DOZ bridge message requires sourceIdentityKey and a valid targetIndex.",
  );
});

// After the key come index, line id, cue number and time, where "-" stands for an absent value. In
// the second row, "007" becomes 7, tabs and repeated spaces separate like single ones, and the
// surplus word "more" is ignored. Unusable input gives null instead of an error, including wrong
// case and an index that is missing, too high or not a number.
test.each([
  ["lnq sync k 5 - 12", { targetIndex: 5, lineId: null, cueNumber: "12", sentAt: null }],
  ["  lnq\tsync k 007 l1 - now more ", { targetIndex: 7, lineId: "l1", cueNumber: null, sentAt: "now" }],
  ["lnq sync k", null],
  ["LNQ sync k 5", null],
  ["lnq sync k 16384", null],
  ["lnq sync k next", null],
  [undefined, null],
])("reads the older format %j", (text, expected) => {
  const event = parseQlabDozLocalBridgeMessage(text);
  if (expected === null) expect(event).toBeNull();
  else expect(event).toMatchObject({ sourceIdentityKey: "k", ...expected });
});

import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import { selectedCueMap } from "./owned-cues";
import { stableJson } from "./stable-json";

const { compare } = new Intl.Collator("en");

/** Changes when the anchor, any cue number of the workspace, or one of the selected captions changes. */
export function targetFingerprint(readback: QlabAuthoringTargetReadback, keys: readonly string[]): string {
  const { anchorCueUniqueId, occupiedCueNumbers } = readback;
  return stableJson({
    anchorCueUniqueId,
    occupiedCueNumbers: occupiedCueNumbers.toSorted(
      (one, other) => compare(one.cueNumber, other.cueNumber) || compare(one.uniqueId, other.uniqueId),
    ),
    cues: [...selectedCueMap(readback, keys)].sort(([one], [other]) => compare(one, other)),
  });
}

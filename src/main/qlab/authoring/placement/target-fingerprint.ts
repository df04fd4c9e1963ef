import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import { selectedCueMap } from "./owned-cues";
import { stableJson } from "./stable-json";

const { compare } = new Intl.Collator("en");

/** Changes with the anchor, with any cue number of the workspace, and with anything in the selected captions. */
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

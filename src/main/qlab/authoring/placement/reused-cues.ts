import { readQlabStableCueKey } from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabAuthoringReadbackChild } from "../reading/readback-records";
import { captionChildrenOf, captionTextEqual } from "./caption-text";
import { bridgeChildrenOf, outputIdOf, type PlacedGroup } from "./owned-cues";

/**
 * Finds copies of a caption's cues that the designer uses for something else, such as a Text cue with other words. They
 * still have our notes, so an update would take them for part of the caption.
 */
export function findReusedCues(group: PlacedGroup): readonly QlabAuthoringReadbackChild[] {
  const key = readQlabStableCueKey(group.notes);
  const texts = captionChildrenOf(group);
  const isOfCaption = ({ notes }: QlabAuthoringReadbackChild) => (readQlabStableCueKey(notes) ?? key) === key;
  const isReused = (child: QlabAuthoringReadbackChild) => {
    if (!isOfCaption(child)) return true;
    const copies = texts.filter((other) => isOfCaption(other) && outputIdOf(other) === outputIdOf(child));
    // If the designer has changed the words of all, the first one is the caption.
    const own = copies.find(hasOurWords) ?? copies[0];
    return Boolean(child.text) && !hasOurWords(child) && !captionTextEqual(child.text, own?.text ?? "");
  };
  const scripts = bridgeChildrenOf(group);
  const isOurs = ({ scriptSource }: QlabAuthoringReadbackChild) => scriptSource?.includes("lnqPayload");
  const reusedScripts = scripts.some(isOurs) ? scripts.filter((script) => !isOurs(script)) : [];
  return [...texts.filter(isReused), ...reusedScripts];
}

/**
 * Whether a Text cue has the words that we wrote. Its notes end with the first of them. If it was dragged into QLab,
 * only its name does.
 */
function hasOurWords({ qName, notes, text }: QlabAuthoringReadbackChild): boolean {
  const [, words, ellipsis] = FIRST_WORDS.exec(notes) ?? FIRST_WORDS.exec(qName) ?? [];
  if (words === undefined) return false;
  // The line breaks depend on the width of the cue.
  const [ours, shown] = [words, text ?? ""].map((each) => each.replace(/\s/g, "")) as [string, string];
  return ellipsis ? shown.startsWith(ours) : shown === ours;
}

const FIRST_WORDS = / — (.+?)(…?)( \|.*)?$/m;

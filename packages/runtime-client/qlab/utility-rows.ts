/*
 * Builds the extra cue rows that surround no script line: a standby text, a test card and a cue
 * that clears the last caption. `utilityCuesOf` turns the pack options into a list of fixed
 * templates, and `buildUtilityRows` numbers them and completes each into a full row. Fields that
 * describe a script line, such as `lineId` and `speaker`, stay null, and no option chosen gives an
 * empty list.
 */
import { buildRowOutput, buildRowPlacement, type PackLayout } from "./caption-rows";
import { outputTitle } from "./cue-names";
import type { QlabProjectionCueRow } from "./pack-manifest";
import type { QlabProjectionPackOptions } from "./pack-options";

type UtilityCue = Pick<QlabProjectionCueRow, "action" | "cueNumber" | "qlabCueType" | "text" | "notes"> & {
  readonly name: string;
};

const STANDBY: UtilityCue = {
  action: "standby",
  cueNumber: "STBY",
  qlabCueType: "text",
  name: "Standby captions",
  text: "Standby",
  notes: "Optional pre-show caption standby cue.",
};

const TEST_CARD: UtilityCue = {
  action: "test_card",
  cueNumber: "TEST",
  qlabCueType: "text",
  name: "Caption test card",
  text: "Orrivane Cue Test Card\nAlign caption layer and safe area.",
  notes: "Optional venue alignment cue.",
};

/**
 * Both clearing cues share this action and so the same `stableCueKey`. The keys can't collide
 * within a pack, because `blackoutMode` selects at most one of the two.
 */
const CLEARING = { action: "blackout", cueNumber: "CLEAR", name: "Clear final caption", text: "" } as const;

const BLANK_TEXT: UtilityCue = {
  ...CLEARING,
  qlabCueType: "text",
  notes: "Optional blank Text cue for clearing the final caption.",
};

const STOP_CAPTIONS: UtilityCue = {
  ...CLEARING,
  qlabCueType: "stop",
  notes: "Optional final clear cue. Review stop behavior after import.",
};

/** Creates the standby, test card and clearing cues that the operator has chosen. They follow the last caption. */
export function buildUtilityRows(
  { options, outputs }: PackLayout,
  { jobId, firstSequence }: { readonly jobId: string; readonly firstSequence: number },
): readonly QlabProjectionCueRow[] {
  // Only the first output carries utility text. With no outputs, the slice is empty and the rows
  // simply have no projection outputs.
  const firstOutput = outputs.slice(0, 1);
  // `name` is split off so that the spread doesn't copy it into the row. With `firstSequence` 41,
  // standby and a blank Text cue become 41 and 42. The key holds the action rather than the
  // number, so it survives a change of the other options.
  return utilityCuesOf(options).map(({ name, ...cue }, index) => ({
    sequence: firstSequence + index,
    ...cue,
    stableCueKey: `job:${jobId}:utility:${cue.action}`,
    lineId: null,
    targetIndex: null,
    speaker: null,
    textByLanguage: {},
    projectionOutputs: (cue.text === "" ? [] : firstOutput).map((output) =>
      buildRowOutput(output, { speaker: null, text: cue.text, qName: `${name} ${outputTitle(output)}` }),
    ),
    isStageDirection: false,
    timecode: null,
    qlab: buildRowPlacement(cue.qlabCueType, name, options),
    dozSync: null,
  }));
}

function utilityCuesOf({
  standbyMode,
  testCardMode,
  blackoutMode,
}: QlabProjectionPackOptions): readonly UtilityCue[] {
  // The order of these checks is the order of the cues and of their sequence numbers.
  const cues: UtilityCue[] = [];
  if (standbyMode === "text_cue") cues.push(STANDBY);
  if (testCardMode === "text_cue") cues.push(TEST_CARD);
  if (blackoutMode === "blank_text_cue") cues.push(BLANK_TEXT);
  if (blackoutMode === "stop_caption_layer") cues.push(STOP_CAPTIONS);
  return cues;
}

// Terms of QLab 5's dictionary that captions need. Scripts with other terms don't compile.

type TermOwner = "workspace" | "cue" | "record";

/**
 * Says where a property exists and whether scripts may set it. `QlabObjects` checks access to a
 * cue's properties against it, so an entry decides between a value and an error.
 */
export type PropertyTerm = {
  readonly owner: TermOwner;
  /**
   * Setting such a property raises error -10006 before its owner is looked at.
   */
  readonly isReadOnly?: true;
  /** Cue types that have the property. Undefined for all. */
  readonly types?: readonly string[];
};

/**
 * Many entries below share these term objects, so they must not be changed in place.
 */
const workspace: PropertyTerm = { owner: "workspace" };
const cue: PropertyTerm = { owner: "cue" };
const text: PropertyTerm = { owner: "cue", types: ["Text"] };
const label: PropertyTerm = { owner: "record" };

/**
 * Returns a copy, so that the shared term stays writable for the other entries.
 */
function readOnly(term: PropertyTerm): PropertyTerm {
  return { ...term, isReadOnly: true };
}

/** Raw form of the property `text`, which AppleScript would take for its own class. */
export const RAW_TEXT = "qTxt";

/**
 * A name without an entry raises error -1728, for reading and setting alike. `duration` is
 * writable here for every cue type, but `setCueValue` in the model still refuses it for cues other
 * than Text.
 */
export const PROPERTY_TERMS: Readonly<Record<string, PropertyTerm>> = {
  "unique id": readOnly(workspace),
  name: readOnly(workspace),
  path: readOnly(workspace),
  modified: readOnly(workspace),
  "edit mode": workspace,
  "show mode": workspace,
  "active cues": readOnly(workspace),
  "current cue list": workspace,
  selected: workspace,

  uniqueid: readOnly(cue),
  "q type": readOnly(cue),
  "q number": cue,
  "q name": cue,
  notes: cue,
  "pre wait": cue,
  "post wait": cue,
  duration: cue,
  "continue mode": cue,
  "fade and stop others": cue,
  "fade and stop others time": cue,
  parent: readOnly(cue),
  "parent list": readOnly(cue),
  properties: readOnly(cue),

  mode: { owner: "cue", types: ["Group"] },
  "script source": { owner: "cue", types: ["Script"] },

  text,
  "text format": text,
  "text alignment": text,
  "fixed width": text,
  "stage name": text,
  "stage number": text,
  "stage id": text,
  layer: text,
  opacity: text,
  "translation x": text,
  "translation y": text,
  "fill stage": text,

  fontname: label,
  fontfamily: label,
  fontstyle: label,
  fontsize: label,
  rgbacolor: label,
  red: label,
  green: label,
  blue: label,
  alpha: label,
};

/** Element types by their plural. */
export const ELEMENT_TERMS: Readonly<Record<string, string>> = {
  workspaces: "workspace",
  "cue lists": "cue list",
  cues: "cue",
};

export const CONSTANT_TERMS: readonly string[] = [
  "timeline",
  "playlist",
  "start_first",
  "start_first_and_enter",
  "start_random",
  "do_not_continue",
  "auto_continue",
  "auto_follow",
];

/**
 * A consent check for any other bundle gets -600, the same answer as when QLab isn't running.
 */
export const QLAB_BUNDLE_ID = "com.figure53.QLab.5";

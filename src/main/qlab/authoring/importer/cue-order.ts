/*
 * Turns one projection row into a plain record of values that the AppleScript handlers copy into
 * QLab by key. cueOrderOf picks the cue type and composes the notes, captionsOf makes one caption
 * per output, or a single one for a row without outputs, and captionOf merges words and look into
 * one flat record. The field names are a contract with the script, which looks them up as strings
 * such as "stageRule", so the type checker does not notice when a rename breaks it. Later runs
 * search the notes for the labels, so their form must suit lnqHasEntry.
 */
import { QLAB_FONT_FAMILIES, type QlabDisplayStyle } from "@lanternquill/runtime-client/qlab/display-style";
import {
  QLAB_BRIDGE_CHILD_LABEL,
  QLAB_CUE_KEY_LABEL,
  QLAB_EARLIER_CHILD_LABEL,
  QLAB_JOB_LABEL,
  QLAB_OUTPUT_CHILD_LABEL,
  QLAB_OWNED_METADATA_CLOSE,
  QLAB_OWNED_METADATA_OPEN,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { qlabLayer } from "@lanternquill/runtime-client/qlab/record-fields";
import { bridgeScriptSource } from "../../go-input/bridge-script";
import type { ExpectedAppearance } from "../placement/appearance-match";
import { CUE_TIMING, type CueTiming, isGroupRow } from "../placement/owned-cues";
import { memoNotesOf } from "../placement/readback-match";
import { stableJson } from "../placement/stable-json";

/**
 * Everything that the importer writes for one row. All values are computed here, so that the script only has
 * to copy them.
 */
export type CueOrder = {
  readonly type: "Group" | "Text" | "Memo";
  /** Cues of the same kind have the same type and settings, so the importer creates them together. */
  readonly kind: string;
  readonly key: string;
  readonly name: string;
  readonly number: string;
  readonly notes: string;
  /** An update adds this text to the operator's own notes if it is missing there. */
  readonly requiredNotes: string;
  readonly timing: CueTiming;
  /**
   * Empty for a Memo. A Text cue needs at least one, because lnqFill takes the item at index 0
   * without looking at the count.
   */
  readonly captions: readonly CaptionOrder[];
  readonly bridge: BridgeOrder | null;
};

type CaptionOrder = {
  readonly kind: string;
  /** Entry in the Text cue's notes by which later runs find it again. */
  readonly label: string;
  readonly name: string;
  readonly notes: string;
  readonly text: string;
  readonly timing: CueTiming;
  readonly alignment: string;
  readonly layer: number;
  readonly left: number;
  /**
   * Vertical shift, not a size: the script writes it to translation y.
   */
  readonly height: number;
  /** 0 means as wide as the text. */
  readonly width: number;
  /** "default" is QLab's first Stage, and "any" keeps the cue's Stage. */
  readonly stageRule: "named" | "default" | "none" | "any";
  readonly stageName: string | null;
  /** Null keeps QLab's default font. */
  readonly font: FontOrder | null;
};

type FontOrder = {
  readonly name: string;
  readonly family: string;
  readonly style: string;
  readonly size: number;
  /** Colour components range from 0 to 1. */
  readonly red: number;
  readonly green: number;
  readonly blue: number;
};

type BridgeOrder = {
  readonly kind: string;
  readonly name: string;
  readonly notes: string;
  readonly source: string;
  readonly timing: CueTiming;
};

export function cueOrderOf(
  row: QlabProjectionCueRow,
  {
    jobId,
    tokenFilePath,
    marker,
  }: {
    readonly jobId: string;
    readonly tokenFilePath?: string | undefined;
    /** Marker of the drag that brought the caption to QLab. */
    readonly marker?: string | undefined;
  },
): CueOrder {
  const key = row.stableCueKey ?? "";
  const owner = [QLAB_JOB_LABEL + jobId, QLAB_CUE_KEY_LABEL + key];
  const isMemo = row.qlabCueType === "memo";
  const isGroup = isGroupRow(row);
  const requiredNotes = isMemo ? memoNotesOf(row) : "";
  // A memo's required notes win over the row's own notes. The || matters, because requiredNotes is
  // an empty text for other rows, and ?? would stop there.
  const written = requiredNotes || row.notes || "";
  // The owner lines stand between the opening and closing marks, and the free notes follow. If
  // there are none, trimEnd removes the line break that join leaves after the closing mark.
  return {
    type: isMemo ? "Memo" : isGroup ? "Group" : "Text",
    kind: "Group",
    key,
    name: row.qlab.qName,
    number: row.cueNumber,
    notes: [QLAB_OWNED_METADATA_OPEN, ...owner, QLAB_OWNED_METADATA_CLOSE, written].join("\n").trimEnd(),
    requiredNotes,
    timing: isMemo ? CUE_TIMING.bridgeChild : CUE_TIMING.caption,
    captions: isMemo ? [] : captionsOf(row, owner, isGroup ? CUE_TIMING.captionChild : CUE_TIMING.caption),
    bridge: row.dozSync && {
      kind: "Script",
      name: row.dozSync.qName,
      notes: [QLAB_BRIDGE_CHILD_LABEL, marker].filter(Boolean).join(" | "),
      source: bridgeScriptSource(row.dozSync.bridgeMessage, tokenFilePath),
      timing: CUE_TIMING.bridgeChild,
    },
  };
}

function captionsOf(
  row: QlabProjectionCueRow,
  owner: readonly string[],
  timing: CueTiming,
): readonly CaptionOrder[] {
  // Keeps the list from being empty: the plain Text cue, or the only child of a Group, takes its
  // text and look from the row itself.
  if (row.projectionOutputs.length === 0) {
    const notes = [QLAB_EARLIER_CHILD_LABEL, ...owner].join(" | ");
    const { text, qlab } = row;
    return [captionOf({ label: QLAB_EARLIER_CHILD_LABEL, name: qlab.qName, notes, text, timing }, qlab)];
  }
  return row.projectionOutputs.map(({ id, text, qlab }) => {
    const label = `${QLAB_OUTPUT_CHILD_LABEL} ${id}`;
    // The semicolon ends the label for lnqHasEntry. With the id output-1 the notes hold
    // "output-1;", which a search for that label finds, while notes with "output-10;" do not match
    // it.
    const notes = [`${label}; parent group carries the cue number.`, ...owner].join(" | ");
    return captionOf({ label, name: qlab.qName, notes, text, timing }, qlab);
  });
}

function captionOf(
  words: Pick<CaptionOrder, "label" | "name" | "notes" | "text" | "timing">,
  appearance: ExpectedAppearance,
): CaptionOrder {
  const look = appearanceOf(appearance);
  // The kind combines label and look. Text, name and notes stay out of it, so captions that differ
  // only in these still count as the same kind.
  return { kind: `${words.label} ${stableJson(look)}`, ...words, ...look };
}

function appearanceOf(appearance: ExpectedAppearance) {
  const { displayStyle } = appearance;
  return {
    alignment: appearance.textAlignment ?? "center",
    layer: qlabLayer(appearance.layer ?? 1),
    left: appearance.translationX ?? 0,
    height: appearance.translationY ?? 0,
    width: displayStyle?.canvasWidth ?? 0,
    stageRule: stageRuleOf(appearance),
    stageName: appearance.stageName,
    font: displayStyle ? fontOf(displayStyle) : null,
  };
}

function stageRuleOf({ stageName, useDefaultStage }: ExpectedAppearance): CaptionOrder["stageRule"] {
  // A name wins over the flag: stageName "Main" with useDefaultStage true gives "named". Without a
  // name, a flag that is not a boolean leaves the Stage open.
  if (stageName !== null) return "named";
  if (typeof useDefaultStage !== "boolean") return "any";
  return useDefaultStage ? "default" : "none";
}

function fontOf({ fontFamily, fontSize, textColor }: QlabDisplayStyle): FontOrder {
  // A family that is not in the list falls back to the first entry, so name, family and style
  // still belong together.
  const font = QLAB_FONT_FAMILIES.find(({ family }) => family === fontFamily) ?? QLAB_FONT_FAMILIES[0];
  // Reads two hex digits from the given position, after the leading "#". For #336699, the starts
  // 1, 3 and 5 give 51, 102 and 153, which become 0.2, 0.4 and 0.6.
  const part = (start: number) => Number.parseInt(textColor.slice(start, start + 2), 16) / 255;
  return {
    name: font.fontName,
    family: font.family,
    style: font.fontStyle,
    size: fontSize,
    red: part(1),
    green: part(3),
    blue: part(5),
  };
}

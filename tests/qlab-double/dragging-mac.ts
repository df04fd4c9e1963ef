/*
 * Stands in for the native drag module and for QLab as the drop target. The program gets the
 * controller through `computer`, then sets areas and an archive, and `drag` plays the operator's
 * part: it pastes that archive into a cue list and reports the end of the drag. Pasting decodes
 * the archive again and turns its archived fields into the values of model cues, so a test sees
 * what QLab would receive rather than what the program meant to send.
 */
import { writeFileSync } from "node:fs";
import path from "node:path";
import { QLAB_FONT_FAMILIES } from "@lanternquill/runtime-client/qlab/display-style";
import type { QlabComputer } from "../../src/main/qlab/create-qlab-workspace";
import { TEMPLATE_NAME } from "../../src/main/qlab/native-drag/archive/cue-template";
import type { DragEnd, DragView } from "../../src/main/qlab/native-drag/drag-source";
import type { Rectangle } from "../../src/shell/contract";
import { temporaryFolder } from "../builders/temporary-folder";
import { type CopiedCue, type CopiedText, readCopiedCues } from "./copied-cues";
import { cueTemplate } from "./cue-template";
import { type CueValues, ModelCue } from "./workspace-model";

/** A Mac on which the operator drags captions out of the program's window. */
export class DraggingMac implements DragView {
  /** Areas of the window in which a drag can start. */
  places: readonly Rectangle[] = [];
  isDisposed = false;
  /**
   * What a drag would carry now. Null before the first payload and after clearing, which makes
   * `drag` throw.
   */
  #payload: { readonly archive: Uint8Array; readonly transferId: string } | null = null;
  /**
   * Does nothing until the program creates a controller and hands over its callback.
   */
  #onEnded: (end: DragEnd) => void = () => undefined;

  /**
   * Each read builds the template anew and writes it to a temporary folder, so the file and its
   * review match.
   */
  get computer(): Partial<QlabComputer> {
    const { file, review } = cueTemplate();
    const folder = temporaryFolder();
    writeFileSync(path.join(folder, TEMPLATE_NAME), file);
    // The double is its own controller. Creating another one replaces the callback, and only the
    // latest hears how a drag ended.
    const createController = (_view: Uint8Array, onEnded: (end: DragEnd) => void) => {
      this.#onEnded = onEnded;
      return this;
    };
    const loadNativeModule = () => ({ createController });
    return { architecture: "arm64", loadNativeModule, cueTemplate: { folder, review } };
  }

  setDragPayload(handle: Rectangle, archive: Uint8Array, _label: string, transferId: string): void {
    this.setDragZones([handle], archive, _label, transferId);
  }

  /**
   * Replaces both areas and payload, so nothing of an earlier call can still be dragged.
   */
  setDragZones(rows: readonly Rectangle[], archive: Uint8Array, _label: string, transferId: string): void {
    this.places = rows;
    this.#payload = { archive, transferId };
  }

  clearDragSource(): void {
    this.places = [];
    this.#payload = null;
  }

  dispose(): void {
    this.isDisposed = true;
    this.clearDragSource();
  }

  /** Drags from one of the areas and drops the captions on a cue list, or nowhere if it is null. */
  drag(list: ModelCue | null): void {
    if (!this.#payload || this.places.length === 0) throw new Error("There is nothing to drag.");
    const { archive, transferId } = this.#payload;
    // Pasted before the end is reported, so the cues are already in the list when the callback
    // runs.
    if (list) paste(list, archive);
    this.#onEnded({ transferId, operation: list ? "copy" : "none" });
  }
}

/** Adds the dropped cues to a list, as QLab does. */
export function paste(list: ModelCue, archive: Uint8Array): void {
  for (const copied of readCopiedCues(archive)) {
    // Keeps the id from the archive. Group mode 3 becomes a timeline, any other mode starts the
    // first child and enters.
    const group = new ModelCue(copied.uniqueID, "Group", list, {
      ...valuesOf(copied),
      "q number": copied.number,
      mode: copied.groupMode === 3 ? "timeline" : "start_first_and_enter",
    });
    list.cues.push(group);
    for (const text of copied.cues) {
      // The number of a nested text isn't copied, so it keeps the empty default of `ModelCue`.
      group.cues.push(
        new ModelCue(text.uniqueID, "Text", group, { ...valuesOf(text), ...textValuesOf(text) }),
      );
    }
  }
}

function valuesOf(cue: CopiedCue): CueValues {
  return {
    "q name": cue.name,
    notes: cue.notes.NSString,
    "pre wait": cue.preWait.real,
    "post wait": cue.postWait.real,
    duration: cue.duration.real,
    "fade and stop others": cue.fadeAndStopOthers,
    "fade and stop others time": cue.fadeAndStopOthersTime.real,
  };
}

function textValuesOf({ titlesAttributedString, ...text }: CopiedText): CueValues {
  const { NSString, NSAttributes } = titlesAttributedString;
  const { NSName, NSSize } = NSAttributes.NSFont;
  // A colour such as "1 0.5 0" becomes red 1, green 0.5 and blue 0. `parseFloat` stops at the
  // first character that can't belong to a number, so a trailing NUL does no harm, and components
  // that are missing count as 0.
  const [red = 0, green = 0, blue = 0] = NSAttributes.NSColor.NSRGB.split(" ").map(Number.parseFloat);
  // The archive has only the font's name. For a font that isn't in the table, the name also serves
  // as the family and the style is Regular.
  const font = QLAB_FONT_FAMILIES.find(({ fontName }) => fontName === NSName);
  return {
    text: NSString,
    "text format": [
      {
        fontname: NSName,
        fontfamily: font?.family ?? NSName,
        fontstyle: font?.fontStyle ?? "Regular",
        fontsize: NSSize.real,
        rgbacolor: { red, green, blue, alpha: 1 },
      },
    ],
    "text alignment": text.scriptTextAlignment,
    layer: text.layer.real,
    "translation x": text.translationX?.real ?? 0,
    "translation y": text.translationY.real,
    "fixed width": text.fixedWidth?.real ?? 0,
  };
}

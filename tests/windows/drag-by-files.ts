import { mkdirSync, writeFileSync } from "node:fs";
import path from "node:path";
import type { QlabComputer } from "../../src/main/qlab/create-qlab-workspace";
import { TEMPLATE_NAME } from "../../src/main/qlab/native-drag/archive/cue-template";
import type { DragEnd, DragView } from "../../src/main/qlab/native-drag/drag-source";
import type { Rectangle } from "../../src/shell/contract";
import { cueTemplate } from "../qlab-double/cue-template";

/**
 * Simulates dragging captions on a Mac, for a program in another process. The captions and the areas where a drag can
 * start are files in the folder. The signal SIGUSR2 simulates a drop in QLab.
 */
export function macThatDrags(folder: string): Partial<QlabComputer> {
  const { file, review } = cueTemplate();
  mkdirSync(folder, { recursive: true });
  writeFileSync(path.join(folder, TEMPLATE_NAME), file);
  const createController = (_view: Uint8Array, onEnded: (end: DragEnd) => void): DragView => {
    let dragged = "";
    process.on("SIGUSR2", () => onEnded({ transferId: dragged, operation: "copy" }));
    const mount = (places: readonly Rectangle[]) =>
      writeFileSync(path.join(folder, "places.json"), JSON.stringify(places));
    const setDragZones: DragView["setDragZones"] = (rows, archive, _label, transferId) => {
      dragged = transferId;
      writeFileSync(path.join(folder, "cues.bplist"), archive);
      mount(rows);
    };
    return {
      setDragZones,
      setDragPayload: (handle, ...payload) => setDragZones([handle], ...payload),
      clearDragSource: () => mount([]),
      dispose: () => mount([]),
    };
  };
  return {
    architecture: "arm64",
    loadNativeModule: () => ({ createController }),
    cueTemplate: { folder, review },
  };
}

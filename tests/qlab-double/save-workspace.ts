/*
 * Archives only the workspace's id and its stages, then records the path and marks the workspace
 * as saved.
 */
import { writeFileSync } from "node:fs";
import type { PlistValue } from "../../src/main/qlab/property-list/plist-value";
import { Archiver } from "./archiver";
import type { ModelWorkspace } from "./workspace-model";

/** Saves the workspace to a file like QLab. */
export function saveWorkspace(workspace: ModelWorkspace, path: string): void {
  const archive = new Archiver();
  // QLab wraps some texts in an object.
  const text = (value: string): PlistValue =>
    archive.instance("NSString", { "NS.string": archive.add(value) });
  const stages = workspace.stages.map(({ name, id }, index) => {
    // Derives a viewport id from the stage's by replacing the last three characters: for the first
    // stage, an id ending in D001 gives one ending in DF00.
    const uniqueID = text(`${id.slice(0, -3)}F${index.toString().padStart(2, "0")}`);
    const viewport = archive.instance("VideoStageViewport", { uniqueID });
    return archive.instance("VideoStage", { name: archive.add(name), uniqueID: archive.add(id), viewport });
  });
  const root = archive.dictionary({ uniqueID: text(workspace.id), stages: archive.list(stages) });
  writeFileSync(path, archive.write(root));
  // Set after writing, so a failed write leaves the workspace modified.
  workspace.path = path;
  workspace.isModified = false;
}

import type { ImportedPackage } from "../../src/main/packages/imported-package";
import type { ModelWorkspace } from "../qlab-double/workspace-model";

/** Target that appends captions to the cue list that is open in QLab. */
export function endOfList({ id, currentList }: ModelWorkspace) {
  return {
    workspaceUniqueId: id,
    cueListUniqueId: currentList.id,
    parentCueUniqueId: null,
    anchorCueUniqueId: null,
    placement: "end" as const,
  };
}

/** Request that adds all captions of a show to the end of the cue list. */
export function allCaptions({ verified: { manifest, cues } }: ImportedPackage, workspace: ModelWorkspace) {
  return {
    packageId: manifest.packageId,
    expectedSourceRevisionId: manifest.source.revisionId,
    normalWorkspaceConfirmed: true as const,
    selectedStableCueKeys: cues.cues.map(({ lineId }) => `line:${lineId}`),
    options: {},
    target: endOfList(workspace),
  };
}

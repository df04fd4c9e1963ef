/*
 * Reduces the discovered targets to distinct workspaces and picks the one to work with.
 */
import type { QlabAuthoringTargetSummary } from "../../../../common/qlab/authoring-records";

export type Workspace = { readonly id: string; readonly name: string };

export function workspacesOf(targets: readonly QlabAuthoringTargetSummary[]): readonly Workspace[] {
  // Targets with the same id become one entry, which keeps the first one's position and the last
  // one's name.
  return [...new Map(targets.map((target) => [target.workspaceUniqueId, target.workspaceName]))].map(
    ([id, name]) => ({ id, name }),
  );
}

/** If only one workspace is open, it is chosen automatically. */
export function chooseWorkspace(workspaces: readonly Workspace[], chosenId: string): Workspace | null {
  const [first, ...others] = workspaces;
  const chosen = workspaces.find(({ id }) => id === chosenId);
  // With several workspaces and no match, the result is null, so the operator has to choose. An
  // empty list gives null, too.
  return chosen ?? (others.length === 0 ? (first ?? null) : null);
}

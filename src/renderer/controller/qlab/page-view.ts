import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import type { DodazezevPackageSummary } from "../../../common/contract/package-summary";
import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";
import type { QlabPageState } from "./page-state";
import { splitByPlacement } from "./placement/placement";
import { normalizeAdditionalLanguages } from "./placement/placement-choices";
import { buildPlacementOptions } from "./placement/placement-options";
import { chooseWorkspace, type Workspace, workspacesOf } from "./placement/workspaces";

/** The state of the page with all derived values. */
export type QlabView = QlabPageState & {
  readonly locale: string;
  readonly show: DodazezevPackageSummary | null;
  readonly isLive: boolean;
  readonly language: string;
  /** The second and the third language. Empty texts for none. */
  readonly extras: readonly string[];
  readonly options: QlabAuthoringOptions;
  readonly workspaces: readonly Workspace[];
  /** Null if no workspace is open, or if there are several and none is chosen. */
  readonly chosenWorkspace: Workspace | null;
  /** The selection is cleared when this changes. */
  readonly selectionContext: string;
  /** The list of captions is loaded again when this changes. */
  readonly libraryContext: string;
  /** QLab is checked again when this changes. */
  readonly checkContext: string;
  /** The workspace and the choices can't be changed now. */
  readonly contextLocked: boolean;
  /** Nothing can be sent to QLab now. */
  readonly locked: boolean;
  /** No captions can be selected now. Preparing a drag doesn't lock the selection. */
  readonly selectionLocked: boolean;
  /** No drag can be prepared now. */
  readonly prepareLocked: boolean;
  readonly placedKeys: readonly string[];
  readonly newKeys: readonly string[];
};

export function viewOf(state: QlabPageState): QlabView {
  const { snapshot, choices, active, query, discovery, qlab } = state;
  const show = snapshot?.package ?? null;
  const isLive = snapshot?.phase === "live";
  const extras = normalizeAdditionalLanguages(
    choices.extraLanguages,
    choices.language,
    show?.languages ?? [],
  );
  const options = buildPlacementOptions(choices, choices.language, extras);
  const workspaces = workspacesOf(discovery?.targets ?? []);
  const chosenWorkspace = chooseWorkspace(workspaces, state.workspaceId);
  const contextLocked = state.busy || qlab?.drag.status === "verifying";
  const isClosed = contextLocked || isLive || !qlab || qlab.input.armed;
  const placing = [active, show?.packageId, show?.revisionId, chosenWorkspace?.id, options];
  return {
    ...state,
    locale: snapshot?.locale ?? "en",
    show,
    isLive,
    language: choices.language,
    extras,
    options,
    workspaces,
    chosenWorkspace,
    selectionContext: JSON.stringify([...placing, query]),
    libraryContext: JSON.stringify([
      active,
      show?.packageId,
      show?.revisionId,
      choices.language,
      choices.stageMode,
      query,
      state.offset,
    ]),
    checkContext: JSON.stringify([...placing, isLive]),
    contextLocked,
    locked: isClosed || !qlab.preparationAllowed,
    selectionLocked: isClosed || (!qlab.preparationAllowed && !state.drag.isPreparing),
    prepareLocked: isClosed || (!qlab.preparationAllowed && !isDragInProgress(qlab)),
    ...splitByPlacement(state.selection, state.placement),
  };
}

function isDragInProgress({ drag }: QlabWorkspaceSnapshot): boolean {
  return drag.status === "preparing" || drag.status === "ready";
}

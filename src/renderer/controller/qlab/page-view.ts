import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { DodazezevPackageSummary } from "../../../common/contract/package-summary";
import type {
  QlabAuthoringDiscovery,
  QlabAuthoringTargetSummary,
} from "../../../common/qlab/authoring-records";
import type {
  QlabLibraryPage,
  QlabStageList,
  QlabWorkspaceSnapshot,
} from "../../../common/qlab/window-contract";
import { type DragState, NO_DRAG } from "./drag/drag-choice";
import { type Placement, splitByPlacement } from "./placement/placement";
import {
  FIRST_CHOICES,
  normalizeAdditionalLanguages,
  type PlacementChoices,
} from "./placement/placement-choices";
import { buildPlacementOptions } from "./placement/placement-options";

/** What the page knows and what its user has chosen. All else follows from it. */
export type QlabPageState = {
  /** Null until the controller page has drawn once. */
  readonly snapshot: DodazezevSnapshot | null;
  /** The page is shown. */
  readonly active: boolean;
  readonly qlab: QlabWorkspaceSnapshot | null;

  readonly choices: PlacementChoices;
  /** Stage fields in which a name is typed and not chosen. */
  readonly customStages: ReadonlySet<string>;
  readonly dialog: "display" | "overwrite" | null;

  readonly discovery: QlabAuthoringDiscovery | null;
  readonly workspaceId: string;
  readonly stageList: { readonly workspaceId: string; readonly list: QlabStageList } | null;
  /** Null unless QLab was asked about exactly these captions, this workspace and these choices. */
  readonly placement: Placement | null;
  readonly checking: boolean;

  readonly query: string;
  /** Of the first caption in the list, among those that the search has found. */
  readonly offset: number;
  readonly page: QlabLibraryPage | null;
  /** Stable cue keys, in the order in which they were chosen. */
  readonly selection: ReadonlySet<string>;
  /** Where a range begins: the place of the caption that was clicked last. */
  readonly anchor: number | null;
  readonly focusedKey: string | null;

  /** An operation runs that must not meet another one. */
  readonly busy: boolean;
  readonly cancelling: boolean;
  readonly message: string;
  readonly drag: DragState;
};

export const NOTHING_SELECTED = {
  selection: new Set<string>(),
  anchor: null,
  focusedKey: null,
  offset: 0,
} satisfies Partial<QlabPageState>;

export const FIRST_STATE: QlabPageState = {
  ...NOTHING_SELECTED,
  snapshot: null,
  active: false,
  qlab: null,
  choices: FIRST_CHOICES,
  customStages: new Set(),
  dialog: null,
  discovery: null,
  workspaceId: "",
  stageList: null,
  placement: null,
  checking: false,
  query: "",
  page: null,
  busy: false,
  cancelling: false,
  message: "",
  drag: NO_DRAG,
};

type Workspace = { readonly id: string; readonly name: string };

export type QlabView = QlabPageState & {
  readonly locale: string;
  readonly show: DodazezevPackageSummary | null;
  readonly isLive: boolean;
  readonly language: string;
  /** The second and the third language; empty where there is none. */
  readonly extras: readonly string[];
  readonly options: QlabAuthoringOptions;
  readonly workspaces: readonly Workspace[];
  /** Null while there is none, or several without a choice. */
  readonly chosenWorkspace: Workspace | null;
  /** A selection is made for one such context, and ends with it. */
  readonly selectionContext: string;
  /** Which captions are listed. */
  readonly libraryContext: string;
  /** What QLab is asked about. */
  readonly checkContext: string;
  /** The workspace and the choices stay as they are for now. */
  readonly contextLocked: boolean;
  /** Nothing can be sent. */
  readonly locked: boolean;
  /** No captions can be chosen. The page's own preparation of a drag does not stand in the way. */
  readonly selectionLocked: boolean;
  /** Nothing can be prepared for a drag. */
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
    prepareLocked: isClosed || (!qlab.preparationAllowed && !isDragUnderWay(qlab)),
    ...splitByPlacement(state.selection, state.placement),
  };
}

function isDragUnderWay({ drag }: QlabWorkspaceSnapshot): boolean {
  return drag.status === "preparing" || drag.status === "ready";
}

export function workspacesOf(targets: readonly QlabAuthoringTargetSummary[]): readonly Workspace[] {
  return [...new Map(targets.map((target) => [target.workspaceUniqueId, target.workspaceName]))].map(
    ([id, name]) => ({ id, name }),
  );
}

/** A workspace that is open alone needs no choice. */
export function chooseWorkspace(workspaces: readonly Workspace[], chosenId: string): Workspace | null {
  const [first, ...others] = workspaces;
  const chosen = workspaces.find(({ id }) => id === chosenId);
  return chosen ?? (others.length === 0 ? (first ?? null) : null);
}

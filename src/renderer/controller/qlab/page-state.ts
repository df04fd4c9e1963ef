import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { QlabAuthoringDiscovery } from "../../../common/qlab/authoring-records";
import type {
  QlabLibraryPage,
  QlabStageList,
  QlabWorkspaceSnapshot,
} from "../../../common/qlab/window-contract";
import { type DragState, NO_DRAG } from "./drag/drag-state";
import type { Placement } from "./placement/placement";
import { FIRST_CHOICES, type PlacementChoices } from "./placement/placement-choices";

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
  /** The choices have changed, and QLab will be asked about them in a moment. */
  readonly isCheckDue: boolean;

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
  isCheckDue: false,
  query: "",
  page: null,
  busy: false,
  cancelling: false,
  message: "",
  drag: NO_DRAG,
};

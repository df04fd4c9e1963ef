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

/** The state of the QLab page. Everything else is derived from it in `viewOf`. */
export type QlabPageState = {
  /** Null until the controller page has received its first snapshot. */
  readonly snapshot: DodazezevSnapshot | null;
  /** Whether the page is visible. */
  readonly active: boolean;
  readonly qlab: QlabWorkspaceSnapshot | null;

  readonly choices: PlacementChoices;
  /** Ids of the Stage fields in which the user types a name instead of choosing one. */
  readonly customStages: ReadonlySet<string>;
  readonly dialog: "display" | "overwrite" | null;

  readonly discovery: QlabAuthoringDiscovery | null;
  readonly workspaceId: string;
  readonly stageList: { readonly workspaceId: string; readonly list: QlabStageList } | null;
  /** Null unless QLab was checked for exactly these captions, this workspace and these choices. */
  readonly placement: Placement | null;
  readonly checking: boolean;
  /** The choices have changed, and a check will start in a moment. */
  readonly isCheckDue: boolean;

  readonly query: string;
  /** Position of the first visible caption among those that match the search. */
  readonly offset: number;
  readonly page: QlabLibraryPage | null;
  /** Stable cue keys in the order of selection. */
  readonly selection: ReadonlySet<string>;
  /** Position of the caption that was clicked last, where a range begins. */
  readonly anchor: number | null;
  readonly focusedKey: string | null;

  /** An operation is running that locks the page. */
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

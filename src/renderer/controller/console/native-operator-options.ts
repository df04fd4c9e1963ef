import type { ProjectionOperatorShortcutBindings } from "@lanternquill/projection-core/operator/shortcuts";
import type { OperatorPreviewMode } from "@lanternquill/shared-ui/operator-console/console-records";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { ActionRunners } from "../action-runners";
import type { PreviewLane } from "../preview-lane";
import type { Surface } from "../surfaces";

/** What the console can ask of the page around it. */
export type NativeOperatorHostOptions = Pick<
  ActionRunners,
  "runLiveAction" | "runPhoneAction" | "runOutputAction"
> &
  Pick<PreviewLane, "selectSequence" | "stepPreviewSequence" | "togglePreviewBlackout"> & {
    readonly root: HTMLElement;
    readonly bridge: ControllerBridge;
    readonly selectSurface: (surface: Surface) => void;
    /** Starts the show at a cue, or where it stands. */
    readonly onGoLive: (sequence?: number) => void;
    readonly getShortcutBindings: () => ProjectionOperatorShortcutBindings;
    readonly saveShortcutBindings: (bindings: ProjectionOperatorShortcutBindings) => boolean;
    readonly onPreviewModeChange?: (mode: OperatorPreviewMode) => void;
  };

/** What the page knows at one moment. */
export type NativeOperatorHostInput = {
  readonly snapshot: DodazezevSnapshot;
  /** The cue that the operator looks at before the show is live, from 0. */
  readonly previewIndex: number | null;
  readonly previewBlackout: boolean;
  readonly previewMode: OperatorPreviewMode;
  readonly selectedSurface: Surface;
  /** The show has been asked to go live, and waits for its phones. */
  readonly isStartWaiting: boolean;
};

import type { ProjectionOperatorShortcutBindings } from "@lanternquill/projection-core/operator/shortcuts";
import type { OperatorPreviewMode } from "@lanternquill/shared-ui/operator-console/console-records";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { ActionRunners } from "../action-runners";
import type { FailureLines } from "../page/failure-lines";
import type { Surface } from "../page/surfaces";
import type { PreviewLane } from "../preview-lane";

/** What the console needs from the page around it. */
export type NativeOperatorHostOptions = Pick<
  ActionRunners,
  "runLiveAction" | "runPhoneAction" | "runOutputAction"
> &
  Pick<PreviewLane, "selectSequence" | "stepPreviewSequence" | "togglePreviewBlackout"> & {
    readonly root: HTMLElement;
    readonly bridge: ControllerBridge;
    readonly failures: FailureLines;
    readonly selectSurface: (surface: Surface) => void;
    /** Starts the show at the given cue, or at its current one. */
    readonly onGoLive: (sequence?: number) => void;
    readonly getShortcutBindings: () => ProjectionOperatorShortcutBindings;
    readonly saveShortcutBindings: (bindings: ProjectionOperatorShortcutBindings) => boolean;
    readonly onPreviewModeChange?: (mode: OperatorPreviewMode) => void;
  };

/** State of the page that the console is rendered from. */
export type NativeOperatorHostInput = {
  readonly snapshot: DodazezevSnapshot;
  /** Index of the cue that the operator looks at before the show is live. */
  readonly previewIndex: number | null;
  readonly previewBlackout: boolean;
  readonly previewMode: OperatorPreviewMode;
  readonly selectedSurface: Surface;
  /** Go Live was requested, and waits for the phones. */
  readonly isStartWaiting: boolean;
};

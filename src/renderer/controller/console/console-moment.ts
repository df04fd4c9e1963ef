import type { OperatorHostInput } from "@lanternquill/shared-ui/operator-console/operator-host";
import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";
import type { CueJump } from "./cues/use-cue-jump";
import type { Timeline } from "./cues/use-timeline";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-options";
import type { PhonePanelState } from "./phones/use-phone-panel";
import type { useConsolePreview } from "./previews/use-console-preview";
import type { PortablePreview } from "./previews/use-portable-preview";

/** What one drawing of the console is made of. */
export type ConsoleMoment = NativeOperatorHostInput & {
  readonly options: NativeOperatorHostOptions;
  readonly isLive: boolean;
  /** The cue that the console shows as the current one, from 0. */
  readonly currentIndex: number | null;
  readonly isBlackout: boolean;
  readonly qlab: QlabWorkspaceSnapshot | null;
  /** QLab moves the cues right now. */
  readonly isQlabArmed: boolean;
  /** The show may be driven by QLab. */
  readonly isQlabConfigured: boolean;
  readonly qlabControlActive: boolean;
  readonly setQlabControlActive: (isActive: boolean) => void;
  readonly timeline: Timeline;
  readonly jump: CueJump;
  readonly preview: ReturnType<typeof useConsolePreview>;
  readonly portablePreview: PortablePreview;
  readonly phonePanel: PhonePanelState;
};

type Panel = keyof OperatorHostInput["actions"];
/** What one panel of the console shows, and what its controls do. */
export type PanelInput<Name extends Panel> = {
  readonly model: OperatorHostInput["snapshot"]["model"][Name];
  readonly actions: OperatorHostInput["actions"][Name];
};

import type { OperatorHostInput } from "@lanternquill/shared-ui/operator-console/operator-host";
import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";
import type { CueJump } from "./cues/use-cue-jump";
import type { Timeline } from "./cues/use-timeline";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-options";
import type { PhonePanelState } from "./phones/use-phone-panel";
import type { useConsolePreview } from "./previews/use-console-preview";
import type { PortablePreview } from "./previews/use-portable-preview";

/** Everything that one render of the console depends on. */
export type ConsoleMoment = NativeOperatorHostInput & {
  readonly options: NativeOperatorHostOptions;
  readonly isLive: boolean;
  /** Index of the cue that the console shows as the current one. */
  readonly currentIndex: number | null;
  readonly isBlackout: boolean;
  readonly qlab: QlabWorkspaceSnapshot | null;
  /** Whether QLab controls the cues at the moment. */
  readonly isQlabArmed: boolean;
  /** Whether QLab is allowed to control this show. */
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
/** Content of one panel of the console, and the handlers of its controls. */
export type PanelInput<Name extends Panel> = {
  readonly model: OperatorHostInput["snapshot"]["model"][Name];
  readonly actions: OperatorHostInput["actions"][Name];
};

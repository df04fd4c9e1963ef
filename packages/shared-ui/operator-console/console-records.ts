import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import type { ProjectionOperatorTone } from "@lanternquill/projection-core/operator/presentation";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ReactNode } from "react";
import type { DozCopy } from "./copy/doz-copy";

// Data and callbacks for each panel of the console. Each panel has a model that it displays, and a record of the
// callbacks for the operator's actions.

type ShellCopy = DozCopy["projectionV1"]["operatorShell"];

export type OperatorDisabledReasonKey =
  | "show_required"
  | "projection_not_ready"
  | "qlab_control"
  | "cue_boundary"
  | "show_not_ready"
  | "phone_control_unavailable";

/** Whether a control is disabled, and why. */
export type OperatorControlState = {
  readonly disabled: boolean;
  readonly reasonKey: OperatorDisabledReasonKey | null;
  /** Translated text. */
  readonly reason?: string | undefined;
};

export type OperatorIntermission = {
  /** End of the intermission in ms since 1970, or null if there is none. */
  readonly until: number | null;
  readonly disabled: OperatorControlState;
  /** Resolves to true if the intermission has started. */
  readonly onStart: () => Promise<boolean>;
  readonly onExtend: () => Promise<unknown>;
  /** Resolves to true if the intermission has ended. */
  readonly onEnd: () => Promise<boolean>;
};

export type OperatorShellHeaderModel = {
  readonly copy: ShellCopy["header"];
  readonly identityLabel?: string | undefined;
  readonly dozVersion: string;
  readonly identityDetail?: ReactNode;
  readonly navigationActions?: ReactNode;
  readonly supplementalActions?: ReactNode;
  readonly showLive: boolean;
  readonly controlStatus: "connected" | "connecting" | "degraded";
  readonly liveDisabled: OperatorControlState;
  /** Whether the cloud hasn't confirmed the end of the last show. */
  readonly endShowAttention?: boolean | undefined;
  readonly viewerCount: number;
  /** Whether the console is the selected surface. */
  readonly surfaceActive?: boolean | undefined;
  readonly intermission?: OperatorIntermission | undefined;
};

export type OperatorShellHeaderActions = {
  readonly onToggleLive: () => void;
};

export type OperatorTimelineLine = {
  readonly id: string;
  /** Cue number as shown to the operator. */
  readonly seq: string;
  /** Index of the cue in the show. */
  readonly targetIndex?: number | undefined;
  readonly type: "dialogue" | "stage_direction" | "accessibility_caption";
  readonly role: string;
  readonly isStage: boolean;
  /** Text in the show's main language. */
  readonly master: string;
  /** Language that the text is really in, by which screen readers choose their voice. */
  readonly language?: string | undefined;
};

export type OperatorCuePanelCopy = ShellCopy["cuePanel"] & {
  readonly loadEarlier: string;
  readonly loadLater: string;
};

export type OperatorCuePanelModel = {
  readonly active: OperatorTimelineLine | null;
  readonly copy: OperatorCuePanelCopy;
  /** Index of the current cue in the show, or -1 if there is none. */
  readonly currentIndex: number;
  readonly lowGlareMode: boolean;
  readonly skipStage: boolean;
  /** One page of the show's cues. */
  readonly timeline: readonly OperatorTimelineLine[];
  readonly timelineStartIndex?: number | undefined;
  readonly hasEarlierPage?: boolean | undefined;
  readonly hasLaterPage?: boolean | undefined;
  readonly loadingEarlierPage?: boolean | undefined;
  readonly loadingLaterPage?: boolean | undefined;
  readonly disabled?: boolean | undefined;
};

export type OperatorCuePanelActions = {
  /** Formats a role, or the line's type if it has no role. */
  readonly formatRoleLabel: (text: string) => string;
  readonly formatCueText: (line: OperatorTimelineLine) => string;
  readonly jumpTo: (cueIndex: number) => unknown;
  readonly onLoadEarlierPage?: (() => void) | undefined;
  readonly onLoadLaterPage?: (() => void) | undefined;
};

export type OperatorPreviewMode = "projection" | "mobile";
export type OperatorPhoneOrientation = "horizontal" | "vertical";

export type OperatorProjectionOutputPreview = {
  readonly outputId: ProjectionOutputId;
  readonly title: string;
  readonly language: string;
  /** Output profile, such as "16:9". */
  readonly profile: string;
  readonly sourceWidth: number;
  readonly sourceHeight: number;
  /** CSS aspect ratio, such as "1920 / 1080". */
  readonly aspectRatio: string;
  readonly metadata: string;
  readonly state: string;
  readonly stateTone: ProjectionOperatorTone;
  readonly model: ProjectionRendererModel;
};

export type OperatorPreviewContent = {
  readonly projectionOutputs: readonly OperatorProjectionOutputPreview[];
  /** One model for each phone, or null for a blank one. */
  readonly mobileModels: readonly (ProjectionRendererModel | null)[];
  readonly standbyText: string;
  readonly testCardLabel: string;
  readonly testCardText: string;
  readonly error: string | null;
};

export type OperatorPreviewPanelModel = {
  readonly copy: ShellCopy["previewPanel"];
  readonly previewSurfaceMode: OperatorPreviewMode;
  readonly orientation: OperatorPhoneOrientation;
  /** Number of phones shown, from 1 to 3. */
  readonly screens: number;
  readonly screenLangs: readonly string[];
  readonly languages: readonly string[];
  readonly index: number;
  readonly showLive: boolean;
  readonly audienceStateReady: boolean;
  readonly goLiveAvailable: boolean;
  readonly blackoutActive: boolean;
  readonly blackoutNotice: string;
  readonly portablePreview: OperatorPreviewContent;
};

export type OperatorPreviewPanelActions = {
  readonly setPreviewSurfaceMode: (mode: OperatorPreviewMode) => void;
  readonly setOrientation: (orientation: OperatorPhoneOrientation) => void;
  readonly setScreens: (screens: number) => void;
  readonly onScreenLanguageChange: (slot: number, language: string) => void;
};

export type OperatorControlBarModel = {
  readonly control: { readonly operatorSettings: { readonly qlabControlEnabled: boolean } };
  readonly copy: ShellCopy["controlChannelBar"];
  readonly currentSequence: string;
  readonly jumpResults?: ReactNode;
  /** Text of a jump that was completed from the results list. The text field is cleared if it still contains it. */
  readonly jumped?: { readonly text: string } | null;
  /** Class name that sets the footer's colour. */
  readonly footerTone: string;
  readonly lowGlareMode: boolean;
  readonly blackoutActive: boolean;
  readonly localProjectionCloudBehind: boolean;
  readonly skipStage: boolean;
  readonly hideCharacterNames: boolean;
  readonly showPreviousLine: boolean;
  readonly skipStageDisabled: boolean;
  /** True while the previews show the projector, because these options only affect the phones. */
  readonly mobileSubtitleControlsDisabled: boolean;
  readonly qlabControlActive: boolean;
  readonly showQlabControl: boolean;
  readonly navigationState: OperatorControlState;
  readonly previousState: OperatorControlState;
  readonly nextState: OperatorControlState;
  readonly blackoutState: OperatorControlState;
  readonly auxiliaryUtility?: ReactNode;
};

export type OperatorControlBarActions = {
  readonly goPrevious: () => Promise<unknown>;
  readonly goNext: () => Promise<unknown>;
  /** Resolves to true if the jump succeeded. */
  readonly onJumpSequence: (text: string) => Promise<boolean>;
  readonly onToggleBlackout: () => Promise<unknown>;
  readonly setSkipStage: (skipStage: boolean) => void;
  readonly onToggleHideCharacterNames: () => Promise<unknown>;
  readonly onToggleShowPreviousLine: () => Promise<unknown>;
  readonly onResyncLocalProjectionToCloud: () => Promise<unknown>;
  readonly setQlabControlActive: (active: boolean) => void;
  readonly renderQlabControl: () => ReactNode;
};

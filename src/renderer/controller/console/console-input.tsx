/*
 * Translates one moment of the console into the models and handlers that the shared console draws.
 * The control states are derived first, each panel's builder then pairs its model with its
 * actions, and `consoleInput` regroups them. Handlers close over the moment they were built from,
 * so they act on the state that was drawn and must be rebuilt for a newer one. During a live show,
 * stepping and blackout are sent to the main process; before it, they change only the preview.
 * Nothing is stored here.
 */
import type { OperatorControlBarModel } from "@lanternquill/shared-ui/operator-console/console-records";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { showLifecycleCopy } from "@lanternquill/shared-ui/operator-console/copy/show-lifecycle-copy";
import { LowGlareControl } from "@lanternquill/shared-ui/operator-console/low-glare-control";
import type { OperatorHostInput } from "@lanternquill/shared-ui/operator-console/operator-host";
import { ShortcutSettingsControl } from "@lanternquill/shared-ui/operator-console/shortcut-settings-control";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { presentControlStates } from "./control-states";
import { CueJumpResults } from "./cue-jump-results";
import { NativeOperatorActions } from "./native-operator-actions";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-host";
import { NativeOperatorNavigation } from "./native-operator-navigation";
import { PhoneStatusChip } from "./phone-status-chip";
import { previewContent } from "./preview-content";
import type { useConsolePreview } from "./use-console-preview";
import type { CueJump } from "./use-cue-jump";
import type { PhonePanelState } from "./use-phone-panel";
import type { PortablePreview } from "./use-portable-preview";
import { TIMELINE_PAGE_SIZE, type Timeline } from "./use-timeline";

/** What one drawing of the console is made of. */
export type ConsoleMoment = NativeOperatorHostInput & {
  /**
   * The handlers below reach the main process through the bridge in these options, mostly wrapped
   * in one of their run functions.
   */
  readonly options: NativeOperatorHostOptions;
  readonly isLive: boolean;
  /** The cue that the console shows as the current one, from 0. */
  readonly currentIndex: number | null;
  readonly isBlackout: boolean;
  /** QLab moves the cues right now. */
  readonly isQlabArmed: boolean;
  /** The show may be driven by QLab. */
  readonly isQlabConfigured: boolean;
  /**
   * The control bar hands this value and its setter on unchanged; neither is kept in this module.
   */
  readonly qlabControlActive: boolean;
  readonly setQlabControlActive: (isActive: boolean) => void;
  readonly timeline: Timeline;
  readonly jump: CueJump;
  readonly preview: ReturnType<typeof useConsolePreview>;
  readonly portablePreview: PortablePreview;
  readonly phonePanel: PhonePanelState;
};

type Panel = keyof OperatorHostInput["actions"];
/**
 * Ties a model to the actions of the same panel, so a builder that mixes two panels doesn't
 * compile.
 */
type PanelInput<Name extends Panel> = {
  readonly model: OperatorHostInput["snapshot"]["model"][Name];
  readonly actions: OperatorHostInput["actions"][Name];
};

/** Everything that the shared console shows, and what each of its controls does here. */
export function consoleInput(moment: ConsoleMoment): OperatorHostInput {
  // Sharing one result keeps the header's Go Live button and the preview's `goLiveAvailable` in
  // agreement.
  const states = presentControlStates(moment);
  const header = headerInput(moment, states);
  const cue = cueInput(moment);
  const preview = previewInput(moment, states);
  const controls = controlBarInput(moment, states);
  return {
    snapshot: {
      live: moment.isLive,
      lowGlare: moment.snapshot.projection.operatorOptions.lowGlareMode,
      shellTone: "",
      model: { header: header.model, cue: cue.model, preview: preview.model, controls: controls.model },
    },
    actions: {
      header: header.actions,
      cue: cue.actions,
      preview: preview.actions,
      controls: controls.actions,
    },
  };
}

type ControlStates = ReturnType<typeof presentControlStates>;

function headerInput(moment: ConsoleMoment, states: ControlStates): PanelInput<"header"> {
  const { snapshot, options, isLive, previewIndex, selectedSurface } = moment;
  const { locale, phoneControl, cloudEnd } = snapshot;
  const { status } = phoneControl;
  // The template type allows `start_intermission`, `extend_intermission` and `end_intermission`
  // beside `end_show`. The same text serves as the action's type and as the name given to
  // `runLiveAction`.
  const runLive = (type: "end_show" | `${"start" | "extend" | "end"}_intermission`) =>
    options.runLiveAction(() => options.bridge.applyOperatorAction({ type }), type);
  // The shared header gets `connected` and `connecting` as they are. Any other phone status, for
  // example `replaced`, is passed as `degraded`.
  return {
    model: {
      copy: getDozCopy(locale).projectionV1.operatorShell.header,
      dozVersion: snapshot.appVersion,
      identityLabel: "DOZ",
      identityDetail: <ShowName moment={moment} />,
      navigationActions: <NativeOperatorNavigation locale={locale} options={options} />,
      supplementalActions: (
        <NativeOperatorActions snapshot={snapshot} options={options} phonePanel={moment.phonePanel} />
      ),
      surfaceActive: selectedSurface === "console",
      controlStatus: status === "connected" || status === "connecting" ? status : "degraded",
      liveDisabled: states.liveDisabled,
      showLive: isLive,
      endShowAttention: cloudEnd.retryAvailable || cloudEnd.unconfirmed,
      viewerCount: phoneControl.viewerCount,
      intermission: {
        until: phoneControl.intermissionUntil,
        disabled: states.intermission,
        onStart: () => runLive("start_intermission"),
        onExtend: () => runLive("extend_intermission"),
        onEnd: () => runLive("end_intermission"),
      },
    },
    actions: {
      onToggleLive: () => {
        // The button's meaning depends on whether the drawn moment was live. Otherwise the show
        // starts at the previewed cue: index 0 is kept, and only a missing index becomes
        // undefined.
        if (isLive) void runLive("end_show");
        else options.onGoLive(previewIndex ?? undefined);
      },
    },
  };
}

function ShowName({ moment: { snapshot, phonePanel } }: { readonly moment: ConsoleMoment }) {
  const copy = dodazezevCopy(snapshot.locale);
  // No package and a package without a name get different texts.
  const name = snapshot.package ? (snapshot.package.showName ?? copy.untitledShow) : copy.noPackage;
  // `bdi` isolates the name's writing direction, so a right-to-left name can't reorder the text
  // around it.
  return (
    <span className="show-identity">
      <bdi title={name}>{name}</bdi>
      <PhoneStatusChip snapshot={snapshot} panel={phonePanel} />
    </span>
  );
}

function cueInput({ snapshot, options, currentIndex, timeline }: ConsoleMoment): PanelInput<"cue"> {
  const { locale, localStatus, projection } = snapshot;
  const copy = dodazezevCopy(locale);
  const { earlierLines, laterLines } = showLifecycleCopy(locale);
  // The timeline holds only the loaded entries, so the current cue may be absent and `active` is
  // then null. Without a current cue the index is -1, which can't be mistaken for the first cue at
  // 0.
  return {
    model: {
      active: timeline.entries.find(({ targetIndex }) => targetIndex === currentIndex) ?? null,
      copy: {
        ...getDozCopy(locale).projectionV1.operatorShell.cuePanel,
        loadEarlier: earlierLines,
        loadLater: laterLines,
      },
      currentIndex: currentIndex ?? -1,
      lowGlareMode: projection.operatorOptions.lowGlareMode,
      skipStage: projection.operatorOptions.skipStageDirections,
      timeline: timeline.entries,
      timelineStartIndex: timeline.offset,
      hasEarlierPage: timeline.hasEarlier,
      hasLaterPage: timeline.hasLater,
      loadingEarlierPage: timeline.loading && timeline.hasEarlier,
      loadingLaterPage: timeline.loading && timeline.hasLater,
      disabled: localStatus !== "ready",
    },
    actions: {
      formatRoleLabel: (text) => {
        // Stage directions and dialogue get translated labels. Other text, such as a character's
        // name, is returned unchanged.
        if (text === "stage_direction") return copy.stageDirection;
        return text === "dialogue" || text === "" ? copy.lineLabel : text;
      },
      formatCueText: ({ master }) => master,
      jumpTo: options.selectSequence,
      // The clamp matters when less than a page lies before the current one: with a page size of
      // 50 and an offset of 30, the start would be -20 and becomes 0.
      onLoadEarlierPage: () => timeline.load(Math.max(0, timeline.offset - TIMELINE_PAGE_SIZE), true),
      // With the same page size, an offset of 100 leads to 150.
      onLoadLaterPage: () => timeline.load(timeline.offset + TIMELINE_PAGE_SIZE, true),
    },
  };
}

function previewInput(moment: ConsoleMoment, states: ControlStates): PanelInput<"preview"> {
  const { snapshot, isLive, currentIndex, isBlackout, preview } = moment;
  const { locale, localStatus, package: activePackage } = snapshot;
  const { operatorShell } = getDozCopy(locale).projectionV1;
  // Unlike the cue panel, the preview falls back to index 0 when there is no current cue. The
  // preview's settings are spread in early, so the entries after them win over settings of the
  // same name. `portablePreview` gets the whole moment plus the screens chosen in those settings.
  return {
    model: {
      copy: operatorShell.previewPanel,
      ...preview.settings,
      index: currentIndex ?? 0,
      languages: activePackage?.languages ?? [],
      showLive: isLive,
      audienceStateReady: localStatus === "ready",
      goLiveAvailable: !states.liveDisabled.disabled,
      blackoutActive: isBlackout,
      blackoutNotice: operatorShell.controlChannelBar.blackoutActiveNotice,
      portablePreview: previewContent({ ...moment, screens: preview.settings.screens }),
    },
    actions: preview.actions,
  };
}

function controlBarInput(moment: ConsoleMoment, states: ControlStates): PanelInput<"controls"> {
  const { snapshot, options, isLive, currentIndex, isBlackout, timeline, jump } = moment;
  const { locale, localStatus, phoneControl, projection } = snapshot;
  const { operatorOptions } = projection;
  const { bridge, runOutputAction, runPhoneAction } = options;
  // The action's type doubles as the name under which `runOutputAction` runs it.
  const run = (action: DodazezevOperatorAction) =>
    runOutputAction(() => bridge.applyOperatorAction(action), action.type);
  // A live step names only the direction and leaves the position to the main process. A preview
  // step starts from the drawn index, and without one nothing happens.
  const step = async (direction: 1 | -1) => {
    if (isLive) await run({ type: direction === 1 ? "next" : "previous" });
    else if (currentIndex !== null) await options.stepPreviewSequence(currentIndex, direction);
  };
  // A failed resync counts as still due. The bar reports it only for a live show with connected
  // phones, since `localProjectionCloudBehind` combines all three conditions.
  const isResyncDue = phoneControl.resyncStatus === "needed" || phoneControl.resyncStatus === "failed";
  // Entries after `operatorOptions` win over options of the same name. `skipStage` is set
  // separately because the shared bar uses a shorter name than `skipStageDirections`.
  return {
    model: {
      control: { operatorSettings: { qlabControlEnabled: moment.isQlabConfigured } },
      copy: getDozCopy(locale).projectionV1.operatorShell.controlChannelBar,
      currentSequence: currentSequence(timeline, currentIndex),
      jumpResults: <CueJumpResults jump={jump} locale={locale} />,
      footerTone: "",
      ...operatorOptions,
      skipStage: operatorOptions.skipStageDirections,
      blackoutActive: isBlackout,
      localProjectionCloudBehind: isLive && phoneControl.status === "connected" && isResyncDue,
      mobileSubtitleControlsDisabled: moment.preview.settings.previewSurfaceMode === "projection",
      skipStageDisabled: localStatus !== "ready",
      qlabControlActive: moment.qlabControlActive,
      showQlabControl: moment.isQlabConfigured,
      navigationState: states.navigationState,
      previousState: states.previousState,
      nextState: states.nextState,
      blackoutState: states.blackoutState,
      auxiliaryUtility: <ConsoleUtilities moment={moment} />,
    } satisfies OperatorControlBarModel,
    actions: {
      goNext: () => step(1),
      goPrevious: () => step(-1),
      onJumpSequence: jump.searchAndJump,
      onToggleBlackout: async () => {
        // Before the show is live, a blackout affects the preview only and sends no action.
        if (isLive) await run({ type: "toggle_blackout" });
        else options.togglePreviewBlackout();
      },
      // The bar passes the wanted state here, so nothing has to be inverted.
      setSkipStage: (active) => void run({ type: "set_skip_stage_directions", active }),
      // The new value is the opposite of the drawn one. Two presses before a redraw therefore send
      // the same value twice: if names are shown, both ask to hide them.
      onToggleHideCharacterNames: () =>
        run({ type: "set_hide_character_names", active: !operatorOptions.hideCharacterNames }),
      onToggleShowPreviousLine: () =>
        run({ type: "set_show_previous_line", active: !operatorOptions.showPreviousLine }),
      // Resyncing has its own bridge method and isn't an operator action, so it goes through
      // `runPhoneAction` instead of `run`.
      onResyncLocalProjectionToCloud: () => runPhoneAction(() => bridge.resyncPhoneControl(), "resync"),
      setQlabControlActive: moment.setQlabControlActive,
      renderQlabControl: () => null,
    },
  };
}

/**
 * Gives the number to display for the current cue. The entry's own `seq` comes first, since it may
 * differ from the position. If the cue isn't among the loaded entries, its position counted from 1
 * stands in: index 41 becomes "42".
 */
function currentSequence({ entries }: Timeline, currentIndex: number | null): string {
  if (currentIndex === null) return "—";
  return entries.find(({ targetIndex }) => targetIndex === currentIndex)?.seq ?? String(currentIndex + 1);
}

/** What makes the console itself comfortable: its brightness and its keys. */
function ConsoleUtilities({ moment }: { readonly moment: ConsoleMoment }) {
  const { snapshot, options, isLive, selectedSurface } = moment;
  const copy = dodazezevCopy(snapshot.locale);
  // Low glare is stored through an operator action, so its control stays disabled, with a hint as
  // the reason, until the local status is `ready`.
  const isReady = snapshot.localStatus === "ready";
  // Both controls are told whether the console is the selected surface.
  const isShown = selectedSurface === "console";
  // Shortcuts are locked during a live show, while the low glare control doesn't depend on it.
  return (
    <>
      <LowGlareControl
        active={snapshot.projection.operatorOptions.lowGlareMode}
        surfaceActive={isShown}
        disabled={!isReady}
        disabledReason={isReady ? undefined : copy.calibrationHint}
        label={getDozCopy(snapshot.locale).projectionV1.operatorShell.controlChannelBar.lowGlareMode}
        onActiveChange={(active) =>
          void options.runOutputAction(
            () => options.bridge.applyOperatorAction({ type: "set_low_glare_mode", active }),
            "set_low_glare_mode",
          )
        }
      />
      <ShortcutSettingsControl
        active={isShown}
        copy={copy}
        locked={isLive}
        shortcutBindings={options.getShortcutBindings()}
        onSaveShortcutBindings={options.saveShortcutBindings}
      />
    </>
  );
}

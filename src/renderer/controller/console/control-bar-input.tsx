/*
 * Turns one console moment and the finished control states into the model and handlers of the
 * control bar. In a live show, stepping and blackout go to the bridge as operator actions;
 * otherwise they change the preview through the options. The skip, name and previous-line settings
 * go to the bridge in both cases. The handlers don't look at the control states again, so the bar
 * relies on the model to disable its buttons.
 */
import type { OperatorControlBarModel } from "@lanternquill/shared-ui/operator-console/console-records";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { QlabFollowPanel } from "../qlab/qlab-follow-panel";
import type { ConsoleMoment, PanelInput } from "./console-moment";
import { ConsoleUtilities } from "./console-utilities";
import type { ConsoleControlStates } from "./control-states";
import { CueJumpResults } from "./cues/cue-jump-results";
import type { Timeline } from "./cues/use-timeline";

/** Buttons that step through the cues, and the options beside them. */
export function controlBarInput(moment: ConsoleMoment, states: ConsoleControlStates): PanelInput<"controls"> {
  const { snapshot, options, isLive, currentIndex, isBlackout, timeline, jump } = moment;
  const { locale, localStatus, phoneControl, projection } = snapshot;
  const { operatorOptions } = projection;
  const { bridge, runOutputAction, runPhoneAction } = options;
  // The action's type is also the operation name, so a live step forward runs as "next".
  const run = (action: DodazezevOperatorAction) =>
    runOutputAction(() => bridge.applyOperatorAction(action), action.type);
  const step = async (direction: 1 | -1) => {
    // A live step sends only the direction. A preview step starts from the shown index, such as 4
    // and -1 for going back from the fifth cue, and does nothing while there is no current cue.
    if (isLive) await run({ type: direction === 1 ? "next" : "previous" });
    else if (currentIndex !== null) await options.stepPreviewSequence(currentIndex, direction);
  };
  const isResyncDue = phoneControl.resyncStatus === "needed" || phoneControl.resyncStatus === "failed";
  return {
    model: {
      control: { operatorSettings: { qlabControlEnabled: moment.isQlabConfigured } },
      copy: getDozCopy(locale).projectionV1.operatorShell.controlChannelBar,
      currentSequence: currentSequence(timeline, currentIndex),
      jumpResults: <CueJumpResults jump={jump} locale={locale} />,
      jumped: jump.jumped,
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
        if (isLive) await run({ type: "toggle_blackout" });
        else options.togglePreviewBlackout();
      },
      setSkipStage: (active) => void run({ type: "set_skip_stage_directions", active }),
      // This and the next toggle send the opposite of the value in this moment's snapshot, so they
      // must be built again from a newer snapshot before another click can switch back.
      onToggleHideCharacterNames: () =>
        run({ type: "set_hide_character_names", active: !operatorOptions.hideCharacterNames }),
      onToggleShowPreviousLine: () =>
        run({ type: "set_show_previous_line", active: !operatorOptions.showPreviousLine }),
      onResyncLocalProjectionToCloud: () => runPhoneAction(() => bridge.resyncPhoneControl(), "resync"),
      setQlabControlActive: moment.setQlabControlActive,
      // Phones count as in sync only when connected with a resync status of exactly "none", so a
      // status that isn't reported as behind can still be out of sync here. The blackout comes
      // from the projection, not from the moment's own flag.
      renderQlabControl: () => (
        <QlabFollowPanel
          bridge={bridge}
          snapshot={moment.qlab}
          locale={locale}
          onPrepareQlab={() => options.selectSurface("qlab")}
          show={{
            live: isLive,
            blackout: projection.blackoutActive,
            phonesInSync: phoneControl.status === "connected" && phoneControl.resyncStatus === "none",
          }}
        />
      ),
    },
  };
}

/**
 * Prefers the number that the timeline entry carries and falls back to the one-based position, so
 * index 56 without an entry gives "57". The comparison with null matters because index 0 is a real
 * cue.
 */
function currentSequence({ current }: Timeline, currentIndex: number | null): string {
  if (currentIndex === null) return "—";
  return current?.seq ?? String(currentIndex + 1);
}

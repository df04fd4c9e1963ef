/*
 * Turns the console's current state into the input of the shared header: texts and flags in
 * `model`, the Go Live switch in `actions`. It holds no state of its own, so what the header shows
 * follows from the `moment` and `states` passed in. Ending the show and the intermission buttons
 * share one runner, while starting the show goes through `onGoLive`.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { PartBoundary } from "@lanternquill/shared-ui/operator-console/part-boundary";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import type { ConsoleMoment, PanelInput } from "./console-moment";
import type { ConsoleControlStates } from "./control-states";
import { NativeOperatorActions } from "./native-operator-actions";
import { NativeOperatorNavigation } from "./native-operator-navigation";
import { PhoneStatusChip } from "./phones/phone-status-chip";

/** Header of the console, with the buttons that enter, start and end the show. */
export function headerInput(moment: ConsoleMoment, states: ConsoleControlStates): PanelInput<"header"> {
  const { snapshot, options, isLive, previewIndex, selectedSurface, isStartWaiting } = moment;
  const { locale, phoneControl, cloudEnd } = snapshot;
  // Between two attempts to connect the phones, keep showing that the start is still waiting for them.
  const status = isStartWaiting ? "connecting" : phoneControl.status;
  // `type` serves twice: as the action sent over the bridge and as the name under which
  // `runLiveAction` runs it.
  const runLive = (type: "end_show" | `${"start" | "extend" | "end"}_intermission`) =>
    options.runLiveAction(() => options.bridge.applyOperatorAction({ type }), type);
  return {
    model: {
      copy: getDozCopy(locale).projectionV1.operatorShell.header,
      dozVersion: snapshot.appVersion,
      identityLabel: "DOZ",
      identityDetail: <ShowName moment={moment} />,
      navigationActions: <NativeOperatorNavigation locale={locale} options={options} />,
      supplementalActions: (
        <NativeOperatorActions
          snapshot={snapshot}
          options={options}
          phonePanel={moment.phonePanel}
          surfaceActive={selectedSurface === "console"}
        />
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
        // The same control ends a live show and starts one that isn't live. `??` turns only null
        // into undefined, so a preview at index 0 starts the show at its first cue, and no preview
        // leaves the choice of cue to `onGoLive`.
        if (isLive) void runLive("end_show");
        else options.onGoLive(previewIndex ?? undefined);
      },
    },
  };
}

function ShowName({ moment: { snapshot, phonePanel } }: { readonly moment: ConsoleMoment }) {
  const copy = dodazezevCopy(snapshot.locale);
  // Tells two cases apart: an open package without a name is shown as untitled, and no package at
  // all has a text of its own.
  const name = snapshot.package ? (snapshot.package.showName ?? copy.untitledShow) : copy.noPackage;
  // `bdi` isolates the direction of the name, so a right-to-left title doesn't reorder what stands
  // beside it.
  return (
    <span className="show-identity">
      <bdi title={name}>{name}</bdi>
      <PartBoundary>
        <PhoneStatusChip snapshot={snapshot} panel={phonePanel} />
      </PartBoundary>
    </span>
  );
}

/*
 * Assembles the input of the preview panel from the console's current moment and the control
 * states. Settings and actions come from the preview hook's result, pictures and states from
 * `previewContent`, and the remaining flags and texts from the snapshot and the shared copy.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import type { ConsoleMoment, PanelInput } from "../console-moment";
import type { ConsoleControlStates } from "../control-states";
import { previewContent } from "./preview-content";

/** Previews of the outputs and the phones. */
export function previewInput(moment: ConsoleMoment, states: ConsoleControlStates): PanelInput<"preview"> {
  // `currentIndex` may be missing, in which case the panel receives index 0. Without an active
  // package it receives an empty list of languages.
  const { snapshot, isLive, currentIndex, isBlackout, preview } = moment;
  const { locale, localStatus, package: activePackage } = snapshot;
  const { operatorShell } = getDozCopy(locale).projectionV1;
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

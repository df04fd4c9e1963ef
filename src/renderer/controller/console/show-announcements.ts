import { presentProjectionOperatorIntermission } from "@lanternquill/projection-core/operator/intermission";
import { useAnnouncedChange, useAnnouncement } from "@lanternquill/shared-ui/announcements/use-announcement";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { useMemo } from "react";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";
import { presentPhoneDelivery } from "./phones/phone-delivery";

type ShowAnnouncementsProps = { readonly snapshot: DodazezevSnapshot; readonly isConsoleShown: boolean };

/**
 * Announces to a screen reader what others see at a glance on the console: the start and end of the show and of an
 * intermission, the end of a blackout, new corrections, and whether the phones follow or another operator has taken them
 * over. The control bar announces the blackout itself.
 */
export function ShowAnnouncements({ snapshot, isConsoleShown }: ShowAnnouncementsProps): null {
  const { locale, phase, projection, phoneControl, cloudPackages } = snapshot;
  const { checkLive, checkBlackoutOff } = qlabPageCopy(locale);
  const { operatorShell, subtitleUpdates } = getDozCopy(locale).projectionV1;
  const isLive = phase === "live";
  const until = isLive ? phoneControl.intermissionUntil : null;
  // The remaining time at this moment. It is only announced when the end of the intermission has moved.
  const countdown = useMemo(
    () => presentProjectionOperatorIntermission({ showLive: true, until, now: Date.now() }).countdown,
    [until],
  );
  let state = operatorShell.previewPanel.audienceHiddenPrompt;
  if (until !== null) state = `${operatorShell.header.intermission.title} ${countdown}`;
  else if (isLive) state = checkLive;
  const hasCorrection = cloudPackages.operatorUpdate?.pending || cloudPackages.contentUpdate;

  useAnnouncement(isConsoleShown ? state : "");
  useAnnouncedChange(isLive && projection.blackoutActive ? "" : checkBlackoutOff);
  useAnnouncedChange(presentPhoneDelivery(snapshot).statusText);
  useAnnouncement(isConsoleShown && hasCorrection ? subtitleUpdates.title : "");
  return null;
}

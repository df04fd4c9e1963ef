import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";

/**
 * Announces to a screen reader what others see at a glance: the start and end of the show, the end of a blackout, and
 * new corrections. Each line is read out when it appears or changes. The control bar announces the blackout itself.
 */
export function ShowAnnouncements({ snapshot }: { readonly snapshot: DodazezevSnapshot }) {
  const { locale, phase, projection, cloudPackages } = snapshot;
  const { checkLive, checkBlackoutOff } = qlabPageCopy(locale);
  const { operatorShell, subtitleUpdates } = getDozCopy(locale).projectionV1;
  const isLive = phase === "live";
  const hasCorrection = cloudPackages.operatorUpdate?.pending || cloudPackages.contentUpdate;
  return (
    <div className="lnq-operator-spoken" aria-live="polite">
      <p>{isLive ? checkLive : operatorShell.previewPanel.audienceHiddenPrompt}</p>
      {isLive && !projection.blackoutActive && <p>{checkBlackoutOff}</p>}
      {hasCorrection && <p>{subtitleUpdates.title}</p>}
    </div>
  );
}

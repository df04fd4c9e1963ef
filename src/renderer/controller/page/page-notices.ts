import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { formatExpiry } from "./format-expiry";
import { isClockSetBack, packageRefusalMessage } from "./package-refusal";
import { setLine } from "./page-elements";

/**
 * Warnings that appear on every surface: the show package is refused, or the end of the last show is unconfirmed. The
 * second one is hidden in a live show, since its "Try again" would end that show.
 */
export function renderPageNotices(snapshot: DodazezevSnapshot): void {
  const { locale, phase, cloudEnd, package: activePackage, showReadiness } = snapshot;
  const copy = dodazezevCopy(locale);

  const isRefused = activePackage && phase !== "live" && !showReadiness.checks.packageValidated;
  const expiry =
    isRefused && !isClockSetBack(snapshot) ? ` (${formatExpiry(activePackage.notAfter, locale)})` : "";
  setLine("package-window-warning", isRefused ? packageRefusalMessage(snapshot) + expiry : null);

  let endWarning: string | null = null;
  if (cloudEnd.unconfirmed) endWarning = copy.endShowRecoveryWarning;
  else if (cloudEnd.localRecoveryFailed) endWarning = copy.endShowLocalRecoveryWarning;
  const isLive = phase === "live";
  setLine("cloud-end-warning", isLive ? null : endWarning);
  const mayRetry = cloudEnd.retryAvailable && !isLive;
  setLine("retry-end-show", mayRetry ? `${copy.tryAgain} · ${copy.endShow}` : null);
}

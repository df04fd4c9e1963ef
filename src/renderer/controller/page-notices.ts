import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import { packageAdmissionMessage } from "../../common/texts/failure-messages";
import { formatExpiry } from "./format-expiry";
import { setLine } from "./page-elements";

/** What the operator has to know on every surface: a copy that has run out, and a show whose end is not confirmed. */
export function renderPageNotices(snapshot: DodazezevSnapshot): void {
  const { locale, phase, cloudEnd, package: activePackage, showReadiness } = snapshot;
  const copy = dodazezevCopy(locale);

  const hasExpired = activePackage && phase !== "live" && !showReadiness.checks.packageValidated;
  setLine(
    "package-window-warning",
    hasExpired
      ? `${packageAdmissionMessage(locale)} (${formatExpiry(activePackage.notAfter, locale)})`
      : null,
  );

  let endWarning: string | null = null;
  if (cloudEnd.unconfirmed) endWarning = copy.endShowRecoveryWarning;
  else if (cloudEnd.localRecoveryFailed) endWarning = copy.endShowLocalRecoveryWarning;
  setLine("cloud-end-warning", endWarning);
  setLine("retry-end-show", cloudEnd.retryAvailable ? `${copy.tryAgain} · ${copy.endShow}` : null);
}

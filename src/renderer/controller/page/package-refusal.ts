import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { packageAdmissionMessage } from "../../../common/texts/failure-messages";

/** Whether the open show is refused before its expiry. The only reason for that is a clock that was set back. */
export function isClockSetBack({ package: activePackage, showReadiness }: DodazezevSnapshot): boolean {
  const isRefused = activePackage !== null && !showReadiness.checks.packageValidated;
  return isRefused && Date.parse(activePackage.notAfter) > Date.now();
}

/** Message for an open show that is refused because it has expired, or because the clock was set back. */
export function packageRefusalMessage(snapshot: DodazezevSnapshot): string {
  const { locale } = snapshot;
  return isClockSetBack(snapshot)
    ? dodazezevCopy(locale).localCacheWrongDate
    : packageAdmissionMessage(locale);
}

import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { packageAdmissionMessage } from "../../../common/texts/failure-messages";

/** Whether the open show is only refused because the computer's clock was set back: its expiry is still to come. */
export function isClockSetBack({ package: activePackage, showReadiness }: DodazezevSnapshot): boolean {
  const isRefused = activePackage !== null && !showReadiness.checks.packageValidated;
  return isRefused && Date.parse(activePackage.notAfter) > Date.now();
}

/** Explains why the open show is refused. */
export function packageRefusalMessage(snapshot: DodazezevSnapshot): string {
  const { locale } = snapshot;
  return isClockSetBack(snapshot)
    ? dodazezevCopy(locale).localCacheWrongDate
    : packageAdmissionMessage(locale);
}

import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import { byId, setText } from "./page-elements";

/** The lines on which the page shows what went wrong, each kind of request on its own. */
export type FailureLineId = "action-error" | "cloud-action-error" | "live-control-error" | "phone-error";

/** Empties a line that holds such a support code. */
export function clearFailure(line: FailureLineId, code: RegExp): void {
  if (code.test(byId(line).textContent)) setText(line, "");
}

/** Takes back the refusal of a cue that was left to QLab. It has no support code. */
export function clearQlabRefusal(locale: string): void {
  const { qlabConsoleLocked } = dodazezevCopy(locale);
  if (byId("action-error").textContent === qlabConsoleLocked) setText("action-error", "");
}

/**
 * Takes back the failures that a change between two snapshots proves to be over. A failure that the newer one
 * merely does not contradict stays: the operator may not have read it yet.
 */
export function clearOutdatedFailures(previous: DodazezevSnapshot | null, next: DodazezevSnapshot): void {
  const becomes = (isTrue: (snapshot: DodazezevSnapshot) => boolean) =>
    isTrue(next) && !(previous && isTrue(previous));

  if (becomes(({ cloudStatus }) => cloudStatus === "connected")) setText("cloud-action-error", "");
  if (becomes(arePhonesConnected)) setText("phone-error", "");
  // Such a line calls the phones offline.
  if (arePhonesInStep(next)) {
    for (const line of ["live-control-error", "action-error", "phone-error"] as const) {
      clearFailure(line, /_CONTROL_UNAVAILABLE$/);
    }
  }
  if (becomes(isEndShowSettled)) {
    for (const line of ["live-control-error", "action-error"] as const) {
      clearFailure(line, /DODAZEZEV_END_(?:SHOW|LOCAL)_/);
    }
  }
}

function arePhonesConnected({ phoneControl }: DodazezevSnapshot): boolean {
  return phoneControl.status === "connected";
}

function arePhonesInStep(snapshot: DodazezevSnapshot): boolean {
  return arePhonesConnected(snapshot) && snapshot.phoneControl.resyncStatus === "none";
}

function isEndShowSettled(snapshot: DodazezevSnapshot): boolean {
  const { cloudEnd, phase } = snapshot;
  const isOpen = cloudEnd.unconfirmed || cloudEnd.localRecoveryFailed;
  return !isOpen && (phase === "live" || arePhonesConnected(snapshot));
}

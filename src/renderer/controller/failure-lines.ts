import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import { byId, setText } from "./page-elements";

/** Elements that show failures. Each kind of request has its own. */
export type FailureLineId = "action-error" | "cloud-action-error" | "live-control-error" | "phone-error";

/** Clears the failure if its support code matches. */
export function clearFailure(line: FailureLineId, code: RegExp): void {
  if (code.test(byId(line).textContent)) setText(line, "");
}

/** Clears the message that QLab controls the cues. It has no support code to match. */
export function clearQlabRefusal(locale: string): void {
  const { qlabConsoleLocked } = dodazezevCopy(locale);
  if (byId("action-error").textContent === qlabConsoleLocked) setText("action-error", "");
}

/**
 * Clears the failures that are over, as a change between the two snapshots proves. All others stay, because the
 * operator may not have read them yet.
 */
export function clearOutdatedFailures(previous: DodazezevSnapshot | null, next: DodazezevSnapshot): void {
  const becomes = (isTrue: (snapshot: DodazezevSnapshot) => boolean) =>
    isTrue(next) && !(previous && isTrue(previous));

  if (becomes(({ cloudStatus }) => cloudStatus === "connected")) setText("cloud-action-error", "");
  if (becomes(arePhonesConnected)) setText("phone-error", "");
  // These messages say that the phones are offline. After the show, they have been disconnected on purpose.
  if (arePhonesInStep(next) || becomes(arePhonesReleased)) {
    for (const line of ["live-control-error", "action-error", "phone-error"] as const) {
      clearFailure(line, /_CONTROL_UNAVAILABLE$/);
    }
  }
  if (becomes(({ localStatus }) => localStatus === "ready")) {
    for (const line of ["live-control-error", "action-error"] as const) clearFailure(line, /_NOT_READY$/);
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

function arePhonesReleased({ phase, phoneControl }: DodazezevSnapshot): boolean {
  return phase !== "live" && phoneControl.status === "disconnected";
}

function arePhonesInStep(snapshot: DodazezevSnapshot): boolean {
  return arePhonesConnected(snapshot) && snapshot.phoneControl.resyncStatus === "none";
}

function isEndShowSettled(snapshot: DodazezevSnapshot): boolean {
  const { cloudEnd, phase } = snapshot;
  const isOpen = cloudEnd.unconfirmed || cloudEnd.localRecoveryFailed;
  return !isOpen && (phase === "live" || arePhonesConnected(snapshot));
}

import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { presentDodazezevActionFailureWithCode, supportCode } from "../../../common/texts/action-failures";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { setText } from "./page-elements";

/** An alert on the page that shows the latest failure of one kind of request. */
export class FailureLine {
  readonly #elementId: string;
  /** Support code of the shown failure. It decides later whether the failure is over. */
  #shownCode: string | null = null;

  constructor(elementId: string) {
    this.#elementId = elementId;
  }

  /** The code is not added to the text, because some messages are shown without it. */
  show(text: string, code: string | null): void {
    this.#shownCode = code;
    setText(this.#elementId, text);
  }

  showResult(result: DodazezevActionResult, operation: string, locale: string): void {
    const text = presentDodazezevActionFailureWithCode(result, dodazezevCopy(locale), operation);
    this.show(text, supportCode(result, operation));
  }

  clear(): void {
    this.show("", null);
  }

  /** Clears the failure if its support code matches. */
  clearMatching(code: RegExp): void {
    if (this.#shownCode !== null && code.test(this.#shownCode)) this.clear();
  }
}

/** The page's alerts for failed requests. */
export class FailureLines {
  /** For requests about outputs, cues and settings. */
  readonly action = new FailureLine("action-error");
  /** For requests about the account and its shows. */
  readonly cloud = new FailureLine("cloud-action-error");
  /** For the console's live controls. */
  readonly live = new FailureLine("live-control-error");
  readonly phone = new FailureLine("phone-error");

  /** Clears the message that QLab controls the cues. */
  clearQlabRefusal(): void {
    this.action.clearMatching(/^DODAZEZEV_QLAB_FOLLOWING$/);
  }

  /**
   * Clears the failures that are over, as a change between the two snapshots proves. All others stay, because the
   * operator may not have read them yet.
   */
  clearOutdated(previous: DodazezevSnapshot | null, next: DodazezevSnapshot): void {
    const { action, cloud, live, phone } = this;
    const becomes = (isTrue: (snapshot: DodazezevSnapshot) => boolean) =>
      isTrue(next) && !(previous && isTrue(previous));

    if (becomes(({ cloudStatus }) => cloudStatus === "connected")) cloud.clear();
    if (becomes(arePhonesConnected)) phone.clear();
    // These messages say that the phones are offline. After the show, they have been disconnected on purpose.
    if (arePhonesInStep(next) || becomes(arePhonesReleased)) {
      for (const line of [live, action, phone]) line.clearMatching(/_CONTROL_UNAVAILABLE$/);
    }
    if (becomes(({ localStatus }) => localStatus === "ready")) {
      for (const line of [live, action]) line.clearMatching(/_NOT_READY$/);
    }
    if (becomes(isEndShowSettled)) {
      for (const line of [live, action]) line.clearMatching(/^DODAZEZEV_END_(?:SHOW|LOCAL)_/);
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

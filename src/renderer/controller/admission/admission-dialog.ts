import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { MAX_PASSWORD_LENGTH } from "../../../common/contract/requests/phone-requests";
import {
  presentDodazezevActionFailureWithCode,
  presentDozUnlockFailure,
  supportCode,
} from "../../../common/texts/action-failures";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { goLiveAdmissionCopy } from "../../../common/texts/phone-control-copy";
import { packageRefusalMessage } from "../page/package-refusal";
import type { Surface } from "../page/surfaces";

/**
 * What the dialog shows: the password field (before entering or before Go Live), the wait for the phones, or the offer
 * to start without them.
 */
export type AdmissionViewKind = "unlock" | "password" | "waiting" | "local";

export type AdmissionView = {
  /** Returns the typed password and empties the field. */
  readonly password: () => string;
  readonly show: (
    kind: AdmissionViewKind,
    snapshot: DodazezevSnapshot,
    isPending: boolean,
    error: string,
  ) => void;
  readonly close: () => void;
};

export type AdmissionDialogOptions = {
  readonly bridge: Pick<
    ControllerBridge,
    "applyOperatorAction" | "cancelUnlockShow" | "getSnapshot" | "unlockShow"
  >;
  readonly snapshot: () => DodazezevSnapshot | null;
  readonly inConsole: () => boolean;
  readonly render: (snapshot: DodazezevSnapshot) => void;
  /** Opens the surface for which the operator has given the password. */
  readonly enter: (surface: Surface, snapshot: DodazezevSnapshot) => void;
  /** Shows why the dialog can't open. */
  readonly reportRefusal: (message: string) => void;
  readonly view: AdmissionView;
  readonly waitMs?: number;
};

/** The operator's current request. It ends if another revision of the show is opened or the account changes. */
type Admission = {
  readonly goal: { readonly goLive: false; readonly surface: Surface } | { readonly goLive: true };
  readonly showKey: string;
  /** Null until the account has signed in. */
  account: string | null;
  /** Index of the cue at which the show goes live. */
  sequence: number | undefined;
  step: AdmissionStep;
  isDialogOpen: boolean;
};

type AdmissionStep =
  /** Waiting for the operator's input. */
  | "asking"
  /** The password is being checked. */
  | "unlocking"
  /** The show goes live by itself as soon as the phones are connected. */
  | "waiting"
  /** The phones didn't connect in time, and the attempt is being cancelled. */
  | "giving_up"
  /** The show may be going live right now, so nothing can be cancelled. */
  | "starting";

/** A wait that lasts longer than this offers the start without phones. */
const SILENT_WAIT_MS = 2500;
const AUDIENCE_SERVICE_WAIT_MS = 15_000;

/** Lets the operator into a show, and leads through its start when the audience's phones cannot follow at once. */
export class DozAdmissionDialog {
  readonly #options: AdmissionDialogOptions;
  #admission: Admission | null = null;
  /** Until the main process has cancelled the last admission. */
  #cancellation: Promise<unknown> | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isRefusalShown = false;

  constructor(options: AdmissionDialogOptions) {
    this.#options = options;
  }

  get isStarting(): boolean {
    return this.#admission?.step === "starting";
  }

  get isWaiting(): boolean {
    return this.#admission?.step === "waiting";
  }

  /** True from the operator's request until it has ended and, if it was cancelled, the main process has undone it. */
  get isActive(): boolean {
    return this.#admission !== null || this.#cancellation !== null;
  }

  requestUnlock(surface: Surface, force = false): void {
    const snapshot = this.#options.snapshot();
    if (!snapshot || this.isActive) return;
    if (!force && (snapshot.phase === "live" || snapshot.dozAccess !== "locked")) return;
    if (!snapshot.showReadiness.checks.packageValidated || snapshot.localStatus !== "ready") {
      this.#options.reportRefusal(packageRefusalMessage(snapshot));
    } else {
      this.#admission = newAdmission(snapshot, { goLive: false, surface });
      this.#show("unlock");
    }
  }

  async requestGoLive(sequence?: number): Promise<void> {
    const snapshot = this.#options.snapshot();
    if (this.isActive) return;
    if (!snapshot?.package || snapshot.phase === "live" || snapshot.localStatus !== "ready") return;
    const admission = newAdmission(snapshot, { goLive: true }, sequence);
    this.#admission = admission;
    await this.#start(admission);
  }

  /** The operator has moved to another cue. A start that still waits for the phones will begin there. */
  startAt(sequence: number): void {
    if (this.#admission?.goal.goLive) this.#admission.sequence = sequence;
  }

  /** Must be called with every snapshot. */
  sync(snapshot: DodazezevSnapshot): void {
    this.#showLateRefusal(snapshot);
    const admission = this.#admission;
    if (!admission) return;
    const isLive = snapshot.phase === "live";
    const isOutdated = !isStillFor(admission, snapshot) || snapshot.localStatus !== "ready";
    admission.account ??= snapshot.cloudAccountEmail;
    if (isOutdated || (admission.goal.goLive && (isLive || !this.#options.inConsole()))) {
      if (isLive) this.#close();
      else this.#abandon();
    } else if (admission.step === "waiting") {
      if (arePhonesReady(snapshot)) void this.#start(admission);
      else if (snapshot.phoneControl.status === "replaced") this.#askToTakeOver(admission);
    }
  }

  /** If the cloud refuses the password after the operator has entered the show, the show is locked again. */
  #showLateRefusal(snapshot: DodazezevSnapshot): void {
    const { dozRefusal, locale } = snapshot;
    const step = this.#admission?.step;
    if (!dozRefusal) this.#isRefusalShown = false;
    if (!dozRefusal || this.#isRefusalShown || step === "starting" || step === "giving_up") return;
    this.#isRefusalShown = true;
    // The answer to the operator's request contains the refusal, too.
    if (step === "unlocking") return;
    clearTimeout(this.#timer);
    const admission = this.#admission ?? newAdmission(snapshot, { goLive: false, surface: "console" });
    admission.step = "asking";
    this.#admission = admission;
    this.#show(admission.goal.goLive ? "password" : "unlock", unlockFailure(dozRefusal, locale));
  }

  async submit(): Promise<void> {
    const { bridge, view } = this.#options;
    const admission = this.#admission;
    const shown = this.#options.snapshot();
    if (!shown || admission?.step !== "asking") return;
    const { goal } = admission;
    const kind = goal.goLive ? "password" : "unlock";
    const copy = dodazezevCopy(shown.locale);
    const password = view.password();
    if (password === "" || password.length > MAX_PASSWORD_LENGTH) {
      return this.#show(kind, copy.dozPasswordRequired);
    }

    admission.step = "unlocking";
    this.#show(kind);
    const refuse = (error: string) => {
      admission.step = "asking";
      this.#show(kind, error);
    };
    const result = await bridge.unlockShow(password).catch(() => null);
    if (this.#admission !== admission) return;
    if (!result) return refuse(`${copy.dozUnlockUnavailable} · DODAZEZEV_DOZ_UNLOCK_IPC_FAILED`);
    if (!result.ok) return refuse(unlockFailure(result, shown.locale));

    const snapshot = await bridge.getSnapshot().catch(() => null);
    if (this.#admission !== admission) return;
    if (!snapshot) return refuse(`${copy.dozUnlockUnavailable} · DODAZEZEV_DOZ_SNAPSHOT_IPC_FAILED`);
    this.#options.render(snapshot);
    if (this.#admission !== admission) return;
    if (snapshot.dozAccess === "locked") return refuse(copy.dozUnlockUnavailable);

    admission.step = "asking";
    if (!goal.goLive) {
      this.#close();
      this.#options.enter(goal.surface, snapshot);
    } else if (arePhonesReady(snapshot)) await this.#start(admission);
    else if (snapshot.phoneControl.status === "connecting") this.#wait(admission);
    else this.#show("local", goLiveAdmissionCopy(snapshot.locale).notReady);
  }

  /** Starts the show on this computer's outputs only, without the phones. */
  async startLocal(): Promise<void> {
    const admission = this.#admission;
    if (!admission?.goal.goLive || this.#options.snapshot()?.dozAccess === "locked") return;
    if (admission.step === "asking" || admission.step === "waiting") await this.#start(admission, "local");
  }

  cancel(): void {
    if (this.isStarting) return;
    this.#abandon();
    this.#renderPage();
  }

  async #start(admission: Admission, audience?: "local"): Promise<void> {
    const { bridge, snapshot, inConsole } = this.#options;
    const shown = snapshot();
    if (!shown?.package) return;
    if (!isStillFor(admission, shown) || !inConsole()) return this.cancel();

    clearTimeout(this.#timer);
    admission.step = "starting";
    if (admission.isDialogOpen || audience) this.#show("waiting");
    // The phones may still be ending the last show.
    else this.#timer = setTimeout(() => this.#show("waiting"), SILENT_WAIT_MS);
    const { sequence } = admission;
    const result = await bridge
      .applyOperatorAction({
        type: "go_live",
        packageId: shown.package.packageId,
        ...(sequence === undefined ? {} : { sequence }),
        ...(audience && { audience }),
      })
      .catch(() => null);
    if (this.#admission !== admission) return;
    clearTimeout(this.#timer);
    if (result?.ok) return this.#close();

    admission.step = "asking";
    this.#followRefusal(admission, result, shown.locale);
    // The phones may have connected before the refusal arrived. Otherwise the page shows that the start is waiting.
    this.#renderPage();
  }

  #followRefusal(admission: Admission, result: DodazezevActionResult | null, locale: string): void {
    const code = result?.diagnosticCode;
    if (!result) this.#show("password", goLiveAdmissionCopy(locale).notReady);
    else if (code === "DODAZEZEV_GO_LIVE_CONNECTING") this.#wait(admission);
    else if (code === "DODAZEZEV_GO_LIVE_OFFLINE") this.#show("local");
    else if (code === "DODAZEZEV_GO_LIVE_PASSWORD" || result.code === "doz_unlock_failed") {
      this.#show("password");
    } else {
      this.#show("password", presentDodazezevActionFailureWithCode(result, dodazezevCopy(locale), "go_live"));
    }
  }

  /** Gives the phones some time to connect. `sync` ends the wait as soon as they have. */
  #wait(admission: Admission): void {
    const { waitMs = AUDIENCE_SERVICE_WAIT_MS } = this.#options;
    admission.step = "waiting";
    if (admission.isDialogOpen) this.#show("waiting");
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.#show("waiting");
      this.#timer = setTimeout(() => void this.#giveUp(admission), waitMs - SILENT_WAIT_MS);
    }, SILENT_WAIT_MS);
  }

  /** Another station controls the phones. Only the password can take them back, so waiting is pointless. */
  #askToTakeOver(admission: Admission): void {
    clearTimeout(this.#timer);
    admission.step = "asking";
    this.#show("password");
  }

  async #giveUp(admission: Admission): Promise<void> {
    admission.step = "giving_up";
    this.#show("waiting");
    await this.#cancelInMainProcess();
    if (this.#admission !== admission) return;
    admission.step = "asking";
    this.#show("password", goLiveAdmissionCopy(this.#options.snapshot()?.locale ?? "en").notReady);
    this.#renderPage();
  }

  #renderPage(): void {
    const snapshot = this.#options.snapshot();
    if (snapshot) this.#options.render(snapshot);
  }

  #show(kind: AdmissionViewKind, error = ""): void {
    const snapshot = this.#options.snapshot();
    const admission = this.#admission;
    if (!snapshot || !admission) return;
    admission.isDialogOpen = true;
    const isPending = admission.step !== "asking" && admission.step !== "waiting";
    this.#options.view.show(kind, snapshot, isPending, error);
  }

  #abandon(): void {
    const admission = this.#admission;
    this.#close();
    if (admission?.goal.goLive || admission?.step === "unlocking") void this.#cancelInMainProcess();
  }

  /** Makes the main process forget the password and disconnect the phones. No admission begins before that is done. */
  async #cancelInMainProcess(): Promise<void> {
    const cancellation = this.#options.bridge.cancelUnlockShow().catch(() => undefined);
    this.#cancellation = cancellation;
    await cancellation;
    if (this.#cancellation === cancellation) this.#cancellation = null;
  }

  #close(): void {
    this.#admission = null;
    clearTimeout(this.#timer);
    this.#options.view.close();
  }
}

function newAdmission(snapshot: DodazezevSnapshot, goal: Admission["goal"], sequence?: number): Admission {
  return {
    goal,
    showKey: showKeyOf(snapshot),
    account: snapshot.cloudAccountEmail,
    sequence,
    step: "asking",
    isDialogOpen: false,
  };
}

function showKeyOf({ package: activePackage }: DodazezevSnapshot): string {
  return `${activePackage?.packageId} ${activePackage?.revisionId}`;
}

/**
 * Whether the request still fits the open show and account. An account that is still signing in or has just expired
 * doesn't count as another one.
 */
function isStillFor({ showKey, account }: Admission, snapshot: DodazezevSnapshot): boolean {
  const { cloudAccountEmail } = snapshot;
  const isOtherAccount = account !== null && cloudAccountEmail !== null && account !== cloudAccountEmail;
  return showKey === showKeyOf(snapshot) && !isOtherAccount;
}

function arePhonesReady({ phoneControl }: DodazezevSnapshot): boolean {
  return phoneControl.status === "connected" && !phoneControl.requiresUnlock;
}

function unlockFailure(result: DodazezevActionResult, locale: string): string {
  return `${presentDozUnlockFailure(result, locale)} · ${supportCode(result, "doz")}`;
}

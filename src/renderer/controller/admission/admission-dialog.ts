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
import { packageAdmissionMessage } from "../../../common/texts/failure-messages";
import { goLiveAdmissionCopy } from "../../../common/texts/phone-control-copy";
import type { Surface } from "../surfaces";

/** Asking for the show's password, the same before Go Live, waiting for the phones, or starting without them. */
export type AdmissionViewKind = "unlock" | "password" | "waiting" | "local";

export type AdmissionView = {
  /** Gives the typed password and forgets it. */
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
  /** Shows a surface that the operator has just been let into. */
  readonly enter: (surface: Surface, snapshot: DodazezevSnapshot) => void;
  readonly failure: (message: string) => void;
  readonly view: AdmissionView;
  readonly waitMs?: number;
};

/** What the operator wants the admission for. It holds for one revision of one show, and for one account. */
type AdmissionIntent =
  | { readonly key: string; readonly goLive: false; readonly surface: Surface }
  | { readonly key: string; readonly goLive: true; readonly sequence: number | undefined };

const AUDIENCE_SERVICE_WAIT_MS = 15_000;

/** Lets the operator into a show, and leads through its start when the audience's phones cannot follow at once. */
export class DozAdmissionDialog {
  readonly #options: AdmissionDialogOptions;
  #intent: AdmissionIntent | null = null;
  /** Raised when an intent ends. An answer to a request from before is dropped. */
  #generation = 0;
  #isBusy = false;
  #isWaiting = false;
  /** The show may be going live right now: nothing may be cancelled. */
  #isCommitting = false;
  #isVisible = false;
  #cleanup: Promise<unknown> | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: AdmissionDialogOptions) {
    this.#options = options;
  }

  /** The show has been asked to go live, and has not answered. */
  get isStarting(): boolean {
    return this.#isCommitting;
  }

  /** The show starts by itself as soon as its phones are there. */
  get isWaiting(): boolean {
    return this.#isWaiting;
  }

  requestUnlock(surface: Surface, force = false): void {
    const snapshot = this.#options.snapshot();
    if (!snapshot || this.#intent || this.#cleanup) return;
    if (!force && (snapshot.phase === "live" || snapshot.dozAccess !== "locked")) return;
    if (!snapshot.showReadiness.checks.packageValidated || snapshot.localStatus !== "ready") {
      this.#options.failure(packageAdmissionMessage(snapshot.locale));
    } else {
      this.#intent = { key: showKey(snapshot), goLive: false, surface };
      this.#show("unlock");
    }
  }

  async requestGoLive(sequence?: number): Promise<void> {
    const snapshot = this.#options.snapshot();
    if (this.#intent || this.#cleanup) return;
    if (!snapshot?.package || snapshot.phase === "live" || snapshot.localStatus !== "ready") return;
    this.#intent = { key: showKey(snapshot), goLive: true, sequence };
    await this.#attemptStart();
  }

  /** The operator has turned to another cue. A start that still waits for the phones begins there. */
  startAt(sequence: number): void {
    if (this.#intent?.goLive) this.#intent = { ...this.#intent, sequence };
  }

  /** Follows every snapshot: the intent ends with the show that it was for. */
  sync(snapshot: DodazezevSnapshot): void {
    const intent = this.#intent;
    if (!intent) return;
    const isLive = snapshot.phase === "live";
    const isOutdated = intent.key !== showKey(snapshot) || snapshot.localStatus !== "ready";
    if (isOutdated || (intent.goLive && (isLive || !this.#options.inConsole()))) {
      if (isLive) this.#reset();
      else this.#invalidate();
    } else if (this.#isWaiting && !this.#isBusy && arePhonesReady(snapshot)) {
      this.#isWaiting = false;
      void this.#attemptStart();
    }
  }

  async submit(): Promise<void> {
    const { bridge, view } = this.#options;
    const intent = this.#intent;
    const shown = this.#options.snapshot();
    if (!intent || !shown || this.#isBusy || this.#isWaiting) return;
    const kind = intent.goLive ? "password" : "unlock";
    const copy = dodazezevCopy(shown.locale);
    const password = view.password();
    if (password === "" || password.length > MAX_PASSWORD_LENGTH) {
      return this.#show(kind, copy.dozPasswordRequired);
    }

    const generation = this.#generation;
    this.#isBusy = true;
    this.#show(kind);
    const refuse = (error: string) => {
      this.#isBusy = false;
      this.#show(kind, error);
    };
    const result = await bridge.unlockShow(password).catch(() => null);
    if (generation !== this.#generation) return;
    if (!result) return refuse(`${copy.dozUnlockUnavailable} · DODAZEZEV_DOZ_UNLOCK_IPC_FAILED`);
    if (!result.ok) return refuse(unlockFailure(result, shown.locale));

    const snapshot = await bridge.getSnapshot().catch(() => null);
    if (generation !== this.#generation) return;
    if (!snapshot) return refuse(`${copy.dozUnlockUnavailable} · DODAZEZEV_DOZ_SNAPSHOT_IPC_FAILED`);
    this.#options.render(snapshot);
    if (generation !== this.#generation) return;
    this.#isBusy = false;
    if (snapshot.dozAccess === "locked") return this.#show(kind, copy.dozUnlockUnavailable);

    if (!intent.goLive) {
      this.#reset();
      this.#options.enter(intent.surface, snapshot);
    } else if (arePhonesReady(snapshot)) await this.#attemptStart();
    else if (snapshot.phoneControl.status === "connecting") this.#wait();
    else this.#show("local", goLiveAdmissionCopy(snapshot.locale).notReady);
  }

  /** Starts on this computer's outputs alone. */
  async startLocal(): Promise<void> {
    if (!this.#intent?.goLive || this.#isBusy || this.#options.snapshot()?.dozAccess === "locked") return;
    this.#isWaiting = false;
    clearTimeout(this.#timer);
    await this.#attemptStart("local");
  }

  cancel(): void {
    if (this.#isCommitting) return;
    this.#invalidate();
    this.#renderPage();
  }

  async #attemptStart(audience?: "local"): Promise<void> {
    const { bridge, snapshot, inConsole } = this.#options;
    const intent = this.#intent;
    const shown = snapshot();
    if (!intent?.goLive || !shown?.package || this.#isBusy) return;
    if (intent.key !== showKey(shown) || !inConsole()) return this.cancel();

    const generation = this.#generation;
    this.#isBusy = true;
    this.#isCommitting = true;
    if (this.#isVisible || audience) this.#show("waiting");
    const result = await bridge
      .applyOperatorAction({
        type: "go_live",
        packageId: shown.package.packageId,
        ...(intent.sequence === undefined ? {} : { sequence: intent.sequence }),
        ...(audience && { audience }),
      })
      .catch(() => null);
    if (generation !== this.#generation) return;
    this.#isBusy = false;
    this.#isCommitting = false;
    if (result?.ok) return this.#reset();

    this.#followRefusal(result, shown.locale);
    // The phones may have connected while the answer was under way. If not, the page tells of the wait.
    this.#renderPage();
  }

  #followRefusal(result: DodazezevActionResult | null, locale: string): void {
    const code = result?.diagnosticCode;
    if (!result) this.#show("password", goLiveAdmissionCopy(locale).notReady);
    else if (code === "DODAZEZEV_GO_LIVE_CONNECTING") this.#wait();
    else if (code === "DODAZEZEV_GO_LIVE_OFFLINE") this.#show("local");
    else if (code === "DODAZEZEV_GO_LIVE_PASSWORD" || result.code === "doz_unlock_failed") {
      this.#show("password");
    } else {
      this.#show("password", presentDodazezevActionFailureWithCode(result, dodazezevCopy(locale), "go_live"));
    }
  }

  /** Gives the audience service some time. A snapshot that shows the phones connected ends the wait. */
  #wait(): void {
    this.#isWaiting = true;
    if (this.#isVisible) this.#show("waiting");
    const generation = this.#generation;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(async () => {
      if (generation !== this.#generation || !this.#isWaiting) return;
      this.#isWaiting = false;
      this.#isBusy = true;
      this.#show("waiting");
      await this.#stopNetwork();
      if (generation !== this.#generation) return;
      this.#isBusy = false;
      const locale = this.#options.snapshot()?.locale ?? "en";
      this.#show("password", goLiveAdmissionCopy(locale).notReady);
      this.#renderPage();
    }, this.#options.waitMs ?? AUDIENCE_SERVICE_WAIT_MS);
  }

  #renderPage(): void {
    const snapshot = this.#options.snapshot();
    if (snapshot) this.#options.render(snapshot);
  }

  #show(kind: AdmissionViewKind, error = ""): void {
    const snapshot = this.#options.snapshot();
    if (!snapshot || !this.#intent) return;
    this.#isVisible = true;
    this.#options.view.show(kind, snapshot, this.#isBusy, error);
  }

  #invalidate(): void {
    const mayHaveOpenWork = this.#isBusy || this.#isWaiting || (this.#intent?.goLive ?? false);
    this.#reset();
    if (mayHaveOpenWork) void this.#stopNetwork();
  }

  /** Lets the main process forget the password and leave the phones. No new intent starts before that is done. */
  async #stopNetwork(): Promise<void> {
    const cleanup = this.#options.bridge.cancelUnlockShow().catch(() => undefined);
    this.#cleanup = cleanup;
    await cleanup;
    if (this.#cleanup === cleanup) this.#cleanup = null;
  }

  #reset(): void {
    this.#generation += 1;
    this.#intent = null;
    this.#isBusy = false;
    this.#isWaiting = false;
    this.#isCommitting = false;
    this.#isVisible = false;
    clearTimeout(this.#timer);
    this.#options.view.close();
  }
}

function showKey({ package: activePackage, cloudAccountEmail }: DodazezevSnapshot): string {
  return JSON.stringify([
    activePackage?.packageId ?? null,
    activePackage?.revisionId ?? null,
    cloudAccountEmail,
  ]);
}

function arePhonesReady({ phoneControl }: DodazezevSnapshot): boolean {
  return phoneControl.status === "connected" && !phoneControl.requiresUnlock;
}

function unlockFailure(result: DodazezevActionResult, locale: string): string {
  return `${presentDozUnlockFailure(result, locale)} · ${supportCode(result, "doz")}`;
}

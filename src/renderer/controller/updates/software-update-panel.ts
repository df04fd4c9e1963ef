/*
 * Connects the update section of the page and the dialog that asks before an installation with the
 * requests to the bridge. Each snapshot goes through `render`, which withdraws an offer that no
 * longer holds or looks for a new one, and then redraws both places. Between snapshots, buttons
 * and closing dialogs change the panel's own state and render the latest snapshot again. Requests
 * pass through `#run`, and `#isPending` locks the dialog's buttons while a request to install is
 * open.
 */
import { fillText } from "@lanternquill/texts/fill-text";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { UpdateKind } from "../../../common/contract/requests/update-requests";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { onDialogEscape } from "../page/dialog-escape";
import { buttonById, byId, setText } from "../page/page-elements";
import {
  areUpdatesBlocked,
  findOffer,
  isInstallingUpdate,
  isStillOffered,
  type UpdateOffer,
} from "./update-offer";
import { renderUpdateSection } from "./update-section";

type UpdateBridge = Pick<
  ControllerBridge,
  "checkForUpdates" | "downloadUpdate" | "installUpdate" | "revealStagedUpdate"
>;

/**
 * The panel never removes its listeners, so a page should create only one.
 */
export function createSoftwareUpdatePanel(bridge: UpdateBridge): SoftwareUpdatePanel {
  return new SoftwareUpdatePanel(bridge);
}

/** Offers new releases of the program. Each is offered once automatically, and afterwards only on request. */
class SoftwareUpdatePanel {
  readonly #bridge: UpdateBridge;
  readonly #dialog = byId("app-update-dialog") as HTMLDialogElement;
  /** Ids of the releases for which the operator has chosen "Later". */
  readonly #dismissed = new Set<string>();
  /**
   * Null until the first `render`. Before that the dialog can't be opened, and a failure has no
   * language to appear in.
   */
  #latest: DodazezevSnapshot | null = null;
  /** The release that the dialog offers. */
  #offer: UpdateOffer | null = null;
  /**
   * True from the confirmation to the answer, which covers the time before a snapshot reports the
   * installation.
   */
  #isPending = false;

  /**
   * The listener on the document has to capture, because `close` events don't bubble. It hears the
   * panel's own dialog as well.
   */
  constructor(bridge: UpdateBridge) {
    this.#bridge = bridge;
    const onClick = (id: string, act: () => void) => byId(id).addEventListener("click", act);
    onClick("check-updates", () => this.#check());
    onClick("install-update", () => this.#open("current"));
    onClick("download-update", () => void this.#run(() => bridge.downloadUpdate("current")));
    onClick("download-rollback", () => {
      // Read at the time of the click. Where the app can't install by itself, the previous version
      // is downloaded without a question.
      if (this.#latest?.update.canInstall) this.#open("previous");
      else void this.#run(() => bridge.downloadUpdate("previous"));
    });
    onClick("reveal-update", () => void this.#run(() => bridge.revealStagedUpdate()));
    onClick("app-update-later", () => this.#dismiss());
    onClick("app-update-confirm", () => void this.#confirm());
    onDialogEscape(this.#dialog, () => this.#dismiss());
    // An offer waits until all other dialogs are closed.
    document.addEventListener("close", () => this.#renderAgain(), { capture: true });
  }

  /** Must be called after the page has selected its surface. */
  render(snapshot: DodazezevSnapshot): void {
    this.#latest = snapshot;
    // Withdrawing and offering take two passes. If `A` gives way to `B`, this pass closes the
    // dialog, and its `close` event starts the pass that finds `B`.
    if (this.#offer && !isStillOffered(snapshot, this.#offer)) this.#close();
    else if (!this.#offer && !isAnyDialogOpen()) this.#offer = this.#findNewOffer(snapshot);

    const copy = dodazezevCopy(snapshot.locale);
    const isInstalling = this.#isInstalling(snapshot);
    this.#renderDialog(snapshot, copy, isInstalling);
    // The panel's own dialog counts as open, too, so a redraw doesn't move the focus. A new dialog
    // opens with its texts already in place and with "Later" focused: a stray Enter then puts the
    // release off instead of installing it.
    if (this.#offer && !isAnyDialogOpen()) {
      this.#dialog.showModal();
      buttonById("app-update-later").focus();
    }
    renderUpdateSection(snapshot, copy, isInstalling);
  }

  #findNewOffer(snapshot: DodazezevSnapshot): UpdateOffer | null {
    const offer = findOffer(snapshot, "current");
    return offer && !this.#dismissed.has(offer.candidateId) ? offer : null;
  }

  #renderDialog(
    { update }: DodazezevSnapshot,
    copy: ReturnType<typeof dodazezevCopy>,
    isInstalling: boolean,
  ): void {
    // Without an offer the texts are those of an update with an empty version, and the confirm
    // button is disabled.
    const offer = this.#offer;
    const isRollback = offer?.kind === "previous";
    const question = isRollback ? copy.rollbackPromptBody : copy.updatePromptBody;
    const installing = isRollback ? copy.installingRollback : copy.installingUpdate;
    const confirm = isRollback ? copy.rollbackAndRestart : copy.updateAndRestart;
    setText("app-update-title", isRollback ? copy.rollbackPromptTitle : copy.updatePromptTitle);
    setText(
      "app-update-body",
      isInstalling ? installing : fillText(question, { version: offer?.version ?? "" }),
    );
    setText("app-update-error", offer && update.status === "error" ? copy.updateFailed : "");
    setText("app-update-later", copy.updateLater);
    setText("app-update-confirm", isInstalling ? installing : confirm);
    byId("app-update-progress").hidden = !isInstalling;
    buttonById("app-update-later").disabled = isInstalling;
    buttonById("app-update-confirm").disabled = isInstalling || !offer;
  }

  #open(kind: UpdateKind): void {
    const snapshot = this.#latest;
    if (!snapshot || this.#isInstalling(snapshot) || isAnyDialogOpen()) return;
    const offer = findOffer(snapshot, kind);
    if (!offer) return;
    this.#offer = offer;
    // The operator has asked for this release, so it counts as dismissed again only after another
    // "Later".
    if (kind === "current") this.#dismissed.delete(offer.candidateId);
    // The operator wants the previous version, so don't offer the update next.
    else if (snapshot.update.candidateId) this.#dismissed.add(snapshot.update.candidateId);
    this.#renderAgain();
  }

  #dismiss(): void {
    if (this.#latest && this.#isInstalling(this.#latest)) return;
    // Only a current release has to be remembered. The previous version is never offered
    // automatically.
    if (this.#offer?.kind === "current") this.#dismissed.add(this.#offer.candidateId);
    this.#close();
  }

  #close(): void {
    // If the offer stayed, the render after the `close` event would open the dialog again.
    this.#offer = null;
    if (this.#dialog.open) this.#dialog.close();
  }

  async #confirm(): Promise<void> {
    // Kept in a constant, because a snapshot can withdraw `#offer` while the request is open.
    const offer = this.#offer;
    const snapshot = this.#latest;
    if (!offer || !snapshot || this.#isInstalling(snapshot) || areUpdatesBlocked(snapshot)) return;
    this.#isPending = true;
    // Locks the buttons before the request goes out. `#run` turns a rejected request into a
    // failure, so the lock is released in that case, too.
    this.#renderAgain();
    await this.#run(() => this.#bridge.installUpdate(offer.candidateId, offer.kind));
    this.#isPending = false;
    this.#renderAgain();
  }

  /**
   * Checking by hand brings a dismissed release back: the next render may offer it again.
   */
  #check(): void {
    const candidateId = this.#latest?.update.candidateId;
    if (candidateId) this.#dismissed.delete(candidateId);
    void this.#run(() => this.#bridge.checkForUpdates());
  }

  /** Shows a failure. A success appears with the next snapshot. */
  async #run(request: () => Promise<DodazezevActionResult>): Promise<void> {
    setText("update-error", "");
    const result = await request().catch(() => ({ ok: false, code: "update_failed" }) as const);
    if (result.ok || !this.#latest) return;
    // Read after the wait, since newer snapshots may have arrived meanwhile.
    const { locale, update } = this.#latest;
    const copy = dodazezevCopy(locale);
    const needsRestart = update.status === "restart_required";
    setText("update-error", needsRestart ? copy.updateRestartRequired : failureText(result.code, copy));
  }

  #isInstalling({ update }: DodazezevSnapshot): boolean {
    return this.#isPending || isInstallingUpdate(update);
  }

  #renderAgain(): void {
    if (this.#latest) this.render(this.#latest);
  }
}

/**
 * Codes without a text of their own get the general failure message.
 */
function failureText(code: DodazezevActionResult["code"], copy: ReturnType<typeof dodazezevCopy>): string {
  if (code === "update_blocked_live") return copy.updateBlockedLive;
  return code === "update_unavailable" ? copy.updateUnavailable : copy.updateFailed;
}

/**
 * Goes by the `open` attribute, which the browser sets on modal and other dialogs alike.
 */
function isAnyDialogOpen(): boolean {
  return document.querySelector("dialog[open]") !== null;
}

/*
 * Puts the admission dialog's decisions on the page and passes the operator's input back to it.
 * Form and button events call the dialog object, which answers through `show` and `close` of the
 * view built here. The view keeps no step of its own: each `show` sets texts, visibility and
 * disabled states anew from its arguments. The typed password stays in the input field until it is
 * taken or cleared.
 */
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { goLiveAdmissionCopy, phoneControlCopy } from "../../../common/texts/phone-control-copy";
import { onDialogEscape } from "../page/dialog-escape";
import { buttonById, byId, setText } from "../page/page-elements";
import {
  type AdmissionDialogOptions,
  type AdmissionView,
  type AdmissionViewKind,
  DozAdmissionDialog,
} from "./admission-dialog";

/** Connects the admission dialog to its element on the page. */
export function createDozAdmissionDialog(options: Omit<AdmissionDialogOptions, "view">): DozAdmissionDialog {
  const element = byId("doz-unlock-dialog") as HTMLDialogElement;
  const dialog = new DozAdmissionDialog({ ...options, view: admissionView(element) });
  byId("doz-unlock-form").addEventListener("submit", (event) => {
    // The browser's own form submission could leave the page or close the dialog before the
    // password is checked.
    event.preventDefault();
    void dialog.submit();
  });
  byId("cancel-doz-unlock").addEventListener("click", () => dialog.cancel());
  byId("start-local-performance").addEventListener("click", () => void dialog.startLocal());
  onDialogEscape(element, () => dialog.cancel());
  return dialog;
}

function admissionView(dialog: HTMLDialogElement): AdmissionView {
  const input = byId("doz-unlock-password") as HTMLInputElement;
  const takePassword = () => {
    // Reading empties the field, so after a refusal the operator types the password again.
    const password = input.value;
    input.value = "";
    return password;
  };
  return {
    password: takePassword,
    close: () => {
      // This also removes a password that was typed but not submitted.
      input.value = "";
      if (dialog.open) dialog.close();
      // The next key is for the show, and may be pressed before the browser takes the focus off the hidden field.
      input.blur();
    },
    show: (kind, snapshot, isPending, error) => {
      writeTexts(kind, snapshot, isPending, error);
      const asksForPassword = kind === "unlock" || kind === "password";
      byId("doz-password-field").hidden = !asksForPassword;
      // A hidden field that is required and empty would block the form's validation, so the
      // requirement follows the visibility.
      input.required = asksForPassword;
      input.disabled = isPending;
      const submit = buttonById("submit-doz-unlock");
      submit.hidden = kind === "local";
      submit.disabled = isPending || kind === "waiting";
      const startLocal = buttonById("start-local-performance");
      startLocal.hidden = kind === "unlock";
      // Matches `startLocal` in the dialog, which ignores the request while the show is locked.
      startLocal.disabled = isPending || snapshot.dozAccess === "locked";
      // A start in progress or an attempt being given up can't be cancelled. A password check can,
      // and so can the plain wait for the phones.
      buttonById("cancel-doz-unlock").disabled = kind === "waiting" && isPending;

      // The field is emptied only on opening, so redrawing an open dialog keeps a half-typed
      // password.
      if (!dialog.open) {
        input.value = "";
        dialog.showModal();
      }
      // The click or key press that opened the dialog isn't finished yet, and would take the focus away again.
      if (asksForPassword && !isPending) setTimeout(() => input.focus());
    },
  };
}

function writeTexts(
  kind: AdmissionViewKind,
  { locale }: DodazezevSnapshot,
  isPending: boolean,
  error: string,
): void {
  const copy = dodazezevCopy(locale);
  const goLive = goLiveAdmissionCopy(locale);
  const { phoneConnecting } = phoneControlCopy(locale);
  const body = {
    unlock: copy.dozUnlockBody,
    password: `${goLive.connectBody} ${copy.dozUnlockBody}`,
    waiting: `${goLive.connectBody} ${copy.dozUnlockBody}`,
    local: goLive.localBody,
  }[kind];
  const submit = kind === "unlock" ? copy.dozUnlockButton : goLive.connectAndStart;

  setText("doz-unlock-title", kind === "unlock" ? copy.dozUnlockTitle : goLive.title);
  setText("doz-unlock-body", body);
  setText("doz-password-label", copy.dozPasswordLabel);
  setText("doz-unlock-error", error);
  setText("cancel-doz-unlock", copy.dozUnlockCancel);
  setText("start-local-performance", goLive.startLocal);
  // The button names the progress instead of its action while it can't be pressed.
  setText("submit-doz-unlock", isPending || kind === "waiting" ? phoneConnecting : submit);
}

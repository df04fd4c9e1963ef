/*
 * Connects the quit dialog to the bridge. The buttons only send the operator's answer and don't
 * close the dialog. The returned function opens and closes it, following
 * `quitConfirmationRequired` in the snapshot that it is given.
 */
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { onDialogEscape } from "./dialog-escape";
import { buttonById, byId, setText } from "./page-elements";

/**
 * Asks for confirmation before the program quits while an output shows a picture. Returns the function that renders the
 * dialog.
 */
export function createQuitConfirmation(
  bridge: Pick<ControllerBridge, "cancelQuit" | "confirmQuit">,
): (snapshot: DodazezevSnapshot) => void {
  const dialog = byId("quit-confirmation") as HTMLDialogElement;
  const cancel = buttonById("cancel-quit");
  const confirm = buttonById("confirm-quit");
  const setDisabled = (isDisabled: boolean) => {
    cancel.disabled = isDisabled;
    confirm.disabled = isDisabled;
  };

  // If this request fails, nothing is shown, and the dialog stays open for as long as the
  // snapshots require it.
  const keepRunning = () => void bridge.cancelQuit().catch(() => undefined);
  cancel.addEventListener("click", keepRunning);
  onDialogEscape(dialog, keepRunning);
  confirm.addEventListener("click", async () => {
    // Both buttons are off while the request runs, so that a second answer can't cross the first.
    setDisabled(true);
    const result: DodazezevActionResult | null = await bridge.confirmQuit().catch(() => null);
    // On success the program quits. Otherwise the operator must be able to choose again.
    if (!result?.ok) setDisabled(false);
  });

  return ({ locale, liveSafety }) => {
    const copy = dodazezevCopy(locale);
    setText("quit-live-eyebrow", `${copy.title} ${copy.live}`);
    setText("quit-live-title", copy.quitLiveTitle);
    setText("quit-live-body", copy.quitLiveBody);
    setText("cancel-quit", copy.cancelQuit);
    setText("confirm-quit", copy.blackoutAndQuit);
    // Snapshots can arrive while the dialog is open. Without the check of `dialog.open`, each one
    // would enable the buttons again in the middle of a confirmation.
    if (liveSafety.quitConfirmationRequired && !dialog.open) {
      setDisabled(false);
      dialog.showModal();
    } else if (!liveSafety.quitConfirmationRequired && dialog.open) dialog.close();
  };
}

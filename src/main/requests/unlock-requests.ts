import { actionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import type { ShowAccess } from "../show/show-parts";
import type { AnswerController } from "./answer";

/** Answers the controller window when the operator gives a show's password, or gives up. */
export function registerUnlockIpc(
  answer: AnswerController,
  dozAccess: Pick<ShowAccess, "cancel" | "unlock">,
): void {
  answer(DODAZEZEV_IPC.unlockShow, ({ password }) => dozAccess.unlock(password));
  answer(DODAZEZEV_IPC.cancelUnlockShow, async () => {
    await dozAccess.cancel();
    return actionResult(true, "ok");
  });
}

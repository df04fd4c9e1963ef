import { actionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/channels";
import { UnlockShowRequestSchema } from "../../common/contract/requests";
import type { Channel, RequestSender } from "../../shell/contract";
import type { ShowAccess } from "../show/show-parts";

interface UnlockRequestOptions {
  readonly channel: Channel;
  readonly isTrustedController: (sender: RequestSender) => boolean;
  readonly dozAccess: Pick<ShowAccess, "cancel" | "unlock">;
}

/** Answers the controller window when the operator gives a show's password, or gives up. */
export function registerUnlockIpc({ channel, isTrustedController, dozAccess }: UnlockRequestOptions): void {
  channel.handle(DODAZEZEV_IPC.unlockShow, (sender, argument) => {
    const request = UnlockShowRequestSchema.safeParse(argument).data;
    if (!isTrustedController(sender) || !request) return actionResult(false, "invalid_request");
    return dozAccess.unlock(request.password);
  });
  channel.handle(DODAZEZEV_IPC.cancelUnlockShow, async (sender) => {
    if (!isTrustedController(sender)) return actionResult(false, "invalid_request");
    await dozAccess.cancel();
    return actionResult(true, "ok");
  });
}

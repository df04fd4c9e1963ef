/*
 * Lets the controller window sign in to and out of the cloud account while the show's state
 * permits it. A request first passes its `hold`, which either supplies the reply or returns null
 * to let the handler run. Sign-in and sign-out then turn a thrown error into a reply with a code.
 */
import {
  actionResult,
  type DodazezevActionResult,
  DodazezevActionResultSchema,
} from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import type { CloudAuthManager } from "../cloud/sign-in/cloud-auth-manager";
import { accountBusy, accountLockedLive } from "../show/locks";
import type { ShowState } from "../show/show-state";
import type { AnswerController } from "./answer";

interface CloudOperatorRequestOptions {
  readonly answer: AnswerController;
  readonly show: ShowState;
  readonly auth: Pick<CloudAuthManager, "signIn" | "cancelSignIn" | "signOut">;
}

/** Answers the controller window's requests about the cloud account. */
export function registerCloudOperatorIpc({ answer, show, auth }: CloudOperatorRequestOptions): void {
  const refuseWithoutCloud = () =>
    show.cloudIntegrationAvailable ? null : actionResult(false, "invalid_request");
  // If both locks apply, the reply is "live_locked", because that one is asked first.
  const refuseAnotherAccount = () => {
    if (accountLockedLive(show)) return actionResult(false, "live_locked");
    return accountBusy(show) ? actionResult(false, "not_ready") : null;
  };
  const hold = () => refuseWithoutCloud() ?? refuseAnotherAccount();

  answer(DODAZEZEV_IPC.signIn, () => runCloudAuthAction(() => auth.signIn(), "LOGIN"), { hold });
  // Skips the show's locks, so that a sign-in already under way can still be stopped when one of
  // them applies.
  answer(DODAZEZEV_IPC.cancelSignIn, () => auth.cancelSignIn(), { hold: refuseWithoutCloud });
  answer(
    DODAZEZEV_IPC.signOut,
    async () => {
      // Caught here, so that a failed disconnection can't prevent the sign-out, which waits until
      // this attempt has settled.
      await show.dozAccess.disconnectCloud().catch(() => {
        console.warn("[dodazezev-control] DODAZEZEV_LOGOUT_CONTROL_DISCONNECT_FAILED");
      });
      return runCloudAuthAction(() => auth.signOut(), "LOGOUT");
    },
    { hold },
  );
}

async function runCloudAuthAction(
  operation: () => Promise<DodazezevActionResult>,
  name: "LOGIN" | "LOGOUT",
): Promise<DodazezevActionResult> {
  try {
    // The `await` keeps a rejection inside this `try`. A result that doesn't fit the schema throws
    // here too and gets the same reply.
    return DodazezevActionResultSchema.parse(await operation());
  } catch {
    const supportCode = `DODAZEZEV_${name}_UNEXPECTED_FAILURE`;
    console.warn(`[dodazezev-cloud] ${supportCode}`);
    return actionResult(false, "internal_error", supportCode);
  }
}

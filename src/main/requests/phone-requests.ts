/*
 * Answers requests for unlocking the show, for connecting the phones and for the audience's link.
 * Access requests go to the show's access object and the control session, whose outcomes are
 * reduced to a reply code. Link requests ask the cloud to confirm the link of the active show
 * before it is reported as ready or copied. The active show can change during that question, so it
 * is compared again afterwards.
 */
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { AUDIENCE_REQUESTS, PHONE_REQUESTS } from "../../common/contract/requests/phone-requests";
import { errorKind } from "../../common/error-kind";
import type { Desktop } from "../../shell/contract";
import type { CloudPackageSync } from "../cloud/packages/cloud-package-sync";
import type { ConnectedControlSession } from "../control/session/connected-control-session";
import type { ShowState } from "../show/show-state";
import type { AnswerController } from "./answer";

interface PhoneDeliveryRequestOptions {
  readonly answer: AnswerController;
  readonly show: Pick<ShowState, "activePackage" | "dozAccess">;
  readonly control: Pick<
    ConnectedControlSession,
    "recover" | "requiresUnlock" | "endBlocksMutation" | "resyncCurrentState"
  >;
  readonly packages: Pick<CloudPackageSync, "snapshot" | "refreshAudienceUrl">;
  readonly desktop: Pick<Desktop, "writeClipboard">;
}

/** Answers the controller window's requests about access to the show, and about the audience's phones. */
export function registerPhoneDeliveryIpc(options: PhoneDeliveryRequestOptions): void {
  const { answer, show, control } = options;
  const { dozAccess } = show;
  // Shared by the connect and recover requests, which therefore behave alike.
  const connect = async () => {
    // The control session is asked to recover only if the cloud admission couldn't be recovered.
    const isConnected =
      (await dozAccess.recoverCloudAdmission()) || (await control.recover({ explicit: true }));
    if (isConnected) return actionResult(true, "ok");
    // Asked after the failed attempt, so the page learns whether an unlock is needed or control is
    // simply unavailable.
    return actionResult(false, control.requiresUnlock() ? "doz_unlock_failed" : "control_unavailable");
  };
  answer(PHONE_REQUESTS, {
    unlockShow: ({ password }) => dozAccess.unlock(password),
    cancelUnlockShow: async () => {
      await dozAccess.cancel();
      return actionResult(true, "ok");
    },
    connectPhoneControl: connect,
    recoverPhoneControl: connect,
    disconnectPhoneControl: async () => {
      // The phones haven't received the end of the show yet.
      const isEndPending = dozAccess.endCleanupPending() || control.endBlocksMutation();
      // Refused before anything is disconnected, so the connection stays up while either check
      // still reports an unfinished end.
      if (isEndPending) return actionResult(false, "control_unavailable");
      await dozAccess.disconnectCloud();
      return actionResult(true, "ok");
    },
    resyncPhoneControl: async () =>
      (await control.resyncCurrentState())
        ? actionResult(true, "ok")
        : actionResult(false, "control_unavailable"),
  });
  answerAudienceRequests(options);
}

function answerAudienceRequests({ answer, show, packages, desktop }: PhoneDeliveryRequestOptions): void {
  // Null when no package is active. Read anew at each call, which the comparison in confirmedLink
  // depends on.
  const activeJobId = () => show.activePackage?.verified.manifest.source.jobId ?? null;
  // Null both when the job isn't listed and when its package has no link.
  const linkOf = (jobId: string) =>
    packages.snapshot().packages.find((listed) => listed.jobId === jobId)?.audienceUrl ?? null;
  /** Link of the active show, after the cloud has confirmed it. */
  const confirmedLink = async (): Promise<string | null> => {
    // Kept across the await below, to notice a change of show.
    const jobId = activeJobId();
    // Without an active show, the cloud isn't asked.
    const isConfirmed = jobId !== null && (await packages.refreshAudienceUrl(jobId));
    // If show A was asked about and B is active when the answer arrives, the result is null. The
    // link is read only now, so a replacement fetched by the refresh is the one returned.
    return isConfirmed && activeJobId() === jobId ? linkOf(jobId) : null;
  };

  answer(AUDIENCE_REQUESTS, {
    refreshAudienceUrl: async () =>
      (await confirmedLink()) ? actionResult(true, "ok") : actionResult(false, "not_ready"),
    copyAudienceUrl: async ({ url }) => {
      const jobId = activeJobId();
      // The page's link is only compared with the listed one, and never copied. A page that still
      // shows an outdated link is refused here.
      if (jobId === null || url !== linkOf(jobId)) return actionResult(false, "invalid_request");
      // May differ from `url` if the cloud has just replaced the link. The new one is copied.
      const link = await confirmedLink();
      return link ? copyText(desktop, link) : actionResult(false, "not_ready");
    },
  });
}

/**
 * Doesn't reject when the clipboard fails: the error is logged, and the reply carries the same
 * support code.
 */
async function copyText(
  desktop: Pick<Desktop, "writeClipboard">,
  text: string,
): Promise<DodazezevActionResult> {
  try {
    await desktop.writeClipboard(text);
    return actionResult(true, "ok");
  } catch (error) {
    const supportCode = "DODAZEZEV_PHONE_CLIPBOARD_AUDIENCE_URL_WRITE_FAILED";
    console.warn(
      `[dodazezev-phone] clipboard write failed operation=audience_url ${supportCode} error=${errorKind(error)}`,
    );
    return actionResult(false, "internal_error", supportCode);
  }
}

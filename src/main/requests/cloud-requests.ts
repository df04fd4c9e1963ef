/*
 * Connects the controller window's account and package requests to the cloud sign-in, the package
 * sync and the show. Most entries pair a hold, which gives a refusal or null, with a handle that
 * does the work. The holds read the show's locks when they are called, so nothing about the show
 * is cached here. Sign-in and sign-out also keep the package state in step: sign-in is bracketed
 * by two calls to the package sync, and sign-out clears it first. Operations run through the two
 * action wrappers answer with a failed result and a support code instead of rejecting.
 */
import {
  actionResult,
  type DodazezevActionResult,
  DodazezevActionResultSchema,
} from "../../common/contract/action-result";
import { ACCOUNT_REQUESTS, CLOUD_REQUESTS } from "../../common/contract/requests/cloud-requests";
import { errorKind } from "../../common/error-kind";
import { waitForPromiseWithin } from "../../common/wait-for-promise-within";
import type { CloudPackageSync } from "../cloud/packages/cloud-package-sync";
import type { CloudAuthManager } from "../cloud/sign-in/cloud-auth-manager";
import { cloudPageUrl } from "../cloud/workspace-pages";
import type { NativeSubtitleUpdates } from "../control/subtitle-updates/native-subtitle-updates";
import { DISCONNECT_LIMIT_MS } from "../show/access/show-access";
import { accountBusy, accountLockedLive, cloudPackagesLocked } from "../show/locks";
import type { ShowState } from "../show/show-state";
import type { AnswerController } from "./answer";

interface CloudOperatorRequestOptions {
  readonly answer: AnswerController;
  readonly show: ShowState;
  readonly auth: Pick<CloudAuthManager, "snapshot" | "signIn" | "cancelSignIn" | "signOut">;
  readonly packages: Pick<
    CloudPackageSync,
    | "snapshot"
    | "refresh"
    | "download"
    | "cancelDownload"
    | "activatePending"
    | "beginSignIn"
    | "endSignIn"
    | "clear"
  >;
  readonly subtitles: Pick<NativeSubtitleUpdates, "apply">;
  readonly webBaseUrl: string;
  readonly openExternal: (url: string) => Promise<void>;
}

/** Answers the controller window's requests about the cloud account and its shows. */
export function registerCloudOperatorIpc(options: CloudOperatorRequestOptions): void {
  answerAccountRequests(options);
  answerPackageRequests(options);
}

function answerAccountRequests({ answer, show, auth, packages }: CloudOperatorRequestOptions): void {
  // Gives null when the request may go on, so that `??` can chain it with further checks.
  const refuseWithoutCloud = () =>
    show.cloudIntegrationAvailable ? null : actionResult(false, "invalid_request");
  // The live lock is checked first, so a show that is both locked live and busy is answered
  // live_locked, not not_ready.
  const refuseAnotherAccount = () => {
    if (accountLockedLive(show)) return actionResult(false, "live_locked");
    return accountBusy(show) ? actionResult(false, "not_ready") : null;
  };
  // The first refusal wins: without cloud integration, even a live show is answered
  // invalid_request.
  const hold = () => refuseWithoutCloud() ?? refuseAnotherAccount();

  answer(ACCOUNT_REQUESTS, {
    signIn: {
      hold,
      handle: async () => {
        // Trouble with the package state is only logged. It neither stops the sign-in nor changes
        // its result.
        const warnOfList = () => warn("cloud", "DODAZEZEV_LOGIN_PACKAGE_STATE_CLEAR_FAILED");
        // beginSignIn must be paired with endSignIn below. The action in between turns its errors
        // into a result, so endSignIn also runs after a failed sign-in.
        await packages.beginSignIn().catch(warnOfList);
        const result = await runCloudAuthAction(() => auth.signIn(), "DODAZEZEV_LOGIN_UNEXPECTED_FAILURE");
        await packages.endSignIn().catch(warnOfList);
        // After a failed sign-in, the earlier account may still be signed in.
        const { status } = auth.snapshot();
        // For example, a failed attempt that leaves the status at "offline" still refreshes the
        // list, while a failed attempt with no account left does not.
        if (result.ok || status === "connected" || status === "offline") {
          // The lock is read after the sign-in, because the show may have changed during the
          // awaits. The refresh isn't awaited, so the reply doesn't wait for the list; it handles
          // its own errors.
          if (!cloudPackagesLocked(show)) void refreshCloudPackagesInBackground(packages);
        }
        return result;
      },
    },
    cancelSignIn: { hold: refuseWithoutCloud, handle: () => auth.cancelSignIn() },
    signOut: {
      hold,
      handle: async () => {
        // The catch is attached before the wait, so a disconnect that fails after the time limit
        // is still handled and logged.
        const disconnected = show.dozAccess
          .disconnectCloud()
          .catch(() => warn("control", "DODAZEZEV_LOGOUT_CONTROL_DISCONNECT_FAILED"));
        // Don't wait longer: if the operator quits now, the account must already be signed out.
        await waitForPromiseWithin(disconnected, DISCONNECT_LIMIT_MS);
        // A failure to clear the package state is logged and passed over, so that the sign-out
        // below still runs.
        await packages.clear().catch(() => warn("cloud", "DODAZEZEV_LOGOUT_PACKAGE_STATE_CLEAR_FAILED"));
        return runCloudAuthAction(() => auth.signOut(), "DODAZEZEV_LOGOUT_UNEXPECTED_FAILURE");
      },
    },
  });
}

function answerPackageRequests({
  answer,
  show,
  packages,
  subtitles,
  webBaseUrl,
  openExternal,
}: CloudOperatorRequestOptions): void {
  // A function rather than a value, because the locks can change between two requests.
  const areLocked = () => !show.cloudIntegrationAvailable || cloudPackagesLocked(show);
  const refuseLocked = () => (areLocked() ? actionResult(false, "invalid_request") : null);
  // The lock comes before the busy check: a locked show is answered invalid_request even while the
  // account is busy.
  const refuseBusy = () => refuseLocked() ?? (accountBusy(show) ? actionResult(false, "not_ready") : null);

  answer(CLOUD_REQUESTS, {
    refreshCloudPackages: {
      hold: refuseLocked,
      // Uses the weaker hold, so the list can be refreshed while the account is busy, unlike a
      // download or an activation.
      handle: () => runPackageAction(() => packages.refresh(), "DODAZEZEV_PACKAGE_LIST_UNEXPECTED_FAILURE"),
    },
    downloadCloudPackage: {
      hold: refuseBusy,
      handle: ({ jobId, requireFullSync }) =>
        runPackageAction(
          () => packages.download(jobId, requireFullSync),
          "DODAZEZEV_PACKAGE_DOWNLOAD_UNEXPECTED_FAILURE",
        ),
    },
    // Has no hold. The handler checks the lock itself, so a locked show is answered not_ready
    // here, not invalid_request.
    cancelCloudDownload: () =>
      runPackageAction(async () => {
        // While the packages are locked, cancelDownload isn't called at all. If it returns false,
        // the reply is not_ready too.
        const isCancelled = !areLocked() && packages.cancelDownload();
        return isCancelled ? actionResult(true, "ok") : actionResult(false, "not_ready");
      }, "DODAZEZEV_PACKAGE_CANCEL_UNEXPECTED_FAILURE"),
    activatePendingCloudPackage: {
      hold: refuseBusy,
      handle: ({ jobId, pendingId }) =>
        runPackageAction(async () => {
          // Without a pendingId, the package sync activates what is pending for the job. With one,
          // the subtitle updates apply that particular update.
          if (pendingId === undefined) return packages.activatePending(jobId);
          const isApplied = await subtitles.apply(jobId, pendingId);
          return isApplied ? actionResult(true, "ok") : actionResult(false, "not_ready");
        }, "DODAZEZEV_PACKAGE_ACTIVATE_PENDING_UNEXPECTED_FAILURE"),
    },
    openCloudWorkspace: {
      hold: refuseLocked,
      handle: async (request) => {
        // Only the editor is refused while the account is locked live. Other destinations still
        // open during the show.
        if (request.destination === "editor" && accountLockedLive(show))
          return actionResult(false, "live_locked");
        // The address is built from the current package snapshot. Without one, the request ends
        // before the browser is asked.
        const url = cloudPageUrl(request, webBaseUrl, packages.snapshot());
        if (!url) return actionResult(false, "cloud_package_missing");
        try {
          await openExternal(url);
          return actionResult(true, "ok");
        } catch {
          warn("cloud", "DODAZEZEV_BROWSER_HANDOFF_FAILED");
          return actionResult(false, "external_open_failed");
        }
      },
    },
  });
}

/** Never rejects. Resolves to false if the list couldn't be read, which also appears in the list's own state. */
export async function refreshCloudPackagesInBackground(
  packages: Pick<CloudPackageSync, "refresh">,
): Promise<boolean> {
  try {
    // A refresh that resolves with ok false also gives false, but without the warning below, which
    // is kept for thrown errors.
    return (await packages.refresh()).ok;
  } catch {
    warn("cloud", "DODAZEZEV_PACKAGE_BACKGROUND_REFRESH_FAILED");
    return false;
  }
}

/**
 * Turns a rejected operation into an internal_error reply. The support code tells which operation
 * it was.
 */
function runPackageAction(
  operation: () => Promise<DodazezevActionResult>,
  supportCode: string,
): Promise<DodazezevActionResult> {
  return operation().catch((error) => unexpectedFailure(supportCode, error));
}

async function runCloudAuthAction(
  operation: () => Promise<DodazezevActionResult>,
  supportCode: string,
): Promise<DodazezevActionResult> {
  try {
    // The parse is inside the try, so a result that doesn't match the schema is answered
    // internal_error, just like a thrown error.
    return DodazezevActionResultSchema.parse(await operation());
  } catch (error) {
    return unexpectedFailure(supportCode, error);
  }
}

/**
 * The support code goes into both the log and the reply, so the two can be matched. The log holds
 * only the kind of the error.
 */
function unexpectedFailure(supportCode: string, error: unknown): DodazezevActionResult {
  console.warn(`[dodazezev-cloud] ${supportCode} error=${errorKind(error)}`);
  return actionResult(false, "internal_error", supportCode);
}

/**
 * The area picks the log prefix: "control" gives "[dodazezev-control]" before the code.
 */
function warn(area: "cloud" | "control", code: string): void {
  console.warn(`[dodazezev-${area}] ${code}`);
}
